/*
 * Lets the creatures, missiles, zones and weapons from the game's records act in a real scene and
 * compares what they do with what they show and sound like. Fixtures build on each other: Fights
 * prepares records, pools, maker and runner, Armed runs a test with each weapon of a class, Duels
 * sets one attacker against the hero, and Blinks measures how such an attacker moves its body.
 * Mark turns the drawn solids of an object into triangles, so that a drawing can be measured
 * against a damage area. Loops over records mostly end with a minimum count, so that they can't
 * pass by finding nothing.
 */
#include <algorithm>
#include <array>
#include <cmath>
#include <functional>
#include <limits>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "Battle.h"
#include "battle/Missile.h"
#include "battle/hero/ActiveSkill.h"
#include "battle/hero/HeroLeapSkill.h"
#include "battle/hero/HeroMeleeSkill.h"
#include "battle/hero/HeroWeaponSkill.h"
#include "battle/skills/CreatureSkill.h"
#include "common/EngineUtils.h"
#include "common/ObjectPoolContainer.h"
#include "data/Cfg.h"
#include "data/Enums.h"
#include "game/config/ConfigRepository.h"
#include "game/config/JsonConfigResolver.h"
#include "game/run/LocalLevelRunner.h"
#include "game/run/SceneObjectContainer.h"
#include "game/run/SceneObjects.h"
#include "runtime/base/Text.h"
#include "runtime/drawing/DrawList.h"
#include "runtime/drawing/Renderer.h"
#include "runtime/drawing/Solids.h"
#include "runtime/physics/Collider.h"
#include "runtime/scene/Resources.h"
#include "runtime/sound/Audio.h"
#include "scene/Navigation.h"
#include "scene/Vfx.h"
#include "scene/ai/BotFsmController.h"
#include "scene/controls/EnemyScanner.h"
#include "scene/hazards/DamageZones.h"
#include "scene/makers/CreatureMaker.h"
#include "scene/makers/SceneObjectMaker.h"
#include "scene/missiles/MissileBehaviour.h"
#include "services/GameRegister.h"

namespace {

using Korvath::GameRegister;
using Korvath::Controls::Scan::EnemyScanner;
using Korvath::Game::Behaviours::Obstacles::DelayedDamageZone;
using Korvath::Game::Config::Cfg;
using Korvath::Game::Scene::CreatureMaker;
using Korvath::Model::Common::SoundKey;
using Korvath::Model::Skills::Heroic::HeroLeapSkill;
using Korvath::Model::Skills::Heroic::HeroMeleeSkill;
using Korvath::Model::Skills::Heroic::HeroWeaponSkill;
using Korvath::Utils::ObjectPoolContainer;
using Runtime::Vector3;

// The solids that an object shows, seen from above.
class Mark : public Runtime::DrawList {
public:
    // Each renderer calls back into solid() below. That works from within the constructor because
    // faces is already initialised and the overrides of this class are in force; those of a class
    // derived from it would not be.
    explicit Mark(const Runtime::SceneObject& object) {
        for (const auto* renderer : object.allBelow<Runtime::MeshRenderer>()) renderer->draw(*this);
    }
    // A point lies in a triangle when it is on the same side of its three edges; either sign will
    // do, since faces may be seen from below. For (0, 0), (2, 0), (0, 2) and the point (0.5, 0.5)
    // the turns are 1, 2 and 1. A point exactly on an edge is outside that triangle, and height
    // plays no part.
    bool covers(Vector3 point) const {
        return std::ranges::any_of(faces, [&](const auto& face) {
            const float a = turn(face[0], face[1], point), b = turn(face[1], face[2], point),
                        c = turn(face[2], face[0], point);
            return (a > 0 && b > 0 && c > 0) || (a < 0 && b < 0 && c < 0);
        });
    }
    // The distance on the floor from the given middle to the farthest corner, 0 when nothing was
    // drawn.
    float reach(Vector3 middle) const {
        float farthest = 0;
        for (const auto& face : faces)
            for (const Vector3 corner : face)
                farthest = std::max(farthest, std::hypot(corner.x - middle.x, corner.z - middle.z));
        return farthest;
    }
    // Infinite when nothing was drawn, and minus infinity for the highest point below, so an empty
    // mark can't pass as one that lies above something.
    float lowest() const {
        float height = std::numeric_limits<float>::infinity();
        for (const auto& face : faces)
            for (const Vector3 corner : face) height = std::min(height, corner.y);
        return height;
    }
    float highest() const {
        float height = -std::numeric_limits<float>::infinity();
        for (const auto& face : faces)
            for (const Vector3 corner : face) height = std::max(height, corner.y);
        return height;
    }

    void solid(std::string_view name, const Runtime::Matrix4& place, const Runtime::Material&, bool) override {
        const Runtime::Solid& shape = Runtime::Solid::all()[static_cast<size_t>(Runtime::Solid::indexOf(name))];
        const auto corner = [&](size_t i) { return place.point(shape.vertices[shape.indices[i]].at); };
        // Three indices in a row make one triangle, and its corners are moved to where the object
        // stands in the world.
        for (size_t i = 0; i < shape.indices.size(); i += 3) faces.push_back({corner(i), corner(i + 1), corner(i + 2)});
    }
    // Sprites, cards, strips and texts are left out on purpose: they must be overridden, but they
    // aren't solids.
    void sprite(const Sprite&) override {}
    void card(const Runtime::Matrix4&, Runtime::Vector2, const Runtime::Picture&, Runtime::Color) override {}
    void strip(std::span<const Vector3>, float, Runtime::Color, Runtime::Color, bool) override {}
    void text(Vector3, float, std::string_view, Runtime::Color) override {}

private:
    // Twice the signed area of the triangle on the floor; the sign tells on which side of the line
    // from a to b the point c lies.
    static float turn(Vector3 a, Vector3 b, Vector3 c) { return (b.x - a.x) * (c.z - a.z) - (b.z - a.z) * (c.x - a.x); }

