/*
 * Draws a mesh's solids where the bones of a skeleton are, each part finding its bone by name.
 * Bounds are worked out on request from the same placements and kept relative to the object's
 * position, so they move along with it but don't follow a new pose until approximateBounds() is
 * called again.
 */
#include "runtime/drawing/SkinnedMesh.h"

#include "runtime/base/Factory.h"
#include "runtime/drawing/DrawList.h"
#include "runtime/drawing/Mesh.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/SceneObject.h"

namespace Runtime {
std::string SkinnedMesh::material() const { return materials().empty() ? std::string() : materials()[0]; }

const Mesh* SkinnedMesh::shape() const { return mesh.empty() ? nullptr : &Mesh::find(mesh); }

const SceneObject* SkinnedMesh::boneOf(const MeshPart& part) const {
    // A part that names no bone follows the root. If this returns null, drawing and bounds both
    // leave the part out.
    if (part.bone.empty()) return rootBone.get();
    for (const Ref<SceneObject>& bone : bones)
        if (bone && bone->name() == part.bone) return bone.get();
    return nullptr;
}

void SkinnedMesh::approximateBounds() {
    std::optional<Bounds> all;
    for (const MeshPart& part : Mesh::find(mesh).parts)
        if (const SceneObject* bone = boneOf(part)) {
            const Bounds own = boundsOf(bone->toWorld() * part.place());
            all = all ? all->including(own) : own;
        }
    // With no bone found the former bounds stay.
    if (all) setBounds(*all);
}

void SkinnedMesh::setBounds(const Bounds& world) {
    // Takes off the position alone, neither turn nor scale: a centre at (2, 1, 0) for an object at
    // (2, 0, 0) is kept as (0, 1, 0).
    approximate = Bounds{world.center - object().position(), world.size};
}

Bounds SkinnedMesh::bounds() const {
    // Until bounds are set, a box of size one at the object's place stands in.
    if (!approximate) return {object().position(), Vector3::ONE};
    return {object().position() + approximate->center, approximate->size};
}

void SkinnedMesh::draw(DrawList& list) const {
    for (const MeshPart& part : Mesh::find(mesh).parts)
        if (const SceneObject* bone = boneOf(part))
            list.solid(part.solid, bone->toWorld() * part.place(), Renderer::material(part.material), castsShadow);
}

void SkinnedMesh::describe(Fields& fields) {
    Renderer::describe(fields);
    fields.value("mesh", mesh);
    fields.optional("bones", bones);
    fields.optional("rootBone", rootBone);
    fields.value("updateOffScreen", updateOffScreen);
}

}  // namespace Runtime

template struct Runtime::Registered<Runtime::SkinnedMesh>;
