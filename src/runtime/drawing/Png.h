#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace Runtime {

// The bytes of a PNG file with these pixels: red, green, blue and alpha a byte each, upper row first.
std::string toPng(int width, int height, const std::vector<uint8_t>& pixels);

}  // namespace Runtime
