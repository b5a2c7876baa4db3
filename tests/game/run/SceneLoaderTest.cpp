#include "game/run/SceneLoader.h"

#include "../../gui/battle/StageTest.h"
#include "data/Progress.h"

namespace {

struct SceneLoading : StageTest {
    SceneLoading() {
        loader.OnLoadFinished.add([this] { finished = frame; });
    }
    void steps(int count) {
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
    EXPECT_TRUE(loader.IsLoading());
    context.playerObject->add<Korvath::Scene::OnSceneLoaded>();
    steps(200);
    EXPECT_EQ(finished, 181) << "nobody waits for ever behind the loading screen";
    EXPECT_EQ(answered.size(), 3u);
}

}  // namespace
