/*
 * Runs a small shop window with the starter offer and crystals, and opens it for a player who is
 * short of them. Show keeps the close callback, activates the object and refills both sections
 * through Init; Exit hides the window and then runs the callback. Clicks on cells go to the full
 * bank menu.
 */
#include "gui/bank/SimpleBankMenu.h"

#include <utility>

#include "data/Products.h"
#include "data/UserProfile.h"
#include "gui/Shortcuts.h"
#include "gui/bank/BankMenu.h"
#include "gui/bank/OfferSection.h"
#include "gui/menu/MainMenu.h"
#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"
#include "runtime/sound/Audio.h"
#include "runtime/widgets/Button.h"

namespace Korvath::GUI::Bank {

void SimpleBankMenu::describe(Runtime::Fields& fields) {
    fields.optional("exitBtn", exitBtn);
    fields.ref("OfferSection", OfferSection);
    fields.ref("CrystalsSection", CrystalsSection);
}

void SimpleBankMenu::Init() {
    auto& bank = *menu().bankMenu;
    const CellCallback buy(&bank, &BankMenu::OnCellClick);
    const Product& offer = bank.GetStarterOfferResource();
    if (offer)
        OfferSection->Arrange([&] { OfferSection->InitByResource(offer, buy); });
    else
        OfferSection->Close();
    CrystalsSection->Arrange(
        [&] { CrystalsSection->Init(ActiveProducts(Resources::Payments::PaymentType::CREDITS), buy); });
}

void SimpleBankMenu::Show(Runtime::Action<> callback) {
    closeCallback = std::move(callback);
    Runtime::Audio::play("WindowOpen");
    object().setActive(true);
    Init();
    // The button is optional in the scene; without it somebody else has to call Exit.
    if (exitBtn) exitBtn->setHandler({this, &SimpleBankMenu::Exit});
}

void SimpleBankMenu::Exit() {
    Runtime::Audio::play("WindowClose");
    object().setActive(false);
    closeCallback();
}

void HelpToPay(int32_t credits, Runtime::Action<> payAgain, Runtime::Action<> givenUp) {
    menu().simpleBankMenu->Show([credits, payAgain = std::move(payAgain), givenUp = std::move(givenUp)] {
        // Read when the window closes, so crystals gained meanwhile count: for a price of 50, a
        // balance of 50 pays again and 49 gives up.
        const bool enough = player().GetCredits() >= credits;
        (enough ? payAgain : givenUp)();
    });
}

}  // namespace Korvath::GUI::Bank

template struct Runtime::Registered<Korvath::GUI::Bank::SimpleBankMenu>;
