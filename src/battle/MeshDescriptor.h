#pragma once

#include <array>
#include <compare>
#include <cstdint>
#include <string>

#include "runtime/base/Enum.h"

namespace Korvath::Model::Agents {

enum class MeshType : int32_t { obstacle = 1, water, permanent_feature, periodic_feature };
constexpr auto enumRows(MeshType) {
    return std::to_array<Runtime::EnumRow<MeshType>>({{MeshType::obstacle, "obstacle"},
                                                      {MeshType::water, "water"},
                                                      {MeshType::permanent_feature, "permanent_feature"},
                                                      {MeshType::periodic_feature, "periodic_feature"}});
}

// A map piece: the one with that id, or without an id any piece of that shape.
struct MeshDescriptor {
    static constexpr int32_t ALL_CELLS = 0x7FFFFFFF;

    MeshDescriptor() = default;
    MeshDescriptor(std::string id, MeshType type, int32_t width, int32_t height, int32_t matrix = ALL_CELLS)
        : type(type), width(width), height(height), matrix(matrix), id(std::move(id)) {}

    MeshType type{};
    int32_t width = 0;
    int32_t height = 0;
    int32_t matrix = 0;  // a bit for each occupied cell
    std::string id;

    std::string ToString() const;
    auto operator<=>(const MeshDescriptor&) const = default;
};

}  // namespace Korvath::Model::Agents
