/*
 * Declares a button that offers battles for money and energy, and a row that shows one battle's
 * awards in pooled cells.
 */
#pragma once

#include <cstdint>
#include <string_view>

#include "gui/economy/AwardPopups.h"
#include "runtime/base/Names.h"
#include "runtime/scene/Component.h"

namespace Korvath::GUI::FastBattle {

class FastBattleButton : public Runtime::Component {
public:
    void Init(std::string_view title, std::string_view price, const Runtime::Picture* priceIcon,
              std::string_view energyPrice, Runtime::Action<> onClick);

    void describe(Runtime::Fields& fields) override;

    // Public because the popup switches it on and off and changes its look.
    Runtime::Ref<Runtime::Button> button;

private:
    Runtime::Ref<Runtime::Text> Title;
    Runtime::Ref<Runtime::Image> MoneyIcon;
    Runtime::Ref<Runtime::Text> MoneyPriceText, EnergyPriceText;
    // Replaced by each Init and run by the button's handler.
    Runtime::Action<> onClickAction;
};

// What one battle brought.
class FastBattleRewardItem : public Runtime::Component {
public:
    static constexpr size_t CELLS_IN_VIEW = 6;

    void Init(int32_t battleNumber, Common::Awards awards);
    void FadeIn(float seconds);
    // Returns the cells to the row's own pool. The popup calls this before it gives the row itself
    // back.
    void HideCells();

    void describe(Runtime::Fields& fields) override;

private:
    Runtime::Ref<Runtime::Text> Title;
    Runtime::Ref<Runtime::CanvasGroup> canvasGroup;
    Runtime::Ref<Runtime::SceneObject> cellsContainer;
    Runtime::Ref<::Korvath::Utils::ObjectPool> cellsPool;
    Runtime::Ref<Runtime::ScrollArea> scrollRect;
};

}  // namespace Korvath::GUI::FastBattle
