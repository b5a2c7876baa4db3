#pragma once

#include <vector>

#include "runtime/base/Ref.h"
#include "runtime/base/Vectors.h"
#include "runtime/widgets/Pointer.h"

namespace Runtime {

class SceneObject;

// The clicks of a pointer at one place, without a long rest in between. Whoever clicks on there means what lay there
// when he began, whatever has come since.
class ClickSeries {
public:
    // A new press, and who takes it: nobody where nothing catches touches, as above a fight. One on a shield only goes
    // on.
    void press(Vector2 pixel, SceneObject* taker, bool shielded);
    // Whoever holds on, as one steers, hasn't rested, and goes on where he lets go.
    void release(Vector2 pixel);

    // Whether the last press means its taker, when such a rest ends the series.
    bool means(const SceneObject& taker, Rest rest) const;
    // This one does something else from now on: a series that met it means nothing before a long rest.
    void renew(const SceneObject& taker);

private:
    struct Press {
        Ref<SceneObject> taker;
        float since, last;  // in real time; he may have held on, and a shield may have taken more
        bool onShield = false;
        bool outdated = false;
    };

    Vector2 place;
    std::vector<Press> presses;
    Ref<SceneObject> target;  // of the last press …
    float targetSince = 0;    // … and of all before it, since then
};

}  // namespace Runtime
