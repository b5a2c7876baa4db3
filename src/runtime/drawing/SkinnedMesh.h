#pragma once

#include <optional>

#include "runtime/drawing/Renderer.h"

namespace Runtime {

struct MeshPart;

// A mesh whose solids follow the bones of a skeleton, by the bones' names.
class SkinnedMesh : public Renderer {
public:
    std::string mesh;                     // shared with others that name it
    std::vector<Ref<SceneObject>> bones;  // places may be empty; what would follow an empty one isn't drawn
    Ref<SceneObject> rootBone;
    bool updateOffScreen = false;

    std::string material() const;      // the first
    virtual void approximateBounds();  // anew from the bones

    Bounds bounds() const override;
    void draw(DrawList& list) const override;
    void describe(Fields& fields) override;

protected:
    const Mesh* shape() const override;
    void setBounds(const Bounds& world);

private:
    const SceneObject* boneOf(const MeshPart& part) const;

    std::optional<Bounds> approximate;  // around the object's place
};

}  // namespace Runtime
