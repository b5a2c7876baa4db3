#pragma once

#include <string_view>

#include "features/economy/Prices.h"
#include "gui/economy/AwardPopups.h"
#include "runtime/base/Names.h"

namespace Korvath::GUI::Common {

// A pass on sale.
class GoldPassItem : public Runtime::Component {
public:
    using Listener = Runtime::Action<const Bank::Product&>;

    void Init(std::string_view titleKey, std::string_view descriptionKey, std::string_view nameKey,
              Bank::Product product, Listener onClick);
    // For who has paid a part already: the whole pass's price is shown beside his own.
    void InitDiscount(const Bank::Product& discounted, const Bank::Product& old);

    void describe(Runtime::Fields& fields) override;

private:
    Runtime::Ref<Runtime::Text> title, description, nameLabel, priceValue, priceDescription;
    Runtime::Ref<Runtime::SceneObject> discountBadge;
    Runtime::Ref<Runtime::Text> oldPriceValue;
    Runtime::Ref<Runtime::Button> button;
    Listener onClickAction;
    Bank::Product resource;
};

// The better passes. It also opens by itself now and then.
class BuyBattlePassPopup : public AbstractAwardPopup {
public:
    static constexpr const char* SHOW_BATTLE_PASS_POPUP_LAST_TIME = "ShowBattlePassPopupLastTime";

    void Init();
    virtual void Show();  // not for who has the best
    virtual void Hide();
    void ShowOnEntryIfNecessary();
    bool IsShown() const { return isShown; }

    void describe(Runtime::Fields& fields) override;

private:
    using Product = Bank::Product;

    bool MayShowByItself() const;
    void ShowPasses();
    void OnPassClick(const Product& pass);

    Runtime::Ref<Runtime::Text> closeText;
    Runtime::Ref<Runtime::Button> closeCollider;
    Runtime::Ref<GoldPassItem> goldPassItem, silverPassItem;
    Product battlePassBaseToSilver, battlePassSilverToGold, battlePassBaseToGold;
    bool isWasShown = false;  // by itself, since the start
    bool isShown = false;
};

}  // namespace Korvath::GUI::Common
