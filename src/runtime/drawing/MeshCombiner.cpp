/*
 * Draws the renderers of many objects through one skinned mesh on a child object. add, remove and
 * clear edit the list, and the last two also switch hidden renderers on again at once. apply then
 * switches the hidden ones off and copies the list, together with the bones it needs, into the
 * child. When drawn, that child asks each source to draw itself.
 */
#include "runtime/drawing/MeshCombiner.h"

#include <algorithm>

#include "runtime/base/Factory.h"
#include "runtime/drawing/DrawList.h"
#include "runtime/drawing/SkinnedMesh.h"
#include "runtime/scene/Scene.h"

namespace Runtime {
namespace {

// Draws the sources whose own renderers are off.
class CombinedMesh final : public SkinnedMesh {
public:
    std::vector<Ref<Renderer>> sources;

    void approximateBounds() override {
        std::optional<Bounds> all;
        for (const Ref<Renderer>& source : sources)
            if (source) {
                // A skinned source renews its own bounds first, since they are read right after.
                // With no source left alive the previous bounds stay.
                if (auto* skinned = dynamic_cast<SkinnedMesh*>(source.get())) skinned->approximateBounds();
                all = all ? all->including(source->bounds()) : source->bounds();
            }
        if (all) setBounds(*all);
    }

    void draw(DrawList& list) const override {
        // A source whose renderer is on draws itself and would appear twice, so it is passed over
        // here.
        for (const Ref<Renderer>& source : sources)
            if (source && !source->enabled() && source->object().active()) {
                list.outlines = source->outlined;
                source->draw(list);
            }
    }
};

}  // namespace

void MeshCombiner::clear() {
    // The combined mesh still holds these sources until the next apply, but it skips renderers
    // that are on, so nothing shows double meanwhile.
    for (const Source& source : listed)
        if (source.hidden && source.renderer) source.renderer->setEnabled(true);
    listed.clear();
}

void MeshCombiner::add(const std::vector<SceneObject*>& objects, Sources sources) {
    for (const SceneObject* object : objects)
        if (auto* renderer = object->get<Renderer>()) listed.push_back({renderer, sources == Sources::Hidden});
}

void MeshCombiner::remove(const std::vector<SceneObject*>& objects) {
    std::erase_if(listed, [&](const Source& source) {
        // Entries whose renderer is gone are dropped along the way, whichever objects were named.
        if (!source.renderer) return true;
        if (std::find(objects.begin(), objects.end(), &source.renderer->object()) == objects.end()) return false;
        if (source.hidden) source.renderer->setEnabled(true);
        return true;
    });
}

void MeshCombiner::apply() {
    if (!combined) {
        combined = Scene::create("CombinedMesh");
        combined->setParent(&object(), Keep::Local);
        combined->add<CombinedMesh>();
    }
    combined->setLayer(object().layer());
    auto& mesh = *combined->get<CombinedMesh>();
    mesh.sources.clear();
    mesh.bones.clear();
    for (const Source& source : listed) {
        if (!source.renderer) continue;
        if (source.hidden) source.renderer->setEnabled(false);
        mesh.sources.push_back(source.renderer);
        // Sources may share a skeleton, so a bone is taken over once, at its first mention.
        if (const auto* skinned = dynamic_cast<const SkinnedMesh*>(source.renderer.get()))
            for (const Ref<SceneObject>& bone : skinned->bones)
                if (bone && std::find(mesh.bones.begin(), mesh.bones.end(), bone) == mesh.bones.end())
                    mesh.bones.push_back(bone);
    }
    // This comes last because it measures the sources gathered above.
    mesh.approximateBounds();
}

}  // namespace Runtime

template struct Runtime::Registered<Runtime::MeshCombiner>;
