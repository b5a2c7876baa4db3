/*
 * Shows one item or currency in a square cell and remembers level, wearer and properties, so that
 * cells can be compared with each other or turned into an EquipmentRef. SetCurrencyResource has to
 * come first: it sets the resource and clears the marks, the wearer and the lock, so whatever is
 * put on the cell before it is lost. The listener survives such a refill. A tap goes through
 * OnCellBtnClick, which punches the cell's scale and calls the listener.
 */
#include "gui/economy/ResourceCell.h"

#include <utility>

#include "data/Items.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "gui/Shortcuts.h"
#include "protocol/Items.h"
#include "runtime/base/Enum.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Text.h"
#include "runtime/motion/Tween.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/sound/Audio.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/Localisation.h"
#include "windows/NotificationLabel.h"

namespace Korvath::GUI {

using Generated::Korvath::Model::EquipmentRef;

void ResourceCell::describe(Runtime::Fields& fields) {
    fields.optional("cellBtn", cellBtn);
    fields.ref("icon", icon);
    fields.optional("levelText", levelText);
    fields.ref("countText", countText);
    fields.ref("cellBg", cellBg);
    fields.ref("upgradeMark", upgradeMark);
    fields.ref("shaded", shaded);
    fields.ref("equipped", equipped);
    fields.optional("wearer", wearer);
    fields.optional("wearerFace", wearerFace);
    fields.ref("check", check);
    fields.ref("locked", locked);
    fields.ref("exclamation", exclamation);
    fields.ref("goldFrame", goldFrame);
    fields.ref("upgradeArrow", upgradeArrow);
    fields.ref("notificationLabel", notificationLabel);
}

// Remembers the scale the cell was created with, to which each tap returns before its punch.
void ResourceCell::onCreated() { originalScale = object().localScale(); }

void ResourceCell::SetCurrencyResource(Korvath::Common::CurrencyType type, int32_t itemLevel) {
    inventoryIndex = 0;
    resource = &resources().GetCurrencyResource(type);
    icon->setPicture(resource->icon);
    SetLevel(itemLevel);
    cellBg->setPicture(resources().GetSprite("cellBackground" + std::string(Runtime::nameOf(resource->rarity))));
    ResetState();
    ShowItem();
    if (cellBtn) cellBtn->setHandler({this, &ResourceCell::OnCellBtnClick});
    SetCount(1);
}

void ResourceCell::SetEquipItem(const EquipmentItem& item, int32_t invIx, int32_t heroId) {
    SetCurrencyResource(item.currency, item.level);
    propsHash = item.GetPropsHash();
    // Must follow SetCurrencyResource, which sets both the index and the hero back to 0.
    SetInventory(invIx, heroId);
}

void ResourceCell::SetInventory(int32_t index, int32_t heroId) {
    inventoryIndex = index;
    equippedByHeroId = heroId;
}

void ResourceCell::SetLevel(int32_t value) {
    level = value;
    if (levelText) levelText->setText(std::to_string(level));
}

void ResourceCell::SetCount(int32_t value) {
    count = value;
    SetCountText(Runtime::format(Runtime::Localisation::translate("CountPieces"), std::to_string(count)));
}

void ResourceCell::SetCountText(std::string_view text) {
    countText->setText(text);
    // Goes by the count, not by the text: at a count of 1 or less even a custom text stays hidden.
    // SetCount writes its own text, so a custom one has to be set after it.
    countText->object().parent()->setActive(count > 1);
}

void ResourceCell::ResetState() {
    for (const auto& mark : {shaded, check, locked, exclamation, goldFrame}) mark->setActive(false);
    ShowEquipped(false);
    ShowUpdateMark(false);
    ShowUpgradeArrow(false);
    notificationLabel->SetActive(false);
    equippedByHeroId = 0;
    canFuse = false;
    // The field starts as false, so a cell ignores taps until it is first filled or made
    // interactable explicitly.
    interactable = true;
}

// A blocked cell is shaded and has either the lock or the check, never both: (true, true) gives
// the lock, (true, false) the check. With value false all three go, whatever lockIcon says, and
// taps count again.
void ResourceCell::SetLocked(bool value, bool lockIcon) {
    shaded->setActive(value);
    locked->setActive(value && lockIcon);
    check->setActive(value && !lockIcon);
    interactable = !value;
}

void ResourceCell::SetCanFuse(bool value) {
    canFuse = value;
    exclamation->setActive(value);
}

void ResourceCell::SetCatchesTouches(bool value) { cellBg->setCatchesTouches(value); }
void ResourceCell::ShowShaded(bool value) { shaded->setActive(value); }

void ResourceCell::ShowEquipped(bool value) {
    equipped->setActive(value);
    // Takes away the face that ShowWearer may have put there.
    if (wearer) wearer->setActive(false);
}

void ResourceCell::ShowWearer(const Resources::HeroResource& hero) {
    equipped->setActive(true);
    // Without a wearer object the equipped mark alone has to do. A cell that has one needs
    // wearerFace as well, which is used unchecked.
    if (!wearer) return;
    wearer->setActive(true);
    wearerFace->setPicture(resources().GetSprite(hero.name + "Portrait"));
}

void ResourceCell::ShowUpgradeArrow(bool value) { upgradeArrow->setActive(value); }
void ResourceCell::ShowUpdateMark(bool value) { upgradeMark->object().setActive(value); }
void ResourceCell::ShowDressability(bool value) { notificationLabel->ShowShirtOnRedBubble(value); }
void ResourceCell::ToggleItem(bool shown) { icon->object().parent()->setActive(shown); }
const Runtime::Picture* ResourceCell::GetIcon() const { return icon->picture(); }

void ResourceCell::SetItemSelectedListener(Listener listener, bool isInstantCallback) {
    onSelected = std::move(listener);
    isInstantClickAction = isInstantCallback;
}

void ResourceCell::OnCellBtnClick() {
    if (!onSelected || !interactable) return;
    Runtime::killTweens(object());
    // A tap during a punch finds the cell at some scale in between; without this the new punch
    // would start from there and the cell could stay too large or too small.
    object().setLocalScale(originalScale);
    auto punch =
        Runtime::punchScale(object(), Runtime::Vector3::ONE * 0.15f, 0.15f, {.vibrato = 5, .elasticity = 0.5f});
    if (isInstantClickAction) {
        punch.play();
        onSelected(*this);
    } else {
        // The listener is read when the punch completes, so one that was set in the meantime gets
        // the call. The lambda holds a plain this, so the cell has to live until then.
        punch.onComplete([this] { onSelected(*this); }).play();
    }
    Runtime::Audio::play("Click");
}

bool ResourceCell::IsSameItemType(const ResourceCell& cell) const {
    // An empty cell matches nothing, not even another empty one.
    return cell.resource && IsSameItemType(cell.resource->id);
}

bool ResourceCell::IsSameItemType(int32_t id) const { return resource && resource->id == id; }

bool ResourceCell::HasSameAttributes(const ResourceCell& cell) const {
    // The wearer counts too: two equal items differ if only one of them is worn.
    return IsSameItemType(cell) && level == cell.level && equippedByHeroId == cell.equippedByHeroId &&
           propsHash == cell.propsHash;
}

bool ResourceCell::IsSameItem(const EquipmentItem& item) const {
    // Equal hashes aren't enough: 7 and 7 gives false, and only 0 and 0 lets type and level
    // decide.
    return resource && resource->type == item.currency && level == item.level && propsHash == 0 &&
           item.GetPropsHash() == 0;
}

EquipmentRef ResourceCell::AsItemRef() const {
    EquipmentRef ref;
    // Needs a filled cell, as resource is read without a null check.
    ref.currency = resource->type;
    ref.level = level;
    // The index is a slot only while somebody wears the item: index 4 with hero 2 gives 4, with
    // hero 0 it gives -1.
    ref.equippedAt = static_cast<Korvath::Common::EquipmentType>(equippedByHeroId < 1 ? -1 : inventoryIndex);
    ref.equippedByHeroId = equippedByHeroId;
    ref.propsHash = propsHash;
    return ref;
}

}  // namespace Korvath::GUI

template struct Runtime::Registered<Korvath::GUI::ResourceCell>;