    std::vector<std::array<Vector3, 3>> faces;
};

// Everybody from the records, with what they throw and lay, on a bare floor: lives once, uses all skills, and dies.
struct Fights : Battle {
    // The members below are initialised before this body runs, so runner, maker and pools can be
    // handed out here.
    Fights() : Battle(KORVATH_ASSETS) {
        Korvath::Game::Config::JsonConfigResolver::ProcessAll();
        context.levelRunner = &runner;
        context.maker = &maker;
        Korvath::Game::Scene::Vfx::SetPoolContainer(&effects);
        runner.FreeTiles() = Quorvane::Utils::EngineUtils::GetFreeTilesOnColliderSurface(*objects.walkArea, {}, 1);
        // Enough for him to outlive whatever the creatures do in a test.
        hero.hp.Reset(100'000'000);
        // What was logged while setting up doesn't count; tests look for messages of their own
        // making.
        Runtime::Console::clearEntries();
    }

    // Puts a copy of the named template into the scene and fills its pools. The template must
    // carry a container, since the result is used without a check.
    static ObjectPoolContainer& poolsOf(const char* name) {
        SceneObject& object = Runtime::copy(*Runtime::Resources::objectTemplate(name), {});
        auto& pools = *object.get<ObjectPoolContainer>();
        pools.Init();
        return pools;
    }

    AiCreature& enter(const CreatureDef& def) {
        // Spreads creatures over a grid of nine columns and four rows, x from -4 to 4 and z from 1
        // to 4. Number 1090 gives place 10 and so stands at (-3, 2). Numbers 36 apart share a
        // place.
        const int32_t place = def.id % 36;
        SceneObject& body = maker.CreateMonster(def, place % 9 - 4.0, place / 9 + 1.0);
        AiCreature& creature = *body.get<AiView>()->aiCreature;
        creature.hp.Reset(1'000'000);
        company.push_back(&creature);
        EXPECT_TRUE(creature.fsm) << def.templateName;
        // A skill that a record names but nobody can build would otherwise just be absent;
        // comparing the counts makes it a failure with the creature's name.
        EXPECT_EQ(creature.skills.size(), def.skillDefs.size()) << def.templateName;
        EXPECT_EQ(creature.passiveSkills.size(), def.passiveSkills.size()) << def.templateName;
        EXPECT_EQ(creature.skillsOnDeath.size(), def.skillsOnDeath.size()) << def.templateName;
        return creature;
    }
    // All at once, each with its skill of that number.
    void attack(int32_t index) {
        for (AiCreature* creature : company) {
            // Creatures that have died meanwhile or have fewer skills sit this turn out.
            if (!creature->active || index >= static_cast<int32_t>(creature->skills.size())) continue;
            creature->SelectSkill(index);
            creature->currentSkill->Start();
        }
        pass(3);
    }
    // In long frames, since there is much to try.
    void pass(float seconds) {
        constexpr float LONG = 0.06f;
        // Three seconds take about 50 frames this way.
        for (float passed = 0; passed < seconds; passed += LONG) frame(LONG);
    }

    void useAmulet(int32_t id, AiCreature& target) {
        hero.SetActiveSkill(
            GameRegister::Get<Korvath::Game::Config::ConfigRepository>()->MakeActiveSkillInstance(id, hero));
        hero.activeSkill->SetCharge(hero.activeSkill->def.requiredCharge);
        hero.target = &target;
        hero.activeSkill->Start();
    }
    static std::vector<SceneObject*> allShown(std::string_view name) {
        std::vector<SceneObject*> found;
        // Only active objects are visited, so what rests in a pool isn't found. The beginning of
        // the name is enough, which also finds copies whose names carry an ending.
        for (SceneObject* object = Runtime::Scene::firstActive(); object; object = Runtime::Scene::nextActive(*object))
            if (object->name().starts_with(name)) found.push_back(object);
        return found;
    }
    static SceneObject* shown(std::string_view name) {
        const auto found = allShown(name);
        return found.empty() ? nullptr : found.front();
    }

