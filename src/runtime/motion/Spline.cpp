/*
 * Bends a curve through the points and measures places along it. trace() makes a chain of straight
 * pieces from where the points are now, and length() and at() both walk such a chain, so their
 * distances agree. Nothing is kept between calls, so a point that has moved counts at the next
 * one.
 */
#include "runtime/motion/Spline.h"

#include <algorithm>

#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/SceneObject.h"

namespace Runtime {

namespace {

constexpr int PIECES = 16;  // between two points

// The curve's course from b to c; a and d are the points around them.
Vector3 between(Vector3 a, Vector3 b, Vector3 c, Vector3 d, float t) {
    // Gives b at t = 0 and c at t = 1, so the stretches meet in the points.
    const Vector3 bend = 2 * a - 5 * b + 4 * c - d, turn = 3 * (b - c) + d - a;
    return 0.5f * (2 * b + t * (c - a + t * (bend + t * turn)));
}

}  // namespace

void Spline::describe(Fields& fields) { fields.ref("points", points); }

std::vector<Vector3> Spline::trace() const {
    std::vector<Vector3> trace;
    const int last = static_cast<int>(points.size()) - 1;
    // Beyond the ends, the end point itself stands in for the missing neighbour.
    const auto point = [&](int i) { return points[static_cast<size_t>(std::clamp(i, 0, last))]->position(); };
    for (int i = 0; i < last; ++i)
        for (int piece = 0; piece < PIECES; ++piece)
            trace.push_back(between(point(i - 1), point(i), point(i + 1), point(i + 2),
                                    static_cast<float>(piece) / static_cast<float>(PIECES)));
    // The loop adds only the start of each piece, so the last point is still due: three points
    // give 2 * 16 + 1 = 33.
    if (last >= 0) trace.push_back(point(last));
    return trace;
}

float Spline::length() const {
    const auto course = trace();
    float sum = 0;
    for (size_t i = 1; i < course.size(); ++i) sum += distance(course[i - 1], course[i]);
    return sum;
}

Vector3 Spline::at(float along) const {
    const auto course = trace();
    if (course.empty()) return object().position();
    for (size_t i = 1; i < course.size(); ++i) {
        const float piece = distance(course[i - 1], course[i]);
        if (along < piece) return mix(course[i - 1], course[i], std::max(along, 0.0f) / piece);
        // An along of 5 over pieces of 2 and 4 goes on as 3 and lands 3/4 through the second.
        along -= piece;
    }
    return course.back();
}

void SplineFollower::describe(Fields& fields) { fields.ref("spline", spline); }

void SplineFollower::setPosition(float value) {
    place = value;
    object().setPosition(spline->at(mode == PositionMode::WorldUnits ? value : value * spline->length()));
}

}  // namespace Runtime

template struct Runtime::Registered<Runtime::Spline>;
template struct Runtime::Registered<Runtime::SplineFollower>;
