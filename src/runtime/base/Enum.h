#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>

#include "runtime/base/Text.h"

namespace Runtime {

// An enumeration has its table beside it, found by argument-dependent look-up:
//   enum class Ease : int32_t { Linear, InQuad };
//   constexpr auto enumRows(Ease) { return std::to_array<Runtime::EnumRow<Ease>>({{Ease::Linear, "Linear"}, …}); }
// Values that no row names are allowed and survive.
template <class E>
struct EnumRow {
    E value;
    std::string_view name;
};

template <class E>
concept NamedEnum = std::is_enum_v<E> && requires {
    enumRows(E{});
};

template <NamedEnum E>
inline constexpr auto enumTable = enumRows(E{});

// In the order in which they are declared.
template <NamedEnum E>
constexpr std::span<const EnumRow<E>> valuesOf() {
    return enumTable<E>;
}

// Empty for a value without a name.
template <NamedEnum E>
constexpr std::string_view nameOf(E value) {
    for (const auto& row : enumTable<E>)
        if (row.value == value) return row.name;
    return {};
}

struct EnumParsing {
    bool caseBlind = false;
    bool numbersToo = false;
};

template <NamedEnum E>
std::optional<E> parseEnum(std::string_view text, EnumParsing how = {}) {
    text = trim(text);
    for (const auto& row : enumTable<E>)
        if (how.caseBlind ? equalsCaseBlind(row.name, text) : row.name == text) return row.value;
    if (!how.numbersToo) return std::nullopt;
    const auto number = parseWhole<std::underlying_type_t<E>>(text);
    return number ? std::optional<E>(static_cast<E>(*number)) : std::nullopt;
}

}  // namespace Runtime
