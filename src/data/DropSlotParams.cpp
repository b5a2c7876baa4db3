/*
 * Turns slot texts into drop slots and derives adjusted ones from them. ParseDropSlot splits a
 * text into parameters, gathers the excluded kinds first and passes the rest to SetParam, which
 * fills the amount and the weighted kinds. The adjusting methods then work on a finished slot and
 * may return it through shared_from_this, so it must be owned by a shared pointer. Limits, cap and
 * text form take the amount from amountChances when set and from the plain number otherwise.
 */
#include "data/DropSlotParams.h"

#include <algorithm>
#include <numeric>

#include "data/DesignText.h"
#include "data/Items.h"
#include "data/Loot.h"
#include "data/ResourceManager.h"
#include "runtime/base/Console.h"
#include "runtime/base/Ordered.h"

namespace Korvath::Resources::Loot {
namespace {

using Chances = DropSlotParams::Chances;
namespace Console = Runtime::Console;

bool isZero(double weight) { return std::abs(weight) < 1e-7; }

// Multiplies each share by weight over the group's sum: with weight 60 and a sum of 4, shares 1
// and 3 become 15 and 45. The sum must not be zero, which partition checks before calling. An
// entry equal in kind and share to one already in result is left out.
void scaleInto(std::vector<Chances::Entry>& result, const std::vector<Chances::Entry>& group, float weight) {
    const double scale = weight / Chances::CalcVarietySum(group);
    for (const auto& [kind, share] : group) {
        const Chances::Entry scaled(kind, static_cast<float>(scale * share));
        if (std::find(result.begin(), result.end(), scaled) == result.end()) result.push_back(scaled);
    }
}

Chances::Pointer partition(const Chances::Pointer& chances, const std::function<bool(CurrencyType)>& partitionBy,
                           float trueWeight, float falseWeight) {
    if (Chances::IsEmpty(chances)) {
        Console::info("DropSlotParams: drop is empty, so scaling of chances is not performed");
        return chances;
    }
    // With one weight at zero its group is removed by a filter, and the size of the other weight
    // plays no part.
    if (isZero(falseWeight) && !isZero(trueWeight)) return Chances::Filter(chances, partitionBy, true);
    if (isZero(trueWeight) && !isZero(falseWeight))
        return Chances::Filter(
            chances, [&](CurrencyType kind) { return !partitionBy(kind); }, true);

    std::vector<Chances::Entry> picked, others;
    for (const auto& entry : chances->Values()) (partitionBy(entry.first) ? picked : others).push_back(entry);
    // Both groups must carry something, since scaleInto divides by the sum; otherwise the same
    // pointer goes back, which TransformChances reads as no change.
    if (isZero(Chances::CalcVarietySum(picked)) || isZero(Chances::CalcVarietySum(others))) {
        Console::warning(
            "DropSlotParams: cannot apply partition chance adjustments, because one of group is empty (might not be a "
            "problem if this is intended)");
        return chances;
    }
    std::vector<Chances::Entry> result;
    scaleInto(result, picked, trueWeight);
    scaleInto(result, others, falseWeight);
    return std::make_shared<const Chances>(std::move(result));
}

std::string textOf(const Chances::Pointer& chances) { return chances ? chances->ToString() : ""; }

// Hands pick a comparison on the amount itself, so weights play no part in the minimum or maximum.
// A fixed amount is both at once, and an empty table raises an error before its end could be
// dereferenced.
template <class Pick>
int32_t pickAmount(const DropSlotParams& slot, Pick pick) {
    if (!slot.amountChances) return slot.amount;
    const auto& values = slot.amountChances->Values();
    if (values.empty()) throw Runtime::InvalidOperationError("The amount chances of a drop slot hold no amount.");
    return pick(values.begin(), values.end(), [](const auto& a, const auto& b) { return a.first < b.first; })->first;
}

}  // namespace

// Keys and PossibleDrop both set dropChances, so if a text has both, the one applied last wins. An
// unknown name is only logged and leaves the slot as it was.
void DropSlotParams::SetParam(std::string_view param, std::string_view value, const Kinds& excludes,
                              ResourceManager& manager) {
    if (param == "Amount") {
        amount = readWhole(value, param);
    } else if (param == "AmountChance") {
        amountChances = std::make_shared<const Amounts>(value, ParseIntRange);
    } else if (param == "Keys") {
        // The drop strings of all keys are joined and parsed as one table: keys giving "A:1" and
        // "B:3" read as "A:1, B:3".
        std::vector<std::string> drops;
        for (const std::string_view key : Runtime::split(value, ','))
            drops.push_back(manager.GetPossibleDrop(Runtime::trim(key)).dropString);
        dropChances = ParseDropChances(Runtime::join(", ", drops), excludes, manager);
    } else if (param == "PossibleDrop") {
        dropChances = ParseDropChances(value, excludes, manager);
    } else {
        Console::error("Invalid loot param " + std::string(param));
    }
}

Chances::Pointer DropSlotParams::ParseDropChances(std::string_view chances, const Kinds& excludes,
                                                  const ResourceManager& manager) {
    return std::make_shared<const Chances>(
        chances, [&](std::string_view item) { return ParseChanceItem(item, excludes, manager); });
}

std::vector<CurrencyType> DropSlotParams::ParseChanceItem(std::string_view chanceItem, const Kinds& excludes,
                                                          const ResourceManager& manager) {
    using Common::ResourceRarity;
    // Rarity is tried before kind, so a word valid as both means the rarity. Exclusions thin out
    // only a rarity's list, which may end up empty; a kind named outright comes through even when
    // excluded.
    if (const auto rarity = Runtime::parseEnum<ResourceRarity>(chanceItem, {.caseBlind = true, .numbersToo = true})) {
        std::vector<CurrencyType> kinds;
        for (const auto* item : manager.FindEquipmentByRarity(*rarity))
            if (!excludes.contains(item->type)) kinds.push_back(item->type);
        return kinds;
    }
    if (const auto kind = Runtime::parseEnum<CurrencyType>(chanceItem, {.caseBlind = true})) return {*kind};
    throw Runtime::ArgumentError("Invalid drop chance item - should be either currency or rarity", "chanceItem",
                                 chanceItem);
}

std::vector<int32_t> DropSlotParams::ParseIntRange(std::string_view range) {
    const auto ends = Runtime::split(range, '-');
    if (ends.size() == 1) return {readWhole(range, "a drop's number")};
    if (ends.size() != 2) throw Runtime::ArgumentError("Invalid int range " + std::string(range));
    const int32_t first = readWhole(ends[0], range), last = readWhole(ends[1], range);
    // The bound lets a range be empty: "4-3" gives 3 - 4 + 1 = 0 numbers, while "4-2" is refused,
    // as its size would be negative.
    if (last < first - 1) throw Runtime::ArgumentError("Invalid int range " + std::string(range));
    std::vector<int32_t> numbers(static_cast<size_t>(last - first + 1));
    std::iota(numbers.begin(), numbers.end(), first);
    return numbers;
}

DropSlotParams::Pointer DropSlotParams::AdjustChancesByPartition(const std::function<bool(CurrencyType)>& partitionBy,
                                                                 float trueWeight, float falseWeight) const {
    return TransformChances(
        [&](const Chances::Pointer& chances) { return partition(chances, partitionBy, trueWeight, falseWeight); });
}

DropSlotParams::Pointer DropSlotParams::TransformChances(
    const std::function<Chances::Pointer(const Chances::Pointer&)>& mapper) const {
    Chances::Pointer changed = mapper(dropChances);
    // Compares pointers, not contents, so a mapper that wants no change must hand back the very
    // pointer it got.
    if (changed == dropChances) return shared_from_this();
    Console::info("DropSlotParams: transformed drop chances (see below)\n" + textOf(dropChances) + "\n=>\n" +
                  textOf(changed));
    auto copy = std::make_shared<DropSlotParams>(*this);
    copy->dropChances = std::move(changed);
    return copy;
}

// With possible amounts 1, 2 and 3, a cap of 3 returns this slot, a cap of 2 keeps 1 and 2, and a
// cap of 0 gives a fixed 0.
DropSlotParams::Pointer DropSlotParams::CapAmount(int32_t amountCap) const {
    if (amountCap >= GetMaxPossibleAmount()) return shared_from_this();
    auto copy = std::make_shared<DropSlotParams>(*this);
    if (!amountChances) {
        copy->amount = std::min(amount, amountCap);
    } else if (amountCap < GetMinPossibleAmount()) {
        copy->amount = amountCap;
        // The chances outrank the fixed amount, so they must go or the cap would have no effect.
        copy->amountChances = nullptr;
    } else {
        const auto allowed = [amountCap](int32_t number) { return number <= amountCap; };
        copy->amountChances = Amounts::Filter(amountChances, allowed, false);
    }
    return copy;
}

int32_t DropSlotParams::GetMaxPossibleAmount() const {
    return pickAmount(*this, [](auto... range) { return std::max_element(range...); });
}

int32_t DropSlotParams::GetMinPossibleAmount() const {
    return pickAmount(*this, [](auto... range) { return std::min_element(range...); });
}

std::string DropSlotParams::ToString() const {
    if (GetMaxPossibleAmount() == 0) return "{VOID}";
    const std::string amounts = amountChances ? amountChances->ToString() : Runtime::toText(amount);
    return "{amount=" + amounts + ", dropChances=" + textOf(dropChances) + "}";
}

DropSlotParams::Pointer LootConfigParser::ParseDropSlot(std::string_view slotConfig, ResourceManager& manager) {
    auto slot = std::make_shared<DropSlotParams>();
    const std::string_view text = Runtime::trim(slotConfig);
    // A blank text yields a slot of amount 0 without chances, which prints as {VOID}.
    if (text.empty()) return slot;
    try {
        Runtime::OrderedMap<std::string, std::string> params;
        for (const std::string_view piece : Runtime::split(text, ';')) {
            // Only the first colon separates key from value, so "PossibleDrop:WEAPON_SCROLL:1"
            // keeps "WEAPON_SCROLL:1" as its value.
            const size_t colon = piece.find(':');
            if (colon == std::string_view::npos)
                throw Runtime::IndexRangeError("\"" + std::string(piece) + "\" needs a value: \"key:value\".");
            const std::string key(Runtime::trim(piece.substr(0, colon)));
            if (params.contains(key)) throw Runtime::ArgumentError("\"" + key + "\" stands twice.");
            params[key] = Runtime::trim(piece.substr(colon + 1));
        }
        DropSlotParams::Kinds excludes;
        // Excludes are read and taken out before the loop, so they apply wherever they stand in
        // the text and never reach SetParam as an unknown name.
        if (const std::string* keys = params.get("ExcludeKeys")) ParseExcludes(*keys, excludes, manager);
        params.erase("ExcludeKeys");
        for (const auto& [param, value] : params) slot->SetParam(param, value, excludes, manager);
    } catch (const std::exception&) {
        throw Runtime::ArgumentError("Failed to parse drop slot '" + std::string(slotConfig) + "'",
                                     std::current_exception());
    }
    return slot;
}

// Reads each key's drop string for its kinds and rarities and ignores the weights behind the
// colon. Rarities are expanded with no exclusions of their own, so every kind found for them ends
// up in the set.
void LootConfigParser::ParseExcludes(std::string_view excludesKey, DropSlotParams::Kinds& excludes,
                                     const ResourceManager& resourceManager) {
    for (const std::string_view key : Runtime::split(excludesKey, ','))
        for (const std::string_view item : Runtime::split(resourceManager.GetPossibleDrop(key).dropString, ',')) {
            const std::string_view kind = Runtime::split(Runtime::trim(item), ':')[0];
            for (const CurrencyType each : DropSlotParams::ParseChanceItem(kind, {}, resourceManager))
                excludes.insert(each);
        }
}

}  // namespace Korvath::Resources::Loot