    Korvath::Scene::SceneObjects& objects = *GameRegister::Get<Korvath::Scene::SceneObjects>();
    ObjectPoolContainer& effects = poolsOf("Prefabs/Effects/Pools");
    // The pool container is stored with the scene's objects and used by the maker below. This
    // order of members must stay: objects, then missiles, then maker.
    ObjectPoolContainer& missiles = *(objects.objectPoolContainer = poolsOf("Prefabs/Missiles/Pools"));
    Korvath::Game::Scene::SceneObjectMaker maker{game, worldScene, levelParams, missiles};
    Korvath::Game::Local::LocalLevelRunner runner{
        Runtime::Scene::create("Container").add<Korvath::Scene::SceneObjectContainer>()};
    // Those who entered, for attack() to go through. It only points to them.
    std::vector<AiCreature*> company;
};

TEST_F(Fights, WorkWithEveryRecord) {
    const auto& creatures = GameRegister::Get<Korvath::Game::Config::ConfigRepository>()->GetCreatures();
    std::set<int32_t> chapters;
    for (const auto& [id, def] : creatures) chapters.insert(def->chapter);
    for (const int32_t chapter : chapters) {
        // Chapters are tried one after the other; those of the last one are dead by now and must
        // not be asked to attack again.
        company.clear();
        for (const auto& [id, def] : creatures)
            if (def->chapter == chapter &&
                Runtime::Resources::objectTemplate(CreatureMaker::BuildMonsterTemplatePath(*def)))
                enter(*def);
        frame();
        for (int32_t skill = 0; skill < 5; ++skill) attack(skill);
        // By index, because a dying creature may bring new ones: the size is read anew each time,
        // so these die too, and a list that grows does no harm.
        for (size_t i = 0; i < game.creatures.size(); ++i) game.creatures[i]->hp.ChangeTo(0, true);
        pass(2);
        for (const auto& entry : Runtime::Console::entries())
            if (entry.kind != Runtime::Console::Kind::Info)
                ADD_FAILURE() << "chapter " << chapter << ": " << entry.message;
        // Otherwise each later chapter would be blamed for these messages as well.
        Runtime::Console::clearEntries();
    }
}

TEST_F(Fights, ShowAllThatABossCanDo) {
    constexpr float LIFE = 25, LOOK = 0.05f;
    for (const auto& [id, def] : GameRegister::Get<Korvath::Game::Config::ConfigRepository>()->GetCreatures()) {
        if (!def->isBoss) continue;
        AiCreature& boss = enter(*def);
        std::set<std::string> unseen;
        // Kinds of skill, not single skills: two of the same kind count as one.
        for (const auto& skill : def->skillDefs) unseen.insert(skill->skillType);
        // Here the boss chooses for itself. The loop ends early once each kind was seen, or after
        // 25 seconds, and what is left in the set is reported.
        for (float passed = 0; passed < LIFE && !unseen.empty(); passed += LOOK) {
            frame(LOOK);
            if (boss.IsCurrentSkillActive()) unseen.erase(boss.currentSkill->Def().skillType);
        }
        for (const std::string& skill : unseen) ADD_FAILURE() << def->templateName << " never came to " << skill;
        // Clears the floor for the next boss, including whom this one has called.
        for (size_t i = 0; i < game.creatures.size(); ++i) game.creatures[i]->hp.ChangeTo(0, true);
        pass(2);
    }
}

TEST_F(Fights, DrawOnTheFloorWhereABreathBurns) {
    constexpr float EDGE = 0.25f;  // may burn beside what is drawn
    addWall({0, 1, -8}, {30, 2, 1}, "borders");
    std::set<std::string> breaths;
    for (const auto& [id, def] : GameRegister::Get<Korvath::Game::Config::ConfigRepository>()->GetCreatures()) {
        // The first breath of a creature is enough; those without one are passed over.
        const auto skill = std::ranges::find_if(
            def->skillDefs, [](const auto& one) { return one->skillType.ends_with("BreathSkill"); });
        if (skill == def->skillDefs.end()) continue;
        AiCreature& creature = enter(*def);
        creature.SelectSkill(static_cast<int32_t>(skill - def->skillDefs.begin()));
        creature.currentSkill->Start();
        // The set keeps its elements in place, so the reference stays valid while later breaths
        // are added. A breath that several creatures share is stored once.
        const std::string& breath = *breaths.insert((*skill)->missileDef->templateName).first;
        float warned = 0;
        // Waits at most 3 seconds for the fire and adds up the frames in which the aiming line was
        // visible before it.
        for (float passed = 0; passed < 3 && !shown(breath); passed += Runtime::Probe::FRAME) {
            if (shown("LaserAim")) warned += Runtime::Probe::FRAME;
            frame();
        }
        ASSERT_TRUE(shown(breath)) << def->templateName;
        EXPECT_GT(warned, 0.5f) << def->templateName;
        // Looks the breath up again in each frame and goes on until it is gone, so the drawing has
        // to fit while it moves or grows too.
        for (; const SceneObject* burning = shown(breath); frame()) {
            const Mark mark(*burning);
            ASSERT_GT(mark.lowest(), 0) << def->templateName;
            const auto& shape = *burning->get<Runtime::BoxCollider>();
            // The damage box is drawn in by the allowed edge on each side; a half width of 1 is
            // probed at -0.75, 0 and 0.75.
            const Vector3 half = shape.size * 0.5f - Vector3::ONE * EDGE;
            // Nine points, three by three, are carried from the box into the world, so a turned
            // breath is measured along its own axes.
            for (const float x : {-half.x, 0.0f, half.x})
                for (const float z : {-half.z, 0.0f, half.z})
                    ASSERT_TRUE(mark.covers(burning->toWorld().point(shape.center + Vector3{x, 0, z})))
                        << def->templateName << " at " << x << ", " << z;
        }
        creature.hp.ChangeTo(0, true);
        pass(2);
    }
    // At least three different ones, so that a renamed kind of skill can't empty this test
    // unnoticed.
    EXPECT_GE(breaths.size(), 3u);
}

TEST_F(Fights, SoundAsLongAsABreathBurns) {
    using Korvath::Model::Common::SoundGroupEx;
    int breaths = 0;
    for (const auto& [id, def] : GameRegister::Get<Korvath::Game::Config::ConfigRepository>()->GetCreatures())
        for (const auto& skill : def->skillDefs) {
            if (!skill->skillType.ends_with("BreathSkill")) continue;
            // The sound is played on its own here, without a fight; it must still be heard after
            // 1.5 seconds.
            const auto sound = Runtime::Audio::play(SoundGroupEx::GetSound(skill.get(), SoundKey::Attack));
            play(1.5f);
            EXPECT_TRUE(sound.playing()) << def->templateName;
            ++breaths;
        }
    EXPECT_GE(breaths, 3);
}

TEST_F(Fights, LeaveTimeToStepOutOfABreath) {
    addMonster(4, 5);
    for (const char* breath : {"DragonBreath", "FlowerBreath", "StumpBreath"}) {
        const int32_t before = hero.hp.value;
        auto* zone = maker.CreateZone(breath, {0, 0, -1});
        // Still harmless after 0.35 seconds, but burning after 0.45: the first check proves the
        // delay and the second that the zone strikes at all.
        play(0.35f);
        EXPECT_EQ(hero.hp.value, before) << breath;
        play(0.1f);
        EXPECT_LT(hero.hp.value, before) << breath;
        // Takes this breath off the hero and waits, so that the health read for the next one no
        // longer changes through it.
        zone->ReturnObject();
        play(1);
    }
}

TEST_F(Fights, LetACompanionShootAsMuchMoreOftenAsItIsFaster) {
    constexpr float FASTER = 1.6f;
    struct Companion {
        AiCreature* pet;
        bool shoots = false;
        int shots = 0;
    };
    AiCreature& foe = addMonster(0, 2);
    // Must outlast a minute of fire from each companion, or the shots would stop early.
    foe.hp.Reset(1'000'000'000);
    hero.target = &foe;
    std::vector<Companion> companions;
    for (const auto& [id, def] : GameRegister::Get<Korvath::Game::Config::ConfigRepository>()->GetCreatures()) {
        if (!def->aiType.ends_with("PetGuardian")) continue;
        for (const float speed : {1.0f, FASTER}) {
            // New parameters for each companion instead of changed ones: one that still holds the
            // earlier object keeps its speed.
            hero.petParams = std::make_shared<Korvath::Model::Agents::PetParams>();
            hero.petParams->attackSpeedBonus = speed;
            // The slow and the fast one of a kind are added in a row, so even places hold the slow
            // ones and the place after each holds its faster twin. The comparison below relies on
            // it.
            companions.push_back({maker.CreatePet(*def, 1, 0).get<AiView>()->aiCreature});
        }
    }
    for (float passed = 0; passed < 60; passed += Runtime::Probe::FRAME) {
        frame();
        for (Companion& each : companions) {
            const bool shot = each.pet->IsCurrentSkillActive();
            // Counts beginnings, not frames: seen in the frames no, yes, yes, no, yes, it makes
            // two shots. The exchange runs only while a shot is active, so the line below is
            // needed to note that it ended.
            each.shots += shot && !std::exchange(each.shoots, shot);
            each.shoots = shot;
        }
    }
    // Four kinds, each in two speeds.
    ASSERT_GE(companions.size(), 8u);
    for (size_t i = 0; i < companions.size(); i += 2)
        EXPECT_NEAR(static_cast<float>(companions[i + 1].shots) / static_cast<float>(companions[i].shots), FASTER, 0.1f)
            << companions[i].pet->def->templateName << ": " << companions[i].shots << " shots a minute";
}

// He couldn't know that it comes.
TEST_F(Fights, LetNoGroundBurnUnderTheHero) {
    constexpr float REACH = 0.65f;
    AiCreature& last = enter(*GameRegister::Get<Korvath::Game::Config::ConfigRepository>()->GetCreatureDef(1090));
    const auto& defs = last.def->skillDefs;
    // Finds the skill by what it lays, so the test doesn't depend on its place in the record.
    const auto laying = std::ranges::find_if(
        defs, [](const auto& def) { return Cfg::GetString(def->customParams, "prefabName", "") == "RoamingWisp"; });
    ASSERT_NE(laying, defs.end());
    last.target = &hero;
    // One tile lies right under the hero and two are 2 and 4 away from him. Ten rounds give a
    // choice by chance enough occasions to take the wrong one.
    runner.FreeTiles() = {{0, 0, 0}, {2, 0, 0}, {4, 0, 0}};
    for (int round = 0; round < 10; ++round) {
        last.SelectSkill(static_cast<int32_t>(laying - defs.begin()));
        last.currentSkill->Start();
        while (!shown("RoamingWisp")) frame();
        for (const SceneObject* fire : allShown("RoamingWisp"))
            EXPECT_GT(distance(fire->position().withY(0), heroObject.position()), REACH);
        // Without this the next round would find the old fires at once and check them again
        // instead of new ones.
        missiles.GetPool("RoamingWisp")->ReturnAll();
        last.currentSkill->Halt();
    }
}

TEST_F(Fights, DontMakeTheHeroCryWhomNothingHurts) {
    const auto sounds = [&] { return probe->record("sounds").toList().size(); };
    addMonster(4, 5);
    // The breath burns on him for two seconds without effect, and no sound at all may be added in
    // that time.
    hero.SetImmune(Creature::Immunity::Effect, true);
    maker.CreateZone("DragonBreath", {0, 0, -1});
    const size_t before = sounds();
    play(2);
    EXPECT_EQ(sounds(), before);
    // The counterpart: the same zone must make a sound as soon as he can be hurt, or the first
    // half would prove nothing.
    hero.SetImmune(Creature::Immunity::Effect, false);
    play(2);
    EXPECT_GT(sounds(), before) << "he would never cry";
}

// Else a danger ends for the eye where water begins.
TEST_F(Fights, DrawTheirMarksOverWaterToo) {
    const auto part = [](const char* name, const char* path = "") {
        SceneObject* object = &Runtime::copy(*Runtime::Resources::objectTemplate(name));
        // Goes down the path one child at a time. Empty pieces are skipped, so an empty path means
        // the whole object.
        for (const std::string_view child : Runtime::split(path, '/'))
            if (!child.empty()) object = object->child(child);
        return Mark(*object);
    };
    const float water = part("Prefabs/Map/Chapter1/Water").highest();
    const struct {
        const char *object, *path;
        // The height at which the mark is laid in the game, added to that of its own drawing; 0
        // where nothing is given.
        float laidAt = 0;
    } MARKS[] = {{"Prefabs/Missiles/SporeBlast", "Warning/Ground"}, {"Prefabs/Missiles/SporeBlast", "Warning/Disc"},
                 {"Prefabs/Missiles/LavaTrail", "Ground"},          {"Prefabs/Effects/FrozenSeal", "Ring", 0.1f},
                 {"Prefabs/Gui/Selection/SelectionRed", ""},        {"Prefabs/Hero/HeroMelee", "Ground"},
                 {"Prefabs/Hero/HeroMelee", "Effects/AttackRadius"}};
    for (const auto& [object, path, laidAt] : MARKS)
        EXPECT_GT(laidAt + part(object, path).highest(), water) << object << " " << path;
    // The hero's own ground has to lie above a warning disc too, or the disc would hide it.
    EXPECT_GT(part("Prefabs/Hero/HeroMelee", "Ground").highest(),
              part("Prefabs/Missiles/SporeBlast", "Warning/Disc").highest())
        << "he sees where he stands";
}

TEST_F(Fights, DrawACloudAsLongAsItStrikes) {
    AiCreature& foe = addMonster(0, 2);
    // It must survive the storm, since the bolts are counted by the damage they do to it.
    foe.hp.Reset(1'000'000);
    std::vector<bool> clouds;  // one for each bolt
    // Noted at the moment of the damage, because a cloud looked for after the frame could already
    // be gone.
    hero.OnDamage.add([&](const DamageInstance&) { clouds.push_back(shown("StormCloud")); });
    useAmulet(11200, foe);
    play(6);
    EXPECT_GE(clouds.size(), 5u);
    EXPECT_EQ(std::ranges::count(clouds, false), 0);
}

TEST_F(Fights, DrawASealAndShardsAsWideAsTheyFreeze) {
    constexpr float EDGE = 0.15f;
    useAmulet(11000, addMonster(0, 2));
    ASSERT_TRUE(shown("FrozenSeal"));
    // Measured around the target's place at (0, 2), before the two other monsters come in.
    const float reach = Mark(*shown("FrozenSeal")).reach({0, 0, 2}) + 0.35f;  // up to a monster's middle
    // One stands 0.15 inside and one 0.15 outside, on opposite sides of the middle: with a reach
    // of 3 they are 2.85 and 3.15 away from it.
    const AiCreature &within = addMonster(reach - EDGE, 2), &outside = addMonster(-reach - EDGE, 2);
    // Waits for the first shard, at most 3 seconds. By then the seal has done its work, and the
    // frost is checked in that same frame.
    for (float passed = 0; passed < 3 && !shown("IceShard"); passed += Runtime::Probe::FRAME) frame();
    EXPECT_TRUE(within.frozen);
    EXPECT_FALSE(outside.frozen);

    ASSERT_TRUE(shown("IceShard"));
    const auto& shard = *shown("IceShard")->get<DelayedDamageZone>();
    // The circle on the ground and the radius that strikes are set in different places, and here
    // they are held together.
    EXPECT_NEAR(Mark(*shard.preTriggeredGraphics->child("Ground")).reach(shard.object().position()), shard.radius,
                EDGE);
}

TEST_F(Fights, DrawMeteorsAsWideAsTheyBurn) {
    const auto& params =
        GameRegister::Get<Korvath::Game::Config::ConfigRepository>()->GetActiveSkillDef(11100)->customParams;
    // The cast throws if the record names a zone of another type, so the test fails instead of
    // reading a wrong object.
    const auto& meteor =
        dynamic_cast<DelayedDamageZone&>(*maker.CreateZone(Cfg::GetString(params, "meteorsPrefabName"), {}));
    const Mark ground(*meteor.preTriggeredGraphics->child("Ground"));
    // The zone was made at the origin, so the reach is taken from there.
    EXPECT_NEAR(ground.reach({}), Cfg::GetFloat(params, "radius"), 0.02f);
}

// The hero with each weapon of a kind in turn: those of all families, and his bare hands.
struct Armed : Fights {
    Armed() {
        // With 100 and no critical hits, each throw takes exactly 100 or a share of it that can be
        // read off.
        hero.heroParams->baseDamage = 100;
        hero.heroParams->critChance = 0;
    }

    template <class Weapon>
    void withEach(const std::function<void(Weapon&)>& use) {
        int tried = 0;
        for (const auto& [id, def] : repository.GetSkills()) {
            // The record's kind of skill must be the end of the class name, so only weapons of
            // this class are tried, not those of classes derived from it.
            if (!Runtime::typeName<Weapon>().ends_with(def->skillType)) continue;
            SCOPED_TRACE(def->name);
            // The maker's pointer is released here and owned by the hero from the next line on.
            // The reference given to the test is good until the next weapon replaces this one.
            auto* weapon = &dynamic_cast<Weapon&>(*repository.MakeSkillInstance(id, hero).release());
            hero.SetWeapon(std::unique_ptr<Drund::Skills::WeaponSkill>(weapon));
            // The view has to be set up again for each new weapon, after the weapon is in the
            // hero's hand.
            heroView.InitOnStart();
            use(*weapon);
            ++tried;
        }
        // One weapon alone would mean that the families are missing.
        EXPECT_GT(tried, 1);
    }
    // What one throw ahead takes from him within a second.
    int32_t throwAt(const AiCreature& foe, HeroWeaponSkill& weapon) {
        const int32_t before = foe.hp.value;
        // Straight ahead along z, whoever the target is; a second is enough for the way there and
        // back from a near wall.
        weapon.ShootMissile({0, 0, 1});
        play(1);
        return before - foe.hp.value;
    }

    const Korvath::Game::Config::ConfigRepository& repository =
        *GameRegister::Get<Korvath::Game::Config::ConfigRepository>();
};

TEST_F(Armed, HitsWhomHeSeesPastACorner) {
    constexpr float BESIDE = 0.06f;  // a knife strays 0.02 before it has passed the stone
    // The stone begins 0.06 to the right of the line of flight and lies between z 0.3 and 0.5,
    // well before the foe at 2.
    addWall({BESIDE + 0.5f, 1.5f, 0.4f}, {1, 3, 0.2f});
    const AiCreature& foe = addMonster(0, 2);
    withEach<HeroWeaponSkill>([&](auto& weapon) { EXPECT_EQ(throwAt(foe, weapon), 100); });
}

TEST_F(Armed, LosesStrengthAtWallsUnlessHisWeaponComesBack) {
    addWall({0, 1.5f, 2.5f}, {9, 3, 0.5f});
    // The foe stands behind the hero, so a throw ahead can only reach it after the wall has sent
    // it back.
    const AiCreature& foe = addMonster(0, -1);
    withEach<HeroWeaponSkill>([&](auto& weapon) {
        weapon.bounces = 1;
        // One bounce halves the 100, unless the weapon is of the kind that returns.
        EXPECT_EQ(throwAt(foe, weapon), weapon.Def().missileDef->returning ? 100 : 50);
    });
}

TEST_F(Armed, KnocksAtWallsAlone) {
    addWall({0, 1.5f, 2.5f}, {9, 3, 0.5f});
    addMonster(0, -2);
    const auto heard = [&](HeroWeaponSkill& weapon, Vector3 way) {
        return heardWhile([&] {
            // Sounds are collected as names in the order they were heard, each followed by a
            // space. A second is enough for the throw and what it meets.
            weapon.ShootMissile(way);
            play(1);
        });
    };
    withEach<HeroWeaponSkill>([&](auto& weapon) {
        // This way flies at the monster behind him, and a hit on flesh must not sound like stone.
        EXPECT_EQ(heard(weapon, {0, 0, -1}), "Throw ");
        EXPECT_EQ(heard(weapon, {0, 0, 1}), "Throw HitWall ");
        weapon.bounces = 1;
        EXPECT_EQ(heard(weapon, {0, 0, 1}), "Throw HitWall ") << "it bounces off";
    });
}

TEST_F(Armed, CatchesWhatComesBackAlsoFromItsFifthWall) {
    for (const float z : {-4.5f, 4.5f}) addWall({0, 1.5f, z}, {9, 3, 0.5f});
    withEach<HeroWeaponSkill>([&](auto& weapon) {
        // The others just end at the last wall, so there is nothing to catch.
        if (!weapon.Def().missileDef->returning) return;
        // Four bounces between two walls, and the fifth wall has to send it home.
        weapon.bounces = 4;
        weapon.ShootMissile({0, 0, 1});
        const auto& thrown = *Runtime::Scene::one<Client::Engine::MissileBehaviour>()->missile;
        // Ends when the missile is caught or after 300 frames. One that stays lost is then still
        // far from him and fails the check below.
        for (int i = 0; i < 300 && thrown.active; ++i) frame();
        EXPECT_LT(thrown.pos.Distance(hero.pos), 0.6);
    });
}

TEST_F(Armed, ThrowsFromTheDoorToTheFarthestCorner) {
    constexpr float DEEPEST = 11.6f, ASIDE = 4.32f;
    heroObject.setPosition({0, 0, -5.9f});
    // The foe stands at z 5.7, so the way from the hero is 12.4 long across the hall.
    AiCreature& foe = addMonster(ASIDE, DEEPEST - 5.9f);
    foe.hp.Reset(1'000'000);
    frame();
    withEach<HeroWeaponSkill>([&](auto&) {
        const int32_t before = foe.hp.value;
        // He throws by himself as long as he has a target. Taking it away stops him, so that no
        // new missile starts while the last ones land.
        hero.target = &foe;
        play(3);
        hero.target = nullptr;
        play(5.5f);  // what missed flies on
        EXPECT_LT(foe.hp.value, before);
    });
}

TEST_F(Armed, StrikesPastAStoneWhomHisBladeReaches) {
    // The scanner chooses the target in this test, and the test never sets one.
    heroObject.add<EnemyScanner>();
    addWall({0, 1.5f, 0.7f}, {2, 3, 0.2f});
    const AiCreature &behind = addMonster(0, 0), &seen = addMonster(0, -4.5);
    withEach<HeroMeleeSkill>([&](auto& weapon) {
        constexpr float GROWTH = 0.6f;
        // Half the growth out of reach: 0.3 too far at first, 0.3 within once the range has grown
        // by 0.6. Until then he has to prefer the one he sees, though it is farther away.
        viewOf(behind).object().setPosition({0, 0, weapon.Range() + behind.radius + GROWTH / 2});
        const int32_t before = behind.hp.value;
        play(1);
        EXPECT_EQ(hero.target, &seen);
        weapon.SetRange(weapon.Range() + GROWTH);
        play(1);
        EXPECT_EQ(hero.target, &behind);
        // Whom he chose must also be marked for the player.
        EXPECT_TRUE(viewOf(behind).object().child("SelectionCircle"));
        EXPECT_LT(behind.hp.value, before);
    });
}

TEST_F(Armed, StrikesWhoeverWearsTheCircle) {
    heroObject.add<EnemyScanner>();
    AiCreature* foes[] = {&addMonster(0, 1), &addMonster(0, -1.2)};
    for (AiCreature* foe : foes) foe->hp.Reset(1'000'000);
    withEach<HeroMeleeSkill>([&](auto& weapon) {
        // The nearer foe changes each four frames, so the choice often falls between the start of
        // a blow and its landing.
        for (int i = 0; i < 200; ++i) {
            for (const int k : {0, 1})  // now the one is nearer, now the other
                viewOf(*foes[k]).object().setPosition({0, 0, i / 4 % 2 == k ? 1.2f : -1});
            frame();
            // Only this stretch matters: the blow has begun but hasn't struck. Then the target and
            // the circle must be the same foe.
            if (!weapon.IsActive() || weapon.HasAttacked()) continue;
            ASSERT_TRUE(hero.target->behaviour->object().child("SelectionCircle")) << i;
        }
    });
}

TEST_F(Armed, LeapsAtWhomHeRunsStraightAt) {
    // The hero owns the leap from here on; the cast throws if that number belongs to another kind
    // of skill.
    hero.passiveSkills.emplace_back(&dynamic_cast<HeroLeapSkill&>(*repository.MakeSkillInstance(8901, hero).release()));
    AiCreature& foe = addMonster(0, 4.5);
    hero.target = &foe;
    withEach<HeroMeleeSkill>([&](auto& weapon) {
        heroObject.setPosition({0, 0, -5});
        frame();
        hero.navigation->SetDirection({0, 0, 1});
        // Runs until his blade would just reach the foe, or for at most 200 frames. Stopping there
        // must start the leap.
        for (int i = 0; i < 200 && hero.pos.Distance(foe.pos) > weapon.Range() + foe.radius; ++i) frame();
        hero.navigation->StopDirectedMovement();
        frame();
        EXPECT_TRUE(hero.passiveSkills.front()->IsActive());
        // Lets the leap end, so that the next weapon doesn't begin with one under way.
        play(2);
    });
}

TEST_F(Armed, LeapsAtWhomHeSeesAlsoBesideAFoeBehindAStone) {
    heroObject.add<EnemyScanner>();
    hero.passiveSkills.emplace_back(&dynamic_cast<HeroLeapSkill&>(*repository.MakeSkillInstance(8901, hero).release()));
    // The stone stands between x 0.6 and 0.8 and hides the foe at 1.5 when he passes it at z 0.
    addWall({0.7f, 1.5f, 0}, {0.2f, 3, 2});
    addMonster(1.5, 0);
    const AiCreature& seen = addMonster(0, 4.5);
    withEach<HeroMeleeSkill>([&](auto&) {
        heroObject.setPosition({0, 0, -5});
        frame();
        hero.navigation->SetDirection({0, 0, 1});
        // Stops him beside the stone, where the hidden foe is 1.5 away and the seen one 4.5. The
        // nearer one must not win.
        for (int i = 0; i < 200 && hero.pos.z < 0; ++i) frame();
        hero.navigation->StopDirectedMovement();
        play(0.2f);
        EXPECT_EQ(hero.target, &seen);
        // He stopped at about 0 and no longer runs, so only a leap can have brought him this far.
        EXPECT_GT(hero.pos.z, 0.5);
        play(2);
    });
}

// One of them, alone with the hero.
struct Duels : Fights {
    struct Attack {
        // Points into the repository, which keeps the record; the index is the skill's place in
        // it.
        const CreatureDef* def;
        int32_t index;
    };

    // Of everybody, also of who inherits it.
    static std::vector<Attack> attacksOf(std::string_view type) {
        std::vector<Attack> found;
        for (const auto& [id, def] : GameRegister::Get<Korvath::Game::Config::ConfigRepository>()->GetCreatures())
            for (size_t i = 0; i < def->skillDefs.size(); ++i)
                if (def->skillDefs[i]->skillType.ends_with(type)) found.push_back({def.get(), static_cast<int32_t>(i)});
        return found;
    }

    // Without a mind and what it does besides.
    AiCreature& begin(const Attack& attack) {
        // Ends the one before, which is the last in the list, so that there is a single attacker
        // again.
        if (!game.creatures.empty()) game.creatures.back()->hp.ChangeTo(0, true);
        heroObject.setPosition({});
        frame();
        AiCreature& creature = agentOf(maker.CreateMonster(*attack.def, 0, -4));
        // With neither a mind nor passive skills, what it does from here on is the selected attack
        // alone.
        creature.fsm.reset();
        creature.SetPassiveSkills({});
        play(0.3f);
        // The attack is already running when this returns, so callers measure from its first
        // moment.
        creature.SelectSkill(attack.index);
        viewOf(creature).StartCurrentSkill();
        return creature;
    }
    static AiCreature& agentOf(SceneObject& body) { return *body.get<AiView>()->aiCreature; }
};

TEST_F(Duels, ALineTellsWhereARowOfExplosionsWillComeAlsoBehindABlock) {
    constexpr float BLOCK = -2, BORDER = 6;
    // The block fills z -2.5 to -1.5, between the attacker at -4 and the hero at 0.
    addWall({0, 0, BLOCK}, {1, 3, 1});
    addWall({0, 0, BORDER + 0.5f}, {20, 3, 1}, "borders");
    const auto attacks = attacksOf("ExplosionsChainSkill");
    ASSERT_FALSE(attacks.empty());
    for (const Attack& attack : attacks) {
        SCOPED_TRACE(attack.def->templateName);
        AiCreature& creature = begin(attack);
        play(0.1f);
        heroObject.setPosition({3, 0, 0});  // he has seen it
        play(0.6f);
        const auto* line = Runtime::Scene::one<Runtime::Line>();
        ASSERT_TRUE(line);
        // A copy, because the line itself vanishes before the explosions it foretold.
        const std::vector<Vector3> way = line->points;
        float farthest = way[0].z;
        while (creature.IsCurrentSkillActive()) {
            frame();
            for (const SceneObject* blast : allShown("DeathExplosion")) {
                const Vector3 place = blast->position();
                EXPECT_FALSE(Runtime::Scene::one<Runtime::Line>());
                // The place along z gives the share of the way, and the line's x at that share is
                // what is expected. On a line from z -4 to 6 an explosion at 1 lies halfway.
                EXPECT_NEAR(place.x, mix(way[0], way[1], (place.z - way[0].z) / (way[1].z - way[0].z)).x, 0.1f);
                EXPECT_LT(place.z, way[1].z);
                farthest = std::max(farthest, place.z);
            }
            // The row must come without anything flying there, since a missile would stop at the
            // block.
            EXPECT_FALSE(Runtime::Scene::one<Client::Engine::MissileBehaviour>());
        }
        // At least one explosion came beyond the block.
        EXPECT_GT(farthest, BLOCK);

        // Killed while it still aims: a line left behind would warn of something that never comes.
        begin(attack).hp.ChangeTo(0, true);
        frame();
        EXPECT_FALSE(Runtime::Scene::one<Runtime::Line>()) << "it died before";
    }
}

TEST_F(Duels, ARowOfExplosionsReachesWhomItIsMeantFor) {
    constexpr float PLACE = -5.8f;
    for (const Attack& attack : attacksOf("ExplosionsChainSkill")) {
        AiCreature& creature = begin(attack);
        // The attack started by begin() aimed at the old places, so it is stopped, both are moved,
        // and it starts afresh below.
        creature.currentSkill->Halt();
        viewOf(creature).object().setPosition({0, 0, PLACE});
        const float farthest = attack.def->skillDefs[static_cast<size_t>(attack.index)]->range + hero.radius;
        // Just 0.02 inside the farthest point at which the record's range still touches his body.
        heroObject.setPosition({0, 0, PLACE + farthest - 0.02f});
        play(1);
        const int32_t before = hero.hp.value;
        viewOf(creature).StartCurrentSkill();
        play(2);
        EXPECT_LT(hero.hp.value, before) << attack.def->templateName;
    }
}

// Those who appear beside the hero and strike.
struct Blinks : Duels {
    static const SceneObject& modelOf(const AiCreature& creature) { return *viewOf(creature).object().child("Model"); }
    // In degrees, below 0 when it draws back.
    static float lean(const AiCreature& creature) {
        // A body bent forward looks down, so its forward direction has a negative y: -0.5 there
        // means 30 degrees.
        return -std::asin(modelOf(creature).child("Body")->forward().y) * Runtime::DEGREES;
    }
    // How far the body is ahead of its model, which itself stays with the creature.
    static float lunge(const AiCreature& creature) { return modelOf(creature).child("Body")->localPosition().z; }
    // 1 when it looks straight at him.
    float facesHero(const AiCreature& creature) const {
        const Vector3 way = heroObject.position() - viewOf(creature).object().position();
        // The dot product of two directions: 0.9 still allows about 26 degrees beside him.
        return dot(way.normalized(), modelOf(creature).forward());
    }
    static void expectUpright(const AiCreature& creature) {
        EXPECT_NEAR(lean(creature), 0, 0.1f);
        EXPECT_NEAR(lunge(creature), 0, 0.001f);
    }

    // Read once the base class is built, because its constructor loads the records.
    const std::vector<Attack> attacks = attacksOf("BlinkAndHitSkill");
};

TEST_F(Blinks, LungeAtTheHeroWhenTheirBlowsFall) {
    constexpr float STRIKING = 0.15f;
    ASSERT_FALSE(attacks.empty());
    for (const Attack& attack : attacks) {
        SCOPED_TRACE(attack.def->templateName);
        AiCreature& creature = begin(attack);
        const auto& stamps = creature.currentSkill->Def().attackTimeStamps;
        size_t blows = 0;
        // Counts only hits of this very skill. It is declared after the counter, so the connection
        // ends before what its handler refers to.
        const Runtime::Subscription counting = creature.OnDamage.connect(
            [&](const DamageInstance& hit) { blows += hit.sourceSkill == creature.currentSkill; });
        float drawnBack = 0, early = 0;
        for (float passed = 0; creature.IsCurrentSkillActive(); passed += Runtime::Probe::FRAME) {
            // He moves from 0 to 3 until the first stamp, the blink, so an attacker that keeps its
            // first direction would strike past him.
            if (passed < stamps[0]) heroObject.setPosition({3 * passed / stamps[0], 0, 0});  // he runs
            const size_t before = blows;
            frame();
            // The farthest it has drawn back since the last blow; it is set to 0 after each, so
            // the next blow needs a swing of its own.
            drawnBack = std::min(drawnBack, lean(creature));
            // Until 0.15 seconds before the first blow it must not lean forward, or the blink
            // would look like the strike.
            if (passed < stamps[1] - STRIKING) early = std::max(early, lean(creature));
            if (blows == before) continue;
            EXPECT_LT(drawnBack, -14) << "before blow " << blows;
            EXPECT_GT(lean(creature), 24) << "at blow " << blows;
            EXPECT_GT(lunge(creature), 0.22f) << "at blow " << blows;
            EXPECT_GT(facesHero(creature), 0.9f) << "at blow " << blows;
            drawnBack = 0;
        }
        // The first stamp is the blink and the others are blows.
        EXPECT_EQ(blows, stamps.size() - 1);
        EXPECT_LT(early, 1) << "with the blink";
        expectUpright(creature);
    }
}

// Whom they touch they hurt at once, and he couldn't have seen it coming.
TEST_F(Blinks, NeverLandOnTheHeroHoweverLargeTheyAre) {
    // Half the width of the collider's box, taken as a radius.
    const auto reach = [](const SceneObject& body) { return body.get<Runtime::Collider>()->bounds().size.x / 2; };
    for (const Attack& attack : attacks)
        for (int times = 0; times < 20; ++times) {
            AiCreature& creature = begin(attack);
            const SceneObject& body = viewOf(creature).object();
            // The loop below waits until it is at least 1 away from here, which is the blink. The
            // gap is measured in that frame, before it can take a step.
            const Vector3 before = body.position();
            while (distance(body.position(), before) < 1) frame();
            EXPECT_GT(distance(body.position(), heroObject.position()), reach(body) + reach(heroObject))
                << attack.def->templateName;
        }
}

TEST_F(Blinks, StandUprightAfterAnAttackThatWasCutShort) {
    for (const Attack& attack : attacks) {
        SCOPED_TRACE(attack.def->templateName);
        AiCreature& creature = begin(attack);
        // Up to the first blow, where it leans farthest. Cut short there, its body has the longest
        // way back, and 0.2 seconds must be enough for it.
        play(creature.currentSkill->Def().attackTimeStamps[1]);
        EXPECT_GT(lean(creature), 20);
        viewOf(creature).Stun();
        play(0.2f);
        expectUpright(creature);
    }
}

}  // namespace
