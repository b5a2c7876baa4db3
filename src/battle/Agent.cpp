/*
 * Keeps an agent's place on the ground and its motion, with the speed already worked into
 * direction.
 */
#include "battle/Agent.h"

namespace Drund {

void Agent::Place(double x, double z) {
    pos.x = x;
    pos.z = z;
}

void Agent::SetVelocity(double dx, double dz) {
    direction.x = dx;
    direction.z = dz;
    // With speed 5, (0.6, 0.8) becomes (3, 4).
    direction.Scale(speed);
}

void Agent::SetVelocity(double dx, double dz, float value) {
    // Must be set first, because the call below scales by it.
    speed = value;
    SetVelocity(dx, dz);
}

// Leaves speed as it is, so GetMaxSpeedValue still answers while GetSpeedValue gives 0.
void Agent::Stop() {
    direction.x = 0;
    direction.z = 0;
}

float Agent::GetSpeedValue() const {
    constexpr double STANDING = 1e-7;
    return direction.IsZero(STANDING) ? 0 : speed;
}

}  // namespace Drund
