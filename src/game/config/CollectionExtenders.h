#pragma once

#include <string>
#include <string_view>

#include "runtime/base/Console.h"
#include "runtime/base/Ordered.h"
#include "runtime/base/Text.h"

namespace Korvath::Game::Utils {

// With an error text, a missing key is logged.
template <class K, class V>
V GetOrDefault(const Runtime::OrderedMap<K, V>& map, const K& key, V missing, std::string_view error = {}) {
    if (const V* value = map.get(key)) return *value;
    if (!error.empty()) Runtime::Console::error(error);
    return missing;
}

// The error says what is missing; without a text, the key itself.
template <class K, class V>
const V& GetOrThrow(const Runtime::OrderedMap<K, V>& map, const K& key, std::string_view error = {}) {
    if (const V* value = map.get(key)) return *value;
    throw Runtime::KeyNotFoundError(error.empty() ? Runtime::format("{0}", key) : std::string(error));
}

}  // namespace Korvath::Game::Utils
