/*
 * Sells the coins missing for a purchase and tells whoever asked how it went. Show keeps the
 * amount and the callback and prints the price, a click sends the purchase to
 * SpendMoneyController, and the answer ends in OnBought. There the way parts: with the menu in
 * view a refusal leads to the bank tab, without it to HelpToPay. The flag buying outlasts the
 * closing of the box, so one purchase has to be answered before the next can start.
 */
#include "gui/menu/CoinsPurchaseBox.h"

#include "data/UserProfile.h"
#include "features/economy/ProductReceivingService.h"
#include "features/economy/SpendMoneyController.h"
#include "gui/Shortcuts.h"
#include "gui/bank/BankMenu.h"
#include "gui/bank/SimpleBankMenu.h"
#include "gui/menu/MainMenu.h"
#include "gui/menu/TopMenu.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Text.h"
#include "runtime/widgets/Button.h"
#include "services/GameRegister.h"
#include "windows/WindowTweenHelper.h"

namespace Korvath::GUI::Main {

static int32_t PriceOf(int32_t coins) {
    return GameRegister::Get<Bank::ProductReceivingService>()->GetCoinExchangePrice(coins);
}

void CoinsPurchaseBox::describe(Runtime::Fields& fields) {
    TweenableWindow::describe(fields);
    fields.ref("price", price);
    fields.ref("buyBtn", buyBtn);
    fields.call("Close", &CoinsPurchaseBox::Close);
}

void CoinsPurchaseBox::Show(int32_t coins, Runtime::Action<bool> asked) {
    needToBuy = coins;
    callback = std::move(asked);
    Utils::WindowTweenHelper::ReOpen(*this);
    Utils::WindowTweenHelper::DarkenInRealTime(*this);
    buyBtn->setHandler({this, &CoinsPurchaseBox::OnBuyBtnClick});
    // Reopened while an answer is still due, the box keeps its button off; the answer switches it
    // on again.
    buyBtn->setInteractable(!buying);
    price->setText(Runtime::format("x{0}", PriceOf(needToBuy)));
}

// The box may be opened for somebody else before the answer comes.
void CoinsPurchaseBox::OnBuyBtnClick() {
    buying = true;
    buyBtn->setInteractable(false);
    GameRegister::Get<Network::Controllers::SpendMoneyController>()->BuyCoins(
        needToBuy, {this, [this, needed = needToBuy, asked = callback](bool result) {
                        buying = false;
                        buyBtn->setInteractable(true);
                        OnBought(result, needed, asked);
                    }});
    Utils::WindowTweenHelper::Hide(*this, {}, "");
}

void CoinsPurchaseBox::OnBought(bool result, int32_t needed, const Runtime::Action<bool>& asked) {
    if (!menu().IsShowed()) {
        if (result) return asked(true);
        // HelpToPay takes callbacks without arguments, so tell(true) and tell(false) each wrap the
        // caller's callback around a fixed answer.
        const auto tell = [asked](bool canPay) { return [asked, canPay] { asked(canPay); }; };
        return Bank::HelpToPay(PriceOf(needed), tell(true), tell(false));
    }
    if (result) {
        menu().topMenu->UpdateAllParameters(true, true);
    } else {
        // The bank is opened before it is scrolled. The caller then hears false at once, without
        // waiting for the player to buy crystals.
        menu().GoToScreen(Common::MainMenuScreenIndex::BANK, false);
        menu().bankMenu->ScrollToCrystals();
    }
    asked(result);
}

void CoinsPurchaseBox::Close() { Utils::WindowTweenHelper::Hide(*this); }

}  // namespace Korvath::GUI::Main

template struct Runtime::Registered<Korvath::GUI::Main::CoinsPurchaseBox>;
