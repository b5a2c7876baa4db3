#include "StageTest.h"
#include "features/run/Boosters.h"
#include "gui/battle/NewAbilityWindow.h"
#include "gui/battle/SceneMenu.h"
#include "gui/framework/AppMenu.h"
#include "gui/menu/GuiInstructorController.h"

namespace {

constexpr const char *WATCH = "Screens/Roulette/Panel/Again/Watch", *PAY = "Screens/Roulette/Panel/Again/Pay";

struct Roulette : StageTest {
    Roulette() { the<Korvath::GUI::Helpers::GuiInstructorController>().FinishTutorial(); }
    Korvath::GUI::Ability::NewAbilityWindow& window() {
        return *the<Korvath::GUI::AppMenu>().sceneMenu()->newAbilityWindow;
    }
    void open() {
        window().Show(-1, {}, {});
        ASSERT_TRUE(probe->runUntil([&] { return !window().IsSpinning(); }));
        probe->run(0.5f);
    }
    void pick() {
        for (int i = 1; i <= 7 && window().object().active(); ++i) {
            probe->tap("Screens/Roulette/Panel/Strip/Cells/" + std::to_string(i));
            probe->run(1);
        }
        ASSERT_FALSE(window().object().active());
    }
    // How often the strip can be turned by this button.
    int spins(const char* button) {
        int count = 0;
        for (; probe->visible(button) && count < 9; ++count) {
            EXPECT_TRUE(probe->tap(button));
            EXPECT_TRUE(probe->runUntil([&] { return window().IsSpinning(); }));
            EXPECT_FALSE(probe->visible(button));
            EXPECT_TRUE(probe->runUntil([&] { return !window().IsSpinning(); }));
            probe->run(0.5f);
        }
        return count;
    }
};

TEST_F(Roulette, SpinsAgainForVideosAsOftenAsTheServerAllows) {
    open();
    EXPECT_TRUE(probe->visible(PAY));
    EXPECT_EQ(spins(WATCH), 3);
    EXPECT_TRUE(probe->visible(PAY)) << "credits have a count of their own";
    pick();
    the<Korvath::Services::Boosters::BoosterService>().SetActiveBoosters({"DISABLE_ADS"});
    open();
    EXPECT_EQ(spins(WATCH), 2) << "who has premium watches nothing";
}

}  // namespace
