/*
 * Keeps entries in a vector, which alone decides the order of the walk, beside an index that only
 * speeds up the search for a key. Lookups in map and set go through OrderedIndex::find(), which
 * scans a short vector and asks a hash table for a long one. Whoever changes the vector must tell
 * the index afterwards: added() after one entry was appended, rebuild() after entries were
 * removed. Elements or keys therefore need both equality and std::hash.
 */
#pragma once

#include <cstddef>
#include <initializer_list>
#include <unordered_map>
#include <utility>
#include <vector>

#include "runtime/base/Error.h"

namespace Runtime {

// Positions of keys in a vector of entries. Short collections are searched, long ones have an index.
template <class K>
class OrderedIndex {
public:
    static constexpr size_t SEARCHED = 16;
    // The largest size_t, which is no possible place in a vector.
    static constexpr size_t NONE = static_cast<size_t>(-1);

    template <class Entries, class KeyOf>
    size_t find(const Entries& entries, const K& key, KeyOf keyOf) const {
        if (entries.size() <= SEARCHED) {
            for (size_t i = 0; i < entries.size(); ++i)
                if (keyOf(entries[i]) == key) return i;
            return NONE;
        }
        const auto found = positions.find(key);
        return found == positions.end() ? NONE : found->second;
    }

    // Expects the new entry at the back and its key to be new, since emplace() would leave an
    // older position as it is.
    template <class Entries, class KeyOf>
    void added(const Entries& entries, KeyOf keyOf) {
        if (entries.size() <= SEARCHED) return;
        // The table is still empty when the 17th entry arrives, so all 17 are entered at once;
        // from the 18th on, one is enough.
        if (positions.empty()) return rebuild(entries, keyOf);
        positions.emplace(keyOf(entries.back()), entries.size() - 1);
    }

    template <class Entries, class KeyOf>
    void rebuild(const Entries& entries, KeyOf keyOf) {
        positions.clear();
        if (entries.size() <= SEARCHED) return;
        // Room for twice the entries, 34 at the first build, lets the collection grow for a while
        // without rehashing.
        positions.reserve(entries.size() * 2);
        for (size_t i = 0; i < entries.size(); ++i) positions.emplace(keyOf(entries[i]), i);
    }

private:
    // Empty up to SEARCHED entries; beyond that it holds each key with its place in the vector.
    std::unordered_map<K, size_t> positions;
};

// A map that is walked in the order in which keys were first set; a replaced value keeps its place.
template <class K, class V>
class OrderedMap {
public:
    using key_type = K;
    using mapped_type = V;
    using value_type = std::pair<K, V>;
    using iterator = typename std::vector<value_type>::iterator;
    using const_iterator = typename std::vector<value_type>::const_iterator;

    OrderedMap() = default;
    // A key listed twice keeps its first place and takes the last value.
    OrderedMap(std::initializer_list<value_type> values) {
        for (const auto& [key, value] : values) set(key, value);
    }

    // Values may be changed through these iterators but keys may not: the index would still know
    // the old key. Adding or erasing an entry can invalidate them, as with a vector.
    iterator begin() { return entries.begin(); }
    iterator end() { return entries.end(); }
    const_iterator begin() const { return entries.begin(); }
    const_iterator end() const { return entries.end(); }
    size_t size() const { return entries.size(); }
    bool empty() const { return entries.empty(); }
    size_t capacity() const { return entries.capacity(); }
    void clear() {
        entries.clear();
        // The entries must be gone by now, because rebuild() reads them; with none left it just
        // empties the table.
        index.rebuild(entries, keyOf);
    }
    void reserve(size_t count) { entries.reserve(count); }

    bool contains(const K& key) const { return position(key) != OrderedIndex<K>::NONE; }
    iterator find(const K& key) {
        const size_t at = position(key);
        return at == OrderedIndex<K>::NONE ? end() : begin() + static_cast<std::ptrdiff_t>(at);
    }
    const_iterator find(const K& key) const {
        const size_t at = position(key);
        return at == OrderedIndex<K>::NONE ? end() : begin() + static_cast<std::ptrdiff_t>(at);
    }
    // The value, or nullptr.
    V* get(const K& key) {
        const auto found = find(key);
        return found == end() ? nullptr : &found->second;
    }
    const V* get(const K& key) const {
        const auto found = find(key);
        return found == end() ? nullptr : &found->second;
    }
    V valueOr(const K& key, V otherwise) const {
        const V* value = get(key);
        return value ? *value : otherwise;
    }
    V& at(const K& key) {
        if (V* value = get(key)) return *value;
        throw KeyNotFoundError("The given key was not present in the map.");
    }
    const V& at(const K& key) const {
        if (const V* value = get(key)) return *value;
        throw KeyNotFoundError("The given key was not present in the map.");
    }
    // A missing key is added with a default value. That may move the entries, so pointers and
    // references from earlier calls must not be used afterwards.
    V& operator[](const K& key) {
        if (V* value = get(key)) return *value;
        entries.emplace_back(key, V{});
        index.added(entries, keyOf);
        return entries.back().second;
    }
    V& set(const K& key, V value) { return (*this)[key] = std::move(value); }
    bool erase(const K& key) {
        const auto found = find(key);
        if (found == end()) return false;
        entries.erase(found);
        // Entries behind the gap have moved down by one, so their stored positions are outdated.
        // Erasing therefore takes time in proportion to the size.
        index.rebuild(entries, keyOf);
        return true;
    }

    // Order counts: the same pairs set in another order compare unequal. The index follows from
    // the entries and needs no comparison.
    friend bool operator==(const OrderedMap& a, const OrderedMap& b) { return a.entries == b.entries; }

private:
    static const K& keyOf(const value_type& entry) { return entry.first; }
    size_t position(const K& key) const { return index.find(entries, key, keyOf); }

    std::vector<value_type> entries;
    OrderedIndex<K> index;
};

// A set that is walked in the order in which elements were first added.
template <class T>
class OrderedSet {
public:
    using value_type = T;
    using const_iterator = typename std::vector<T>::const_iterator;

    OrderedSet() = default;
    OrderedSet(std::initializer_list<T> values) {
        for (const auto& value : values) insert(value);
    }

    // Elements are handed out as const only, since a changed one would no longer match its place
    // in the index.
    const_iterator begin() const { return entries.begin(); }
    const_iterator end() const { return entries.end(); }
    size_t size() const { return entries.size(); }
    bool empty() const { return entries.empty(); }
    size_t capacity() const { return entries.capacity(); }
    void clear() {
        entries.clear();
        index.rebuild(entries, keyOf);
    }
    bool contains(const T& value) const { return index.find(entries, value, keyOf) != OrderedIndex<T>::NONE; }
    // False when it was there already.
    bool insert(const T& value) {
        // The vector itself would accept a duplicate, so this check is what keeps elements unique.
        if (contains(value)) return false;
        entries.push_back(value);
        index.added(entries, keyOf);
        return true;
    }
    bool erase(const T& value) {
        const size_t at = index.find(entries, value, keyOf);
        if (at == OrderedIndex<T>::NONE) return false;
        entries.erase(entries.begin() + static_cast<std::ptrdiff_t>(at));
        index.rebuild(entries, keyOf);
        return true;
    }

    friend bool operator==(const OrderedSet& a, const OrderedSet& b) { return a.entries == b.entries; }

private:
    static const T& keyOf(const T& entry) { return entry; }

    std::vector<T> entries;
    OrderedIndex<T> index;
};

}  // namespace Runtime
