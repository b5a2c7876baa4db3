#include "gui/economy/SupplyCells.h"

#include <string>

#include "data/Items.h"
#include "data/ResourceManager.h"
#include "gui/framework/SupplyHelper.h"
#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"
#include "runtime/widgets/Graphic.h"
#include "services/GameRegister.h"

namespace Korvath::GUI::Inventory {

static const Runtime::Registered<Runtime::Component(), CoinResource> coins;
static const Runtime::Registered<Runtime::Component(), ScrollCell> scrolls;
static const Runtime::Registered<Runtime::Component(), SupplyCell> supplies;

void CoinResource::describe(Runtime::Fields& fields) { fields.ref("count", count); }

void CoinResource::SetCoinsCount(int32_t coins) { count->setText(std::to_string(coins)); }

void CountedCell::describe(Runtime::Fields& fields) {
    fields.ref("icon", icon);
    fields.optional("countText", countText);
}

void CountedCell::SetIcon(const Runtime::Picture* picture) { icon->setPicture(picture); }

void CountedCell::SetCount(int32_t value) {
    count = value;
    if (countText) countText->setText("x" + std::to_string(count));
}

void ScrollCell::SetCurrencyResource(Korvath::Common::CurrencyType type, int32_t count) {
    SetIcon(GameRegister::Get<Resources::ResourceManager>()->GetCurrencyResource(type).icon);
    SetCount(count);
}

void SupplyCell::Init(Korvath::Common::BonusType type, int32_t count) {
    SetIcon(GameRegister::Get<Resources::ResourceManager>()->GetSprite(Utils::SupplyHelper::GetIconKey(type)));
    SetCount(count);
}

}  // namespace Korvath::GUI::Inventory
