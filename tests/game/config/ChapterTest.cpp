/*
 * Reads one chapter from JSON text and checks which stages, creatures and map pieces come out,
 * what a faulty record reports, and how enemy strength and floor size follow from the settings.
 * CHAPTER feeds the JsonChapter tests and the floor test, so an edit to it changes expected values
 * in several places. The ChapterParams tests use short curves of their own. The LevelPlace tests
 * need PlayTest because they create scene objects.
 */
#include <gtest/gtest.h>

#include "../../common/PlayTest.h"
#include "battle/AiCreature.h"
#include "battle/CreatureDef.h"
#include "data/JsonConfigLoader.h"
#include "data/Progress.h"
#include "game/config/ChapterDef.h"
#include "game/config/ChapterParams.h"
#include "game/config/JsonChapterHelper.h"
#include "game/run/LevelParams.h"
#include "game/run/SceneObjectContainer.h"
#include "runtime/physics/Collider.h"
#include "runtime/scene/Scene.h"

using namespace Korvath::Game::Config;
using namespace Korvath::Game::Config::Chapter;
using Korvath::Model::Agents::CreatureTag;
using Runtime::parseJson;

namespace {

// The text mixes forms on purpose of the cases below: a number as text ("2"), one map where a list
// could stand (meshes), tags as a text or a list, and boss stages as a list or a single number.
constexpr const char* CHAPTER = R"({"name":"Meadow","initialDamageBonusPc":0,"initialHpBonusPc":0,
    "initialCoinBonusPc":0,"hpGrowthPc":1,"coinGrowthPc":"2","xpGrowthPc":3,"height":12,
    "stageDefs":[{"stageType":"Start","fromStage":0,"toStage":0,"extraDamage":2,"levels":[]},
        {"stageType":"Default","fromStage":1,"toStage":5,"levels":[
            {"name":"A","creatures":[{"monsterId":7,"position":{"x":1.5,"y":2},"tags":"boss"},
                {"prefab":"Saw","position":{},"rotation":{"y":90},"tags":["fly","elite"],"hp":3}],
             "meshes":{"position":{},"descriptor":{"id":"Rock","type":"none"}},
             "walkableMeshes":[{"position":{},"descriptor":{"type":"water","width":2,"height":1,"matrix":"101"}},
                {"position":{},"descriptor":{"type":"obstacle","width":1,"height":1}}],
             "totalWaves":5},
            {"name":"B","height":14,"waves":[{"name":"W","creatures":[]}],"totalWaves":1,"waveCooldownSec":0}]}],
    "tutorialDefs":[{"RequiredHeroId":1},{"RequiredHeroId":2,"levels":[{"prefab":"LevelT"},{}]}],
    "bossDef":{"stageType":"Boss","levels":[],"extraDamage":[1.5],"extraHp":[2,3],"stages":[1,5,6]},
    "lastBossDef":{"stageType":"Boss","levels":[],"extraDamage":[],"extraHp":[],"stages":9}})";

// The chapter above with one key changed or, for an empty value, taken out.
std::string failure(const std::string& from, const std::string& to) {
    std::string text = CHAPTER;
    // Only the first match is replaced. A text that CHAPTER doesn't contain makes replace() throw
    // outside the try block, so a stale case fails the test instead of passing unnoticed.
    text.replace(text.find(from), from.size(), to);
    try {
        JsonChapterHelper::MakeChapterDef(parseJson(text));
        return "none";
    } catch (const Runtime::Error& error) {
        return error.message();
    }
}

}  // namespace

TEST(JsonChapter, FindsTheStagesOfARun) {
    const auto def = JsonChapterHelper::MakeChapterDef(parseJson(CHAPTER));
    EXPECT_EQ(def->GetChapterStagesDef(5), &def->stageDefs[1]) << "regular stages come before those of a boss";
    // Stage 6 is listed only by the first boss and 9 only by the last one; 7 is listed nowhere.
    EXPECT_EQ(def->GetChapterStagesDef(6), &*def->bossDef);
    EXPECT_EQ(def->GetChapterStagesDef(9), &*def->lastBossDef);
    EXPECT_FALSE(def->StageExists(7));
    EXPECT_EQ(def->bossDef->GetExtraParams(1), std::pair(1.5f, 2.0f));
    // extraHp does have a second entry, 3, but it isn't used alone: both factors fall back to 1.
    EXPECT_EQ(def->bossDef->GetExtraParams(2), std::pair(1.0f, 1.0f)) << "one of the lists is too short";
    EXPECT_EQ(def->stageDefs[0].GetExtraParams(0), std::pair(2.0f, 1.0f));
    // CHAPTER has no key for damage growth, and reading it still succeeds with this value.
    EXPECT_EQ(def->DamageGrowthPc(), 32);

    EXPECT_EQ(def->GetTutorialDef(2)->Levels().size(), 3u) << "the hero's own level stands in front";
    // No definition names hero 3, so the first tutorial answers for it.
    EXPECT_EQ(def->GetTutorialDef(3), &def->tutorialDefs[0]);
    EXPECT_TRUE(def->GetTutorialDef(1)->IsMatchType(StageType::Tutorial));
}

