#pragma once

#include <vector>

#include "runtime/Renderer.h"

namespace Runtime {

// Draws many objects as one. It only keeps a list: each source is drawn at its live place for as long as its object
// is active, so nothing is rebuilt when one of them moves or goes.
class MeshCombiner : public Component {
public:
    enum class Sources { Shown, Hidden };  // Hidden: the sources' own renderers are switched off

    void clear();
    void add(const std::vector<SceneObject*>& objects, Sources sources = Sources::Hidden);
    void remove(const std::vector<SceneObject*>& objects);
    void apply();  // what was added and removed since the last time takes effect

    // Bears the renderer that draws them all; made by the first `apply`, a child of this object.
    SceneObject* result() const { return combined.get(); }

private:
    std::vector<Ref<Renderer>> waiting;
    std::vector<Ref<Renderer>> sources;
    Ref<SceneObject> combined;
};

}  // namespace Runtime
