#include "../../network/GameSession.h"
#include "battle/Hero.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "data/SceneData.h"
#include "game/run/GameContext.h"
#include "gui/battle/FortuneWheelEventPopup.h"
#include "gui/battle/MerchantEventPopup.h"
#include "gui/battle/SceneMenu.h"
#include "gui/framework/AppMenu.h"
#include "runtime/base/Time.h"

namespace {

using Korvath::GUI::AppMenu;

class MetAtTheExit : public GameSession {
protected:
    void enterStage() {
        ASSERT_TRUE(checkedIn());
        ASSERT_TRUE(until([&] { return context().playerHero && probe->visible("Screens/Fight/Hud/Pause"); }));
    }
    static Korvath::Game::GameContext& context() { return *GameRegister::Get<Korvath::Game::GameContext>(); }
    static Korvath::GUI::Scene::SceneMenu& screens() { return *GameRegister::Get<AppMenu>()->sceneMenu(); }
};

TEST_F(MetAtTheExit, Look) {
    enterStage();
    give("CREDITS:500; COINS:3000");
    probe->run(3);
    ASSERT_TRUE(until([&] {
        probe->tap("Dialogs/Rewards/Panel/TapToClose");
        return !probe->visible("Dialogs/Rewards/Panel");
    }));
    screens().fortuneWheelPopup->Show({});
    probe->run(1);
    probe->perform("screenshot /tmp/wheel1.png");
    EXPECT_TRUE(probe->tap("Screens/FortuneWheel/Panel/Free/Buttons/Start"));
    probe->run(1);
    probe->perform("screenshot /tmp/wheel2.png");
    probe->run(4.4f);
    probe->perform("screenshot /tmp/wheel3.png");
    probe->run(2);
    probe->perform("screenshot /tmp/wheel4.png");
    EXPECT_TRUE(probe->tap("Screens/FortuneWheel/Panel/Second/Buttons/Buy"));
    probe->run(8);
    probe->perform("screenshot /tmp/wheel5.png");
    screens().merchantEventPopup->Show(0, {});
    probe->run(1);
    probe->perform("screenshot /tmp/merchant1.png");
    probe->tap("Screens/Merchant/Panel/Shelf/Goods/1");
    probe->run(1);
    probe->perform("screenshot /tmp/merchant2.png");
    probe->tap("Dialogs/BuyItem/Panel/Buttons/Buy");
    probe->run(3);
    probe->perform("screenshot /tmp/merchant3.png");
    for (auto& e : errors()) std::puts(e.c_str());
}

}  // namespace
