#pragma once

#include <cstdint>
#include <string_view>

#include "runtime/base/Names.h"
#include "runtime/base/Signal.h"
#include "windows/TweenableWindow.h"

namespace Korvath::GUI::Bank {

// Asks before crystals are spent on coins or runes.
class CrystalPurchaseBox : public Common::TweenableWindow<> {
public:
    // The hours aren't shown.
    void Show(std::string_view iconName, int32_t priceInCrystals, int32_t count, int32_t hours,
              Runtime::Action<> buyAction);
    void OnBuyButtonClick();
    void Close();

    void describe(Runtime::Fields& fields) override;

private:
    Runtime::Ref<Runtime::Button> buyButton;
    Runtime::Ref<Runtime::Text> TitleText, CountText, PriceText;
    Runtime::Ref<Runtime::Image> Icon;
    Runtime::Action<> buyCallback;
};

}  // namespace Korvath::GUI::Bank
