/*
 * Runs the talents tab, where the player buys an upgrade and a light wanders over the stones until
 * it stops at the talent gained. A click leads through Buy, and the coins box if money is short,
 * to StartGeneration, which holds touches and sends the purchase. OnBought then either undoes the
 * hold and reports the error or starts the animation, whose end in OnChosen opens the upgrade
 * window. The drawing field marks this whole span: ReInit postpones itself while it is set, and
 * outdated remembers that.
 */
#include "gui/talents/TalentsMenu.h"

#include <algorithm>

#include "data/ItemEnumsX.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "data/UserProfile.h"
#include "features/economy/BankMessage.h"
#include "features/economy/SpendMoneyController.h"
#include "gui/Shortcuts.h"
#include "gui/equipment/EquipmentMenu.h"
#include "gui/menu/BottomMenu.h"
#include "gui/menu/CoinsPurchaseBox.h"
#include "gui/menu/MainMenu.h"
#include "gui/menu/TopMenu.h"
#include "gui/talents/TalentCell.h"
#include "gui/talents/TalentUpgradeWindow.h"
#include "platform/StatisticEventsUtils.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Random.h"
#include "runtime/base/Text.h"
#include "runtime/motion/Tween.h"
#include "runtime/scene/Fields.h"
#include "runtime/sound/Audio.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Canvas.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/Localisation.h"
#include "services/GameRegister.h"
#include "windows/AppMenu.h"

