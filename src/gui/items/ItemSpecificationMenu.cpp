/*
 * Runs the card on which an owned item is equipped, upgraded, rerolled or taken apart. Show keeps
 * a clone of the reference, and ReInit fills everything from it, again after each upgrade. A
 * change goes to the server under a flag in the equipment controller that blocks the other actions
 * until the answer arrives. Answers compare the item they were asked for with the one now shown,
 * and touch the card only if they match. Clicks are counted in series, so that hasty tapping
 * neither buys an unwanted level nor equips by accident.
 */
#include "gui/items/ItemSpecificationMenu.h"

#include <algorithm>
#include <utility>

#include "common/MobileLogger.h"
#include "common/Wait.h"
#include "data/Items.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "data/UserProfile.h"
#include "features/economy/BankMessage.h"
#include "features/economy/SpendMoneyController.h"
#include "features/equipment/EquipmentController.h"
#include "gui/Shortcuts.h"
#include "gui/bank/BankMenu.h"
#include "gui/economy/ResourceCell.h"
#include "gui/equipment/EquipmentMenu.h"
#include "gui/items/DisassemblePopup.h"
#include "gui/items/ItemPropertiesPopup.h"
#include "gui/menu/CoinsPurchaseBox.h"
#include "gui/menu/MainMenu.h"
#include "gui/menu/TopMenu.h"
#include "platform/StatisticEventsUtils.h"
#include "protocol/Compare.h"
#include "protocol/ErrorEnumX.h"
#include "protocol/Items.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Text.h"
#include "runtime/base/Time.h"
#include "runtime/drawing/Particles.h"
#include "runtime/motion/Tween.h"
#include "runtime/sound/Audio.h"
#include "runtime/widgets/Localisation.h"
#include "services/GameRegister.h"
#include "windows/AppMenu.h"
#include "windows/PopupMessage.h"
#include "windows/RarityHelper.h"
#include "windows/WindowTweenHelper.h"

