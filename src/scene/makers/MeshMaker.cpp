/*
 * Places one map piece per call: the randomizer picks a record for the given info, the piece comes
 * from the pool or as a copy of its template, and it is then positioned, turned and put under its
 * parent. Pooled pieces also get a hook that turns their renderers on when they go back.
 */
#include "scene/makers/MeshMaker.h"

#include "common/ObjectPoolContainerEx.h"
#include "game/config/ChaptersConfig.h"
#include "game/config/Placements.h"
#include "game/run/GameRandomizer.h"
#include "runtime/drawing/Renderer.h"
#include "runtime/scene/Resources.h"

namespace Korvath::Game::Scene {

using Runtime::SceneObject;

namespace {

// The baked terrain shows a stage's pieces in place of their own renderers.
void showAgain(SceneObject& piece) {
    for (auto* renderer : piece.allBelow<Runtime::MeshRenderer>(true)) renderer->setEnabled(true);
}

SceneObject& take(MeshMaker::MeshPool& pool, const Local::GameRandomizer::MeshRecord& record) {
    // Without a pool for its key the piece is a plain copy and gets no return hook.
    if (!pool.HasPoolEx(record.poolKey)) return Runtime::copy(*record.piece.sceneTemplate);
    SceneObject& piece = *pool.GetObjectEx(record.poolKey);
    piece.get<::Korvath::Utils::PooledObject>()->OnReturn.add(showAgain);
    return piece;
}

}  // namespace

void MeshMaker::SpawnMesh(const Config::Chapter::MeshInfo& e, SceneObject& parent) const {
    SceneObject& piece = take(objectPoolContainer, gameRandomizer.RandomizeMeshRecord(e));
    piece.setPosition(Config::Chapter::RelativeVector2Extensions::ToVector3(e.position, sceneObjectContainer));
    piece.setAngles(e.rotation);
    piece.setParent(&parent);
}

}  // namespace Korvath::Game::Scene
