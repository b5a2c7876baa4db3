/*
 * Turns a linear progress from 0 to 1 into an eased one. Each family is stored as its beginning
 * alone, and ease() derives the ending form and the two-sided form from it by mirroring.
 */
#include <array>
#include <cmath>

#include "runtime/motion/Tween.h"

namespace Runtime {

namespace {

using Curve = float (*)(float);

// A ball that comes to rest, played backwards.
float bounce(float t) {
    // The strength is the span squared, which makes neighbouring arcs meet at 0: at back = 1 /
    // 2.75 the first gives 1 - (1 + 0) and the second 1 - (0.25 + 0.75).
    constexpr float STRENGTH = 7.5625f;
    constexpr float SPAN = 2.75f;
    const float back = 1 - t;
    const auto hop = [&](float middle, float height) {
        const float way = back - middle / SPAN;
        return 1 - (STRENGTH * way * way + height);
    };
    if (back < 1 / SPAN) return hop(0, 0);
    if (back < 2 / SPAN) return hop(1.5f, 0.75f);
    if (back < 2.5f / SPAN) return hop(2.25f, 0.9375f);
    return hop(2.625f, 0.984375f);
}

// How each family begins; the other two forms are this one turned round, and both halves together.
constexpr std::array<Curve, 10> BEGINNINGS{
    [](float t) { return 1 - std::cos(t * PI / 2); },                                           // Sine
    [](float t) { return t * t; },                                                              // Quad
    [](float t) { return t * t * t; },                                                          // Cubic
    [](float t) { return t * t * t * t; },                                                      // Quart
    [](float t) { return t * t * t * t * t; },                                                  // Quint
    [](float t) { return std::exp2(10 * (t - 1)); },                                            // Expo
    [](float t) { return 1 - std::sqrt(1 - t * t); },                                           // Circ
    [](float t) { return -std::exp2(10 * (t - 1)) * std::sin((t - 1.075f) * 2 * PI / 0.3f); },  // Elastic
    [](float t) { return t * t * (2.70158f * t - 1.70158f); },                                  // Back
    bounce,                                                                                     // Bounce
};

}  // namespace

float ease(Ease kind, float progress) {
    // The ends are set exactly, as some curves miss them: Expo gives about 0.001 at 0.
    if (progress <= 0) return 0;
    if (progress >= 1) return 1;
    if (kind == Ease::Linear) return progress;
    // The kinds after Linear must come in threes, in the order of BEGINNINGS: index 4 is family 1,
    // Quad, in form 1.
    const int index = static_cast<int>(kind) - 1;
    const Curve begin = BEGINNINGS.at(static_cast<size_t>(index / 3));
    switch (index % 3) {
        case 0:
            return begin(progress);
        case 1:
            return 1 - begin(1 - progress);
        default:
            // With Quad, 0.25 gives 0.5 * 0.5 / 2 = 0.125 and 0.75 gives 1 - 0.125 = 0.875; the
            // halves meet at 0.5.
            return progress < 0.5f ? begin(2 * progress) / 2 : 1 - begin(2 - 2 * progress) / 2;
    }
}

}  // namespace Runtime
