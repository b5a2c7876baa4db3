/*
 * Builds the tweens that move, turn, scale and shake scene objects. A move or scale to a given end
 * goes through tweenTo, which reads the start when the tween begins and mixes toward the end.
 * Punches, shakes and curves are first made into a function of progress, fixed when the tween is
 * created; SwingDriver adds what it returns to the start value. The drivers hold a plain reference
 * to the object, which is also the tween's target, so they depend on the tween ending when that
 * object is destroyed.
 */
#include <algorithm>
#include <cmath>

#include "runtime/base/Random.h"
#include "runtime/motion/Tween.h"
#include "runtime/scene/SceneObject.h"

namespace Runtime {

namespace {

constexpr int PIECES_OF_A_SPAN = 10;

using Way = std::function<Vector3(float)>;  // from a progress of 0 to 1

Vector3 withAxis(Vector3 v, int axis, float value) {
    v[axis] = value;
    return v;
}

// Leaves the start value and comes back to it. Shakes do so even when they are killed, or several would add up.
template <class Read, class Write>
class SwingDriver : public TweenDriver {
public:
    // The way gives an offset from the start, not a value; write() decides how the two are joined,
    // by adding or by turning.
    SwingDriver(Way way, bool alwaysReturns, Read read, Write write)
        : way(std::move(way)), alwaysReturns(alwaysReturns), read(std::move(read)), write(std::move(write)) {}
    void begin() override { start = read(); }
    // The end is set without asking the way, so that no rounding is left over: a sine at a
    // multiple of PI is not quite zero.
    void set(float progress) override { write(start, progress == 1 ? Vector3::ZERO : way(progress)); }
    void leave() override {
        if (alwaysReturns) set(1);
    }

private:
    Way way;
    bool alwaysReturns;
    // Has the type that read() returns: a vector for place and scale, a rotation for
    // shakeRotation.
    std::invoke_result_t<Read&> start{};
    Read read;
    Write write;
};

template <class Read, class Write>
Tween swing(SceneObject& object, float seconds, Way way, bool alwaysReturns, Read read, Write write) {
    auto driver = std::make_unique<SwingDriver<Read, Write>>(std::move(way), alwaysReturns, read, write);
    // The way already shapes the motion over time. With the usual OutQuad the swings would be
    // quick at first and slow at the end.
    return Tween(object, seconds, std::move(driver)).ease(Ease::Linear);
}

Tween swingPosition(SceneObject& object, float seconds, Way way, bool alwaysReturns) {
    return swing(
        object, seconds, std::move(way), alwaysReturns, [&object] { return object.localPosition(); },
        [&object](Vector3 start, Vector3 by) { object.setLocalPosition(start + by); });
}

Tween swingScale(SceneObject& object, float seconds, Way way, bool alwaysReturns) {
    return swing(
        object, seconds, std::move(way), alwaysReturns, [&object] { return object.localScale(); },
        [&object](Vector3 start, Vector3 by) { object.setLocalScale(start + by); });
}

// A whole number, so that the last swing ends at the start value, and at least 2: a vibrato of 10
// gives 5 in 0.5 seconds, but 2 instead of 1 in 0.1 seconds.
float swings(int vibrato, float seconds) { return std::max(2.0f, std::round(static_cast<float>(vibrato) * seconds)); }

Way punchWay(Vector3 by, float seconds, Punch how) {
    return [by, how, count = swings(how.vibrato, seconds)](float progress) {
        // A swing is half a wave, and the waves shrink to nothing. With 5 swings, a progress of
        // 0.1 gives 1 * 0.9 = 0.9 of `by`; at 0.3 it is -0.7, which an elasticity of 0.5 makes
        // -0.35.
        const float side = std::sin(progress * PI * count) * (1 - progress);
        return by * (side < 0 ? side * how.elasticity : side);
    };
}

// Through the points in equal times.
Way wayThrough(std::vector<Vector3> points) {
    return [points = std::move(points)](float progress) {
        // Needs two points or more. With five, a progress of 0.6 gives place 2.4: 0.4 of the way
        // from point 2 to point 3. At 1 the index is held at 3, so that index + 1 still exists.
        const float place = clamp01(progress) * static_cast<float>(points.size() - 1);
        const size_t index = std::min(static_cast<size_t>(place), points.size() - 2);
        return mix(points[index], points[index + 1], place - static_cast<float>(index));
    };
}

Way shakeWay(float seconds, const Shake& how) {
    const float count = swings(how.vibrato, seconds);
    std::vector<Vector3> corners{{}};
    // Chance is used here and not while the tween runs, so a looped shake repeats the same swings.
    float angle = Random::range(0, 360);
    for (float i = 1; i < count; ++i) {
        const Vector3 side{std::cos(angle * RADIANS), std::sin(angle * RADIANS), Random::range(-1, 1)};
        // When fading with 5 swings, the corners reach 0.8, 0.6, 0.4 and 0.2 of the strength.
        corners.push_back(how.strength * side * (how.fading ? 1 - i / count : 1));
        // 180 degrees lead straight back through the start. A randomness of 90 turns by 90 to 270
        // degrees, and 0 swings to and fro along one line, apart from z.
        angle += 180 + Random::range(-how.randomness, how.randomness);
    }
    corners.push_back({});
    return wayThrough(std::move(corners));
}

// On the smooth curve through b and c, whose neighbours are a and d.
Vector3 onCurve(Vector3 a, Vector3 b, Vector3 c, Vector3 d, float t) {
    // Gives b at t = 0 and c at t = 1. The direction at b is that from a to c, which the span
    // before shares, so spans join without a kink.
    return (b * 2 + (c - a) * t + (a * 2 - b * 5 + c * 4 - d) * (t * t) + (b * 3 - a - c * 3 + d) * (t * t * t)) * 0.5f;
}

// The curve through all points, walked at an even speed.
Way curveThrough(const std::vector<Vector3>& points) {
    std::vector<Vector3> corners{points.front()};
    std::vector<float> lengths{0};  // up to each corner
    // Past the end the last point stands in for the missing neighbour, as the first does before
    // the start.
    const auto at = [&](size_t i) { return points[std::min(i, points.size() - 1)]; };
    for (size_t span = 0; span + 1 < points.size(); ++span)
        for (int piece = 1; piece <= PIECES_OF_A_SPAN; ++piece) {
            // Runs from 0.1 to 1, so the last piece of a span ends on a given point. Three points
            // make two spans and 21 corners.
            const float t = static_cast<float>(piece) / PIECES_OF_A_SPAN;
            corners.push_back(onCurve(at(span ? span - 1 : 0), at(span), at(span + 1), at(span + 2), t));
            lengths.push_back(lengths.back() + distance(corners[corners.size() - 2], corners.back()));
        }
    return [corners, lengths](float progress) {
        const float walked = clamp01(progress) * lengths.back();
        // Finds the first corner farther than the distance walked. The bounds keep i between 1 and
        // the last corner: with lengths 0, 1 and 3, half the way is 1.5, i is 2 and the mix is
        // 0.25.
        const auto next = std::upper_bound(lengths.begin() + 1, lengths.end() - 1, walked);
        const auto i = static_cast<size_t>(next - lengths.begin());
        const float piece = lengths[i] - lengths[i - 1];
        // Points that coincide make a piece without length, by which nothing can be divided.
        return piece == 0 ? corners[i] : mix(corners[i - 1], corners[i], (walked - lengths[i - 1]) / piece);
    };
}

class TurnDriver : public TweenDriver {
public:
    TurnDriver(SceneObject& object, Vector3 by) : object(object), by(by) {}
    void begin() override { start = object.localAngles(); }
    // Adds plain angles, so turning by 720 makes two full turns.
    void set(float progress) override { object.setLocalAngles(start + by * progress); }

private:
    SceneObject& object;
    Vector3 by;
    Vector3 start;
};

}  // namespace

Tween moveLocal(SceneObject& object, Vector3 to, float seconds) {
    return tweenTo(
        object, to, seconds, [&object] { return object.localPosition(); },
        [&object](Vector3 position) { object.setLocalPosition(position); });
}

Tween moveWorld(SceneObject& object, Vector3 to, float seconds) {
    return tweenTo(
        object, to, seconds, [&object] { return object.position(); },
        [&object](Vector3 position) { object.setPosition(position); });
}

Tween moveLocalAxis(SceneObject& object, int axis, float to, float seconds) {
    // The other two axes are read afresh at each step and written back, so that tweens on them can
    // run at the same time.
    return tweenTo(
        object, to, seconds, [&object, axis] { return object.localPosition()[axis]; },
        [&object, axis](float value) { object.setLocalPosition(withAxis(object.localPosition(), axis, value)); });
}

Tween moveAlong(SceneObject& object, std::vector<Vector3> localPoints, float seconds) {
    // The object jumps to the first point at the start, wherever it was. The way clamps progress,
    // so an ease like OutBack does not swing past the ends. Needs at least two points.
    return tweenValue(object, 0, 1, seconds, [&object, way = curveThrough(localPoints)](float progress) {
        object.setLocalPosition(way(progress));
    });
}

Tween scaleTo(SceneObject& object, Vector3 to, float seconds) {
    return tweenTo(
        object, to, seconds, [&object] { return object.localScale(); },
        [&object](Vector3 scale) { object.setLocalScale(scale); });
}

Tween turnTo(SceneObject& object, Vector3 localAngles, float seconds) {
    // Mixes the angles as numbers, not by the shortest way: from 350 to 10 it turns back through
    // 340 degrees.
    return tweenTo(
        object, localAngles, seconds, [&object] { return object.localAngles(); },
        [&object](Vector3 angles) { object.setLocalAngles(angles); });
}

Tween turnBy(SceneObject& object, Vector3 localAngles, float seconds) {
    return {object, seconds, std::make_unique<TurnDriver>(object, localAngles)};
}

Tween punchScale(SceneObject& object, Vector3 by, float seconds, Punch how) {
    return swingScale(object, seconds, punchWay(by, seconds, how), false);
}

Tween punchPosition(SceneObject& object, Vector3 by, float seconds, Punch how) {
    return swingPosition(object, seconds, punchWay(by, seconds, how), false);
}

Tween shakePosition(SceneObject& object, float seconds, Shake how) {
    return swingPosition(object, seconds, shakeWay(seconds, how), true);
}

Tween shakeScale(SceneObject& object, float seconds, Shake how) {
    return swingScale(object, seconds, shakeWay(seconds, how), true);
}

Tween shakeRotation(SceneObject& object, float seconds, Shake how) {
    return swing(
        object, seconds, shakeWay(seconds, how), true, [&object] { return object.localRotation(); },
        [&object](Rotation start, Vector3 by) { object.setLocalRotation(start * Rotation::euler(by)); });
}

Tween tweenValue(Ref<Tracked> target, float from, float to, float seconds, std::function<void(float)> step) {
    // The start is the given number, so nothing is read from the target.
    return tweenTo(
        target, to, seconds, [from] { return from; }, std::move(step));
}

Tween tweenDelay(Ref<Tracked> target, float seconds) { return {target, seconds, nullptr}; }

}  // namespace Runtime
