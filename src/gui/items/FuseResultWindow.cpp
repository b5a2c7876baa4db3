/*
 * Shows what a fusion brought and animates it. Show fills the cells and texts, opens the window
 * and hands over to RebuildFeatures, which returns the last rows to their pools, takes new ones
 * for what grew, stacks them and prepares a sequence of pop-ups. onLateFrame plays that sequence
 * as soon as the clip has ended, once for each showing. Init has to run before the first Show,
 * because the layout measures against the position stored there. Hide brings back what Show
 * covered and refreshes the menus beneath.
 */
#include "gui/items/FuseResultWindow.h"

#include <algorithm>
#include <array>
#include <variant>

#include "common/ObjectPool.h"
#include "data/Items.h"
#include "data/ResourceManager.h"
#include "gui/Shortcuts.h"
#include "gui/economy/ResourceCell.h"
#include "gui/equipment/EquipmentMenu.h"
#include "gui/equipment/FusedItemFeatureCell.h"
#include "gui/items/FuseEquipmentMenu.h"
#include "gui/items/ItemLines.h"
#include "gui/items/Refund.h"
#include "gui/menu/MainMenu.h"
#include "gui/menu/TopMenu.h"
#include "protocol/Items.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Text.h"
#include "runtime/motion/ClipAnimation.h"
#include "runtime/widgets/Layout.h"
#include "runtime/widgets/Localisation.h"
#include "windows/CashPrice.h"
#include "windows/RarityHelper.h"
#include "windows/WindowTweenHelper.h"

namespace Korvath::GUI::Equipment {

using namespace Resources::Items::Currency;
using Runtime::Ease;
using Runtime::Keep;
using Runtime::Vector3;
using Runtime::Localisation::translate;
using Utils::RarityHelper;

namespace {

// The running y of LayOut starts here, so this room is also part of the height that the rows'
// container gets.
constexpr float ROWS_TOP = 60;       // room above the rows for the item's cell
constexpr float ATTRIBUTE_GAP = 10;  // above each attribute
constexpr float CELL_ABOVE_ROWS = 100;

// What may grow from one rarity to the next.
template <class Kind>
struct Stat {
    // The resources keep their figures in three number types, and the variant lets one table hold
    // pointers to all of them.
    std::variant<int32_t Kind::*, float Kind::*, int16_t Kind::*> value;
    const char* key;
    bool isPct = false;

