/*
 * Shows what an item would give back and, on a tap of the continue button, asks the controller to
 * take it apart. Init has to hand over the item before Show, which opens the window and fills it
 * through UpdateMenu. The answer arrives in OnDisassembleResult, which closes the window,
 * refreshes the menu and shows the refund from the response, not the previewed amounts.
 */
#include "gui/items/DisassemblePopup.h"

#include "common/MobileLogger.h"
#include "data/Items.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "features/equipment/FuseEquipmentController.h"
#include "gui/Shortcuts.h"
#include "gui/economy/ResourceCell.h"
#include "gui/items/Refund.h"
#include "gui/menu/MainMenu.h"
#include "protocol/Equipment.h"
#include "protocol/Handshake.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Text.h"
#include "services/GameRegister.h"
#include "windows/WindowTweenHelper.h"

namespace Korvath::GUI::Equipment {

using Network::Controllers::FuseEquipmentController;

void DisassemblePopup::describe(Runtime::Fields& fields) {
    TweenableWindow::describe(fields);
    fields.ref("resourceCell", resourceCell);
    fields.ref("cells", cells);
    fields.ref("continueButton", continueButton);
    fields.call("Hide", &DisassemblePopup::Hide);
}

void DisassemblePopup::Show() {
    Utils::WindowTweenHelper::ReOpen(*this);
    UpdateMenu();
}

// A preview: the server decides what comes back.
void DisassemblePopup::UpdateMenu() {
    // Without an item the cells keep their old content and the button its old handler.
    if (!itemRef) return;
    resourceCell->SetCurrencyResource(itemRef->currency, itemRef->level);
    const auto& kind = *resourceCell->GetItemResource();
    const auto* base = resources().GetDisassemblingResource(kind.rarity);
    const auto* level = resources().GetEquipmentLevelResource(itemRef->level);
    // Adds the base amount for the rarity to the total spent on reaching the level: 50 and 300
    // give "x350". Without a level entry the base stands alone, and without a base entry the
    // number is left out.
    const auto label = [&](int32_t basic, int32_t spent) {
        return base ? Runtime::format("x{0}", basic + (level ? spent : 0)) : std::string("x");
    };
    cells[0]->Icon->setPicture(resources().GetSprite("coinIcon"));
    cells[0]->Label->setText(label(base ? base->coins : 0, level ? level->totalCoinsToReach : 0));
    cells[1]->Icon->setPicture(resources().GetCurrencyResource(kind.resourceToUpgrade).icon);
    cells[1]->Label->setText(label(base ? base->scrollsCount : 0, level ? level->totalScrollsToReach : 0));
    continueButton->setHandler({this, &DisassemblePopup::OnContinueClick});
}

void DisassemblePopup::OnContinueClick() {
    // UpdateMenu attaches this handler only after it has found an item in itemRef.
    GameRegister::Get<FuseEquipmentController>()->DisassembleEquip(*itemRef,
                                                                   {this, &DisassemblePopup::OnDisassembleResult});
}

void DisassemblePopup::OnDisassembleResult(const Shared<DisassembleEquipResponse>& response) {
    Quorvane::Logging::MobileLogger::log("--- OnDisassembleResult, msg: " + response->ToString(), true);
    Hide();
    menu().UpdateAllParameters(false, true);
    ShowRefund(response->refund);
}

void DisassemblePopup::Hide() { Utils::WindowTweenHelper::Hide(*this); }

}  // namespace Korvath::GUI::Equipment

template struct Runtime::Registered<Korvath::GUI::Equipment::DisassemblePopup>;