namespace Korvath::GUI::Equipment {

using ::Korvath::Common::CurrencyType;
using ::Korvath::Common::ResourceRarity;
using Network::Controllers::EquipmentController;
using Network::Controllers::SpendMoneyController;
using Quorvane::Logging::MobileLogger;
using Resources::ResourceManager;
using Runtime::Vector3;
using Runtime::Localisation::translate;
using Utils::RarityHelper;

constexpr float SCROLLS_WIDTH = 800;  // beside their icon
constexpr float PAUSE = 0.4f;         // between clicks that have nothing to do with each other
// Two clicks a second are 0.5 s apart: too far for PAUSE to join them, but near enough for this
// one.
constexpr float LONG_PAUSE = 0.8f;    // before "Equip", for who upgrades twice a second

namespace {

EquipmentController& changes() { return *GameRegister::Get<EquipmentController>(); }

}  // namespace

void ItemSpecificationMenu::describe(Runtime::Fields& fields) {
    TweenableWindow::describe(fields);
    card.describe(fields);
    fields.ref("bgButton", bgButton);
    fields.ref("scrollIcon", scrollIcon);
    fields.ref("scrollPrice", scrollPrice);
    fields.ref("price", price);
    fields.ref("equipButtonText", equipButtonText);
    fields.ref("equipBtn", equipBtn);
    fields.ref("upgradeBtn", upgradeBtn);
    fields.ref("infoBtn", infoBtn);
    fields.ref("upgradeEffect", upgradeEffect);
    fields.ref("runeNote", runeNote);
    fields.ref("itemMaxLevelReached", itemMaxLevelReached);
    fields.ref("disassembleBtn", disassembleBtn);
    fields.call("Hide", &ItemSpecificationMenu::Hide);
    fields.call("InfoBtnClick", &ItemSpecificationMenu::InfoBtnClick);
}

void ItemSpecificationMenu::Show(const EquipmentRef& ref, EquipCallback callback) {
    if (IsAnimating()) return;
    // The list that offered the item is out of date, so it is refreshed instead of opening the
    // card.
    if (!ItemCard::IsOwned(ref)) return menu().equipmentMenu->UpdateMenu();
    isEquipped = false;
    clicks = 0;
    // A clone, because a reroll writes a new hash into this reference and the caller's must stay
    // as it is.
    itemRef = ref.Clone();
    onEquipBtnClick = std::move(callback);
    bgButton->setInteractable(true);  // the card may have closed under an upgrade's blow
    BaseUIWindow::Show();
    GameRegister::Get<Popup::PopupMessage>()->Dismiss();  // a change of the hero's strength would float over the card
    Utils::WindowTweenHelper::ReOpen(*this);
    // Keeps the buttons deaf if ReInit finds nothing to show; otherwise ReInit turns them on
    // again.
    ToggleBtns(false);
    ReInit();
}

void ItemSpecificationMenu::Hide() {
    ToggleBtns(false);
    Utils::WindowTweenHelper::Hide(*this);
    BaseUIWindow::Hide();
}

bool ItemSpecificationMenu::ShowsWornItem() const { return itemRef && itemRef->IsEquipped(); }

auto ItemSpecificationMenu::ShownKind() const -> const CurrencyResource& {
    return resources().GetCurrencyResource(itemRef->currency);
}

// An answer may come when the card has been closed, or shows another item.
bool ItemSpecificationMenu::Shows(const EquipmentRef& item) const {
    // Compares values, not pointers, since the askers hold clones. Every late answer must pass
    // this test before it touches the card.
    return activeAndEnabled() && itemRef && Quorvane::Serialization::sameValues(*itemRef, item);
}

void ItemSpecificationMenu::ReInit() {
    // An item that can no longer be shown closes the card, and nothing below runs.
    if (!card.Fill(itemRef, {this, &ItemSpecificationMenu::OnItemUpdate})) return Hide();
    const auto& kind = ShownKind();
    // Relies on Fill above having set the cells, since each is asked whether its reroll button is
    // visible.
    runeNote->setActive(std::ranges::any_of(card.propertyCells, [](const auto& cell) { return cell->CanBeRolled(); }));
    infoBtn->object().setActive(!resources().GetPossibleItemProperties(kind.id).empty());
    InitUpgrade(kind);
    InitEquipBtn(kind);
    ToggleBtns(true);
    InitDisassembleBtn(kind);
    card.Rebuild();
}

void ItemSpecificationMenu::InitUpgrade(const CurrencyResource& kind) {
    // Starts from the state without an upgrade, so that each early return below leaves a complete
    // card: no price, no button, and the note in their place.
    ShowUpgradePrice(false, kind);
    upgradeBtn->setHandler({this, &ItemSpecificationMenu::OnUpgradeClick});
    // The row is looked up by the present level and holds the cost of the step to the next one.
    const auto* next = resources().GetEquipmentLevelResource(itemRef->level);
    if (!next || kind.resourceToUpgrade == CurrencyType::INDEFINITE) return;
    const auto& scroll = resources().GetCurrencyResource(kind.resourceToUpgrade);
    if (!scroll.IsKnown()) return;
    const int32_t owned = player().GetScrollsCount(kind.resourceToUpgrade);
    scrollIcon->setPicture(scroll.icon);
    // With 3 scrolls owned and 5 needed the 3 turns red; with 5 or more the line stays plain.
    scrollPrice->setText(Runtime::format(owned < next->scrolls ? "{0}: <color=#FF4A4A>{1}</color>/{2}" : "{0}: {1}/{2}",
                                         translate(scroll.nameKey), owned, next->scrolls));
    auto& line = scrollPrice->rectangle();
    // A text 300 wide gets a line of 304, and one of 900 is held at 800.
    line.setSize({std::min(scrollPrice->preferredSize().x + 4, SCROLLS_WIDTH), line.height()});
    price->setText(std::to_string(next->coins));
    ShowUpgradePrice(IsUpgradeAvailable(kind, itemRef->level), kind);
}

void ItemSpecificationMenu::ShowUpgradePrice(bool show, const CurrencyResource& kind) {
    ShowScrolls(show);
    upgradeBtn->object().setActive(show);
    // The next rarity up. If the family has an item of it, the note speaks of this item's highest
    // level, otherwise of the end of all upgrades.
    const auto better = static_cast<ResourceRarity>(static_cast<int32_t>(kind.rarity) + 1);
    itemMaxLevelReached->setText(translate(
        resources().GetCurrencyResource(kind.family, better) ? "ItemMaxLevelReached" : "MaximumUpgradeReached"));
}

void ItemSpecificationMenu::ShowScrolls(bool show) {
    scrollIcon->object().parent()->setActive(show);
    scrollPrice->object().setActive(show);
    itemMaxLevelReached->object().setActive(!show);
}

bool ItemSpecificationMenu::IsUpgradeAvailable(const CurrencyResource& kind, int32_t level) {
    // Both limits count: there must be a cost row for the level, and the level must be below the
    // cap of the rarity. At a cap of 10, level 9 can still rise and level 10 can't.
    return resources().GetEquipmentLevelResource(level) && level < RarityHelper::GetLevelCap(kind.rarity);
}

void ItemSpecificationMenu::InitEquipBtn(const CurrencyResource& kind) {
    equipButtonText->setText(translate(itemRef->IsEquipped() ? "Unequip" : "Equip"));
    const auto* hero = player().GetHeroResource();
    // Without a hero nothing can be equipped, so the button is disabled.
    equipBtn->setInteractable(hero && kind.CanEquip(hero->id));
    equipBtn->setHandler({this, &ItemSpecificationMenu::OnEquipClick});
}

void ItemSpecificationMenu::InitDisassembleBtn(const CurrencyResource& kind) {
    const bool possible = kind.IsKnown() && resources().IsDisassemblingEnabled();
    disassembleBtn->object().setActive(possible);
    if (!possible) return;
    // The popup learns the item now, each time the card is filled, so onDisassemble only has to
    // show it.
    menu().disassemblePopup->Init(itemRef);
    disassembleBtn->setHandler({this, &ItemSpecificationMenu::onDisassemble});
    // A rarity without a disassembling row leaves the button visible but disabled.
    disassembleBtn->setInteractable(resources().GetDisassemblingResource(kind.rarity));
}

// They look the same either way.
void ItemSpecificationMenu::ToggleBtns(bool clickable) {
    for (const auto& button : {equipBtn, upgradeBtn})
        if (auto* graphic = button->object().get<Runtime::Graphic>()) graphic->setCatchesTouches(clickable);
}

void ItemSpecificationMenu::InfoBtnClick() { menu().itemPropertiesPopup->Show(*itemRef); }

int32_t ItemSpecificationMenu::CountClick(float pause) {
    const float now = Runtime::Time::sinceStart();
    // The gap is measured from the last click, not from the first of the series, so steady tapping
    // keeps a series going. Taps at 0, 0.3 and 0.6 s with a pause of 0.4 count 1, 2 and 3; one at
    // 1.1 s starts again at 1.
    clicks = now - lastClick < pause ? clicks + 1 : 1;
    lastClick = now;
    return clicks;
}

// Those that "Upgrade" doesn't take while its answer is awaited fall on the card. They count all the same.
void ItemSpecificationMenu::onPointerDown(Runtime::Pointer&) {
    if (changes().IsItemChanging()) CountClick(PAUSE);
}

// While an item changes nothing else may happen to it, or the answer won't find it.
void ItemSpecificationMenu::OnEquipClick() {
    if (IsAnimating() || changes().IsItemChanging()) return;
    // At the highest level it moves to where "Upgrade" was, under the finger of whoever still clicks there.
    if (!upgradeBtn->object().activeSelf() && CountClick(LONG_PAUSE) > 1) return;
    isEquipped = true;
    Hide();
    // Hide leaves itemRef in place, so the callback still gets the item.
    onEquipBtnClick(*itemRef);
    Runtime::Audio::play("Click");
}

void ItemSpecificationMenu::onDisassemble() {
    if (IsAnimating() || changes().IsItemChanging()) return;
    menu().disassemblePopup->Show();
    Hide();
}

// Many click twice and want one level. Whoever clicks on wants more.
void ItemSpecificationMenu::OnUpgradeClick() {
    // Of three quick clicks the first and the third go on and the second is dropped. Counting
    // comes before the other checks, so a click that they refuse still belongs to the series.
    if (CountClick(PAUSE) == 2) return;
    const auto* next = resources().GetEquipmentLevelResource(itemRef->level);
    if (IsAnimating() || !next) return;
    const int32_t missing = next->coins - player().GetCoins();
    if (missing > 0) {
        const auto bought = [this, coins = next->coins, asked = itemRef->Clone()](bool success) {
            // While the purchase box was open the card may have closed or moved on to another
            // item. A purchase that succeeded goes straight on to the upgrade, at the price read
            // when the button was clicked.
            if (Shows(*asked)) success ? UpgradeItem(coins) : Hide();
        };
        const CurrencyType scroll = ShownKind().resourceToUpgrade;
        if (player().GetScrollsCount(scroll) < next->scrolls && !menu().bankMenu->OffersScrolls(scroll))
            TellToTakeApart();  // before he pays for coins that don't help him
        GameRegister::Get<AppMenu>()->coinsPurchaseBox->Show(missing, {this, bought});
    } else {
        UpgradeItem(next->coins);
    }
    Runtime::Audio::play("Click");
}

void ItemSpecificationMenu::UpgradeItem(int32_t coins) {
    // Checked here as well as on the click, because the way through the purchase box arrives
    // later, when another change may have begun.
    if (IsAnimating() || changes().IsItemChanging()) return;
    ToggleBtns(false);
    changes().SetIsItemChanging(true);
    const auto answer = [this, coins, asked = itemRef->Clone()](ErrorEnum error, bool profileReplaced) {
        // Cleared first and whatever the result, or no item could be changed any more. The clone
        // tells both outcomes which item was meant, even if the card shows another by now.
        changes().SetIsItemChanging(false);
        if (error == ErrorEnum::OK)
            OnUpgraded(*asked, coins);
        else
            OnUpgradeFailed(*asked, error, profileReplaced);
    };
    GameRegister::Get<SpendMoneyController>()->BuyItemUpgrade(*itemRef, {this, answer});
}

void ItemSpecificationMenu::OnUpgraded(const EquipmentRef& old, int32_t coins) {
    const auto upgraded = old.NewWithLevel(old.level + 1);
    MobileLogger::log(Runtime::format("UpgradeItem({0}->{1}): true", old.ToString(), upgraded->ToString()), true);
    if (Shows(old)) {
        // Must come before ReInit, which reads level, price and buttons from the reference.
        itemRef = upgraded;
        ReInit();
        // Starts the pause now, not at the last click, as the answer may have taken longer than
        // LONG_PAUSE. A tap on "Equip" within 0.8 s then counts as part of the upgrade clicks and
        // is ignored.
        if (!upgradeBtn->object().activeSelf()) lastClick = Runtime::Time::sinceStart();  // he has yet to see "Equip"
        if (!IsAnimating()) Strike();
    }
    // From here on it doesn't matter whether the card is still open: coins and item have changed
    // either way.
    menu().topMenu->UpdateAllParameters(true, true);
    menu().equipmentMenu->UpdateMenu();
    Runtime::Audio::play("UpgradeItem");
    ::Korvath::Utils::StatisticEventsUtils::SendSpendVirtualCurrencyEvent(
        Runtime::format("{0}.{1}", Runtime::nameOf(upgraded->currency), upgraded->level), "COINS", coins);
}

void ItemSpecificationMenu::OnUpgradeFailed(const EquipmentRef& refused, ErrorEnum error, bool profileReplaced) {
    MobileLogger::logWarning(Runtime::format("UpgradeItem({0}): false", refused.ToString()), true);
    // A replaced profile may hold other items than the menu lists, so the list is refreshed
    // whether or not the card is open.
    if (profileReplaced) menu().equipmentMenu->UpdateMenu();
    const CurrencyType scroll = resources().GetCurrencyResource(refused.currency).resourceToUpgrade;
    // The shop can't help with scrolls it doesn't offer, so the card stays open with a hint and
    // nobody is sent there.
    if (error == ErrorEnum::NOT_ENOUGH_SCROLLS && !menu().bankMenu->OffersScrolls(scroll)) {
        if (Shows(refused)) TellToTakeApart();
        return;
    }
    if (Shows(refused)) Hide();
    // Only a lack of something leads to the shop. Other errors end with a message.
    if (!Network::Transport::Generated::ErrorEnumX::IsNotEnoughError(error))
        return BankMessage::ShowRetryLaterPopup(error, true);
    menu().LeadToShop(upgradeBtn->object());
    menu().bankMenu->ScrollToTop();
    menu().bankMenu->ScrollToOffers();  // they bring scrolls
    BankMessage::ShowErrorPopup("NotEnoughMaterials", true);
}

// In place of the price in scrolls, until the card is filled anew.
void ItemSpecificationMenu::TellToTakeApart() {
    // Comes first, as it writes the price and the usual note that the next two lines replace. It
    // also makes the buttons catch touches again after a refused upgrade.
    ReInit();
    ShowScrolls(false);
    itemMaxLevelReached->setText(translate("NotEnoughScrollsOfKind"));
}

// The card shakes under the blow, then sparks fly from the item.
void ItemSpecificationMenu::Strike() {
    Runtime::SceneObject& panel = popupTransform->object();
    Runtime::SceneObject& cell = card.resourceCell->object();
    for (Runtime::SceneObject* struck : {&panel, &cell}) {
        // A blow can fall while the last one still shakes. Without the reset the new punch would
        // start from a distorted size and could leave it behind.
        Runtime::killTweens(*struck);
        struck->setLocalScale(Vector3::ONE);
    }
    // The background can't be clicked during the shake. Show unlocks it too, for a card closed
    // before the shake has ended.
    bgButton->setInteractable(false);
    Runtime::punchScale(panel, Vector3::ONE * 0.05f, 1, {.vibrato = 10, .elasticity = 0.5f})
        .onComplete([this] { bgButton->setInteractable(true); })
        .play();
    Runtime::punchScale(cell, Vector3::ONE * 0.15f, 2, {.vibrato = 5, .elasticity = 0.5f})
        .delay(0.5f)
        .onComplete([&cell] { cell.setLocalScale(Vector3::ONE); })
        .play();
    ::Korvath::Utils::Wait::ForSeconds(0.5f, {this, [this] { upgradeEffect->play(); }});
}

// A reroll of one of the card's properties; none when it failed. The item may turn out to be another one then.
void ItemSpecificationMenu::OnItemUpdate(const Shared<EquipmentItem>& item) {
    // Without an item there is no new hash to take over, so the card is filled again from the
    // reference it has, and closes if that no longer leads to an item.
    if (!item) return ReInit();
    itemRef->propsHash = item->GetPropsHash();
    // All cells are updated, not just the rolled one, because the price of each depends on the
    // item's roll count.
    for (const auto& cell : card.propertyCells) cell->UpdateItem(*item);
}

}  // namespace Korvath::GUI::Equipment

// An explicit instantiation, which brings the template's members into being for this class without
// any other use of them here.
template struct Runtime::Registered<Korvath::GUI::Equipment::ItemSpecificationMenu>;
