#pragma once

#include <cstdint>
#include <utility>
#include <vector>

#include "runtime/base/Vectors.h"

// All chance comes from one source, which `--seed` and the probe can set.
namespace Runtime::Random {

void seed(uint64_t value);
uint64_t next();

float unit();                              // [0, 1)
float range(float low, float high);        // both ends possible
int32_t whole(int32_t low, int32_t high);  // [low, high); low when the range is empty
Vector3 inBall();                          // inside the unit ball
Vector2 inDisc();                          // inside the unit disc

template <class T>
void shuffle(std::vector<T>& values) {
    for (size_t left = values.size(); left > 1; --left)
        std::swap(values[left - 1], values[static_cast<size_t>(whole(0, static_cast<int32_t>(left)))]);
}

// A stream of its own, seeded from the one source: two made in the same moment differ.
class Generator {
public:
    Generator() : state(Random::next()) {}
    explicit Generator(uint64_t seed) : state(seed) {}
    int32_t whole(int32_t bound);              // [0, bound)
    int32_t whole(int32_t low, int32_t high);  // [low, high)
    double unit();                             // [0, 1)

private:
    uint64_t state;
};

}  // namespace Runtime::Random
