
/*
 * Loads the shipped chapters and checks them three ways: how their stages are laid out, how many
 * coins a run yields, and whether a hero can walk their levels. The fixture resolves the config
 * into a repository and pairs the scenes that have a positive chapter number with their
 * definitions. Tests reach the data through eachChapter and, inside it, eachLevel, which set
 * `place` before they hand over a chapter or level. The walking test builds a real floor with
 * obstacles for one level, asks the navigation for ways, and clears the scene before the next
 * level.
 */
#include "../../data/DesignCheck.h"
#include "battle/CreatureDef.h"
#include "data/Progress.h"
#include "game/config/ChaptersConfig.h"
#include "game/config/ConfigRepository.h"
#include "game/config/JsonChapterHelper.h"
#include "game/config/JsonConfigResolver.h"
#include "runtime/base/Console.h"
#include "runtime/physics/Collider.h"
#include "runtime/physics/Navigation.h"
#include "runtime/scene/Resources.h"
#include "runtime/scene/Scene.h"
#include "runtime/scene/SceneObject.h"

using namespace Korvath::Game::Config;
using namespace Korvath::Game::Config::Chapter;
using Json::JsonChapterDef;
using Json::JsonChapterStageLevel;
using Korvath::Model::Agents::CreatureDef;
using Runtime::format;
using Runtime::SceneObject;
using Runtime::Vector3;

// The shipped chapters: their stages have no gap, their levels can be walked, and they carry what a run needs.
namespace {

// Distance between the centres of neighbouring cells; nine columns span 8 * 1.08 = 8.64, from x =
// -4.32 to 4.32.
constexpr float CELL = 1.08f;
constexpr Vector3 GRID_ORIGIN{-4.32f, 0, -0.6f};
// The outermost cells end at 4.32 + 0.54 = 4.86, so the floor, which ends at 5, reaches a little
// past them on both sides.
constexpr float WIDTH = 10;

// Rows run towards negative z: cell (4, 10) lies at x = -4.32 + 4.32 = 0 and z = -0.6 - 10.8 =
// -11.4.
Vector3 placeOf(RelativeVector2 cell) { return GRID_ORIGIN + Vector3{cell.x * CELL, 0, -cell.y * CELL}; }

class DesignedLevels : public DesignData {
protected:
    DesignedLevels() {
        JsonConfigResolver::ProcessAll(repository);
        // The pairs keep the address of the scene record, so SceneResources must not change while
        // the fixture lives.
        for (const auto& scene : data->SceneResources)
            if (scene.chapterNumber > 0)
                chapters.emplace_back(&scene, JsonChapterHelper::LoadChapterDef(scene.sceneName));
    }

    template <class Visit>
    void eachChapter(Visit visit) {
        for (const auto& [scene, def] : chapters) {
            place = scene->sceneName;
            visit(*scene, *def);
        }
    }
    // Every level once, with its range.
    template <class Visit>
    void eachLevel(const JsonChapterDef& chapter, Visit visit) {
        // Takes the base type, so that ordinary ranges and both bosses go through the same code.
        const auto visitRange = [&](const Json::JsonBaseChapterStagesDef& range) {
            for (const auto& level : range.Levels()) {
                // A cast to a reference throws on a level of another type, so such a level fails
                // the test and isn't passed over.
                const auto& json = dynamic_cast<const JsonChapterStageLevel&>(*level);
                place = chapter.name + ", " + json.name;
                visit(range, json);
            }
        };
        for (const auto& range : chapter.stageDefs) visitRange(range);
        // A boss that isn't there is skipped here; the test of the stages reports it.
        for (const auto* boss : {&chapter.bossDef, &chapter.lastBossDef})
            if (*boss) visitRange(**boss);
    }

    // Null for an id without a creature, which is also how callers pass over placed figures that
    // aren't creatures. The repository keeps ownership.
    const CreatureDef* creature(const CreatureInfo& info) const {
        const auto* found = repository.GetCreatures().get(info.monsterId);
        return found ? found->get() : nullptr;
    }
    // Everybody who comes in a level, with its waves.
    std::vector<const CreatureDef*> company(const JsonChapterStageLevel& level) const {
        // A creature that comes twice is listed twice, since its coins count per head.
        std::vector<const CreatureDef*> all;
        const auto add = [&](const std::vector<CreatureInfo>& infos) {
            for (const auto& info : infos)
                if (const CreatureDef* def = creature(info)) all.push_back(def);
        };
        add(level.creatures);
        for (const auto& wave : level.waves) add(wave.creatures);
        return all;
    }
    // The mean over the levels of a range, as a stage is played on one of them: levels with 10, 20
    // and 30 coins give 20. A range without levels gives 0 / 0, and that NaN makes the comparison
    // in the experience test fail.
    double coins(const IChapterStagesDef& range) const {
        double sum = 0;
        for (const auto& level : range.Levels())
            for (const auto* def : company(dynamic_cast<const JsonChapterStageLevel&>(*level))) sum += def->coins;
        return sum / static_cast<double>(range.Levels().size());
    }

