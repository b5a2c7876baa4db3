#pragma once

#include <vector>

#include "runtime/scene/Component.h"

namespace Runtime {

class Renderer;

// Draws many objects as one. It only keeps a list: each source is drawn at its live place for as long as its object
// is active, so nothing is rebuilt when one of them moves or goes.
class MeshCombiner : public Component {
public:
    enum class Sources { Shown, Hidden };  // Hidden: the sources' own renderers are switched off

    void clear();
    void add(const std::vector<SceneObject*>& objects, Sources sources = Sources::Hidden);
    void remove(const std::vector<SceneObject*>& objects);
    void apply();  // what was added and removed since the last time takes effect

    // Bears the skinned mesh that stands for them all; a child of this object, made by the first `apply`.
    SceneObject* result() const { return combined.get(); }

private:
    struct Source {
        Ref<Renderer> renderer;
        bool hidden;
    };
    std::vector<Source> listed;
    Ref<SceneObject> combined;
};

}  // namespace Runtime
