#pragma once

#include "runtime/base/Ref.h"
#include "runtime/base/Vectors.h"
#include "runtime/widgets/Pointer.h"

namespace Runtime {

class SceneObject;

// The clicks of a pointer at one place. Whoever clicks on there means what lay there when he began, whatever has come
// since.
class ClickSeries {
public:
    // A new press, and who takes it: nobody where nothing catches touches, as above a fight. One on a shield only goes
    // on.
    void press(Vector2 pixel, SceneObject* taker, bool shielded);
    // Whoever holds on, as one steers, hasn't rested, and goes on where he lets go.
    void release(Vector2 pixel);

    // Whether the last press means its taker, which asks for such a rest.
    bool means(Rest rest) const;
    // This one does something else from now on: a series that met it means nothing before such a rest.
    void renew(const SceneObject& taker, float seconds);

private:
    Vector2 place;
    float last = 0;                             // when he clicked there, in real time
    Ref<SceneObject> afterLongRest, afterRest;  // whom he met first
    float rest = 0;                             // that ends the series, unless a long one is asked for
    float longRest = 0;                         // … which ends it for all
    Ref<SceneObject> target;                    // of the last press …
    float targetSince = 0;                      // … and of all before it, since then
};

}  // namespace Runtime
