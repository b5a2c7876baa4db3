#pragma once

namespace Runtime {

constexpr float FLOOR = 0;          // the height on which all walk and fall
constexpr float CLEARANCE = 1e-3f;  // a gap too small to matter

}  // namespace Runtime
