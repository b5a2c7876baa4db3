#pragma once

#include <cstdint>
#include <vector>

#include "runtime/base/Vectors.h"
#include "runtime/scene/Component.h"

namespace Runtime {

// Moves its object. Unless it is kinematic it flies by its velocity and bounces off solid shapes without loss; it
// never turns. With gravity it falls until the floor or something solid carries it, stops there and rests. Its shapes,
// those below it included, are swept from their last place, so that fast ones miss nothing.
class Body : public Component {
public:
    Vector3 velocity;
    float gravity = 0;  // units per second², downward
    bool kinematic = false;

    // Without velocity and, with gravity, carried.
    bool resting() const { return velocity == Vector3::ZERO && (gravity == 0 || landed); }

    void describe(Fields& fields) override;
    void onEnabled() override;
    void onDisabled() override;

private:
    friend class PhysicsWorld;
    bool landed = false;
    uint32_t support = 0;            // the shape on which it landed, by age; 0 = the floor
    std::vector<uint32_t> shapes;    // those that it moves, by age
    std::vector<uint64_t> piercing;  // pairs in which it goes through the other shape
};

}  // namespace Runtime
