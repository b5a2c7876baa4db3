/*
 * Offers the silver and gold passes for cash and hands the chosen one to the bank menu. Init
 * fetches three products, from base to silver, from silver to gold and from base to gold, and has
 * to run before Show, since an item without a product hides itself. Show picks the products by
 * what the player owns and gives both items the same listener. The popup can also open by itself,
 * which is decided by a stored time, a flag and the state of the game around it.
 */
#include "gui/battlepass/BuyBattlePassPopup.h"

#include <utility>

#include "data/Products.h"
#include "data/ResourceManager.h"
#include "data/ServerTimeSynchronization.h"
#include "features/economy/PaymentKeys.h"
#include "features/rewards/BattlePassController.h"
#include "gui/Shortcuts.h"
#include "gui/bank/BankMenu.h"
#include "gui/menu/MainMenu.h"
#include "network/NetworkMonitor.h"
#include "protocol/BattlePass.h"
#include "runtime/base/Console.h"
#include "runtime/base/Factory.h"
#include "runtime/system/Preferences.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Localisation.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"
#include "windows/CashPrice.h"
#include "windows/MessageBox.h"
#include "windows/WindowTweenHelper.h"

namespace Korvath::GUI::Common {

namespace Preferences = Runtime::Preferences;
using Generated::Korvath::Battlepass::Model::BattlePassGrade;
using Runtime::Localisation::translate;

static bool Owns(BattlePassGrade grade) {
    return GameRegister::Get<Network::Controllers::BattlePassController>()->IsUnlocked(grade);
}

// Server time in seconds, the clock for both the stored time and the check against it.
static int64_t Now() { return GameRegister::Get<Model::ServerTimeSynchronization>()->GetCurrentServerTime(); }

void GoldPassItem::describe(Runtime::Fields& fields) {
    fields.ref("title", title);
    fields.ref("description", description);
    fields.ref("nameLabel", nameLabel);
    fields.ref("priceValue", priceValue);
    fields.ref("priceDescription", priceDescription);
    fields.ref("discountBadge", discountBadge);
    fields.ref("oldPriceValue", oldPriceValue);
    fields.ref("button", button);
}

// May be called again on each opening, as it sets the item's visibility, texts and handler anew.
void GoldPassItem::Init(std::string_view titleKey, std::string_view descriptionKey, std::string_view nameKey,
                        Bank::Product product, Listener onClick) {
    // Switches a previously hidden item back on as well, so ShowPasses needn't do so itself.
    object().setActive(product != nullptr);
    if (!product) return;
    // product is empty after the move, so the null test stands before it and the price below is
    // read from resource.
    resource = std::move(product);
    onClickAction = std::move(onClick);
    title->setText(translate("Buy") + " " + translate(titleKey));
    description->setText(translate(descriptionKey));
    nameLabel->setText(translate(nameKey));
    priceValue->setText(Utils::CashPrice(resource->cashPrice));
    priceDescription->setText(translate("Buy"));
    // Clears the discount of an earlier opening; InitDiscount therefore has to follow Init.
    discountBadge->setActive(false);
    // resource is read at the time of the click, so the button sells what the latest Init has set.
    button->setHandler({this, [this] { onClickAction(resource); }});
}

// Changes the shown prices and not resource, so the click still hands on the product given to
// Init. If either product is missing, the plain price from Init stays.
void GoldPassItem::InitDiscount(const Bank::Product& discounted, const Bank::Product& old) {
    if (!discounted || !old) return;
    discountBadge->setActive(true);
    priceValue->setText(Utils::CashPrice(discounted->cashPrice));
    oldPriceValue->setText(Utils::CashPrice(old->cashPrice));
}

void BuyBattlePassPopup::describe(Runtime::Fields& fields) {
    AbstractAwardPopup::describe(fields);
    fields.optional("closeText", closeText);
    fields.ref("closeCollider", closeCollider);
    fields.ref("goldPassItem", goldPassItem);
    fields.ref("silverPassItem", silverPassItem);
    fields.call("Hide", &BuyBattlePassPopup::Hide);
}

// A product that comes back null isn't an error here: its item stays hidden.
void BuyBattlePassPopup::Init() {
    battlePassBaseToSilver = resources().GetPaymentResource(Bank::BATTLE_PASS_BASE_TO_SILVER);
    battlePassSilverToGold = resources().GetPaymentResource(Bank::BATTLE_PASS_SILVER_TO_GOLD);
    battlePassBaseToGold = resources().GetPaymentResource(Bank::BATTLE_PASS_BASE_TO_GOLD);
}

// Does nothing for an owner of gold, for whom no offer is left. Ownership is read anew at each
// opening, so a silver pass bought since changes the offer.
void BuyBattlePassPopup::Show() {
    if (Owns(BattlePassGrade::GOLD)) return;
    object().setActive(true);
    closeCollider->setHandler({this, &BuyBattlePassPopup::Hide});
    Utils::WindowTweenHelper::ReOpen(*this);
    ShowPasses();
    isShown = true;
}

// Without a pass both items are shown at their full price. An owner of silver sees gold alone, at
// the silver-to-gold price with the base-to-gold price as the old one.
void BuyBattlePassPopup::ShowPasses() {
    const GoldPassItem::Listener onClick{this, &BuyBattlePassPopup::OnPassClick};
    const bool silver = Owns(BattlePassGrade::SILVER);
    goldPassItem->Init("GoldPassLong", "GoldPassDescription", "GoldPass",
                       silver ? battlePassSilverToGold : battlePassBaseToGold, onClick);
    if (silver) {
        goldPassItem->InitDiscount(battlePassSilverToGold, battlePassBaseToGold);
        silverPassItem->object().setActive(false);
    } else {
        silverPassItem->Init("SilverPassLong", "SilverPassDescription", "SilverPass", battlePassBaseToSilver, onClick);
    }
}

// The popup closes first, and from there the purchase belongs to the bank menu. Cancelling it
// doesn't reopen the popup from here.
void BuyBattlePassPopup::OnPassClick(const Product& pass) {
    Hide();
    menu().bankMenu->OnCellClick(pass, {});
}

// isShown turns false before the closing starts, so IsShown doesn't count a popup that is on its
// way out.
void BuyBattlePassPopup::Hide() {
    isShown = false;
    Utils::WindowTweenHelper::Hide(*this);
}

// Time and flag are set here and not in Show, so opening the popup by a button doesn't delay its
// next appearance by itself. Saving at once lets the period outlast a restart.
void BuyBattlePassPopup::ShowOnEntryIfNecessary() {
    if (!MayShowByItself()) return;
    isWasShown = true;
    Preferences::set(SHOW_BATTLE_PASS_POPUP_LAST_TIME, static_cast<int32_t>(Now()));
    Preferences::save();
    Show();
}

// Each condition can refuse alone: a period below 1 turns the feature off, and a silver pass ends
// the reminders though gold is still on sale.
bool BuyBattlePassPopup::MayShowByItself() const {
    const int32_t period = Settings::GameSettings::AutoShowBattlePassPopupPeriodSeconds;
    Runtime::Console::info("BuyBattlePassPopup: opens by itself every {0} s", period);
    if (period < 1) return false;
    const bool silver = Owns(BattlePassGrade::SILVER);
    Runtime::Console::info("BuyBattlePassPopup: the player has a better pass: {0}", silver);
    if (silver) return false;
    // Zero stands for never shown by itself.
    const int32_t last = Preferences::whole(SHOW_BATTLE_PASS_POPUP_LAST_TIME);
    const int64_t passed = Now() - last;
    Runtime::Console::info("BuyBattlePassPopup: last shown at {0}, {1} s ago", last, passed);
    // The period must be exceeded: with 3600 s, 3600 passed are too few and 3601 enough. An open
    // message box, an unreachable server or an earlier appearance of this popup object also
    // prevents it.
    return (last == 0 || passed > period) && !GameRegister::Get<Popup::MessageBox>()->IsShowed() &&
           GameRegister::Get<Network::NetworkMonitor>()->IsServerReachable() && !isWasShown;
}

}  // namespace Korvath::GUI::Common

// These instantiate the registrations of both components, the item as well as the popup that
// refers to it.
template struct Runtime::Registered<Korvath::GUI::Common::GoldPassItem>;
template struct Runtime::Registered<Korvath::GUI::Common::BuyBattlePassPopup>;
