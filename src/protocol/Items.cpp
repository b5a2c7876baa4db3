/*
 * Copies, compares and hashes items, and turns ordered maps of counts or levels into lists of
 * records. An EquipmentRef finds its item by currency, level and the hash of its properties, so
 * GetPropsHash ties the two together. Null items and null lists are accepted when cloning.
 */
#include "protocol/Items.h"

#include "common/ArrayUtils.h"

namespace Generated::Korvath::Model {

using ::Korvath::Common::CurrencyType;

// These lists are empty, not missing: a List can also be null, and comparisons may tell the two
// apart.
const List<Shared<ICurrencyItem>> ICurrencyItemX::NO_ITEMS = Empty{};
const List<Slot<ItemProperty>> ItemProperty::NO_ITEMS = Empty{};
const List<Shared<EquipmentItem>> EquipmentItem::NO_ITEMS = Empty{};

namespace {

// Hashes are computed in wrapping 32-bit arithmetic, as the server does it.
uint32_t hash16(int16_t value) {
    // The step through uint16_t prevents sign extension: -2 gives 0xFFFEFFFE, and 1 gives
    // 0x00010001.
    const uint32_t low = static_cast<uint16_t>(value);
    return low | low << 16;
}

template <class Record, class Key, class Value>
List<Slot<Record>> stacks(const Runtime::OrderedMap<Key, Value>& counts) {
    std::vector<Slot<Record>> records;
    records.reserve(counts.size());
    // One record for each entry, in the map's order.
    for (const auto& [key, value] : counts) records.emplace_back(Record(key, value));
    return records;
}

}  // namespace

List<Slot<ItemProperty>> ItemProperty::DeepClone(const List<Slot<ItemProperty>>& properties) {
    // An empty list becomes null. EquipmentItem::Equals takes the two for the same, while
    // sameValues doesn't.
    return properties.empty() ? nullptr : properties;
}

// The product comes before the `^`: id 1 and value 2 give 0x018D018D ^ 0x00020002, which is
// 0x018F018F.
int32_t ItemProperty::GetHashCode() const { return static_cast<int32_t>(hash16(id) * 397 ^ hash16(value)); }

CurrencyType EquipmentItem::GetId(const Shared<EquipmentItem>& item) {
    return item ? item->currency : CurrencyType::INDEFINITE;
}

List<Shared<EquipmentItem>> EquipmentItem::ToArray(const Runtime::OrderedMap<CurrencyType, int16_t>& levels) {
    std::vector<Shared<EquipmentItem>> items;
    for (const auto& [currency, level] : levels) items.push_back(makeShared<EquipmentItem>(currency, level));
    return items;
}

Shared<EquipmentItem> EquipmentItem::Clone() const {
    auto copy = makeShared<EquipmentItem>(*this);
    copy->props = ItemProperty::DeepClone(props);
    return copy;
}

Shared<EquipmentItem> EquipmentItem::Clone(const Shared<EquipmentItem>& item) { return item ? item->Clone() : nullptr; }

List<Shared<EquipmentItem>> EquipmentItem::DeepClone(const List<Shared<EquipmentItem>>& items) {
    // Here a null list stays null and an empty one stays empty. Null elements are kept as well, so
    // positions don't shift.
    if (items == nullptr) return nullptr;
    std::vector<Shared<EquipmentItem>> copies;
    for (const auto& item : items) copies.push_back(Clone(item));
    return copies;
}

bool EquipmentItem::Equals(const EquipmentItem& other) const {
    if (level != other.level || rollCount != other.rollCount || currency != other.currency) return false;
    if (props.empty()) return other.props.empty();  // missing ones too
    return Quorvane::Collections::ArrayUtils::StructuralEquals(props, other.props);
}

int32_t EquipmentItem::GetHashCode() const {
    const uint32_t kind = hash16(level) ^ static_cast<uint32_t>(currency) * 397;
    return static_cast<int32_t>(kind * 397 ^ static_cast<uint32_t>(GetPropsHash()));
}

int32_t EquipmentItem::GetPropsHash() const {
    uint32_t hash = static_cast<uint32_t>(int32_t{rollCount});
    // Without properties the hash is rollCount itself, whether the list is null or empty, in line
    // with Equals. The order of properties counts. With rollCount 2 and one property of id 3 and
    // value 4 it is (2 * 31 + 3) * 31 + 4 = 2019.
    for (const auto& property : props)
        hash = (hash * 31 + static_cast<uint32_t>(int32_t{property->id})) * 31 +
               static_cast<uint32_t>(int32_t{property->value});
    return static_cast<int32_t>(hash);
}

bool EquipmentRef::Matches(const Shared<EquipmentItem>& item) const {
    // Properties are compared by their hash alone, which includes rollCount.
    return item && item->currency == currency && item->level == level && item->GetPropsHash() == propsHash;
}

Shared<EquipmentRef> EquipmentRef::Clone() const { return makeShared<EquipmentRef>(*this); }

Shared<EquipmentRef> EquipmentRef::NewWithLevel(int32_t level) const {
    // The level is set on a copy, so this reference keeps its own.
    auto copy = Clone();
    copy->level = level;
    return copy;
}

List<Slot<ScrollItem>> ScrollItem::Serialize(const Runtime::OrderedMap<CurrencyType, int32_t>& counts) {
    return stacks<ScrollItem>(counts);
}

List<Slot<BonusItem>> BonusItem::Serialize(const Runtime::OrderedMap<::Korvath::Common::BonusType, int32_t>& counts) {
    return stacks<BonusItem>(counts);
}

List<Slot<TalentItem>> TalentItem::Serialize(
    const Runtime::OrderedMap<::Korvath::Common::TalentType, int16_t>& levels) {
    return stacks<TalentItem>(levels);
}

}  // namespace Generated::Korvath::Model
