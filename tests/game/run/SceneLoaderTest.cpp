/*
 * Drives the scene loader frame by frame and checks when it reports what, then looks at the level
 * check by itself on a scene tree built by hand. The fixture counts frames: steps() moves the
 * probe and the counter together, while the callbacks from expect() and the OnLoadFinished handler
 * note the frame they came in. The tests compare these notes, so frames have to pass through
 * steps() and not by stepping the probe directly.
 */
#include "game/run/SceneLoader.h"

#include "../../gui/battle/StageTest.h"
#include "common/MobileLogger.h"
#include "data/Progress.h"
#include "game/run/ChapterPreloader.h"
#include "runtime/scene/Scene.h"
#include "scene/makers/CreatureData.h"

namespace {

struct SceneLoading : StageTest {
    SceneLoading() {
        loader.OnLoadFinished.add([this] { finished = frame; });
    }
    void steps(int count) {
        // The counter goes up after the step, so a callback raised within a step sees that step's
        // number; the first one runs as frame 1.
        for (const int last = frame + count; frame < last; ++frame) probe->step();
    }
    Korvath::Scene::SceneLoader::Callback expect(bool entered) {
        return [this, entered](bool ok) {
            EXPECT_EQ(ok, entered);
            answered.push_back(frame);
        };
    }

    Korvath::Scene::SceneLoader& loader = the<Korvath::Scene::SceneLoader>();
    int frame = 1, finished = 0;
    std::vector<int> answered;
};

TEST_F(SceneLoading, ShowsTheSceneOnceItHasSettled) {
    int started = 0;
    loader.OnGameStarted.add([&](bool) { started = frame; });
    loader.LoadScene(std::string_view("Chapter1"), expect(true));
    steps(60);
    EXPECT_GT(started, 0);
    EXPECT_EQ(answered, std::vector{started + 1});
    EXPECT_EQ(finished, started + 15);
}

TEST_F(SceneLoading, TellsOnceThatASceneIsNotThere) {
    loader.LoadScene(int16_t{99}, expect(false));
    loader.LoadScene(std::string_view("Nowhere"), expect(false));
    EXPECT_EQ(answered.size(), 2u);

    Korvath::Resources::SceneResource scene;
    scene.sceneName = "Nowhere";
    loader.LoadScene(scene, expect(false));
    EXPECT_EQ(answered.size(), 3u);
    // All the answers are in, yet the loader goes on for a while.
    EXPECT_TRUE(loader.IsLoading());
    context.playerObject->add<Korvath::Scene::OnSceneLoaded>();
    steps(200);
    // finished stays 0 if the event never comes. Counted from frame 1, 181 means that 180 whole
    // steps passed before it.
    EXPECT_EQ(finished, 181) << "nobody waits for ever behind the loading screen";
    EXPECT_EQ(answered.size(), 3u);
}

TEST_F(SceneLoading, PutsLevelsToSleepThatWereLeftAwake) {
    auto& root = Runtime::Scene::create("Root");
    const auto below = [](Runtime::SceneObject& parent, const char* name) -> Runtime::SceneObject& {
        auto& child = Runtime::Scene::create(name);
        child.setParent(&parent);
        return child;
    };
    auto& awake = below(root, "Level 1");
    auto& creatures = below(awake, "Creatures");
    constexpr int NIBBLER = 103;  // worth one coin
    for (int i = 0; i < 5; ++i) below(creatures, "Nibbler").add<Korvath::Game::Behaviours::CreatureData>().id = NIBBLER;
    below(creatures, "Stranger");
    below(below(root, "Level 2"), "Creatures");
    below(root, "Level 3").setActive(false);
    auto& other = below(root, "Gate");
    Korvath::Game::Local::ChapterPreloader::CheckLevels(root);

    EXPECT_FALSE(awake.activeSelf());
    EXPECT_TRUE(other.activeSelf());
    const auto bytes = Quorvane::Logging::MobileLogger::readAllLog();
    const std::string_view log = Runtime::asText(bytes);
    // Five creatures at one coin each make "Level 1: 5". The Stranger, which has no data, adds an
    // error but no coin.
    for (const char* line :
         {"WARNING: Level 1 object is active! Check the scene and disable it.",
          "ERROR: CreatureData component is missing on creature Stranger", "Level 1: 5", "Total: 5, Avg: 2, Max: 5"})
        EXPECT_NE(log.find(line), log.npos) << line;
    EXPECT_EQ(log.find("Level 3 object is active"), log.npos);
}

}  // namespace
