/*
 * Collects the objects of enabled renderers below a root and hands them to the mesh combiner on
 * the baker's own object. A second small component sets the texture size of a shadow beside it
 * once, on creation.
 */
#include "game/run/TerrainBaker.h"

#include <vector>

#include "runtime/base/Factory.h"
#include "runtime/drawing/MeshCombiner.h"
#include "runtime/drawing/Renderer.h"
#include "runtime/scene/SceneObject.h"
#include "scene/visuals/ProjectedShadow.h"

namespace Korvath::Scene {

void TerrainBaker::Bake(const Runtime::SceneObject& root) {
    auto* baker = object().get<Runtime::MeshCombiner>();
    // Without a combiner on this object, baking does nothing.
    if (!baker) return;
    std::vector<Runtime::SceneObject*> pieces;
    for (const auto* renderer : root.allBelow<Runtime::Renderer>())
        if (renderer->enabled()) pieces.push_back(&renderer->object());
    // Cleared before adding, so that a repeated bake starts from the pieces found now.
    baker->clear();
    baker->add(pieces);
    baker->apply();
}

void TerrainBaker::Batch() { Bake(object()); }

// Stands beside a projected shadow that can do with a small picture.
class ShadowTextureSizeSettings : public Runtime::Component {
public:
    void onCreated() override {
        if (auto* shadow = object().get<ProjectedShadow>()) shadow->TextureSize = ProjectedShadow::Dimension::x512;
    }
};

}  // namespace Korvath::Scene

template struct Runtime::Registered<Korvath::Scene::TerrainBaker>;
template struct Runtime::Registered<Korvath::Scene::ShadowTextureSizeSettings>;
