/*
 * Boots the whole game, loads a chapter and lets it play for a while with a live hero. The chapter
 * is only requested after the first second of the boot scene.
 */
#include "../../common/PlayTest.h"
#include "battle/Hero.h"
#include "battle/KorvathGame.h"
#include "battle/AiCreature.h"
#include "game/run/GameContext.h"
#include "game/run/SceneLoader.h"
#include "services/GameRegister.h"

namespace {

using namespace Korvath;

// The game as it is played, from its first scene on.
class RunTest : public PlayTest {
protected:
    RunTest() : PlayTest("boot", KORVATH_ASSETS) {}

    bool start(const char* chapter) {
        probe->run(1);
        // Empty until the loader answers, which tells a refusal from no answer yet. Both a refusal
        // and a timeout make the method return false.
        std::optional<bool> entered;
        GameRegister::Get<Scene::SceneLoader>()->LoadScene(std::string_view(chapter), [&](bool result) { entered = result; });
        probe->runUntil([&] { return entered.has_value(); });
        return entered == true;
    }
};

TEST_F(RunTest, AChapterStartsWithItsHeroInPlace) {
    ASSERT_TRUE(start("Chapter1"));
    probe->run(1);
    auto& context = *GameRegister::Get<Game::GameContext>();
    ASSERT_TRUE(context.playerHero);
    EXPECT_GT(context.playerHero->hp.GetValue(), 0);
    // Nothing is asserted in this loop. It prints health, creature count and positions each
    // second, so it helps to follow a run rather than to judge it.
    for (int i = 0; i < 20; ++i) {
        probe->run(1);
        fprintf(stderr, "hp %d creatures %d pos %s\n", context.playerHero->hp.GetValue(), context.currentGame->activeCreaturesCount(), context.playerHero->pos.ToString().c_str());
        for (auto* c : context.currentGame->GetCreatures()) fprintf(stderr, "  %s %s %s\n", c->GetName().c_str(), c->hp.ToString().c_str(), c->pos.ToString().c_str());
    }
}

}  // namespace