namespace Korvath::GUI::Talents {

using Resources::TalentLevelResource;
using Runtime::Vector3;
using Runtime::Localisation::translate;

namespace {

using ::Korvath::Common::TalentType;
using ::Korvath::Common::TalentTypeX;

// Ties a talent to its stone. The place in TALENTS is also the index in cells, and describe,
// ReInit and Find rely on that.
struct Talent {
    TalentType talent;
    const char* field;  // of the tab's scene, for its stone
};
constexpr Talent TALENTS[] = {
    {TalentType::AGILITY, "agility"},
    {TalentType::ATTACK, "attack"},
    {TalentType::ENHANCE_EQUIPMENT, "enhanceEquipment"},
    {TalentType::HEALING, "healing"},
    {TalentType::HEALTH, "health"},
    {TalentType::MASTERY, "mastery"},
    {TalentType::IRON_SHIELD, "ironShield"},
    {TalentType::LEADERSHIP, "leadership"},
    {TalentType::TIME_REWARD, "timeReward"},
    {TalentType::SPEED, "speed"},
    {TalentType::BLOCK, "block"},
    {TalentType::BOOST, "boost"},
};
static_assert(TalentTypeX::AllIn(TALENTS), "A talent has no stone on the tab: it has no line in TALENTS.");

constexpr float BETWEEN = 0.25f;  // seconds from one stone to the next
constexpr float SHAKE_TIME = 0.2f, PUNCH_TIME = 2;

// Null once the last upgrade is bought, so callers check it before use.
const TalentLevelResource* NextUpgrade() { return resources().GetTalentLevelResource(player().GetTalentUpgrade() + 1); }

}  // namespace

void TalentsMenu::describe(Runtime::Fields& fields) {
    MainMenuTab::describe(fields);
    for (size_t i = 0; i < std::size(TALENTS); ++i) fields.ref(TALENTS[i].field, cells[i]);
    fields.ref("upgradedText", upgradedText);
    fields.ref("upgradeBtn", upgradeBtn);
    fields.ref("priceText", priceText);
    fields.ref("buttonPanel", buttonPanel);
    fields.ref("reachLevelText", reachLevelText);
    fields.ref("cancelHintBtn", cancelHintBtn);
}

void TalentsMenu::ReInit() {
    // Set when a redraw comes in the middle of a draw, for OnChosen to catch up on, and cleared by
    // a redraw that really runs.
    outdated = drawing != nullptr;
    if (drawing) return;  // the profile knows already what the light is still looking for
    upgradeBtn->setHandler({this, &TalentsMenu::OnUpgradeBtnClicked});
    const auto cancelHint = [this] {
        HideAllHints();
        Runtime::Audio::play("Click");
    };
    cancelHintBtn->setHandler({this, cancelHint});
    for (size_t i = 0; i < std::size(TALENTS); ++i) InitTalent(TALENTS[i].talent, *cells[i]);
    upgradedText->setText(translate("Upgraded", player().GetTalentUpgrade()));
    ShowNextUpgrade();
    HideAllHints();
    menu().bottomMenu->UpdateTalentCellNotificationCounter();
}

void TalentsMenu::InitTalent(TalentType type, TalentCell& cell) {
    cell.SetLevel(this, type, player().GetTalentLevelByType(type));
}

void TalentsMenu::ShowNextUpgrade() {
    const auto* next = NextUpgrade();
    // Without a next upgrade this is false too, so the panel gives way to the text, which then
    // tells that the maximum is reached.
    const bool levelReached = next && player().GetLevel() >= next->levelCap;
    buttonPanel->setActive(levelReached);
    reachLevelText->object().setActive(!levelReached);
    if (next) priceText->setText(std::to_string(next->price));
    if (levelReached) return;
    reachLevelText->setText(next ? translate("ReachLevel", next->levelCap) : translate("MaximumUpgradeReached"));
}

void TalentsMenu::HideAllHints() {
    for (const auto& cell : cells) cell->HideHint();
}

bool TalentsMenu::IsTalentsReadyForUpgrade() const {
    const auto* next = NextUpgrade();
    return next && player().GetLevel() >= next->levelCap && player().GetCoins() > next->price;
}

void TalentsMenu::OnUpgradeBtnClicked() {
    if (const auto* next = NextUpgrade()) Buy(*next);
    Runtime::Audio::play("Click");
}

void TalentsMenu::Buy(const TalentLevelResource& next) {
    // With a price of 500 and 320 coins, 180 are lacking and the box offers to buy them. At 500
    // coins or more the result is 0 or less and the draw starts at once.
    const int32_t lack = next.price - player().GetCoins();
    if (lack <= 0) return StartGeneration(next);
    // Captures a reference to the resource record, not a copy, so that record has to stay in place
    // until the box answers.
    const auto goOn = [this, &next](bool bought) {
        if (bought) StartGeneration(next);
    };
    GameRegister::Get<AppMenu>()->coinsPurchaseBox->Show(lack, {this, goOn});
}

void TalentsMenu::StartGeneration(const TalentLevelResource& resource) {
    OnTalentUpgrade.raise();
    // What HoldTouches returns is kept until Unblock, and while it is not null it also tells
    // ReInit to wait.
    drawing = menu().HoldTouches();
    buttonPanel->setActive(false);
    HideAllHints();
    GameRegister::Get<Network::Controllers::SpendMoneyController>()->BuyTalent(
        {this, [this, level = resource.level, price = resource.price](ErrorEnum error, int32_t talent) {
             OnBought(error, talent, level, price);
         }});
}

void TalentsMenu::OnBought(ErrorEnum error, int32_t talent, int32_t level, int32_t price) {
    // Done before the error is looked at, so the coins and the hero's strength are brought up to
    // date after a failure as well.
    menu().topMenu->UpdateAllParameters(true, true);
    menu().equipmentMenu->UpdateMenu();  // it shows how strong the hero is
    if (error != ErrorEnum::OK || !Find(talent)) {
        // Has to come before ReInit, which would otherwise see the draw still running, mark itself
        // outdated and return. ReInit then decides anew whether the button panel, hidden at the
        // start, is shown.
        Unblock();
        ReInit();
        return BankMessage::ShowRetryLaterPopup(error, true);
    }
    ShowRandomGeneration(static_cast<TalentType>(talent));
    ::Korvath::Utils::StatisticEventsUtils::SendSpendVirtualCurrencyEvent(Runtime::format("{0}.{1}", "talents", level),
                                                                          "COINS", price);
}

// Gives null for a number that has no line in TALENTS. OnBought uses that to refuse an unknown
// talent, so ShowRandomGeneration can rely on finding its stone.
TalentCell* TalentsMenu::Find(int32_t talent) const {
    const auto found = std::ranges::find(TALENTS, static_cast<TalentType>(talent), &Talent::talent);
    return found == std::end(TALENTS) ? nullptr : cells[static_cast<size_t>(found - TALENTS)].get();
}

void TalentsMenu::ShowRandomGeneration(TalentType chosenType) {
    TalentCell* chosen = Find(static_cast<int32_t>(chosenType));
    std::vector<Runtime::Ref<TalentCell>> others(cells.begin(), cells.end());
    // The chosen stone is left out of the shuffle, since its turn comes last.
    std::erase(others, chosen);
    Runtime::Random::shuffle(others);
    float delay = 0;
    for (const auto& cell : others) {
        // A shake is shorter than the step to the next stone, 0.2 against 0.25 seconds, so one
        // frame goes out before the next lights up.
        Runtime::shakeScale(cell->object(), SHAKE_TIME, {.strength = Vector3::ONE * 0.2f, .vibrato = 15})
            .delay(delay)
            .onStart([cell] {
                cell->ShowSelectionFrame(true);
                Runtime::Audio::play("CellSpin");
            })
            .onComplete([cell] { cell->ShowSelectionFrame(false); })
            .play();
        // After the loop this is the start of the final stone: with twelve stones, the eleven
        // others start at 0 to 2.5 seconds, the chosen one at 2.75, and its punch ends at 4.75.
        delay += BETWEEN;
    }
    Runtime::punchScale(chosen->object(), Vector3::ONE * 0.15f, PUNCH_TIME, {.vibrato = 5, .elasticity = 0.5f})
        .delay(delay)
        .onStart([chosen] {
            Runtime::Audio::play("CellSpinStop");
            chosen->ShowSelectionFrame(true);
        })
        .onComplete([this, chosen] { OnChosen(*chosen); })
        .play();
}

// Ends the draw. The upgrade window reads the level from the profile and not from this cell, so it
// can open before the tab is redrawn.
void TalentsMenu::OnChosen(TalentCell& cell) {
    cell.ShowSelectionFrame(false);
    buttonPanel->setActive(true);
    Runtime::Audio::play("UpgradeResult");
    menu().talentUpgradeWindow->Show(cell.GetType());
    Unblock();
    // Comes after Unblock, or ReInit would just postpone itself again. Without a missed redraw,
    // the tab is drawn anew when the upgrade window hides.
    if (outdated) ReInit();
}

void TalentsMenu::Unblock() { drawing = nullptr; }

}  // namespace Korvath::GUI::Talents

template struct Runtime::Registered<Korvath::GUI::Talents::TalentsMenu>;
