#pragma once

#include <cstdint>
#include <string_view>

#include "data/ItemsNames.h"
#include "protocol/Enums.h"
#include "runtime/base/Names.h"
#include "windows/TweenableWindow.h"

namespace Korvath::GUI::Inventory {

// What a scroll or a supply is good for, and how many of them the player has.
class CurrencyItemInfoPopup : public Common::TweenableWindow<> {
public:
    void Show(const Resources::Items::Currency::CurrencyResource& item, int32_t count);
    void Show(Korvath::Common::BonusType supply, int32_t count);
    void Hide();

    void describe(Runtime::Fields& fields) override;

private:
    void Open(const Runtime::Picture* picture, std::string_view nameTerm, std::string_view descriptionTerm,
              int32_t count);

    Runtime::Ref<Runtime::Text> itemName, itemDesc, quantity;
    Runtime::Ref<Runtime::Image> icon;
};

}  // namespace Korvath::GUI::Inventory
