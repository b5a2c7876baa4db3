/*
 * Fills widgets that show amounts: a bare coin number, and cells with an icon and a count. A
 * cell's setter looks up the picture through resources() and hands it to the shared base together
 * with the amount. A click then raises onSelected with the cell itself, so that the listener can
 * ask it what it stands for.
 */
#include "gui/economy/SupplyCells.h"

#include <string>

#include "data/Items.h"
#include "data/ResourceManager.h"
#include "gui/Shortcuts.h"
#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"
#include "runtime/sound/Audio.h"
#include "runtime/widgets/Graphic.h"
#include "windows/SupplyHelper.h"

namespace Korvath::GUI::Inventory {

void CoinResource::describe(Runtime::Fields& fields) { fields.ref("count", count); }

void CoinResource::SetCoinsCount(int32_t coins) { count->setText(std::to_string(coins)); }

void CountedCell::describe(Runtime::Fields& fields) {
    fields.ref("icon", icon);
    fields.optional("countText", countText);
}

void CountedCell::SetIcon(const Runtime::Picture* picture) { icon->setPicture(picture); }

void CountedCell::SetCount(int32_t value) {
    count = value;
    // The text is optional in the scene: a cell without one still keeps the number for Count().
    if (countText) countText->setText("x" + std::to_string(count));
}

void ScrollCell::describe(Runtime::Fields& fields) {
    CountedCell::describe(fields);
    fields.call("OnClick", &ScrollCell::OnClick);
}

void ScrollCell::SetCurrencyResource(Korvath::Common::CurrencyType type, int32_t count) {
    // Only the address is kept, so the resource has to outlive its use by the cell.
    resource = &resources().GetCurrencyResource(type);
    SetIcon(resource->icon);
    SetCount(count);
}

void ScrollCell::OnClick() {
    // A cell that was never given a currency has nothing to offer, so neither the action nor the
    // sound follows.
    if (!resource) return;
    onSelected(*this);
    Runtime::Audio::play("Click");
}

void SupplyCell::describe(Runtime::Fields& fields) {
    CountedCell::describe(fields);
    fields.call("OnClick", &SupplyCell::OnClick);
}

void SupplyCell::Init(Korvath::Common::BonusType kind, int32_t count) {
    type = kind;
    SetIcon(resources().GetSprite(Utils::SupplyHelper::GetIconKey(type)));
    SetCount(count);
}

void SupplyCell::OnClick() {
    onSelected(*this);
    Runtime::Audio::play("Click");
}

}  // namespace Korvath::GUI::Inventory

template struct Runtime::Registered<Korvath::GUI::Inventory::CoinResource>;
template struct Runtime::Registered<Korvath::GUI::Inventory::ScrollCell>;
template struct Runtime::Registered<Korvath::GUI::Inventory::SupplyCell>;