    // Everything becomes a float, so that one comparison serves every sort of item.
    float of(const Kind& kind) const {
        return std::visit([&](auto member) { return static_cast<float>(kind.*member); }, value);
    }
};
constexpr bool PCT = true;

// The order in each of these tables is the order of the rows. PCT only adds a percent sign to the
// text and doesn't scale the value.
constexpr std::array ARMOR_STATS{
    Stat<ArmorResource>{&ArmorResource::maxHp, "MaxHp"},
    Stat<ArmorResource>{&ArmorResource::projectilesProtection, "ProjectilesProtection", PCT},
    Stat<ArmorResource>{&ArmorResource::collisionsProtection, "CollisionsProtection", PCT},
    Stat<ArmorResource>{&ArmorResource::damageProtection, "DamageProtection", PCT},
    Stat<ArmorResource>{&ArmorResource::healBonus, "HealBonus", PCT},
    Stat<ArmorResource>{&ArmorResource::dodgeBonus, "DodgeBonus", PCT},
};
constexpr std::array RING_STATS{
    Stat<RingResource>{&RingResource::hpBonus, "HpBonus", PCT},
    Stat<RingResource>{&RingResource::critBonus, "CritBonus", PCT},
    Stat<RingResource>{&RingResource::dodgeBonus, "DodgeBonus", PCT},
    Stat<RingResource>{&RingResource::damageAirBonus, "DamageAirBonus"},
    Stat<RingResource>{&RingResource::damageGroundBonus, "DamageGroundBonus"},
    Stat<RingResource>{&RingResource::damageMeleeBonus, "DamageMeleeBonus"},
    Stat<RingResource>{&RingResource::damageRangedBonus, "DamageRangedBonus"},
    Stat<RingResource>{&RingResource::attackSpeed, "AttackSpeed", PCT},
    Stat<RingResource>{&RingResource::obtainedCoinsBonus, "ObtainedCoinsBonus", PCT},
};
// attackSpeed has no PCT here, so its row is a plain number, unlike the ring's row with the same
// key.
constexpr std::array WEAPON_STATS{
    Stat<WeaponResource>{&WeaponResource::attack, "Attack"},
    Stat<WeaponResource>{&WeaponResource::attackSpeed, "AttackSpeed"},
    Stat<WeaponResource>{&WeaponResource::attackPerLevel, "AttackPerLevel"},
    Stat<WeaponResource>{&WeaponResource::knockBack, "KnockBack"},
    Stat<WeaponResource>{&WeaponResource::critDamage, "CritDamage", PCT},
    Stat<WeaponResource>{&WeaponResource::headshotChance, "HeadshotChance", PCT},
    Stat<WeaponResource>{&WeaponResource::armorDebuff, "ArmorDebuff", PCT},
};
constexpr std::array AMULET_STATS{
    Stat<AmuletResource>{&AmuletResource::elementalDamage, "ElementalDamage"},
    Stat<AmuletResource>{&AmuletResource::sphereDamageBonus, "SphereDamage", PCT},
    Stat<AmuletResource>{&AmuletResource::heartChanceBonus, "HeartChancePropDesc", PCT},
    Stat<AmuletResource>{&AmuletResource::bossDamageBonus, "BossDamagePropDesc", PCT},
    Stat<AmuletResource>{&AmuletResource::bossDamageReduction, "BossDamageResistPropDesc", PCT},
};

// Nothing when the two aren't of this sort.
template <class Kind, size_t N, class Add>
void CompareStats(const std::array<Stat<Kind>, N>& stats, const CurrencyResource& prev, const CurrencyResource& next,
                  const Add& add) {
    // Casts of pointers give null instead of throwing, which lets RebuildFeatures try each table
    // without asking first what sort the item is.
    const auto* from = dynamic_cast<const Kind*>(&prev);
    const auto* to = dynamic_cast<const Kind*>(&next);
    if (!from || !to) return;
    for (const auto& stat : stats) add(stat.of(*from), stat.of(*to), stat.key, stat.isPct);
}

// A property that the item lacks counts as 0, so one gained by the fusion passes as growth in
// TryAddFeature.
float ValueOf(const Generated::Korvath::Model::EquipmentItem& item, int16_t property) {
    const auto found =
        std::ranges::find_if(item.props, [&](const auto& other) { return other && other->id == property; });
    return found == item.props.end() ? 0 : ItemLines::Percent((*found)->value);
}

// The scale is cleared at once, while the sequence is being built, and not when the tween's turn
// comes. Otherwise the element would stand there in full size until then.
Runtime::Tween PopUp(Runtime::SceneObject& object) {
    object.setLocalScale({});
    return Runtime::scaleTo(object, Vector3::ONE, FuseResultWindow::ELEMENTS_SHOW_SPEED).ease(Ease::OutBounce);
}

// Each cell taken goes into the list, since ReturnCells knows only the cells that are listed. The
// result refers to the cell itself and not to the list's entry, so it stays valid when the list
// grows.
template <class Cell>
Cell& TakeCell(::Korvath::Utils::ObjectPool& pool, std::vector<Runtime::Ref<Cell>>& cells) {
    return *cells.emplace_back(pool.GetObject(false)->get<Cell>());
}

// The next one stands below it.
void Place(Runtime::Rectangle& cell, const Runtime::Rectangle& parent, float& y) {
    // The layout is rebuilt before the height is read, because the text set just before may have
    // changed it. With y at -60 and a cell 40 high, the cell is placed at -60 and the next one
    // gets -100.
    Runtime::SceneObject& object = cell.object();
    object.setParent(&parent.object(), Keep::Local);
    object.setActive(true);
    Runtime::rebuildNow(cell);
    object.setLocalPosition({0, y, 0});
    y -= cell.height();
}

}  // namespace

void FusedItemAttributeCell::describe(Runtime::Fields& fields) {
    fields.ref("body", body);
    fields.optional("attributeName", attributeName);
    fields.ref("description", description);
}

void FuseResultWindow::describe(Runtime::Fields& fields) {
    TweenableWindow::describe(fields);
    fields.ref("animationClip", animationClip);
    fields.ref("resultGlow", resultGlow);
    fields.ref("resultCell", resultCell);
    fields.ref("resultCellAnimated", resultCellAnimated);
    fields.ref("beforeCell", beforeCell);
    fields.ref("afterCell", afterCell);
    fields.ref("fusingCells", fusingCells);
    fields.ref("itemName", itemName);
    fields.ref("itemRarity", itemRarity);
    fields.ref("closeText", closeText);
    fields.ref("finalStateContainer", finalStateContainer);
    fields.ref("bottomElements", bottomElements);
    fields.ref("featuresCellContainer", featuresCellContainer);
    fields.ref("attributeCellsPool", attributeCellsPool);
    fields.ref("featuresCellsPool", featuresCellsPool);
    fields.ref("closeCollider", closeCollider);
    fields.call("Hide", &FuseResultWindow::Hide);
}

// Must run while the elements still stand where the template has them. After a LayOut that pushed
// them down, the lowered place would be taken for the default.
void FuseResultWindow::Init() { bottomElementsDefaultPos = bottomElements->object().localPosition().y; }

void FuseResultWindow::Show(const Shared<EquipmentItem>& prevItem, const Shared<EquipmentItem>& nextItem,
                            const std::vector<int32_t>& fusedLevels, int16_t resultLevel, const Refund& refund) {
    // Every step below compares or shows both items, so without one of them the window is left as
    // it was.
    if (!prevItem || !nextItem) return;
    // Lets onLateFrame start the sequence for this showing. The collider stays off until that
    // sequence is complete.
    isTweening = false;
    closeCollider->setActive(false);
    // Bounded by the shorter of the two lists: three cells and two levels set only the first two
    // cells.
    for (size_t i = 0; i < std::min(fusingCells.size(), fusedLevels.size()); ++i)
        fusingCells[i]->SetCurrencyResource(prevItem->currency, fusedLevels[i]);
    // The cells before and after get the same level, so that they differ by the item alone.
    beforeCell->SetCurrencyResource(prevItem->currency, resultLevel);
    for (const auto& cell : {afterCell, resultCell, resultCellAnimated})
        cell->SetCurrencyResource(nextItem->currency, resultLevel);
    const auto& next = resources().GetCurrencyResource(nextItem->currency);
    itemName->setText(translate(next.nameKey));
    itemRarity->setText(translate(next.RarityNameKey()));
    itemRarity->setColor(RarityHelper::GetTextColor(next.rarity));

    // This refers to the menu's scene object and not to a local copy, so the callback below can
    // still use it when Show has returned.
    auto& fuseMenu = menu().fuseEquipmentMenu->object();
    // Has to be read before the callback switches the menu off. Hide brings the menu back only if
    // it was on here.
    coversFuseMenu = fuseMenu.activeSelf();
    Utils::WindowTweenHelper::ReOpen(*this, {this, [&fuseMenu] { fuseMenu.setActive(false); }}, "Fuse");
    menu().topMenu->object().setActive(false);
    RebuildFeatures(*prevItem, *nextItem, refund);
}

void FuseResultWindow::RebuildFeatures(const EquipmentItem& prevItem, const EquipmentItem& nextItem,
                                       const Refund& refund) {
    // Comes first, or the rows of the last fusion would stay among the new ones.
    ReturnCells();
    const auto& prev = resources().GetCurrencyResource(prevItem.currency);
    const auto& next = resources().GetCurrencyResource(nextItem.currency);
    const auto add = [this](float from, float to, std::string_view key, bool isPct) {
        TryAddFeature(from, to, key, isPct);
    };
    // The level cap passes through the same filter as the stats, so it has no row when the rarity
    // didn't raise it.
    add(static_cast<float>(RarityHelper::GetLevelCap(prev.rarity)),
        static_cast<float>(RarityHelper::GetLevelCap(next.rarity)), "LevelCap", false);
    CompareStats(ARMOR_STATS, prev, next, add);
    CompareStats(RING_STATS, prev, next, add);
    CompareStats(WEAPON_STATS, prev, next, add);
    CompareStats(AMULET_STATS, prev, next, add);
    AddProperties(prevItem, nextItem);
    // The effect is that of the new item and is shown even if the old one had it, too.
    if (const std::string effect = next.GetSpecialEffectHint(); !effect.empty()) AddAttribute(effect);
    // LayOut has to be done before the sequence is built: it measures at full scale, and PopUp
    // then clears the scales. The sequence also aims at the positions set there.
    BuildSequence(LayOut(), refund);
}

void FuseResultWindow::AddProperties(const EquipmentItem& prevItem, const EquipmentItem& nextItem) {
    // Goes by the new item's properties, so one that only the old item had gets no row. Both
    // values pass through Percent and are compared in the same unit.
    for (const auto& property : nextItem.props) {
        const auto* kind = property ? resources().GetItemPropertyResource(property->id) : nullptr;
        if (kind)
            TryAddFeature(ValueOf(prevItem, property->id), ItemLines::Percent(property->value), kind->descriptionKey,
                          true);
    }
}

// Only what grew has a row.
void FuseResultWindow::TryAddFeature(float prevValue, float nextValue, std::string_view key, bool isPct) {
    // A cap that goes from 20 to 30 gets a row, one that stays at 20 doesn't.
    if (prevValue >= nextValue) return;
    const std::string next = ItemLines::Number(nextValue);
    // Only the new value carries the percent sign. The last argument tells the cell that there was
    // nothing before, as with a property that is new.
    TakeCell(*featuresCellsPool, featuresCells)
        .Init(Runtime::replaceAll(translate(key), ":", ""), ItemLines::Number(prevValue),
              isPct ? Utils::WithPercentSign(next) : next, prevValue == 0);
}

void FuseResultWindow::AddAttribute(const std::string& text) {
    TakeCell(*attributeCellsPool, attributeCells).description->setText(text);
}

void FuseResultWindow::ReturnCells() {
    for (const auto& cell : featuresCells) featuresCellsPool->ReturnObject(&cell->object());
    for (const auto& cell : attributeCells) attributeCellsPool->ReturnObject(&cell->object());
    featuresCells.clear();
    attributeCells.clear();
}

// One below the other. What is too long for the window moves up by half of what it lacks.
float FuseResultWindow::LayOut() {
    // Takes back the lift of an earlier showing, as the height read further down would otherwise
    // be that of the shifted container.
    finalStateContainer->setOffsetMin({finalStateContainer->offsetMin().x, 0});
    // An earlier sequence may have left the container shrunk by PopUp.
    featuresCellContainer->object().setLocalScale(Vector3::ONE);
    float y = -ROWS_TOP;
    for (const auto& cell : featuresCells) Place(*cell->body, *featuresCellContainer, y);
    // y runs downwards, so its negative is the height used. Two rows of 40 take it from -60 to
    // -140, and the container becomes 140 high.
    featuresCellContainer->setSize({featuresCellContainer->width(), -y});
    // Turns y from the rows' coordinates into those of finalStateContainer, where the attributes
    // are placed. With the rows' container at 200, -140 becomes 60.
    y += featuresCellContainer->object().localPosition().y;
    for (const auto& cell : attributeCells) {
        y -= ATTRIBUTE_GAP;
        Place(*cell->body, *finalStateContainer, y);
    }
    Vector3 bottom = bottomElements->object().localPosition();
    // The bottom elements give way downwards when the rows need the room, but never stand higher
    // than their default.
    bottom.y = std::min(y, bottomElementsDefaultPos);
    bottomElements->object().setLocalPosition(bottom);

    // Positions count from the middle, so the lower edge is at minus half the height. With a
    // height of 1000, bottom.y at -450 and elements 120 high, they end at -570 and 70 is lacking.
    const float lacking = -finalStateContainer->height() / 2 - (bottom.y - bottomElements->height());
    if (lacking <= 0) return 0;
    // Raising the lower edge by some amount lifts the middle by half of it, hence the doubling. A
    // lack of 70 gives 240 and a lift of 120: the 70 and another 50 of room below.
    const float extra = lacking * 2 + 100;
    finalStateContainer->setOffsetMin({finalStateContainer->offsetMin().x, extra});
    return extra / 2;
}

// The item rises while the block opens; then everything pops up in turn.
void FuseResultWindow::BuildSequence(float lift, const Refund& refund) {
    const Vector3 start = resultCellAnimated->object().localPosition();
    // The rows' own position doesn't contain the lift, so it is added here. A lift of 120 and a
    // position of 200 let the item rise to 420.
    const float top = lift + featuresCellContainer->object().localPosition().y + CELL_ABOVE_ROWS;
    // A sequence from the last showing could otherwise go on moving the same objects.
    tweenSequence.kill();
    tweenSequence = {};
    tweenSequence.append(Utils::WindowTweenHelper::AppearSound(PopUp(featuresCellContainer->object())));
    // Both start where the animated cell is, so that they take over from it without a jump. They
    // are joined to the container's pop-up and run alongside it.
    for (Runtime::SceneObject* risen : {&resultCell->object(), resultGlow.get()}) {
        risen->setLocalPosition(start);
        tweenSequence.join(Runtime::moveLocalAxis(*risen, 1, top, ELEMENTS_SHOW_SPEED));
    }
    // What is appended waits for the step before it. Each step takes ELEMENTS_SHOW_SPEED, so four
    // rows and one attribute make eight steps with the container, the bottom elements and the
    // close text, about 2.4 seconds.
    for (const auto& cell : featuresCells) tweenSequence.append(PopUp(cell->object()));
    for (const auto& cell : attributeCells) tweenSequence.append(PopUp(cell->object()));
    tweenSequence.append(Utils::WindowTweenHelper::AppearSound(PopUp(bottomElements->object())));
    tweenSequence.append(PopUp(closeText->object()));
    // The refund is captured by value, since this runs long after the reference given to Show may
    // have ended.
    tweenSequence.onComplete([this, refund] {
        closeCollider->setActive(true);
        ShowRefund(refund);
    });
}

// isTweening means that the sequence was started for this showing. It stays true after the end,
// and only Show clears it.
void FuseResultWindow::onLateFrame() {
    if (isTweening || animationClip->playing()) return;
    isTweening = true;
    tweenSequence.play();
}

void FuseResultWindow::Hide() {
    // A call that comes while the window is still moving is ignored.
    if (IsAnimating()) return;
    menu().topMenu->object().setActive(true);
    menu().equipmentMenu->UpdateMenu();
    // The fuse menu is rebuilt before it is shown again, so that it doesn't appear with the items
    // that were just used up.
    menu().fuseEquipmentMenu->Rebuild();
    if (coversFuseMenu) menu().fuseEquipmentMenu->object().setActive(true);
    Utils::WindowTweenHelper::Hide(*this, {}, "");
}

}  // namespace Korvath::GUI::Equipment

template struct Runtime::Registered<Korvath::GUI::Equipment::FuseResultWindow>;
template struct Runtime::Registered<Korvath::GUI::Equipment::FusedItemAttributeCell>;
