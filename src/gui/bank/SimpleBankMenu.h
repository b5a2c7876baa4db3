#pragma once

#include <cstdint>

#include "runtime/base/Names.h"
#include "runtime/base/Signal.h"
#include "runtime/scene/Component.h"

namespace Korvath::GUI::Bank {

class CrystalsSection;
class OfferSection;

// The reduced bank: crystals and the starter offer, wherever somebody is short of them.
class SimpleBankMenu : public Runtime::Component {
public:
    void Init();
    void Show(Runtime::Action<> closeCallback);
    void Exit();

    void describe(Runtime::Fields& fields) override;

private:
    Runtime::Ref<Runtime::Button> exitBtn;
    Runtime::Ref<Bank::OfferSection> OfferSection;
    Runtime::Ref<Bank::CrystalsSection> CrystalsSection;
    Runtime::Action<> closeCallback;
};

// For whoever couldn't pay that many crystals: opens the reduced bank. When it closes `payAgain` runs if the player has
// them now, else `givenUp`. Say before what he lacks, if nobody has.
//   service->BuyAbilitySpinByCredits(onSuccess, {this, [this](ErrorEnum error) {
//       if (error == ErrorEnum::NOT_ENOUGH_CREDITS) Bank::HelpToPay(price, {this, &NewAbilityWindow::SpinAgain});
//   }});
void HelpToPay(int32_t credits, Runtime::Action<> payAgain, Runtime::Action<> givenUp = {});

}  // namespace Korvath::GUI::Bank
