#pragma once

#include <cstdint>

#include "runtime/base/Names.h"
#include "runtime/base/Signal.h"
#include "windows/TweenableWindow.h"

namespace Korvath::GUI::Main {

// Sells exactly the coins that a price lacks, in the menu and in a run.
class CoinsPurchaseBox : public Common::TweenableWindow<> {
public:
    // `callback` learns whether the coins are there, or, after a visit to the reduced bank, whether the crystals for
    // them are. Whoever closes the box without buying isn't called.
    void Show(int32_t needToBuy, Runtime::Action<bool> callback);
    void Close();
    void OnBuyBtnClick();

    void describe(Runtime::Fields& fields) override;

private:
    void OnBought(bool result, int32_t needed, const Runtime::Action<bool>& asked);

    Runtime::Ref<Runtime::Text> price;
    Runtime::Ref<Runtime::Button> buyBtn;
    Runtime::Action<bool> callback;
    int32_t needToBuy = 0;
    bool buying = false;  // the server hasn't answered yet
};

}  // namespace Korvath::GUI::Main
