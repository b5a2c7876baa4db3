#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "common/Compatibility.h"
#include "common/DRandom.h"

// Copying, searching, picking and printing for arrays and lists.
namespace Quorvane::Collections::ArrayUtils {

namespace Compatibility = Common::Compatibility;

inline const std::vector<uint8_t> EmptyBytes;
inline const std::vector<int8_t> EmptySbytes;
inline const std::vector<int16_t> EmptyShorts;
inline const std::vector<int32_t> EmptyInts;
inline constexpr std::array<uint8_t, 8> Bits{1, 2, 4, 8, 16, 32, 64, 128};

// The first of equal extremes wins.
int indexOfMin(std::span<const double> values);
int indexOfMax(std::span<const double> values);
inline double min(std::span<const double> values) { return Compatibility::get(values, indexOfMin(values)); }
inline double max(std::span<const double> values) { return Compatibility::get(values, indexOfMax(values)); }

void setBit(std::span<uint8_t> bits, int ix, bool state);
bool isBit(std::span<const int8_t> bits, int ix);

// A missing list reads as null, also when it derives from a container that has no such state.
template <class L>
bool isNull(const L& list) {
    if constexpr (requires { list == nullptr; })
        return list == nullptr;
    else
        return false;
}

template <class L>
bool isNullOrEmpty(const L& items) {
    return isNull(items) || std::empty(items);
}

template <class A, class B>
bool equal(const A& a, const B& b) {
    return isNull(a) == isNull(b) && std::ranges::equal(a, b);
}

template <class T>
concept NestedList = std::ranges::range<T> && !std::convertible_to<T, std::string_view>;

// Lists within lists count by their elements, records by their Equals; two missing ones are equal. What has no value of
// its own, such as an object of the scene, equals itself alone.
template <class T>
bool StructuralEquals(const T& a, const T& b) {
    if constexpr (NestedList<T>)
        return isNull(a) == isNull(b) &&
               std::ranges::equal(a, b, [](const auto& x, const auto& y) { return StructuralEquals(x, y); });
    else if constexpr (Compatibility::Pointer<T>)
        return a && b ? StructuralEquals(*a, *b) : !a && !b;
    else if constexpr (requires { a.Equals(b); })
        return a.Equals(b);
    else if constexpr (std::equality_comparable<T>)
        return a == b;
    else
        return &a == &b;
}

// The order of the first elements that differ; a missing list comes first. Lists of different lengths have none.
template <class T>
int StructuralCompare(const T& a, const T& b) {
    if constexpr (NestedList<T>) {
        if (isNull(a) || isNull(b)) return isNull(b) - isNull(a);
        if (std::size(a) != std::size(b)) throw Runtime::ArgumentError("Lists of different lengths have no order");
        const auto alike = [](const auto& x, const auto& y) { return StructuralCompare(x, y) == 0; };
        const auto [x, y] = std::ranges::mismatch(a, b, alike);
        return x == std::end(a) ? 0 : StructuralCompare(*x, *y);
    } else if constexpr (Compatibility::Pointer<T>) {
        return a && b ? StructuralCompare(*a, *b) : Compatibility::Natural()(a, b);
    } else {
        return Compatibility::Natural()(a, b);
    }
}

// The first index at which two arrays of one length differ; the shorter length when they differ in it; −1 when equal.
template <class T>
int mismatchIx(const std::vector<T>& a1, const std::vector<T>& a2) {
    if (a1.size() != a2.size()) return static_cast<int>(std::min(a1.size(), a2.size()));
    const auto differing = std::ranges::mismatch(a1, a2, StructuralEquals<T>).in1;
    return differing == a1.end() ? -1 : static_cast<int>(differing - a1.begin());
}

template <class T>
std::vector<T> copyOf(std::vector<T> source, int length) {
    source.resize(length);
    return source;
}

inline void requireRange(int start, int end, int count) {
    if (start < 0 || end < start || end > count) throw Runtime::IndexRangeError("The range lies outside the array");
}

template <class T>
std::vector<T> copyOfRange(const std::vector<T>& source, int start, int end) {
    requireRange(start, end, Compatibility::size(source));
    return {source.begin() + start, source.begin() + end};
}

template <class T>
std::vector<T> concat(std::vector<T> a, const std::vector<T>& b) {
    a.insert(a.end(), b.begin(), b.end());
    return a;
}

template <class T>
std::vector<T> append(std::vector<T> source, std::type_identity_t<T> v) {
    source.push_back(std::move(v));
    return source;
}

template <class T>
std::vector<T> append(std::vector<T> source, const std::vector<T>& values) {
    return concat(std::move(source), values);
}

template <class T>
std::vector<T> insert(std::vector<T> source, std::type_identity_t<T> v, int ix) {
    source.insert(source.begin() + Compatibility::indexWithin(ix, Compatibility::size(source) + 1), std::move(v));
    return source;
}

template <class T>
std::vector<T> removeAt(std::vector<T> source, int ix) {
    Compatibility::getAndRemove(source, ix);
    return source;
}

template <class L, class T>
bool contains(const L& vals, const T& v) {
    using Element = std::ranges::range_value_t<L>;
    return std::ranges::any_of(vals, [&](const Element& each) { return StructuralEquals<Element>(each, v); });
}

template <std::ranges::range A>
auto toList(const A& values) {
    return std::vector<std::ranges::range_value_t<A>>(std::begin(values), std::end(values));
}

template <class L, class T>
void fill(L& arr, const T& value) {
    std::fill(std::begin(arr), std::end(arr), value);
}

template <class L, class T>
void fill(L& array, int fromIndex, int toIndex, const T& value) {
    if (fromIndex >= toIndex) return;
    requireRange(fromIndex, toIndex, Compatibility::size(array));
    std::fill(std::begin(array) + fromIndex, std::begin(array) + toIndex, value);
}

// The same under its second name.
template <class L, class... Rest>
void Fill(L& array, const Rest&... rest) {
    fill(array, rest...);
}

template <class T>
std::vector<std::vector<T>> rectangularArray(int rows, int cols, const T& fillValue = {}) {
    return std::vector(rows, std::vector<T>(cols, fillValue));
}

template <class L, class T>
L& resize(L& list, int newSize, const T& element) {
    if (newSize < 0) throw Runtime::ArgumentError("Must not be negative", "newSize", std::to_string(newSize));
    list.resize(newSize, element);
    return list;
}

// The index of an id in a list sorted by it, or the complement of the place where it belongs. The comparator gets an
// item and the id.
template <class L, class Id, class Comparator>
int indexOf(const L& items, const Id& id, const Comparator& comparator) {
    return Compatibility::binarySearch(items, id, comparator);
}

template <class L, class Id, class Comparator>
bool contains(const L& items, const Id& id, const Comparator& comparator) {
    return indexOf(items, id, comparator) >= 0;
}

template <class L>
std::string toString(const L& a);

// The text of any value: numbers, names, lists in brackets, records in their own form; nothing for a missing one.
template <class T>
std::string textOf(const T& value) {
    if constexpr (std::convertible_to<T, std::string_view>)
        return std::string(std::string_view(value));
    else if constexpr (Runtime::NamedEnum<T>)
        return Compatibility::name(value);
    else if constexpr (std::is_arithmetic_v<T>)
        return Runtime::toText(value);
    else if constexpr (Compatibility::Pointer<T>)
        return value == nullptr ? "" : textOf(*value);
    else if constexpr (std::ranges::range<T>)
        return toString(value);
    else
        return value.ToString();
}

template <class T>
std::string shortTextOf(const T& value) {
    return isNull(value) ? "null" : textOf(value);
}

template <class L, class Formatter>
std::string joined(const L& elements, int count, const Formatter& formatter) {
    std::string text;
    int done = 0;
    for (const auto& element : elements) {
        if (done == count) break;
        if (done++ > 0) text += ", ";
        text += formatter(element);
    }
    return text;
}

// Puts an item where it belongs in a sorted list, ahead of an equal one.
template <class T, class Comparer = Compatibility::Natural>
void add(std::vector<T>& items, std::type_identity_t<T> item, const Comparer& comparator, bool unique) {
    const int found = Compatibility::binarySearch(items, item, comparator);
    if (found >= 0 && unique) throw Runtime::ArgumentError("Not unique item " + textOf(item));
    items.insert(items.begin() + (found < 0 ? ~found : found), std::move(item));
}

template <class T>
void add(std::vector<T>& items, std::type_identity_t<T> item, bool unique) {
    add(items, std::move(item), Compatibility::Natural(), unique);
}

template <class T, class Comparer = Compatibility::Natural>
bool remove(std::vector<T>& items, const std::type_identity_t<T>& item, const Comparer& comparator = {}) {
    const int found = Compatibility::binarySearch(items, item, comparator);
    if (found >= 0) items.erase(items.begin() + found);
    return found >= 0;
}

template <class L>
void shuffle(L& values, Runtime::Random::Generator& rnd) {
    for (int i = Compatibility::size(values) - 1; i > 0; --i) std::swap(values[i], values[rnd.whole(i + 1)]);
}

template <class L>
void shuffle(L& values) {
    Runtime::Random::Generator rnd;
    shuffle(values, rnd);
}

// How many elements a share of the list makes: at least one, at most all.
int shareOf(int count, double percentile);

template <class L>
decltype(auto) random(L& values, Common::Random::DRandom& rnd, double percentile = 1) {
    if (std::empty(values)) throw Runtime::ArgumentError("Cannot choose random value from empty list", "values");
    return values[rnd.nextInt(shareOf(Compatibility::size(values), percentile))];
}

// "null" for a missing list, else "[1, 2]".
template <class L>
std::string toString(const L& a) {
    return isNull(a) ? "null" : "[" + joined(a, Compatibility::size(a), textOf<std::ranges::range_value_t<L>>) + "]";
}

// At most that many elements, "[1, 2...]" when there are more.
template <class L, class Formatter = std::string (*)(const std::ranges::range_value_t<L>&)>
std::string toShortString(const L& list, int maxItems,
                          const Formatter& formatter = shortTextOf<std::ranges::range_value_t<L>>) {
    if (isNull(list)) return "null";
    return "[" + joined(list, maxItems, formatter) + (Compatibility::size(list) > maxItems ? "...]" : "]");
}

template <class K, class V>
std::string toString(const std::pair<K, V>& pair) {
    return textOf(pair.first) + ": " + textOf(pair.second);
}

}  // namespace Quorvane::Collections::ArrayUtils
