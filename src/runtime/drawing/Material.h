#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "runtime/base/Enum.h"
#include "runtime/base/Vectors.h"

namespace Runtime {

// How a surface takes the light. The materials stand in materials.tsv, one a row; a colour of the palette is a
// plain material too, and so is "#6FD37A" or "#FF4D6D glow 0.9 shine 0.2".
struct Material {
    enum class Ground : uint8_t { None, Tiles, Meadow };

    std::string name;
    Color color;                   // alpha below 1: seen through
    float shine = 0;               // 0 cloth and stone … 1 polished metal
    float rim = 0.3f;              // soft light along the outline
    float glow = 0;                // light of its own
    Ground ground = Ground::None;  // the pattern of a floor

    // An unknown name gives a visible placeholder and one console line.
    static const Material& find(std::string_view name);
};
constexpr auto enumRows(Material::Ground) {
    return std::to_array<EnumRow<Material::Ground>>(
        {{Material::Ground::None, ""}, {Material::Ground::Tiles, "tiles"}, {Material::Ground::Meadow, "meadow"}});
}

}  // namespace Runtime
