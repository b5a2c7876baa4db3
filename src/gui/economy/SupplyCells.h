/*
 * Declares the widgets for things that come in numbers: a coin total, and two clickable cells
 * built on one base. The base owns the number and the way it is displayed, while each derived cell
 * adds what its content is and an action that passes the cell by reference.
 */
#pragma once

#include <cstdint>

#include "data/ItemsNames.h"
#include "protocol/Enums.h"
#include "runtime/base/Names.h"
#include "runtime/base/Signal.h"
#include "runtime/scene/Component.h"

// Cells of what is counted, not worn.
namespace Korvath::GUI::Inventory {

class CoinResource : public Runtime::Component {
public:
    void SetCoinsCount(int32_t coins);

    void describe(Runtime::Fields& fields) override;

private:
    Runtime::Ref<Runtime::Text> count;
};

// An icon with "x3" on it.
class CountedCell : public Runtime::Component {
public:
    int32_t Count() const { return count; }
    // Virtual, so an override also receives the amounts that SetCurrencyResource and Init pass on.
    virtual void SetCount(int32_t value);

    void describe(Runtime::Fields& fields) override;

protected:
    void SetIcon(const Runtime::Picture* picture);

private:
    Runtime::Ref<Runtime::Image> icon;
    Runtime::Ref<Runtime::Text> countText;
    int32_t count = 0;
};

class ScrollCell : public CountedCell {
public:
    using CurrencyResource = Resources::Items::Currency::CurrencyResource;

    virtual void SetCurrencyResource(Korvath::Common::CurrencyType type, int32_t count);
    void OnClick();
    const CurrencyResource* Resource() const { return resource; }

    void describe(Runtime::Fields& fields) override;

    Runtime::Action<ScrollCell&> onSelected;

private:
    // Not owned. Null until the first SetCurrencyResource, which is how OnClick tells a cell that
    // is still unfilled.
    const CurrencyResource* resource = nullptr;
};

class SupplyCell : public CountedCell {
public:
    void Init(Korvath::Common::BonusType type, int32_t count);
    void OnClick();
    Korvath::Common::BonusType Type() const { return type; }

    void describe(Runtime::Fields& fields) override;

    Runtime::Action<SupplyCell&> onSelected;

private:
    Korvath::Common::BonusType type{};
};

}  // namespace Korvath::GUI::Inventory
