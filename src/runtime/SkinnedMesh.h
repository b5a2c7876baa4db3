#pragma once

#include "runtime/Renderer.h"

namespace Runtime {

// A mesh whose solids follow the bones of a skeleton.
class SkinnedMesh : public Renderer {
public:
    std::string mesh;                     // shared with others that name it
    std::vector<Ref<SceneObject>> bones;  // places may be empty; what would follow an empty one isn't drawn
    Ref<SceneObject> rootBone;
    bool updateOffScreen = false;

    const std::string& material() const;  // the first
    void approximateBounds();             // anew from the bones

    Bounds bounds() const override;
    void draw(DrawList& list) const override;
    void describe(Fields& fields) override;

private:
    Bounds approximate;
    bool measured = false;
};

}  // namespace Runtime
