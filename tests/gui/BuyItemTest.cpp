/*
 * Opens the popup that offers an item for sale and checks its words, its single sale and its
 * behaviour while time stands still. offer() builds an award of three with two fixed properties,
 * shows it at 250 credits and leaves the sale to the action passed in. The tests then run the
 * probe through the opening and closing, since a tap on Buy counts only once the popup has opened
 * and only until it closes.
 */
#include "../common/PlayTest.h"
#include "data/Items.h"
#include "data/Price.h"
#include "data/ResourceManager.h"
#include "gui/menu/CoinsPurchaseBox.h"
#include "gui/offers/BuyItemPopup.h"
#include "protocol/Awards.h"
#include "protocol/Items.h"
#include "runtime/base/Time.h"
#include "runtime/drawing/TextLayout.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/Localisation.h"
#include "runtime/widgets/Rectangle.h"
#include "services/GameRegister.h"
#include "windows/AppMenu.h"
#include "windows/MessageBox.h"

namespace {

using namespace Korvath;
using Generated::Korvath::Common::AwardKindEnum;
using Generated::Korvath::Common::WithdrawKindEnum;

class BuyItem : public PlayTest {
protected:
    BuyItem() : PlayTest("boot", KORVATH_ASSETS) { probe->run(1); }

    void offer(Common::CurrencyType item, AwardKindEnum kind, Runtime::Action<> onBuy = {}) {
        Generated::Korvath::Messages::Structures::GenericAwardStructure award;
        award.awardKind = kind;
        award.itemId = static_cast<int16_t>(item);
        award.count = 3;
        // The values are tenths of a percent: 125 is shown as +12.5% and 100 as +10%.
        award.props.push_back(Generated::Korvath::Model::ItemProperty(1, 125));
        award.props.push_back(Generated::Korvath::Model::ItemProperty(2, 100));
        GameRegister::Get<GUI::AppMenu>()->buyItemPopup->Show(award, {WithdrawKindEnum::CREDITS, 250},
                                                              std::move(onBuy));
    }
    std::string words(const std::string& path) const { return text("Dialogs/BuyItem/Panel/" + path); }
};

TEST_F(BuyItem, TellsWhatTheItemIsAndLetsTheCallerSellIt) {
    int bought = 0;
    offer(Common::CurrencyType::AXE_EPIC, AwardKindEnum::EQUIPMENT, [&] { ++bought; });
    probe->tap("Dialogs/BuyItem/Panel/Buttons/Buy");  // it still opens
    EXPECT_EQ(bought, 0);
    probe->run(1);
    EXPECT_EQ(words("Buttons/Buy/Label"), "250");
    EXPECT_NE(words("Lines/Text").find(": <color=#00ff00>+12.5%</color>"), std::string::npos);
    EXPECT_NE(words("Lines/Text").find(": <color=#00ff00>+10%</color>"), std::string::npos);
    EXPECT_TRUE(probe->tap("Dialogs/BuyItem/Panel/Buttons/Buy"));
    // The popup is closing by now, so this tap must not sell a second time.
    probe->tap("Dialogs/BuyItem/Panel/Buttons/Buy");
    probe->run(1);
    EXPECT_EQ(bought, 1);
    EXPECT_FALSE(probe->visible("Dialogs/BuyItem"));
}

// In the words of the item's own card, and in every language to the last one.
TEST_F(BuyItem, NamesWhatMakesAnItemSpecial) {
    const auto& effect = *probe->object("Dialogs/BuyItem/Panel/Effect/Text")->get<Runtime::Text>();
    // The filter turns nothing away, so items without a special effect are tried as well.
    const auto items = the<Resources::ResourceManager>().FindCurrencies([](const auto&) { return true; });
    int special = 0;
    for (const std::string& language : Runtime::Localisation::languages()) {
        Runtime::Localisation::setLanguage(language);
        for (const auto* item : items) {
            // Shown anew over the popup that is still open, so the text must drop what the item
            // before left there.
            offer(item->type, AwardKindEnum::EQUIPMENT);
            // Asked for after the language was set, so that hint and popup speak the same one.
            const std::string hint = item->GetSpecialEffectHint();
            EXPECT_EQ(effect.object().active(), !hint.empty()) << item->id;
            if (hint.empty()) continue;
            ++special;
            // Lays out the hint by itself, in the popup's font size and width, to learn how many
            // lines it needs. If the popup had fewer, the end of the text would be cut off.
            const Runtime::TextStyle whole{effect.fontSize(), true, {}, effect.rectangle().width()};
            EXPECT_EQ(effect.text(), hint);
            EXPECT_EQ(effect.lineCount(), Runtime::layOut(hint, whole).lines) << hint;
        }
    }
    // Without this the test would also pass if no item had a hint.
    EXPECT_GT(special, 0);
}

TEST_F(BuyItem, ShowsScrollsAsRewards) {
    offer(Common::CurrencyType::ARMOR_SCROLL, AwardKindEnum::SCROLL);
    probe->run(1);
    EXPECT_TRUE(probe->visible("Dialogs/BuyItem/Panel/Item/Scroll"));
    EXPECT_FALSE(probe->visible("Dialogs/BuyItem/Panel/Hero"));
    EXPECT_FALSE(probe->visible("Dialogs/BuyItem/Panel/Lines"));
}

// As do all questions that may follow.
TEST_F(BuyItem, DarkensTheMerchantWhoHoldsTimeStill) {
    const auto& app = *GameRegister::Get<GUI::AppMenu>();
    // A window, the part that closes it and a way to open it. BuyItem comes twice, as it closes by
    // its button and by a tap beside it.
    const struct {
        std::string window, close;
        std::function<void()> open;
    } CASES[] = {
        {"Dialogs/BuyItem", "/Panel/Close", [&] { offer(Common::CurrencyType::AXE_EPIC, AwardKindEnum::EQUIPMENT); }},
        {"Dialogs/BuyItem", "/Dim", [&] { offer(Common::CurrencyType::AXE_EPIC, AwardKindEnum::EQUIPMENT); }},
        {"Dialogs/CoinsBox", "/Panel/Close", [&] { app.coinsPurchaseBox->Show(10, {}); }},
        {"Dialogs/MessageBox", "/Panel/Buttons/Ok",
         [] { GameRegister::Get<GUI::Popup::MessageBox>()->ShowOkCancel("", "", {}); }},
    };
    // Game time stands still from here on, so a fade or a closing that ran on it would never end.
    Runtime::Time::setScale(0);
    // The second round finds a window that doesn't come back as it should after it was closed
    // once.
    for (const char* opening : {"first", "second"}) {
        for (const auto& [window, close, open] : CASES) {
            open();
            probe->run(0.2f);
            // The shade has to be at full strength 0.2 seconds after the opening, not merely at
            // the end of it.
            EXPECT_EQ(probe->object(window + "/Dim")->get<Runtime::Graphic>()->alpha(), 1) << window << opening;
            probe->run(1);
            tap(window + close, 1);
            EXPECT_FALSE(shown(window)) << window << close;
        }
    }
}

TEST_F(BuyItem, StaysClosedForWhatNobodyKnows) {
    // Any number without an item will do, as long as it fits the int16_t that offer() casts it to.
    offer(static_cast<Common::CurrencyType>(9999), AwardKindEnum::EQUIPMENT);
    EXPECT_FALSE(probe->visible("Dialogs/BuyItem"));
    EXPECT_EQ(lines("Nobody knows the item 9999"), 1);
}

}  // namespace
