#include "Battle.h"
#include "common/EngineUtils.h"
#include "common/ObjectPoolContainer.h"
#include "game/config/ConfigRepository.h"
#include "game/config/JsonConfigResolver.h"
#include "game/run/LocalLevelRunner.h"
#include "game/run/SceneObjectContainer.h"
#include "game/run/SceneObjects.h"
#include "runtime/physics/Collider.h"
#include "runtime/scene/Resources.h"
#include "scene/Vfx.h"
#include "scene/makers/CreatureMaker.h"
#include "scene/makers/SceneObjectMaker.h"
#include "services/GameRegister.h"

namespace {

using Korvath::GameRegister;
using Korvath::Game::Scene::CreatureMaker;
using Korvath::Utils::ObjectPoolContainer;

// Everybody from the records, with what they throw and lay, on a bare floor.
struct Fights : Battle {
    Fights() : Battle(KORVATH_ASSETS) {
        Korvath::Game::Config::JsonConfigResolver::ProcessAll();
        context.levelRunner = &runner;
        context.maker = &maker;
        Korvath::Game::Scene::Vfx::SetPoolContainer(&effects);
        runner.FreeTiles() = Quorvane::Utils::EngineUtils::GetFreeTilesOnColliderSurface(*objects.walkArea, {}, 1);
        hero.hp.Reset(100'000'000);
        Runtime::Console::clearEntries();
    }

    static ObjectPoolContainer& poolsOf(const char* name) {
        SceneObject& object = Runtime::copy(*Runtime::Resources::objectTemplate(name), {});
        auto& pools = *object.get<ObjectPoolContainer>();
        pools.Init();
        return pools;
    }

    Korvath::Scene::SceneObjects& objects = *GameRegister::Get<Korvath::Scene::SceneObjects>();
    ObjectPoolContainer& effects = poolsOf("Prefabs/Effects/Pools");
    ObjectPoolContainer& missiles = *(objects.objectPoolContainer = poolsOf("Prefabs/Missiles/Pools"));
    Korvath::Game::Scene::SceneObjectMaker maker{game, worldScene, levelParams, missiles};
    Korvath::Game::Local::LocalLevelRunner runner{
        Runtime::Scene::create("Container").add<Korvath::Scene::SceneObjectContainer>()};
};

TEST_F(Fights, WorkWithEveryRecord) {
    for (const auto& [id, def] : GameRegister::Get<Korvath::Game::Config::ConfigRepository>()->GetCreatures()) {
        const bool isPet = id >= 10000;
        if (isPet || !Runtime::Resources::objectTemplate(CreatureMaker::BuildMonsterTemplatePath(*def))) continue;
        Runtime::Console::clearEntries();
        maker.CreateMonster(*def, 0, 4);
        play(6);
        for (size_t i = 0; i < game.creatures.size(); ++i) game.creatures[i]->hp.ChangeTo(0, true);
        play(2);
        for (const auto& entry : Runtime::Console::entries())
            if (entry.kind != Runtime::Console::Kind::Info) ADD_FAILURE() << def->templateName << ": " << entry.message;
    }
}

}  // namespace
