/*
 * Compares and copies records by passing visitors through their field lists. sameValues walks two
 * records side by side; deepCopy begins with an ordinary copy and then replaces the records it
 * still shares. Both go down into nested records, lists and maps, so records must not point back
 * to themselves.
 */
#pragma once

#include "protocol/Record.h"

// Records as values: whether two hold the same, and copies that share nothing.
namespace Quorvane::Serialization {

template <class T>
bool sameValues(const T& a, const T& b);
template <class T>
Shared<T> deepCopy(const T& record);

class CompareFields {
public:
    template <Mark mark, class T>
    void operator()(Field<mark>, const T& a, const T& b) {
        // After the first difference `&&` skips the comparisons, though the remaining fields are
        // still visited.
        same = same && equal(a, b);
    }
    template <class... Rest>
    void computed(Rest&&...) {}
    template <class T>
    void reserved() {}

    bool same = true;

private:
    template <class T>
    static bool equal(const T& a, const T& b) {
        return a == b;
    }
    template <class T>
    static bool equal(const Shared<T>& a, const Shared<T>& b) {
        // The same pointer on both sides, or null on both, is equal without a look inside. A null
        // and a record differ.
        return a.get() == b.get() || (a && b && sameValues(*a, *b));
    }
    template <class T>
    static bool equal(const Slot<T>& a, const Slot<T>& b) {
        return a && b ? sameValues(*a, *b) : !a && !b;
    }
    template <class Container>
    static bool equal(const Missable<Container>& a, const Missable<Container>& b) {
        const auto sameElement = [](const auto& x, const auto& y) { return equal(x, y); };
        // A missing container differs from an empty one. Elements are compared in iteration order,
        // so the same elements in another order differ.
        return (a == nullptr) == (b == nullptr) && std::equal(a.begin(), a.end(), b.begin(), b.end(), sameElement);
    }
    template <class K, class V>
    static bool equal(const std::pair<K, V>& a, const std::pair<K, V>& b) {
        return a.first == b.first && equal(a.second, b.second);
    }
};

// Works on a copy whose fields still share what they point to.
class SeparateFields {
public:
    template <Mark mark, class T>
    void operator()(Field<mark>, T& value) {
        separate(value);
    }
    template <class... Rest>
    void computed(Rest&&...) {}
    template <class T>
    void reserved() {}

private:
    // Takes the values that have no overload of their own below; the ordinary copy is enough for
    // them.
    template <class T>
    void separate(T&) {}
    template <class T>
    void separate(Shared<T>& record) {
        if (record) record = deepCopy(*record);
    }
    template <class T>
    void separate(Slot<T>& record) {
        // The slot's record is worked on in place; no new one is made.
        if (record) T::fields(*this, *record);
    }
    template <class T>
    void separate(List<T>& list) {
        for (auto& element : list) separate(element);
    }
    template <class K, class V>
    void separate(Map<K, V>& map) {
        // Keys stay as they were copied.
        for (auto& entry : map) separate(entry.second);
    }
};

template <class T>
bool sameValues(const T& a, const T& b) {
    CompareFields compare;
    T::fields(compare, a, b);
    return compare.same;
}

template <class T>
Shared<T> deepCopy(const T& record) {
    auto copy = makeShared<T>(record);
    SeparateFields separate;
    T::fields(separate, *copy);
    return copy;
}

}  // namespace Quorvane::Serialization
