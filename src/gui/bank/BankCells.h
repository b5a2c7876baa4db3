#pragma once

#include <vector>

#include "features/economy/Prices.h"
#include "protocol/AwardsNames.h"
#include "protocol/EnumsNames.h"
#include "runtime/base/Names.h"
#include "runtime/base/Signal.h"
#include "runtime/base/Vectors.h"
#include "runtime/scene/Component.h"

namespace Korvath::GUI::Common {
class NotificationLabel;
}

namespace Korvath::GUI::Bank {

using Award = Generated::Korvath::Messages::Structures::GenericAwardStructure;
using Awards = std::vector<Shared<Award>>;

// What a cell asks for. The position is that of the cell, or zero.
using CellCallback = Runtime::Action<const Product&, Runtime::Vector2>;
using KindCallback = Runtime::Action<const Product&, Runtime::Vector2, WithdrawKindEnum>;

// A product on its shelf. Whoever can't show it raises an error, and the shelf goes without.
class BaseCellBehaviour : public Runtime::Component {
public:
    virtual void Init(const Product& product, const CellCallback& buyCallback);
    virtual void OnButtonClick();

    void describe(Runtime::Fields& fields) override;

protected:
    Runtime::Vector2 Position() const;

    Runtime::Ref<Runtime::Image> Icon;
    Runtime::Ref<Runtime::Button> button;
    Product resource;
    CellCallback buyCallback;
};

class CrystalCellBehaviour : public BaseCellBehaviour {
public:
    void Init(const Product& product, const CellCallback& buyCallback) override;
    void OnButtonClick() override;

    void describe(Runtime::Fields& fields) override;

private:
    Runtime::Ref<Runtime::Text> CrystalsText, PriceText;
};

// Coins or runes, for crystals or one of the day's videos.
class CoinCellBehaviour : public BaseCellBehaviour {
public:
    void Init(const Product& product, const KindCallback& buyCallback);
    void OnButtonClick() override;

    void describe(Runtime::Fields& fields) override;

private:
    static constexpr int32_t HOURS = 8;

    using BaseCellBehaviour::Init;
    void ShowAdsAttempts(int32_t attempts);

    Runtime::Ref<Runtime::Text> coinsText, crystalsText, titleText;
    Runtime::Ref<Runtime::SceneObject> crystalsPrice, adsPrice;
    Runtime::Ref<Common::NotificationLabel> adsNotificationLabel;
    int32_t priceInCrystals = 0, coinsCount = 0;
    bool isAdsAttemptAvailable = false;
    KindCallback buyByKindCallback;
};

}  // namespace Korvath::GUI::Bank
