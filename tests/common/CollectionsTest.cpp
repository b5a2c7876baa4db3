/*
 * Checks helpers for lists, bits, bytes, ordered dictionaries and comparison, mostly on small
 * literal inputs whose results can be worked out by hand. Each test builds its own values and
 * leaves nothing for the next, so their order doesn't matter. Refusals are checked by the kind of
 * error; where the message counts too, a try block holds the call and FAIL() catches the case that
 * nothing was thrown. The Fruit enumeration and its table of rows serve the last test, which looks
 * up names and values by type.
 */
#include <gtest/gtest.h>

#include "common/ArrayUtils.h"
#include "common/ByteArray.h"
#include "common/ListDictionary.h"
#include "common/RandomUtils.h"

namespace {

using namespace Quorvane::Collections;
using Quorvane::Common::Compatibility::binarySearch;
using Quorvane::Common::Compatibility::compareTo;
using Quorvane::Common::Compatibility::computeIfAbsent;

using Ints = std::vector<int>;

TEST(ArrayUtils, PrintsLists) {
    EXPECT_EQ(ArrayUtils::toString(Ints{}), "[]");
    EXPECT_EQ(ArrayUtils::toString(Ints{1, 2}), "[1, 2]");
    EXPECT_EQ(ArrayUtils::toString(std::vector<Ints>{{1, 2}, {3}}), "[[1, 2], [3]]");
    EXPECT_EQ(ArrayUtils::toString(std::vector<std::string>{"", "b"}), "[, b]");
    // The limit counts elements, and the dots come only when something is left out: limit 2 drops
    // the 3, limit 3 drops nothing.
    EXPECT_EQ(ArrayUtils::toShortString(Ints{1, 2, 3}, 2), "[1, 2...]");
    EXPECT_EQ(ArrayUtils::toShortString(Ints{1, 2, 3}, 3), "[1, 2, 3]");
}

TEST(ArrayUtils, FindsPlacesInSortedLists) {
    // Negative when the item lies before the wanted id, zero on a match; the list has to be sorted
    // the same way.
    const auto difference = [](int item, int id) { return item - id; };
    EXPECT_EQ(ArrayUtils::indexOf(Ints{}, 1, difference), -1);
    const Ints tens{10, 20, 30};
    // A miss gives -(place to insert) - 1: 25 belongs at place 2, hence -3, and 5 at place 0,
    // hence -1. The extra one keeps a miss at the front apart from a hit at 0.
    for (const auto& [id, index] : {std::pair{25, -3}, {5, -1}, {35, -4}, {20, 1}}) {
        EXPECT_EQ(ArrayUtils::indexOf(tens, id, difference), index) << id;
    }
}

TEST(ArrayUtils, KeepsSortedListsSortedAndUnique) {
    Ints items{1, 3};
    ArrayUtils::add(items, 2, true);
    EXPECT_EQ(items, (Ints{1, 2, 3}));
    try {
        ArrayUtils::add(items, 2, true);
        FAIL();
    } catch (const Runtime::ArgumentError& error) {
        EXPECT_EQ(error.message(), "Not unique item 2");
    }
    // Without the demand for uniqueness the same number goes in beside its equal.
    ArrayUtils::add(items, 2, false);
    EXPECT_EQ(items, (Ints{1, 2, 2, 3}));
    EXPECT_TRUE(ArrayUtils::remove(items, 3));
    EXPECT_FALSE(ArrayUtils::remove(items, 3));
}

TEST(ArrayUtils, TellsWhereArraysDiffer) {
    // Unequal lengths decide before the contents do: the first elements differ already, yet the
    // answer is 2, the length of the shorter array.
    EXPECT_EQ(ArrayUtils::mismatchIx(Ints{5, 2}, Ints{1, 2, 3}), 2);
    EXPECT_EQ(ArrayUtils::mismatchIx(Ints{1, 2}, Ints{1, 3}), 1);
    EXPECT_EQ(ArrayUtils::mismatchIx(Ints{1, 2}, Ints{1, 2}), -1);
}

TEST(ArrayUtils, LooksIntoNestedLists) {
    const std::vector<Ints> lists{{1, 2}, {3}}, same = lists, greater{{1, 2}, {4}}, longer{{1, 2}, {3, 0}};
    EXPECT_TRUE(ArrayUtils::StructuralEquals(lists, same));
    EXPECT_FALSE(ArrayUtils::StructuralEquals(lists, longer));
    EXPECT_EQ(ArrayUtils::StructuralCompare(lists, same), 0);
    EXPECT_EQ(ArrayUtils::StructuralCompare(lists, greater), -1);
    // Lists of different length are merely unequal to StructuralEquals, but StructuralCompare has
    // no order for them and throws.
    EXPECT_THROW(ArrayUtils::StructuralCompare(lists, longer), Runtime::ArgumentError);
    const std::vector<std::shared_ptr<int>> missing{nullptr, std::make_shared<int>(1)};
    // Null equals null, and the two ones are equal although they lie at different addresses.
    EXPECT_TRUE(ArrayUtils::StructuralEquals(missing, {nullptr, std::make_shared<int>(1)}));
}

TEST(ArrayUtils, PicksAmongTheFirstElements) {
    Ints ten{0, 1, 2, 3, 4, 5, 6, 7, 8, 9};
    Quorvane::Common::Random::RandomInt random(42);
    std::array<int, 10> drawn{};
    // A share of 0.25 of ten elements is 2.5, and the draws reach three of them, so a started
    // element counts. Each element equals its index, so what is drawn can index the counters.
    for (int i = 0; i < 300; ++i) ++drawn[ArrayUtils::random(ten, random, 0.25)];
    EXPECT_TRUE(drawn[0] && drawn[1] && drawn[2]);
    EXPECT_EQ(drawn[0] + drawn[1] + drawn[2], 300);
    // Even a share of nothing leaves the first element to pick.
    EXPECT_EQ(ArrayUtils::random(ten, random, 0), 0);
    Ints none;
    EXPECT_THROW(ArrayUtils::random(none, random), Runtime::ArgumentError);
}

TEST(ArrayUtils, SetsBitsLeastSignificantFirst) {
    std::array<uint8_t, 2> bits{};
    // Bit 9 is bit 1 of the second byte, since 9 = 8 + 1, which gives that byte the value 2.
    ArrayUtils::setBit(bits, 9, true);
    EXPECT_EQ(bits[1], 2);
    const std::array<int8_t, 2> same{0, 2};
    EXPECT_TRUE(ArrayUtils::isBit(same, 9));
    EXPECT_FALSE(ArrayUtils::isBit(same, 8));
}

TEST(ArrayUtils, Resizes) {
    Ints list{1, 2, 3};
    // Growing fills the end with the given value, shrinking cuts from the end.
    EXPECT_EQ(ArrayUtils::resize(list, 5, 9), (Ints{1, 2, 3, 9, 9}));
    EXPECT_EQ(ArrayUtils::resize(list, 1, 9), Ints{1});
    EXPECT_THROW(ArrayUtils::resize(list, -1, 9), Runtime::ArgumentError);
}

TEST(ArrayUtils, RefusesPlacesOutsideTheList) {
    Ints list{1, 2, 3}, empty;
    std::array<uint8_t, 2> bits{};
    const std::array<int8_t, 2> read{};
    // Holds a single entry, so place 1 is the first one outside.
    ListDictionary<int, int> sorted(1, false, true);
    sorted.Set(1, 1);
    // Kept as functions so that one loop can run them all and name the failing one by its index.
    // They share the list by reference, so a refused call must leave it as it was for the next.
    const std::vector<std::function<void()>> calls{
        [&] { ArrayUtils::min({}); },
        [&] { ArrayUtils::max({}); },
        [&] { ArrayUtils::insert(list, 9, 4); },
        [&] { ArrayUtils::removeAt(list, 3); },
        [&] { ArrayUtils::removeAt(list, -1); },
        [&] { ArrayUtils::fill(list, 1, 4, 0); },
        [&] { ArrayUtils::setBit(bits, 16, true); },
        [&] { ArrayUtils::setBit(bits, -1, true); },
        [&] { ArrayUtils::isBit(read, 16); },
        [&] { sorted.KeyAt(1); },
        [&] { sorted.SetValueAt(-1, 0); },
        [&] { sorted.RemoveAt(1); },
        [&] { Quorvane::Utils::RandomUtils::GetRandom(empty); },
        [&] { Quorvane::Utils::RandomUtils::GetRandomExcluding(empty, 1); },
    };
    for (size_t i = 0; i < calls.size(); ++i) EXPECT_THROW(calls[i](), Runtime::IndexRangeError) << i;
    // The place just behind the last element is still good for inserting, though not for removing.
    // The result also shows that none of the refused calls changed the list.
    EXPECT_EQ(ArrayUtils::insert(list, 9, 3), (Ints{1, 2, 3, 9}));
}

TEST(ArrayUtils, ComparesWhatPointersHold) {
    const auto make = [](int value) { return std::make_shared<int>(value); };
    std::vector<std::shared_ptr<int>> items{make(3), make(1), make(2)};
    Quorvane::Common::Compatibility::sort(items);
    EXPECT_EQ(*items[0], 1);
    // The key is a new object, so it is found only because the numbers are compared and not the
    // addresses. After sorting, 3 stands at place 2.
    EXPECT_EQ(binarySearch(items, make(3)), 2);
    EXPECT_TRUE(ArrayUtils::contains(items, make(2)));
    EXPECT_FALSE(ArrayUtils::contains(items, make(4)));
    EXPECT_THROW(ArrayUtils::add(items, make(2), true), Runtime::ArgumentError);
    EXPECT_EQ(ArrayUtils::StructuralCompare(items, {make(1), make(2), make(4)}), -1);
    EXPECT_EQ(ArrayUtils::mismatchIx(items, {make(1), make(2), make(3)}), -1);
}

TEST(ByteArray, PacksBigEndian) {
    const std::vector<uint8_t> odd{0x80, 0x01, 0xFF};
    // The first two bytes make 0x8001, which is -32767 as a signed short; the odd third byte has
    // no partner and is dropped.
    EXPECT_EQ(ByteArray::toShortArray(odd), std::vector<int16_t>{-32767});
    const std::vector<int32_t> whole{0x01020304, -2};
    // The highest byte comes first, and -2 is FF FF FF FE in two's complement.
    const std::vector<uint8_t> packed{1, 2, 3, 4, 0xFF, 0xFF, 0xFF, 0xFE};
    EXPECT_EQ(ByteArray::fromIntArray(whole), packed);
    EXPECT_EQ(ByteArray::toIntArray(packed), whole);
}

TEST(ByteArray, WritesAndReadsHex) {
    const std::vector<uint8_t> bytes{0x0A, 0xFF};
    EXPECT_EQ(ByteArray::bytesToHex(bytes), "0AFF");
    EXPECT_EQ(ByteArray::bytesToHex(bytes, 1, 1), "FF");
    // Digits are read in either case, but written in capitals.
    EXPECT_EQ(ByteArray::hexToBytes("0afFc"), bytes);
    EXPECT_THROW(ByteArray::hexToBytes("0g"), Runtime::FormatError);
}

TEST(ListDictionary, KeepsItsOrderAndGuardsItsValues) {
    ListDictionary<int, std::string> reversed(4, true, false);
    // The keys go in unsorted and come out falling. Each value is the letter that many places
    // after 'a', so 3 holds "d".
    for (const int key : {1, 3, 2}) reversed.Set(key, std::string(1, static_cast<char>('a' + key)));
    EXPECT_EQ(reversed.ToString(), "[3->d, 2->c, 1->b]");
    // A missing key gives an empty value, not an error.
    EXPECT_EQ(reversed.Get(7), "");
    try {
        reversed.Set(3, "x");
        FAIL();
    } catch (const Runtime::ArgumentError& error) {
        EXPECT_EQ(error.message(), "Replace constraint violation for key 3");
    }
    EXPECT_EQ(reversed.GetAndRemove(2), "c");
    // Keys 3 and 1 are left: the refused Set added nothing, and GetAndRemove took 2 away.
    EXPECT_EQ(reversed.Count(), 2);
}

TEST(Compatibility, ComparesWithWrapping) {
    EXPECT_EQ(compareTo(5, 3), 2);
    // The result is the plain difference, not just a sign, so INT32_MIN - 1 wraps round to the
    // largest number.
    EXPECT_EQ(compareTo(INT32_MIN, 1), INT32_MAX);
    // NaN is neither less nor greater than a number, which counts as equal here.
    EXPECT_EQ(compareTo(std::nan(""), 1.0), 0);
}

TEST(Compatibility, StoresNothingWhenNothingWasMade) {
    std::map<int, std::shared_ptr<int>> made;
    int calls = 0;
    // Counts its calls and makes nothing. The return type is spelled out because a bare nullptr
    // would not be deduced as a shared_ptr.
    const auto nothing = [&](int) -> std::shared_ptr<int> { return ++calls, nullptr; };
    EXPECT_EQ(computeIfAbsent(made, 1, nothing), nullptr);
    EXPECT_EQ(computeIfAbsent(made, 1, nothing), nullptr);
    // Asked twice for the same key, it was called twice: a null result isn't remembered.
    EXPECT_EQ(calls, 2);
    EXPECT_TRUE(made.empty());
    EXPECT_EQ(*computeIfAbsent(made, 1, [](int key) { return std::make_shared<int>(key + 1); }), 2);
    // Now a value is stored, so the maker isn't called and the earlier 1 + 1 comes back.
    EXPECT_EQ(*computeIfAbsent(made, 1, nothing), 2);
}

enum class Fruit { Apple = 1, Pear = 2, Spoiled = -1 };
// The unnamed parameter only selects the table by its type. The rows stand out of order on purpose
// of the check on valuesOf below.
constexpr auto enumRows(Fruit) {
    return std::to_array<Runtime::EnumRow<Fruit>>(
        {{Fruit::Spoiled, "Spoiled"}, {Fruit::Pear, "Pear"}, {Fruit::Apple, "Apple"}});
}

TEST(Compatibility, NamesEnumerationValues) {
    using namespace Quorvane::Common::Compatibility;
    EXPECT_EQ(name(Fruit::Pear), "Pear");
    // A number without a row still gets a readable name, made of the number itself.
    EXPECT_EQ(name(static_cast<Fruit>(42)), "Undefined#42");
    EXPECT_TRUE(nameEquals(Fruit::Pear, "pEAR"));
    EXPECT_FALSE(nameEquals(static_cast<Fruit>(42), ""));
    EXPECT_EQ(parseEnum<Fruit>("APPLE"), Fruit::Apple);
    // Neither the order of the rows nor the signed one: -1 comes last, as it does when the values
    // are compared as unsigned numbers.
    EXPECT_EQ(valuesOf<Fruit>(), (std::vector{Fruit::Apple, Fruit::Pear, Fruit::Spoiled}));
    try {
        parseEnum<Fruit>("Plum");
        FAIL();
    } catch (const Runtime::ArgumentError& error) {
        EXPECT_EQ(error.message(), "Plum");
    }
}

}  // namespace