TEST(JsonChapter, ReadsWhoAndWhatStandsInALevel) {
    const auto def = JsonChapterHelper::MakeChapterDef(parseJson(CHAPTER));
    std::vector<CreatureInfo> creatures;
    std::vector<MeshInfo> pieces;
    const auto& level = *def->stageDefs[1].Levels()[0];
    level.IterateCreatures([&](const CreatureInfo& creature) { creatures.push_back(creature); });
    level.IterateMeshes([&](const MeshInfo& piece) { pieces.push_back(piece); });
    // Both kinds go into one vector, so Rock from the meshes comes first and the walkable pieces
    // follow.
    level.IterateWalkableMeshes([&](const MeshInfo& piece) { pieces.push_back(piece); });
    ASSERT_EQ(creatures.size(), 2u);
    EXPECT_EQ(creatures[0].tags, CreatureTag::boss);
    // An empty position gives 0, 0 and a missing monsterId gives -1. The record's "hp" of 3
    // doesn't show up as hpDifficulty.
    EXPECT_EQ(creatures[1].ToString(),
              "position=X=0, Y=0 monsterId=-1 rotation=(0, 90, 0) tags=fly, elite prefab=Saw hpDifficulty=0");
    ASSERT_EQ(pieces.size(), 3u);
    EXPECT_EQ(pieces[0].descriptor.ToString(), "id=Rock type=0 width=0 height=0 matrix=0");
    // "101" is read as binary, hence 5. The obstacle after it gives no matrix and gets the 31 low
    // bits set.
    EXPECT_EQ(pieces[1].descriptor.matrix, 5);
    EXPECT_EQ(pieces[2].descriptor.matrix, 0x7FFFFFFF);

    const auto& json = dynamic_cast<const Json::JsonChapterStageLevel&>(level);
    EXPECT_EQ(json.TotalWaves, 1) << "without waves their number isn't read";
    EXPECT_EQ(json.WaveCooldownSec, 15);
}

TEST(JsonChapter, AnErrorNamesTheKey) {
    // A missing key is reported by its bare name, a bad value by the key and the reason.
    // totalWaves is taken from level B, since level A has no waves and its number isn't read. A
    // regular stage needs a whole extraDamage, while the boss list above holds 1.5.
    const std::pair<std::pair<const char*, const char*>, const char*> cases[] = {
        {{R"("hpGrowthPc":1,)", ""}, "hpGrowthPc"},
        {{R"("position":{"x":1.5,"y":2},)", ""}, "position"},
        {{R"(,"totalWaves":1,)", ","}, "totalWaves"},
        {{R"("extraDamage":2)", R"("extraDamage":1.5)"},
         "\"extraDamage\": Expected a whole number of 32 bits, found 1.5."},
        {{R"("101")", R"("102")"}, "\"matrix\": Expected at most 32 binary digits, found 102."},
        {{R"("Start")", R"("start")"}, "\"stageType\": \"start\" is no name of StageType."}};
    for (const auto& [change, message] : cases) EXPECT_EQ(failure(change.first, change.second), message);
}

