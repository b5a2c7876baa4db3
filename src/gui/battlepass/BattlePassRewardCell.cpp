/*
 * Shows the award of one tier and grade as locked, ready to take or taken, and lets a click act on
 * that state. Init asks BattlePassController for the state, fills the cell and picks the click
 * handler, and it must run again for a change to show. Taking is passed on to the battle pass
 * window; the click itself changes nothing in the cell.
 */
#include "gui/battlepass/BattlePassRewardCell.h"

#include "features/rewards/BattlePassController.h"
#include "gui/Shortcuts.h"
#include "gui/battlepass/BattlePassWindow.h"
#include "gui/battlepass/BuyBattlePassPopup.h"
#include "gui/economy/CommonRewardCell.h"
#include "gui/menu/MainMenu.h"
#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"
#include "runtime/widgets/Button.h"
#include "services/GameRegister.h"
#include "windows/PaymentHelper.h"

namespace Korvath::GUI::BattlePass {

using Network::Controllers::BattlePassController;

void BattlePassRewardCell::describe(Runtime::Fields& fields) {
    fields.ref("commonRewardCell", commonRewardCell);
    fields.ref("locked", locked);
    fields.ref("received", received);
    fields.ref("glow", glow);
    fields.ref("button", button);
}

void BattlePassRewardCell::Init(int32_t tier, BattlePassGrade cellGrade, std::string_view awardText) {
    const auto& controller = *GameRegister::Get<BattlePassController>();
    tierIx = tier;
    grade = cellGrade;
    const bool isLocked = controller.IsAwardLocked(tierIx, grade);
    const bool isTaken = controller.IsAwardTaken(tierIx, grade);
    locked->setActive(isLocked);
    received->setActive(isTaken);
    glow->setActive(!isLocked && !isTaken);
    ShowAward(awardText);
    // A taken award gets no handler, so one left from an earlier Init has to go first.
    button->clearHandlers();
    if (!isTaken)
        button->setHandler(
            {this, isLocked ? &BattlePassRewardCell::OnLockedClick : &BattlePassRewardCell::OnTakeClick});
}

void BattlePassRewardCell::ShowAward(std::string_view awardText) {
    const auto awards = Utils::PaymentHelper::TryExtractPaymentParams(awardText, 1);
    // Only the first award in the text is shown. If none can be read, the award is hidden while
    // the lock and the marks stay as Init set them.
    const bool any = awards && !awards->empty();
    commonRewardCell->object().setActive(any);
    if (any) commonRewardCell->Init(awards->front().Key, awards->front().Value, awards->front().MinRarityChance);
}

void BattlePassRewardCell::OnLockedClick() {
    // An award can be locked although its grade is unlocked; the purchase popup is no help there,
    // so the click does nothing.
    if (!GameRegister::Get<BattlePassController>()->IsUnlocked(grade)) menu().buyBattlePassPopup->Show();
}

void BattlePassRewardCell::OnTakeClick() {
    menu().battlePassWindow->SendBattlePassRewardRequest(tierIx, static_cast<int32_t>(grade));
}

void BattlePassRewardCell::Hide() { glow->setActive(false); }

}  // namespace Korvath::GUI::BattlePass

template struct Runtime::Registered<Korvath::GUI::BattlePass::BattlePassRewardCell>;
