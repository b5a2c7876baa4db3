#pragma once

#include <cstdint>

#include "protocol/Enums.h"
#include "runtime/scene/Component.h"

namespace Runtime {
class Image;
class Picture;
class Text;
}  // namespace Runtime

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
    virtual void SetCurrencyResource(Korvath::Common::CurrencyType type, int32_t count);
};

class SupplyCell : public CountedCell {
public:
    void Init(Korvath::Common::BonusType type, int32_t count);
};

}  // namespace Korvath::GUI::Inventory
