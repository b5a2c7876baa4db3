#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Runtime {

class Picture;

// The pictures of the assets folder; paths as in Resources.
namespace Pictures {

const Picture* find(std::string_view path);  // a name without folder finds the first picture that bears it
std::vector<std::pair<std::string, const Picture*>> in(std::string_view folder);  // name and picture, sorted by path

}  // namespace Pictures
}  // namespace Runtime
