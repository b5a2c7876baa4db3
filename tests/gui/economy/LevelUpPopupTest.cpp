/*
 * Gives the player exactly the experience that level 1 asks for and follows the result from the
 * profile's counters to the window that announces it, until that window is closed.
 */
#include "../../common/PlayTest.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "data/UserProfile.h"
#include "features/run/UserProgressController.h"
#include "services/GameRegister.h"

namespace {

using namespace Korvath;

class LevelUp : public PlayTest {
protected:
    LevelUp() : PlayTest("boot", KORVATH_ASSETS) { probe->run(1); }
};

TEST_F(LevelUp, ShowsWhatTheNewLevelBrought) {
    const auto& profile = *GameRegister::Get<Model::UserProfile>();
    const auto& first = *GameRegister::Get<Resources::ResourceManager>()->GetExpResource(1);
    ASSERT_FALSE(first.awards.empty());
    const int32_t credits = profile.GetCredits();
    GameRegister::Get<Network::Controllers::UserProgressController>()->InitExpAndLevel(first.experience, false, false,
                                                                                       false);
    EXPECT_EQ(profile.GetLevel(), 2);
    // Only a lower bound, so awards without credits pass as well.
    EXPECT_GE(profile.GetCredits(), credits);
    probe->run(0.1f);
    // This tap comes 0.1 seconds after the window was due and its result is ignored; the hint for
    // closing must still appear afterwards.
    probe->tap("Dialogs/LevelUp/Dim");
    ASSERT_TRUE(probe->runUntil([&] { return probe->visible("Dialogs/LevelUp/Panel/TapToClose"); }));
    EXPECT_EQ(probe->read("Dialogs/LevelUp/Panel/Star/Level", "Runtime.Text.text").toText(), "2");
    probe->run(1);
    EXPECT_TRUE(probe->tap("Dialogs/LevelUp/Panel/TapToClose"));
    probe->run(1);
    EXPECT_FALSE(probe->visible("Dialogs/LevelUp/Panel"));
}

}  // namespace
