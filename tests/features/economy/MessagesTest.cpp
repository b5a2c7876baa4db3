#include "../../network/GameSession.h"
#include "features/economy/BankMessage.h"
#include "gui/menu/MainMenu.h"
#include "gui/menu/RateApplicationPopup.h"
#include "gui/menu/RateApplicationService.h"
#include "runtime/system/Preferences.h"
#include "windows/AppMenu.h"
#include "windows/MessageBox.h"

namespace BankMessage = Korvath::GUI::BankMessage;
using Generated::Korvath::Common::WithdrawKindEnum;
using Generated::Korvath::Messages::ErrorEnum;
using Korvath::Services::RateApplicationService;

namespace {

using Messages = GameSession;

TEST_F(Messages, SayWhyNothingWasBought) {
    awaitCheckIn();
    const struct {
        ErrorEnum error;
        std::optional<std::string> text;
        bool isToast;
    } cases[] = {
        {ErrorEnum::NET_NO_RESPONSE, {}, true},
        {ErrorEnum::NOT_ENOUGH_CREDITS, say("{BankNotEnoughResources|{NotEnoughCrystalls}}"), true},
        {ErrorEnum::NOT_ENOUGH_EPIC_CHEST_KEY, say("{BankNotEnoughResources|{NotEnoughEpicChest}}"), true},
        {ErrorEnum::NOT_ENOUGH_SCROLLS, say("{BankNotEnoughResources|{NotEnoughScrolls}}"), true},
        {ErrorEnum::ALREADY_PURCHASED, say("{AlredyPurchasedError}"), false},
        {ErrorEnum::ITEMS_MISMATCH, say("{PurchaseError}"), false},
    };
    const auto& box = *GameRegister::Get<Korvath::GUI::Popup::MessageBox>();
    for (const auto& [error, text, isToast] : cases) {
        SCOPED_TRACE(Runtime::nameOf(error));
        std::optional<std::string> told;
        BankMessage::ShowError(error, {}, [&](const std::string& message) { told = message; });
        EXPECT_EQ(told, text);
        EXPECT_EQ(box.IsShowed(), !isToast);
    }
    EXPECT_EQ(BankMessage::GetNotEnoughText(WithdrawKindEnum::ABILITY_TOKEN), say("{BankNotEnoughResources|}"));
}

TEST_F(Messages, PlayersAreAskedToRateAtChosenLevels) {
    awaitCheckIn();
    auto& service = *GameRegister::Get<RateApplicationService>();
    profile().SetLevel(5);
    EXPECT_FALSE(service.RateIfNeed({})) << "no page would open";
    setenv("KORVATH_STORE_PAGE", "https://store.example/game", 1);
    auto& menu = *GameRegister::Get<Korvath::GUI::AppMenu>()->mainMenu;
    auto& prompt = *menu.rateApplicationPopup;
    menu.Show(true, true);
    constexpr int32_t NEVER_ASKED = 0;
    const struct {
        int32_t due, level, next;
    } cases[] = {{NEVER_ASKED, 4, 0}, {NEVER_ASKED, 5, 20}, {NEVER_ASKED, 30, 45}, {NEVER_ASKED, 50, -1},
                 {20, 19, 0},         {20, 20, 45},         {45, 45, -1},          {-1, 60, 0}};
    for (const auto& [due, level, next] : cases) {
        Runtime::Preferences::remove(RateApplicationService::RATE_APP_SHOWED_PREFS);
        if (due != NEVER_ASKED) service.SetShowLvl(due);
        profile().SetLevel(level);
        bool closed = false;
        EXPECT_EQ(service.RateIfNeed([&] { closed = true; }), next != 0) << level;
        if (next == 0) continue;
        ASSERT_TRUE(until([&] { return prompt.object().activeSelf() && !prompt.IsAnimating(); }));
        EXPECT_FALSE(closed);
        prompt.Hide();
        EXPECT_TRUE(closed);
        ASSERT_TRUE(until([&] { return !prompt.object().activeSelf(); }));
        EXPECT_EQ(Runtime::Preferences::whole(RateApplicationService::RATE_APP_SHOWED_PREFS), next);
    }

    const int32_t credits = profile().GetCredits();
    for (int i = 0; i < 2; ++i) service.RateApplication();
    settle();
    EXPECT_EQ(profile().GetCredits() - credits, 50) << "once";
    EXPECT_FALSE(service.RateIfNeed({}));
    unsetenv("KORVATH_STORE_PAGE");
}

}  // namespace
