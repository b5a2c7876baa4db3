#pragma once

#include <string>
#include <string_view>

#include "runtime/Vectors.h"

namespace Runtime {

// How a surface takes the light. All materials stand in design/materials.tsv, one a row.
struct Material {
    std::string name;
    Color color;       // alpha below 1: seen through
    float shine = 0;   // 0 cloth and stone … 1 polished metal
    float rim = 0.3f;  // soft light along the outline
    float glow = 0;    // light of its own

    // An unknown name gives a visible placeholder and one console line.
    static const Material& find(std::string_view name);
};

}  // namespace Runtime
