#pragma once

#include "runtime/base/Vectors.h"

namespace Client::Controls {

// Leads whoever pushes against a single stone or pond around it, or beside a gap into that. Walls stop him.
class Detour {
public:
    // Where he goes from there who is steered that way: nearly always just there.
    Runtime::Vector3 Steer(Runtime::Vector3 place, Runtime::Vector3 way);

private:
    void Restart(Runtime::Vector3 place);
    Runtime::Vector3 SideToPass(Runtime::Vector3 place, Runtime::Vector3 way) const;

    Runtime::Vector3 ahead;  // along the cells of the floor; zero if he is steered across them
    Runtime::Vector3 aside;  // zero unless he is led
    Runtime::Vector3 last;   // where he last got on,
    float lastTime = 0;      // and when
};

}  // namespace Client::Controls
