/*
 * Holds the larger part of the math for vectors, rotations, matrices and boxes. Rotations are unit
 * quaternions, and in products of rotations or matrices the right factor acts first. Euler angles,
 * axes and directions are turned into quaternions here, and angles leads back to degrees. Lengths
 * below 1e-5 count as zero and get a fixed answer instead of a division.
 */
#include "runtime/base/Vectors.h"

#include <algorithm>

#include "runtime/base/Numbers.h"

namespace Runtime {

namespace {

constexpr float ALMOST_ZERO = 1e-5f;

// Into [0, 360).
float turn(float radians) {
    const float degrees = radians * DEGREES;
    if (std::abs(degrees) < 2 * ALMOST_ZERO) return 0;  // 360 less than this would round to 360
    // Adds one turn at most, which is enough for the results of asin and atan2: -90 becomes 270.
    return degrees < 0 ? degrees + 360 : degrees;
}

Vector3 anyPerpendicular(Vector3 v) {
    // The result is horizontal, and for FORWARD it is RIGHT. A vertical v has no cross product
    // with UP, but RIGHT is square to it.
    const Vector3 side = cross(Vector3::UP, v);
    return side.isZero() ? Vector3::RIGHT : side.normalized();
}

// The columns are the turned axes.
Rotation fromAxes(Vector3 right, Vector3 up, Vector3 forward) {
    // The trace is 4w² - 1, and in each branch s is four times the component that gets s / 4. A
    // positive trace means w is above 1/2; otherwise the largest of x, y and z is at least 1/2. So
    // s never comes near zero. A half turn about y has trace -1, takes the up.y branch with s = 4
    // and gives y = 1.
    const float trace = right.x + up.y + forward.z;
    if (trace > 0) {
        const float s = std::sqrt(trace + 1) * 2;
        return {(up.z - forward.y) / s, (forward.x - right.z) / s, (right.y - up.x) / s, s / 4};
    }
    if (right.x > up.y && right.x > forward.z) {
        const float s = std::sqrt(1 + right.x - up.y - forward.z) * 2;
        return {s / 4, (up.x + right.y) / s, (forward.x + right.z) / s, (up.z - forward.y) / s};
    }
    if (up.y > forward.z) {
        const float s = std::sqrt(1 + up.y - right.x - forward.z) * 2;
        return {(up.x + right.y) / s, s / 4, (forward.y + up.z) / s, (forward.x - right.z) / s};
    }
    const float s = std::sqrt(1 + forward.z - right.x - up.y) * 2;
    return {(forward.x + right.z) / s, (forward.y + up.z) / s, s / 4, (right.y - up.x) / s};
}

}  // namespace

Vector3 Vector3::normalized() const {
    const float size = length();
    return size < ALMOST_ZERO ? ZERO : *this / size;
}

bool Vector3::isZero() const { return lengthSquared() < ALMOST_ZERO * ALMOST_ZERO; }

float angle(Vector3 a, Vector3 b) {
    // Both arguments grow with the two lengths, so neither vector has to be normalized. The result
    // lies in 0 to 180, and a zero vector gives 0.
    return std::atan2(cross(a, b).length(), dot(a, b)) * DEGREES;  // exact for small angles too
}

float signedAngle(Vector3 from, Vector3 to, Vector3 axis) {
    const float size = angle(from, to);
    // Exactly opposite vectors have no cross product and keep the positive size.
    return dot(axis, cross(from, to)) < 0 ? -size : size;
}

// The normal must have length 1: (1, -1, 0) on (0, 1, 0) has the dot product -1 and becomes (1, 1,
// 0).
Vector3 reflect(Vector3 direction, Vector3 normal) { return direction - normal * (2 * dot(direction, normal)); }

Vector3 rotateToward(Vector3 from, Vector3 to, float radians) {
    const float between = angle(from, to) * RADIANS;
    if (from.isZero() || to.isZero() || between == 0) return from;
    // Within reach: takes the target's direction itself, so the turn can't overshoot.
    if (between <= radians) return to.normalized() * from.length();
    Vector3 axis = cross(from, to).normalized();
    // Opposite vectors leave the axis open, so one square to `from` is chosen.
    if (axis.isZero()) axis = anyPerpendicular(from);
    return Rotation::about(axis, radians * DEGREES) * from;
}

Rotation Rotation::euler(Vector3 angles) {
    // The rightmost acts first: roll about z, then pitch about x, then yaw about y. angles()
    // relies on this order.
    return about(Vector3::UP, angles.y) * about(Vector3::RIGHT, angles.x) * about(Vector3::FORWARD, angles.z);
}

Rotation Rotation::about(Vector3 axis, float angle) {
    // Turning a vector applies the quaternion twice, hence half the angle: 90 degrees about UP
    // give y = w = 0.707. The axis may have any length but zero.
    const float half = angle * RADIANS / 2;
    const Vector3 part = axis.normalized() * std::sin(half);
    return {part.x, part.y, part.z, std::cos(half)};
}

Rotation Rotation::look(Vector3 direction, Rotation otherwise) {
    if (direction.isZero()) return otherwise;
    const Vector3 forward = direction.normalized();
    // A horizontal right axis keeps the view free of roll.
    const Vector3 right = anyPerpendicular(forward);
    return fromAxes(right, cross(forward, right), forward);
}

Vector3 Rotation::angles() const {
    const Vector3 forward = *this * Vector3::FORWARD;
    const Vector3 right = *this * Vector3::RIGHT;
    // Rounding can push forward.y slightly past 1, where asin gives NaN. Looking down is a
    // positive pitch; looking up by 30 degrees comes out as 330.
    const float pitch = std::asin(clamp(-forward.y, -1.0f, 1.0f));
    // Looking straight up or down, yaw and roll turn about the same line. All of it is reported as
    // yaw, read from the right axis, with no roll.
    if (std::abs(forward.y) > 0.99999f) return {turn(pitch), turn(std::atan2(-right.z, right.x)), 0};
    const Vector3 up = *this * Vector3::UP;
    // right.y and up.y both contain the cosine of the pitch, which cancels out in atan2.
    return {turn(pitch), turn(std::atan2(forward.x, forward.z)), turn(std::atan2(right.y, up.y))};
}

Rotation Rotation::normalized() const {
    const float size = std::sqrt(x * x + y * y + z * z + w * w);
    // Too short to have a direction: becomes the identity.
    return size < ALMOST_ZERO ? Rotation() : Rotation{x / size, y / size, z / size, w / size};
}

Rotation operator*(Rotation a, Rotation b) {
    return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y + a.y * b.w + a.z * b.x - a.x * b.z,
            a.w * b.z + a.z * b.w + a.x * b.y - a.y * b.x, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
}

Vector3 operator*(Rotation r, Vector3 v) {
    // Gives the same as r * v * inverse(r) with two cross products. Holds for unit rotations only.
    const Vector3 axis{r.x, r.y, r.z};
    const Vector3 side = cross(axis, v) * 2;
    return v + side * r.w + cross(axis, side);
}

Rotation slerp(Rotation a, Rotation b, float factor) {
    factor = clamp01(factor);
    float cosine = a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
    // A quaternion and its negative are the same rotation. Flipping the sign of b where the cosine
    // is negative takes the shorter arc.
    const float way = cosine < 0 ? -1.0f : 1.0f;
    cosine *= way;
    float partA = 1 - factor;
    float partB = factor;
    // For rotations less than about 3.6 degrees apart the sine nears zero, so the plain weights
    // stay and normalized() mends the length. This also keeps a cosine rounded above 1 away from
    // acos.
    if (cosine < 0.9995f) {
        const float between = std::acos(cosine);
        partA = std::sin(partA * between) / std::sin(between);
        partB = std::sin(partB * between) / std::sin(between);
    }
    partB *= way;
    return Rotation{a.x * partA + b.x * partB, a.y * partA + b.y * partB, a.z * partA + b.z * partB,
                    a.w * partA + b.w * partB}
        .normalized();
}

Matrix4 Matrix4::place(Vector3 position, Rotation rotation, Vector3 scale) {
    // Scales along the object's own axes first, then turns, then moves.
    const Vector3 right = rotation * Vector3::RIGHT * scale.x;
    const Vector3 up = rotation * Vector3::UP * scale.y;
    const Vector3 forward = rotation * Vector3::FORWARD * scale.z;
    return {{{{right.x, right.y, right.z, 0},
              {up.x, up.y, up.z, 0},
              {forward.x, forward.y, forward.z, 0},
              {position.x, position.y, position.z, 1}}}};
}

Matrix4 Matrix4::orthographic(float halfWidth, float halfHeight, float near, float far) {
    // Near lands on -1 and far on 1: with 1 and 3 the depth is z - 2.
    const float depth = far - near;
    return {{{{1 / halfWidth, 0, 0, 0},
              {0, 1 / halfHeight, 0, 0},
              {0, 0, 2 / depth, 0},
              {0, 0, -(far + near) / depth, 1}}}};
}

Matrix4 Matrix4::perspective(float verticalAngle, float aspect, float near, float far) {
    // The 1 in the third column puts z into w, and point() divides by it. With near 1 and far 3, z
    // = 3 gives (2 * 3 - 3) / 3 = 1, and z = 1 gives -1.
    const float reach = 1 / std::tan(verticalAngle * RADIANS / 2);
    const float depth = far - near;
    return {{{{reach / aspect, 0, 0, 0},
              {0, reach, 0, 0},
              {0, 0, (far + near) / depth, 1},
              {0, 0, -2 * far * near / depth, 0}}}};
}

// Of a place in the world: asked for whenever something moves.
static Matrix4 inverseOfPlace(const Matrix4& place) {
    const auto column = [&](size_t i) { return Vector3{place.m[i][0], place.m[i][1], place.m[i][2]}; };
    const Vector3 x = column(0), y = column(1), z = column(2), moved = column(3);
    const float volume = dot(x, cross(y, z));
    // Flattened axes can't be undone; the result is the identity, the default of Matrix4.
    if (volume == 0) return {};
    // Cross products over the volume invert any three independent axes, unevenly scaled or skewed
    // ones too.
    const Vector3 rows[] = {cross(y, z) / volume, cross(z, x) / volume, cross(x, y) / volume};
    Matrix4 inverted;
    for (size_t row = 0; row < 3; ++row) {
        inverted.m[0][row] = rows[row].x;
        inverted.m[1][row] = rows[row].y;
        inverted.m[2][row] = rows[row].z;
        // Moves back in the object's own units: for scale 2 at x = 5 this is -2.5, so 7 returns to
        // 3.5 - 2.5 = 1.
        inverted.m[3][row] = -dot(rows[row], moved);
    }
    return inverted;
}

Matrix4 Matrix4::inverse() const {
    // Products of place matrices keep this last row exactly, so they take the short way too.
    // Projections with perspective don't.
    if (m[0][3] == 0 && m[1][3] == 0 && m[2][3] == 0 && m[3][3] == 1) return inverseOfPlace(*this);
    // Gauss and Jordan, on rows: this matrix becomes the identity while the identity becomes the inverse.
    std::array<std::array<float, 8>, 4> rows{};
    for (int row = 0; row < 4; ++row)
        for (int column = 0; column < 4; ++column) {
            rows[row][column] = m[column][row];
            rows[row][column + 4] = row == column ? 1.0f : 0.0f;
        }
    for (int step = 0; step < 4; ++step) {
        // The largest remaining value becomes the pivot, which avoids a needless zero and keeps
        // rounding errors small.
        const auto largest = std::max_element(rows.begin() + step, rows.end(), [step](const auto& a, const auto& b) {
            return std::abs(a[step]) < std::abs(b[step]);
        });
        std::swap(rows[step], *largest);
        const float pivot = rows[step][step];
        if (pivot == 0) return {};  // flattened to nothing: there is no way back
        for (float& value : rows[step]) value /= pivot;
        for (int row = 0; row < 4; ++row) {
            // Copied first, because the loop below overwrites this very element.
            const float part = rows[row][step];
            if (row == step || part == 0) continue;
            for (int i = 0; i < 8; ++i) rows[row][i] -= part * rows[step][i];
        }
    }
    Matrix4 inverted;
    for (int row = 0; row < 4; ++row)
        for (int column = 0; column < 4; ++column) inverted.m[column][row] = rows[row][column + 4];
    return inverted;
}

Vector3 Matrix4::point(Vector3 p) const {
    const float w = m[0][3] * p.x + m[1][3] * p.y + m[2][3] * p.z + m[3][3];
    const Vector3 moved = direction(p) + Vector3{m[3][0], m[3][1], m[3][2]};
    // A w of 0 has no finite image, so the point stays undivided.
    return w == 0 || w == 1 ? moved : moved / w;
}

Vector3 Matrix4::direction(Vector3 d) const {
    return {m[0][0] * d.x + m[1][0] * d.y + m[2][0] * d.z, m[0][1] * d.x + m[1][1] * d.y + m[2][1] * d.z,
            m[0][2] * d.x + m[1][2] * d.y + m[2][2] * d.z};
}

Matrix4 operator*(const Matrix4& a, const Matrix4& b) {
    Matrix4 product;
    for (int column = 0; column < 4; ++column)
        for (int row = 0; row < 4; ++row)
            product.m[column][row] = a.m[0][row] * b.m[column][0] + a.m[1][row] * b.m[column][1] +
                                     a.m[2][row] * b.m[column][2] + a.m[3][row] * b.m[column][3];
    return product;
}

bool Bounds::intersects(const Bounds& other) const {
    const Vector3 low = min(), high = max(), otherLow = other.min(), otherHigh = other.max();
    return low.x <= otherHigh.x && high.x >= otherLow.x && low.y <= otherHigh.y && high.y >= otherLow.y &&
           low.z <= otherHigh.z && high.z >= otherLow.z;
}

// A box without size; since touching counts, points on the border are inside.
bool Bounds::contains(Vector3 point) const { return intersects({point, {}}); }

Bounds Bounds::including(const Bounds& other) const {
    const Vector3 low = min(), high = max(), otherLow = other.min(), otherHigh = other.max();
    // A default Bounds counts as a point at the origin, so begin a union with a real box.
    return between({std::min(low.x, otherLow.x), std::min(low.y, otherLow.y), std::min(low.z, otherLow.z)},
                   {std::max(high.x, otherHigh.x), std::max(high.y, otherHigh.y), std::max(high.z, otherHigh.z)});
}

}  // namespace Runtime
