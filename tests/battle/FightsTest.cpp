#include <set>

#include "Battle.h"
#include "battle/skills/CreatureSkill.h"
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

// Everybody from the records, with what they throw and lay, on a bare floor: lives once, uses all skills, and dies.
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

    void enter(const CreatureDef& def) {
        const int32_t place = def.id % 36;
        SceneObject& body = maker.CreateMonster(def, place % 9 - 4.0, place / 9 + 1.0);
        AiCreature& creature = *body.get<AiView>()->aiCreature;
        creature.hp.Reset(1'000'000);
        company.push_back(&creature);
        EXPECT_TRUE(creature.fsm) << def.templateName;
        EXPECT_EQ(creature.skills.size(), def.skillDefs.size()) << def.templateName;
        EXPECT_EQ(creature.passiveSkills.size(), def.passiveSkills.size()) << def.templateName;
        EXPECT_EQ(creature.skillsOnDeath.size(), def.skillsOnDeath.size()) << def.templateName;
    }
    // All at once, each with its skill of that number.
    void attack(int32_t index) {
        for (AiCreature* creature : company) {
            if (!creature->active || index >= static_cast<int32_t>(creature->skills.size())) continue;
            creature->SelectSkill(index);
            creature->currentSkill->Start();
        }
        pass(3);
    }
    // In long frames, since there is much to try.
    void pass(float seconds) {
        constexpr float LONG = 0.06f;
        for (float passed = 0; passed < seconds; passed += LONG) frame(LONG);
    }

    Korvath::Scene::SceneObjects& objects = *GameRegister::Get<Korvath::Scene::SceneObjects>();
    ObjectPoolContainer& effects = poolsOf("Prefabs/Effects/Pools");
    ObjectPoolContainer& missiles = *(objects.objectPoolContainer = poolsOf("Prefabs/Missiles/Pools"));
    Korvath::Game::Scene::SceneObjectMaker maker{game, worldScene, levelParams, missiles};
    Korvath::Game::Local::LocalLevelRunner runner{
        Runtime::Scene::create("Container").add<Korvath::Scene::SceneObjectContainer>()};
    std::vector<AiCreature*> company;
};

TEST_F(Fights, WorkWithEveryRecord) {
    const auto& creatures = GameRegister::Get<Korvath::Game::Config::ConfigRepository>()->GetCreatures();
    std::set<int32_t> chapters;
    for (const auto& [id, def] : creatures) chapters.insert(def->chapter);
    for (const int32_t chapter : chapters) {
        company.clear();
        for (const auto& [id, def] : creatures)
            if (def->chapter == chapter &&
                Runtime::Resources::objectTemplate(CreatureMaker::BuildMonsterTemplatePath(*def)))
                enter(*def);
        frame();
        for (int32_t skill = 0; skill < 5; ++skill) attack(skill);
        for (size_t i = 0; i < game.creatures.size(); ++i) game.creatures[i]->hp.ChangeTo(0, true);
        pass(2);
        for (const auto& entry : Runtime::Console::entries())
            if (entry.kind != Runtime::Console::Kind::Info)
                ADD_FAILURE() << "chapter " << chapter << ": " << entry.message;
        Runtime::Console::clearEntries();
    }
}

}  // namespace
