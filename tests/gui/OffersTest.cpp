#include "../common/PlayTest.h"
#include "HomeSession.h"
#include "features/rewards/BattlePassController.h"
#include "gui/battlepass/BuyBattlePassPopup.h"
#include "gui/offers/FirstPaymentOfferPopup.h"
#include "gui/offers/PremiumSubscriptionsPopup.h"
#include "protocol/Shop.h"
#include "runtime/widgets/Button.h"
#include "services/GameSettings.h"

namespace {

using Generated::Korvath::Messages::Structures::OfferStructure;
using Korvath::Settings::GameSettings;

class FirstPayment : public HomeSession {
protected:
    void offer(bool active, const std::string& gifts = "CREDITS:100; RANDOM_RING:{chances:[RARE]}") {
        const auto offer = Korvath::makeShared<OfferStructure>();
        offer->paymentKey = "first.payment.reward.1";
        offer->paymentParams = gifts;
        offer->isActive = active;
        menu().firstPaymentOfferPopup->InitByNotify(offer);
    }
    bool isTold() {
        events += server.tell("events");
        return events.find(R"("FirstPaymentRewardPopup","State":"Show","Source":"OnStart")") != events.npos;
    }
    std::string events;
    const std::string BUTTON = "Menu/Tabs/Map/Content/Sides/Right/FirstPurchase", WINDOW = "Menu/FirstPayment";
    const std::string GO = WINDOW + "/Panel/Buttons/Go";
};

TEST_F(FirstPayment, IsRewardedOnce) {
    tap(BUTTON);
    picture("first-payment");
    EXPECT_EQ(text(GO + "/Label"), "To the shop");
    EXPECT_TRUE(shown(WINDOW + "/Panel/Description"));
    tap(GO);
    EXPECT_FALSE(shown(WINDOW));
    EXPECT_EQ(menu().GetSelectedIndex(), Korvath::GUI::Common::MainMenuScreenIndex::BANK);
    menu().GoToScreen(Korvath::GUI::Common::MainMenuScreenIndex::MAP, true);

    menu().buyBattlePassPopup->Show();
    probe->run(1);
    tap("Menu/BuyBattlePass/Panel/Passes/Silver/Buy");
    tap("Dialogs/MessageBox/Panel/Buttons/Ok");  // nothing is charged here
    auto& pass = *GameRegister::Get<Korvath::Network::Controllers::BattlePassController>();
    ASSERT_TRUE(until([&] { return pass.IsUnlocked(Korvath::Rewards::BattlePassGrade::SILVER); }));

    ASSERT_TRUE(until([&] { return shown(BUTTON + "/Badge"); }));
    tap(BUTTON);
    EXPECT_FALSE(shown(WINDOW + "/Panel/Description"));
    picture("first-payment-take");
    server.tell("refuse 16");
    tap(GO);
    ASSERT_TRUE(until([&] { return shown("Dialogs/MessageBox"); }));
    EXPECT_TRUE(shown(WINDOW)) << "he can try again";
    tap("Dialogs/MessageBox/Panel/Buttons/Ok");
    const int32_t credits = profile().GetCredits();
    EXPECT_TRUE(probe->object(GO)->get<Runtime::Button>()->interactable());
    tap(GO);
    closeRewards();
    EXPECT_EQ(profile().GetCredits(), credits + 100);
    EXPECT_FALSE(shown(BUTTON));
    expectSameAsServer("the reward for the first payment");
}

TEST_F(FirstPayment, ThatNobodyCanReadIsNone) {
    offer(true, "CREDITS");
    EXPECT_FALSE(shown(BUTTON));
    EXPECT_EQ(errors().size(), 1u);
}

TEST_F(FirstPayment, LeavesOutWhatNobodyKnows) {
    offer(false, "INDEFINITE:1; CREDITS:100");
    tap(BUTTON);
    EXPECT_TRUE(shown(WINDOW + "/Panel/Rewards/1"));
    EXPECT_FALSE(shown(WINDOW + "/Panel/Rewards/2"));
}

TEST_F(FirstPayment, OpensByItselfAtTheSecondNotification) {
    GameSettings::AutoShowFirstPaymentRewardPopupPeriodSeconds = 3600;
    EXPECT_FALSE(shown(WINDOW));
    offer(false);
    EXPECT_TRUE(shown(WINDOW));
    ASSERT_TRUE(until([&] { return isTold(); }));
    probe->run(1);
    tap(WINDOW + "/Panel/Close");
    for (int i = 0; i < 2; ++i) offer(false);
    probe->run(6);
    EXPECT_FALSE(shown(WINDOW)) << "once is enough";
}

TEST_F(FirstPayment, PremiumIsOnlyCounted) {
    auto& premium = *menu().premiumSubscriptionsPopup;
    const auto count = [&] {
        premium.ShowAfterTutorialIfNecessary();
        premium.ShowByClickInBankMenu();  // comes last
        std::string told;
        until([&] { return (told += server.tell("events")).find("BankMenuClick") != told.npos; });
        return Runtime::split(told, "AfterTutorial").size() - 1;
    };
    EXPECT_EQ(count(), 0u);
    GameSettings::EarlySubscriptionOffer = true;
    EXPECT_EQ(count(), 1u);
    GameSettings::TimeOfDayFirstShowPremiumInSec = 3600;  // from his registration on
    EXPECT_EQ(count(), 0u);

    int answers = 0;
    premium.ShowByClickInSuggest([&] { ++answers; });
    premium.Hide();
    probe->run(1);
    EXPECT_EQ(answers, 0) << "no window has opened";
}

struct Welcome : PlayTest {
    Welcome() : PlayTest("boot", KORVATH_ASSETS) {}
};

TEST_F(Welcome, ComesBeforeTheTutorial) {
    probe->step();
    GameSettings::ShowPrivacyAndPremiumOnStart = true;  // as a group of players has it
    const std::string panel = "Menu/Welcome/Panel", go = panel + "/Buttons/Go";
    ASSERT_TRUE(probe->runUntil([&] { return probe->visible(go); }));
    probe->run(1);
    picture("welcome");
    const std::string premium = text(panel + "/Premium/1/Text");
    EXPECT_NE(premium.find("<color=#FEEA5EFF><b>"), std::string::npos);
    probe->tap(go);
    probe->run(2);
    EXPECT_TRUE(probe->visible(panel + "/Terms/Use"));
    picture("welcome-terms");
    EXPECT_FALSE(probe->visible("Screens/Fight/Hud"));
    probe->tap(go);
    EXPECT_TRUE(probe->runUntil([&] { return probe->visible("Screens/Fight/Hud/Pause"); })) << "the tutorial begins";
}

}  // namespace
