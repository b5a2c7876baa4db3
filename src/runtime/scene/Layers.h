#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

// The named layers of scene objects, read from "layers.json": which number each has and which of them touch.
namespace Runtime::Layers {

constexpr int COUNT = 32;

std::optional<int> named(std::string_view name);
std::string_view nameOf(int layer);
uint32_t touchedBy(int layer);  // a bit for each layer

constexpr uint32_t bit(int layer) { return 1u << layer; }

}  // namespace Runtime::Layers
