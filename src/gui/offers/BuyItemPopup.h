/*
 * Declares the window that shows an item with its price and hands a tap on the buy button back to
 * the caller. One instance can serve many items, since each Show() replaces the texts, the cells,
 * the price and the callback. The parts of the window are held as references that describe() names
 * to the runtime.
 */
#pragma once

#include <vector>

#include "data/ItemsNames.h"
#include "protocol/AwardsNames.h"
#include "runtime/base/Names.h"
#include "runtime/base/Signal.h"
#include "windows/BaseUIWindow.h"
#include "windows/TweenableWindow.h"

namespace Korvath::Model::Price {
// A declaration is enough, as the price is only passed by reference here.
struct PriceComponent;
}
namespace Korvath::GUI {
class CommonRewardCell;
class ResourceCell;
}  // namespace Korvath::GUI

namespace Korvath::GUI::Common {

// What an item is and costs, before it is bought. Paying is the caller's.
class BuyItemPopup : public TweenableWindow<BaseUIWindow> {
public:
    using Award = Generated::Korvath::Messages::Structures::GenericAwardStructure;
    using PriceComponent = Model::Price::PriceComponent;

    // The item and the price are read during the call and not kept; only the callback stays, for
    // the tap.
    void Show(const Award& item, const PriceComponent& price, Runtime::Action<> onBuyBtnCallBack);
    void Hide() override;
    void onBuyBtnClick();

    void describe(Runtime::Fields& fields) override;

private:
    using CurrencyResource = Resources::Items::Currency::CurrencyResource;
    using BaseUIWindow::Show;

    void ToggleBuyBtn(bool enable);
    void ShowCell(const Award& item);
    void ShowHeroType(int32_t heroId);
    void ShowLines(const CurrencyResource& resource, const Award& item);
    void ShowPrice(const PriceComponent& price);

    Runtime::Ref<Runtime::Text> itemName;
    Runtime::Ref<Runtime::Image> attackTypeIcon;
    Runtime::Ref<Runtime::Text> attackTypeText, itemDesc, effectTitle, effect, itemParams;
    Runtime::Ref<ResourceCell> resourceCell;
    Runtime::Ref<CommonRewardCell> rewardCell;  // for scrolls
    Runtime::Ref<Runtime::Text> priceText;
    Runtime::Ref<Runtime::Image> priceIcon;
    Runtime::Ref<Runtime::Button> buyBtn;
    Runtime::Ref<Runtime::Text> specificationsText;
    Runtime::Ref<Runtime::SceneObject> heroTypeContainer, descPanel;  // not for scrolls
    // Laid out one after another at the end of Show(), so their order matters.
    std::vector<Runtime::Ref<Runtime::Rectangle>> rebuildOrder;
    // Replaced by each successful Show(); it must be callable, as a tap runs it unchecked.
    Runtime::Action<> onBuyBtnCallBack;
};

}  // namespace Korvath::GUI::Common