    void walk(const JsonChapterDef& chapter, const JsonChapterStageLevel& level);

    ConfigRepository repository;
    std::vector<std::pair<const Korvath::Resources::SceneResource*, std::shared_ptr<const JsonChapterDef>>> chapters;
};

// From the hero's place a way leads to the exit, to whoever walks and to every free cell.
void DesignedLevels::walk(const JsonChapterDef& chapter, const JsonChapterStageLevel& level) {
    // A level's own height goes before the chapter's; 0 or less means that it has none.
    const auto height = static_cast<float>(level.height > 0 ? level.height : chapter.height);
    SceneObject& surface = Runtime::Scene::create("Level");
    auto& floor = surface.add<Runtime::BoxCollider>();
    floor.size = {WIDTH, 1, height};
    // Half a unit down puts the top of the floor at y = 0, the height at which ways are asked for.
    // It stretches from z = 0 to -height.
    floor.center = {0, -0.5f, -height / 2};
    floor.walking = Runtime::Walking::Ground;
    // Holds the exact positions of the pieces. A piece at (2, 3) takes that cell out of the search
    // below, while one at (2.5, 3) takes out none.
    std::set<std::pair<float, float>> taken;
    for (const auto& piece : level.meshes) {
        const auto& record = repository.GetItemTemplate(chapter.name, piece.descriptor.id);
        expect(record.sceneTemplate, "there is no template for " + piece.descriptor.id);
        if (!record.sceneTemplate) continue;
        SceneObject& copy = Runtime::copy(*record.sceneTemplate, {.parent = &surface});
        copy.setPosition(placeOf(piece.position));
        copy.setAngles(piece.rotation);
        taken.emplace(piece.position.x, piece.position.y);
    }
    // Comes after the pieces are placed under the surface, so that they are there as obstacles
    // when the ways are worked out.
    Runtime::Navigation::build(surface);
    // The hero starts 0.8 from the far end and the exit lies 0.8 from the near one: at height 13
    // he goes from z = -12.2 to -0.8.
    const Vector3 hero{0, 0, 0.8f - height};
    const auto expectWay = [&](Vector3 to, const std::string& who) {
        expect(Runtime::Navigation::path(hero, to).complete, "no way leads to " + who);
    };
    expectWay({0, 0, -0.8f}, "the exit");
    // Flying creatures need no way, and figures without a creature record are passed over. Those
    // who come in waves aren't looked at here.
    for (const auto& info : level.creatures)
        if (const auto* def = creature(info); def && !def->flying) expectWay(placeOf(info.position), def->templateName);
    // Low levels get 11 rows, and higher ones grow with their height: 13 gives 11 as well, 20
    // gives 18.
    const int rows = height < 13 ? 11 : static_cast<int>(height) - 2;
    for (int y = 0; y < rows; ++y)
        for (int x = 0; x < 9; ++x)
            if (const RelativeVector2 cell{static_cast<float>(x), static_cast<float>(y)};
                !taken.contains({cell.x, cell.y}))
                expectWay(placeOf(cell), format("the cell {0}, {1}", x, y));
    // Without this the pieces of one level would still stand in the next. References into the
    // scene are dead from here on.
    Runtime::Scene::destroyAll();
}

}  // namespace

