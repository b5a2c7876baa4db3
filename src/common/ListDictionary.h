/*
 * Keeps keys and values in two vectors where the same index belongs to the same entry. Lookups go
 * through the private indexOf, which searches with Compare, so the order of the keys and the
 * search rest on one comparison. Set and RemoveAt change both vectors at the same index, and that
 * keeps the pairs together. Positions passed to KeyAt, ValueAt and RemoveAt follow key order and
 * shift when an earlier entry is added or removed.
 */
#pragma once

#include <string>
#include <vector>

#include "common/ArrayUtils.h"

namespace Quorvane::Collections {

// A map kept as two parallel lists, sorted by key.
template <class K, class V>
class ListDictionary {
public:
    // The size only reserves room; Count still starts at 0.
    ListDictionary(int size, bool reversed, bool replace) : reversed(reversed), replace(replace) {
        keys.reserve(size);
        values.reserve(size);
    }

    int Count() const { return static_cast<int>(keys.size()); }
    bool ContainsKey(const K& key) const { return indexOf(key) >= 0; }
    const K& KeyAt(int i) const { return Common::Compatibility::get(keys, i); }
    const V& ValueAt(int i) const { return Common::Compatibility::get(values, i); }
    void SetValueAt(int i, V value) { Common::Compatibility::get(values, i) = std::move(value); }

    // A missing key reads as a default value.
    V Get(const K& key) const {
        const int ix = indexOf(key);
        return ix < 0 ? V() : values[ix];
    }

    void Set(const K& key, V value) {
        const int ix = indexOf(key);
        if (ix < 0) {
            // For a missing key the search gives the complement of the place where it belongs.
            // With keys 10, 20, 40, looking up 30 gives -3, and ~-3 is 2, so 30 goes in before 40.
            keys.insert(keys.begin() + ~ix, key);
            values.insert(values.begin() + ~ix, std::move(value));
            return;
        }
        // Without replace a key can be set again only after it was removed.
        if (!replace) {
            throw Runtime::ArgumentError("Replace constraint violation for key " + ArrayUtils::textOf(key));
        }
        values[ix] = std::move(value);
    }

    bool Remove(const K& key) {
        const int ix = indexOf(key);
        if (ix >= 0) RemoveAt(ix);
        return ix >= 0;
    }

    V GetAndRemove(const K& key) {
        V value = Get(key);
        Remove(key);
        return value;
    }

    void RemoveAt(int ix) {
        Common::Compatibility::getAndRemove(keys, ix);
        Common::Compatibility::getAndRemove(values, ix);
    }

    void Clear() {
        keys.clear();
        values.clear();
    }

    void CopyKeysTo(std::vector<K>& target) const { Common::Compatibility::addAll(target, keys); }
    void CopyValuesTo(std::vector<V>& target) const { Common::Compatibility::addAll(target, values); }

    // Swapping the arguments turns the order round, so a reversed dictionary runs from the largest
    // key to the smallest.
    int Compare(const K& x, const K& y) const {
        const Common::Compatibility::Natural natural;
        return reversed ? natural(y, x) : natural(x, y);
    }

    std::string ToString() const {
        std::string text = "[";
        for (int i = 0; i < Count(); ++i) {
            if (i > 0) text += ", ";
            text += ArrayUtils::textOf(keys[i]) + "->" + ArrayUtils::textOf(values[i]);
        }
        return text + "]";
    }

private:
    int indexOf(const K& key) const {
        return ArrayUtils::indexOf(keys, key, [this](const K& x, const K& y) { return Compare(x, y); });
    }

    std::vector<K> keys;
    std::vector<V> values;
    bool reversed;
    bool replace;
};

}  // namespace Quorvane::Collections
