#pragma once

#include <algorithm>
#include <cstdint>
#include <iterator>
#include <optional>
#include <ranges>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <utility>
#include <vector>

#include "runtime/base/Enum.h"
#include "runtime/base/Error.h"
#include "runtime/base/Random.h"
#include "runtime/base/Text.h"

// Collection, comparison and enumeration operations that behave alike for every kind of list and map.
namespace Quorvane::Common::Compatibility {

template <class D>
concept Dictionary = requires {
    typename D::mapped_type;
};

template <class L>
concept Sequence = !Dictionary<L> && std::ranges::random_access_range<L>;

template <class T>
concept Pointer = std::is_pointer_v<T> || requires(T t) {
    t.operator->();
};

int size(const auto& list) { return static_cast<int>(std::size(list)); }
bool isEmpty(const auto& collection) { return std::empty(collection); }
bool isNull(const auto& reference) { return reference == nullptr; }

// The index, if a list of that many elements has it.
inline int indexWithin(int i, int count) {
    if (i >= 0 && i < count) return i;
    throw Runtime::IndexRangeError("Index " + std::to_string(i) + " is outside a list of " + std::to_string(count));
}

template <Sequence L>
decltype(auto) get(L&& list, int i) {
    return list[indexWithin(i, Compatibility::size(list))];
}

// The value, or a default one when there is none.
template <Dictionary D>
typename D::mapped_type get(const D& dict, const typename D::key_type& key) {
    const auto found = dict.find(key);
    return found == dict.end() ? typename D::mapped_type() : found->second;
}

template <Sequence L>
typename L::value_type getAndRemove(L& list, int i) {
    auto item = std::move(get(list, i));
    list.erase(list.begin() + i);
    return item;
}

template <Dictionary D>
typename D::mapped_type getAndRemove(D& dict, const typename D::key_type& key) {
    auto value = get(dict, key);
    dict.erase(key);
    return value;
}

// The value under the key, made first when there is none. A missing result isn't stored.
template <Dictionary D, class Make>
requires Pointer<typename D::mapped_type>
typename D::mapped_type computeIfAbsent(D& dict, const typename D::key_type& key, Make&& mappingFunction) {
    if (auto present = get(dict, key); present != nullptr) return present;
    typename D::mapped_type made = mappingFunction(key);
    if (made != nullptr) dict[key] = made;
    return made;
}

template <class L>
std::vector<std::ranges::range_value_t<L>> toArray(const L& list) {
    return {std::begin(list), std::end(list)};
}

void addAll(auto& target, const auto& source) { target.insert(target.end(), std::begin(source), std::end(source)); }

template <Sequence L>
void addAll(L& list, int i, const auto& otherList) {
    list.insert(list.begin() + indexWithin(i, Compatibility::size(list) + 1), std::begin(otherList),
                std::end(otherList));
}

inline std::string replaceAll(std::string_view s, std::string_view find, std::string_view replace) {
    return Runtime::replaceAll(s, find, replace);
}

// The difference, which wraps: only its sign for close numbers tells the order.
constexpr int32_t compareTo(int32_t i1, int32_t i2) {
    return static_cast<int32_t>(static_cast<uint32_t>(i1) - static_cast<uint32_t>(i2));
}
constexpr int32_t compareTo(std::optional<int32_t> i1, std::optional<int32_t> i2) {
    return compareTo(i1.value_or(0), i2.value_or(0));
}
constexpr int32_t compareTo(double d1, double d2) { return d1 < d2 ? -1 : d1 > d2 ? 1 : 0; }

int compare(const auto& comparer, const auto& t1, const auto& t2) { return comparer(t1, t2); }

// The natural order, for whatever can be compared. What is held by pointer counts by its value, a missing one first.
struct Natural {
    template <class A, class B>
    int operator()(const A& a, const B& b) const {
        if constexpr (Pointer<A> && Pointer<B>)
            return a && b ? (*this)(*a, *b) : compareTo(a ? 1 : 0, b ? 1 : 0);
        else
            return a < b ? -1 : b < a ? 1 : 0;
    }
};

// The index of an equal element in a sorted list, or the complement of the place where it belongs. The comparer gets
// an element and the key.
template <Sequence L, class Key, class Comparer = Natural>
int binarySearch(const L& list, const Key& key, const Comparer& comparer = {}) {
    int low = 0;
    int high = Compatibility::size(list) - 1;
    while (low <= high) {
        const int middle = low + (high - low) / 2;
        const int order = comparer(list[middle], key);
        if (order == 0) return middle;
        if (order < 0)
            low = middle + 1;
        else
            high = middle - 1;
    }
    return ~low;
}

// Equal elements keep their order. A comparer that wraps may contradict itself; this sort still ends.
template <Sequence L, class Comparer = Natural>
void sort(L& list, const Comparer& comparer = {}) {
    std::stable_sort(std::begin(list), std::end(list),
                     [&](const auto& a, const auto& b) { return comparer(a, b) < 0; });
}

template <Sequence L>
void shuffle(L& list) {
    Runtime::Random::Generator random;
    for (int n = Compatibility::size(list); n > 1; --n) std::swap(list[random.whole(n)], list[n - 1]);
}

template <class T>
const std::type_info& getClass(const T& t) {
    return typeid(t);
}

template <Runtime::NamedEnum E>
std::string name(E value) {
    const std::string_view known = Runtime::nameOf(value);
    return known.empty() ? "Undefined#" + std::to_string(static_cast<int64_t>(value)) : std::string(known);
}

template <Runtime::NamedEnum E>
bool nameEquals(E value, std::string_view name) {
    const std::string_view known = Runtime::nameOf(value);
    return !known.empty() && Runtime::equalsCaseBlind(known, name);
}

// Every declared value, in ascending order; negative ones come last.
template <Runtime::NamedEnum E>
std::vector<E> valuesOf() {
    std::vector<E> values;
    for (const auto& row : Runtime::valuesOf<E>()) values.push_back(row.value);
    std::ranges::stable_sort(values, {}, [](E value) { return static_cast<uint64_t>(static_cast<int64_t>(value)); });
    return values;
}

// The first value of that name, whatever its letter case.
template <Runtime::NamedEnum E>
E parseEnum(std::string_view s) {
    for (const E value : valuesOf<E>()) {
        if (nameEquals(value, s)) return value;
    }
    throw Runtime::ArgumentError(std::string(s));
}

}  // namespace Quorvane::Common::Compatibility