TEST(ChapterParams, GrowsFromLevelToLevel) {
    const JsonConfigLoader loader;
    const auto value = [&](const char* text, int32_t progress) {
        return ChapterParams::ParseRec("enemyHp", loader, text).GetValue(progress);
    };
    constexpr const char* CURVE = R"({"initial":0,"growth":5,"growthLevels":"3,6,9"})";
    // Growth is added once for each level reached: at 8 the levels 3 and 6 count, so 0 + 2 * 5 =
    // 10. Past the last level the value stays at 15.
    for (const auto& [progress, expected] : {std::pair{2, 0}, {3, 5}, {8, 10}, {9, 15}, {100, 15}})
        EXPECT_EQ(value(CURVE, progress), expected) << progress;
    // Counting stops at the first level not yet reached. 6 is above 4, so the 3 behind it no
    // longer counts.
    EXPECT_EQ(value(R"({"initial":0,"growth":5,"growthLevels":"6,3"})", 4), 0);
    EXPECT_EQ(value("", 4), 0);
    EXPECT_THROW(value("[]", 0), Runtime::Error);
    // The whole list has to be readable, even at progress 0 where no level is reached.
    EXPECT_THROW(value(R"({"initial":0,"growth":5,"growthLevels":"3,x"})", 0), Runtime::FormatError);
}

TEST(ChapterParams, HealthAndDamageFollowACurveEach) {
    Korvath::Resources::SceneResource scene;
    scene.enemyHpSettings = std::string(R"({"initial":110,"growth":50,"growthLevels":"3,6"})");
    scene.enemyDamageSettings = std::string(R"({"initial":60,"growth":20,"growthLevels":"6"})");
    Korvath::Resources::SandboxSettingsResource gentler;
    gentler.enemyInitialHpDelta = -10;
    gentler.enemyInitialDamageDelta = -30;
    auto params = ChapterParams::FromSceneResource(scene);
    params.ApplySettings(&gentler);

    Korvath::Model::Agents::CreatureDef def;
    def.baseHpLevel = 1;
    // The deltas are added to the initial values: 110 - 10 = 100% more health and 60 - 30 = 30%
    // more damage. At stage 3 health is at 150%, so the factor is 2.5; at stage 6 damage is at 30
    // + 20 = 50%, so 1.5. A creature made without a level is the measure for health.
    for (const auto& [stage, hp, damage] :
         {std::tuple(0, 2.0f, 1.3f), std::tuple(3, 2.5f, 1.3f), std::tuple(6, 3.0f, 1.5f)}) {
        const auto level = Korvath::Game::Local::LevelParams::FromProgress(stage, params);
        const Drund::Agents::AiCreature plain(1, def, nullptr), grown(2, def, &level);
        EXPECT_NEAR(grown.hp.GetMaxValue(), hp * plain.hp.GetMaxValue(), 1) << stage;
        EXPECT_FLOAT_EQ(grown.combatParams.damageModifier, damage) << stage;
    }
}

class LevelPlace : public PlayTest {};

TEST_F(LevelPlace, DeeperLevelsGetMoreFloor) {
    const auto def = JsonChapterHelper::MakeChapterDef(parseJson(CHAPTER));
    auto& floor = Runtime::Scene::create("floor").add<Runtime::BoxCollider>();
    floor.center = {1, 2, 3};
    floor.size = {10, 1, 5};
    const auto& range = def->stageDefs[1];
    range.Levels()[0]->ResizeWalkArea(*def, range, floor);
    // Level A has no height of its own and takes the chapter's 12; level B brings 14. With the
    // centre at -6 the floor spans z from 0 to -12, while x and y stay as they were.
    EXPECT_EQ(floor.size, (Runtime::Vector3{10, 1, 12}));
    EXPECT_EQ(floor.center, (Runtime::Vector3{1, 2, -6}));
    range.Levels()[1]->ResizeWalkArea(*def, range, floor);
    EXPECT_EQ(floor.size.z, 14);
}
TEST_F(LevelPlace, CellsAreALittleWiderThanAUnit) {
    auto& origin = Runtime::Scene::create("origin");
    origin.setPosition({10, 0, 20});
    auto& container = Runtime::Scene::create("container").add<Korvath::Scene::SceneObjectContainer>();
    container.gridOrigin = origin;
    const Runtime::Vector3 place = RelativeVector2Extensions::ToVector3({1, 1}, container);
    // One cell is 1.08 units wide. Rows run towards smaller z: 20 - 1.08 = 18.92.
    EXPECT_FLOAT_EQ(place.x, 11.08f);
    EXPECT_FLOAT_EQ(place.z, 18.92f);
    EXPECT_EQ(RelativeVector2Extensions::ToRelativeVector2({11.09f, 0, 18}, container).ToString(), "X=1, Y=1.84");
}