TEST_F(DesignedLevels, AChapterRunsFromItsStartToItsBoss) {
    eachChapter([&](const auto& scene, const JsonChapterDef& def) {
        expect(def.name == scene.sceneName, "a chapter has one name everywhere");
        // Both ends count: a scene with 20 stages needs stages 0 to 20, and the line after the
        // loop makes sure that 21 isn't there.
        for (int stage = 0; stage <= scene.stages; ++stage)
            expect(def.StageExists(stage), format("a gap at stage {0} would end the chapter as won", stage));
        expect(!def.StageExists(scene.stages + 1), "it has more stages than its sheet");
        // False for a stage without a range, so a gap counts as a failed check and nothing null is
        // read.
        const auto isOf = [&](StageType type, int stage) {
            const auto* range = def.GetChapterStagesDef(stage);
            return range && range->IsMatchType(type);
        };
        expect(isOf(StageType::Start, 0), "stage 0 must be its start");
        // Leaves this chapter alone, because what follows reads both bosses; the other chapters
        // are still checked.
        if (!def.bossDef || !def.lastBossDef) return expect(false, "it needs two bosses, the second at its last stage");
        // Compares addresses: the lookup must hand out this very range, not one that looks like
        // it.
        expect(def.GetChapterStagesDef(scene.stages) == &*def.lastBossDef, "its last stage needs its second boss");
        // The last stage joins a copy of the first boss's stages. With a boss at 10 and 20 stages
        // in all, 10 and 20 need a boss, 9 and 19 a rest.
        std::vector<int32_t> bossStages = def.bossDef->stages;
        bossStages.push_back(scene.stages);
        for (const int32_t stage : bossStages) {
            expect(isOf(StageType::Boss, stage), format("no boss at stage {0}", stage));
            expect(isOf(StageType::Event, stage - 1), format("no rest before stage {0}", stage));
        }
        size_t regular = 0, inWaves = 0, onTheClock = 0;
        for (const auto& range : def.stageDefs) {
            if (!range.IsMatchType(StageType::Default)) continue;
            regular += range.levels.size();
            // Both ends belong to the range, so stages 1 to 4 need at least 4 levels.
            const auto stages = static_cast<size_t>(range.toStage - range.fromStage + 1);
            expect(range.levels.size() >= stages, "a run would meet a level twice");
        }
        // A run leaves a range at its end alone, whatever lies in between.
        for (int stage = 1; stage <= scene.stages; ++stage) {
            const auto covers = [&](const auto& range) { return range.StageExists(stage); };
            // Adds the two bosses as 0 or 1 to the number of ranges found. None at all is let
            // through, as gaps were reported above.
            expect(std::ranges::count_if(def.stageDefs, covers) + covers(*def.bossDef) + covers(*def.lastBossDef) <= 1,
                   format("stage {0} belongs to several ranges", stage));
        }
        eachLevel(def, [&](const auto& range, const JsonChapterStageLevel& level) {
            const auto isAngel = [](const auto& placed) {
                return placed.templateName == "Prefabs/Creatures/Npc/Angel";
            };
            // The count is compared with a truth value: exactly one angel in an event range, none
            // in the others.
            expect(std::ranges::count_if(level.creatures, isAngel) == range.IsMatchType(StageType::Event),
                   "an angel stands in each rest alone");
            inWaves += !level.waves.empty();
            onTheClock += !level.waves.empty() && level.WaveCooldownSec > 0;
            expect(level.waves.empty() || static_cast<int>(level.waves.size()) >= level.TotalWaves,
                   "it has too few waves");
        });
        // eachLevel has left the name of the last level here, but the totals belong to the
        // chapter.
        place = def.name;
        expect(regular >= 12, "it has fewer than 12 levels");
        // With 12 regular levels, 3 in waves are enough, and then 1 or 2 of them may be on the
        // clock.
        expect(inWaves * 4 >= regular && onTheClock > 0 && onTheClock < inWaves,
               "a quarter must come in waves, some of them on the clock, but not all");
    });
    // With no chapters the loop above would check nothing and pass.
    EXPECT_FALSE(chapters.empty());
}

TEST_F(DesignedLevels, ARunCarriesItsExperience) {
    const double perStage = 20;
    eachChapter([&](const auto& scene, const JsonChapterDef& def) {
        double sum = 0;
        for (int stage = 0; stage <= scene.stages; ++stage)
            if (const auto* range = def.GetChapterStagesDef(stage)) sum += coins(*range);
        // Off by less than 3 percent is allowed: 20 stages should carry 400 coins, so 390 passes
        // and 385 doesn't. Stage 0 adds to the sum but not to the target.
        expect(std::abs(sum / (perStage * scene.stages) - 1) < 0.03, format("a run carries {0} coins", sum));
    });
}

TEST_F(DesignedLevels, EveryLevelCanBeWalked) {
    eachChapter([&](const auto&, const JsonChapterDef& def) {
        eachLevel(def, [&](const auto&, const JsonChapterStageLevel& level) {
            for (const auto& info : level.creatures) {
                // A positive id names a creature record; otherwise the entry is placed by its
                // template name. Unknown ids must be reported here, since walk passes over them
                // silently.
                if (info.monsterId > 0)
                    expect(creature(info), format("there is no creature {0}", info.monsterId));
                else
                    expect(Runtime::Resources::objectTemplate(info.templateName),
                           "there is no template " + info.templateName);
            }
            walk(def, level);
        });
    });
}
