/*
 * Defines small value types for positions, rotations, transforms, boxes and colors, with the short
 * operations inline. Vectors feed rotations, rotations and vectors build matrices, and matrices
 * carry points between spaces. Equality is exact throughout, without tolerance. The mix functions
 * don't limit their factor, whereas slerp does.
 */
#pragma once

#include <array>
#include <cmath>

// Single precision, left-handed: x right, y up, z forward. Angles are in degrees unless a name says otherwise.
namespace Runtime {

constexpr float PI = 3.14159265f;
// Factors to multiply by: radians * DEGREES gives degrees, and degrees * RADIANS gives radians, so
// 90 becomes about 1.571.
constexpr float DEGREES = 180.0f / PI;
constexpr float RADIANS = PI / 180.0f;

struct Vector2 {
    float x = 0, y = 0;

    // No range check: an index other than 0 means y.
    constexpr float& operator[](int axis) { return axis == 0 ? x : y; }
    constexpr float operator[](int axis) const { return axis == 0 ? x : y; }
    friend constexpr Vector2 operator+(Vector2 a, Vector2 b) { return {a.x + b.x, a.y + b.y}; }
    friend constexpr Vector2 operator-(Vector2 a, Vector2 b) { return {a.x - b.x, a.y - b.y}; }
    friend constexpr Vector2 operator-(Vector2 a) { return {-a.x, -a.y}; }
    friend constexpr Vector2 operator*(Vector2 a, float f) { return {a.x * f, a.y * f}; }
    // Multiplies component by component; this is no dot product.
    friend constexpr Vector2 operator*(Vector2 a, Vector2 b) { return {a.x * b.x, a.y * b.y}; }
    friend constexpr Vector2 operator/(Vector2 a, float f) { return {a.x / f, a.y / f}; }
    friend constexpr bool operator==(Vector2, Vector2) = default;
    float length() const { return std::sqrt(x * x + y * y); }
};

// Goes beyond the ends when the factor does: from 0 to 10, a factor of 1.5 gives 15.
constexpr Vector2 mix(Vector2 a, Vector2 b, float factor) { return a + (b - a) * factor; }

struct Vector3 {
    float x = 0, y = 0, z = 0;

    // No range check: an index other than 0 and 1 means z.
    constexpr float& operator[](int axis) { return axis == 0 ? x : axis == 1 ? y : z; }
    constexpr float operator[](int axis) const { return axis == 0 ? x : axis == 1 ? y : z; }
    friend constexpr Vector3 operator+(Vector3 a, Vector3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
    friend constexpr Vector3 operator-(Vector3 a, Vector3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
    friend constexpr Vector3 operator-(Vector3 a) { return {-a.x, -a.y, -a.z}; }
    friend constexpr Vector3 operator*(Vector3 a, float f) { return {a.x * f, a.y * f, a.z * f}; }
    friend constexpr Vector3 operator*(float f, Vector3 a) { return a * f; }
    friend constexpr Vector3 operator*(Vector3 a, Vector3 b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
    friend constexpr Vector3 operator/(Vector3 a, float f) { return {a.x / f, a.y / f, a.z / f}; }
    constexpr Vector3& operator+=(Vector3 b) { return *this = *this + b; }
    constexpr Vector3& operator-=(Vector3 b) { return *this = *this - b; }
    constexpr Vector3& operator*=(float f) { return *this = *this * f; }
    // Exact, so results of different calculations may differ by rounding. For a tolerance, ask
    // isZero() of the difference.
    friend constexpr bool operator==(Vector3, Vector3) = default;

    // Needs no root, so it suits constant expressions and comparisons with a squared limit.
    constexpr float lengthSquared() const { return x * x + y * y + z * z; }
    float length() const { return std::sqrt(lengthSquared()); }
    constexpr Vector3 withY(float height) const { return {x, height, z}; }
    Vector3 normalized() const;  // of zero: zero
    bool isZero() const;         // within 1e-5

    // Only declared here, because Vector3 is still incomplete inside its own body; the values
    // follow below the struct.
    static const Vector3 ZERO, ONE, UP, RIGHT, FORWARD;
};
inline constexpr Vector3 Vector3::ZERO{0, 0, 0};
inline constexpr Vector3 Vector3::ONE{1, 1, 1};
inline constexpr Vector3 Vector3::UP{0, 1, 0};
inline constexpr Vector3 Vector3::RIGHT{1, 0, 0};
inline constexpr Vector3 Vector3::FORWARD{0, 0, 1};

// Positive when both point to the same side, zero when square to each other. For unit vectors it
// is the cosine between them.
constexpr float dot(Vector3 a, Vector3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
// The order matters: RIGHT with UP gives FORWARD, while UP with RIGHT gives its negative. Parallel
// vectors give zero.
constexpr Vector3 cross(Vector3 a, Vector3 b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
constexpr Vector3 mix(Vector3 a, Vector3 b, float factor) { return a + (b - a) * factor; }
inline float distance(Vector3 a, Vector3 b) { return (a - b).length(); }
float angle(Vector3 a, Vector3 b);
float signedAngle(Vector3 from, Vector3 to, Vector3 axis = Vector3::UP);  // from +x to +z about up: −90
Vector3 reflect(Vector3 direction, Vector3 normal);
// Turns `from` toward `to` by at most that many radians and keeps its length.
Vector3 rotateToward(Vector3 from, Vector3 to, float radians);

// A quaternion: x, y and z hold the axis times the sine of half the angle, w the cosine. The
// default turns nothing. All four negated mean the same rotation, yet == tells the two apart.
struct Rotation {
    float x = 0, y = 0, z = 0, w = 1;

    // Degrees about x, y and z, applied in the order z, x, y.
    static Rotation euler(Vector3 angles);
    static Rotation euler(float x, float y, float z) { return euler({x, y, z}); }
    static Rotation about(Vector3 axis, float angle);
    // Faces along a direction with up = y. A zero direction gives `otherwise`.
    static Rotation look(Vector3 direction, Rotation otherwise);
    static Rotation look(Vector3 direction) { return look(direction, Rotation{}); }

    Vector3 angles() const;  // each in [0, 360)
    // Negating the axis undoes the turn only at length 1; normalize first if products have
    // drifted.
    Rotation inverse() const { return {-x, -y, -z, w}; }
    Rotation normalized() const;
    friend Rotation operator*(Rotation a, Rotation b);
    friend Vector3 operator*(Rotation r, Vector3 v);
    friend constexpr bool operator==(Rotation, Rotation) = default;
};
Rotation slerp(Rotation a, Rotation b, float factor);  // the short way, factor held to 0..1

// Column vectors: m[column][row].
struct Matrix4 {
    // Starts as the identity. The inner arrays are columns, so m[3] holds the translation and
    // m[0][3] to m[3][3] form the row that gives w.
    std::array<std::array<float, 4>, 4> m{{{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}}};

    static Matrix4 place(Vector3 position, Rotation rotation, Vector3 scale);
    static Matrix4 orthographic(float halfWidth, float halfHeight, float near, float far);
    // The angle spans the full height of the view in degrees, and aspect is width over height.
    // Near must be above 0 and differ from far.
    static Matrix4 perspective(float verticalAngle, float aspect, float near, float far);
    Matrix4 inverse() const;
    Vector3 point(Vector3 p) const;      // with the division by w
    Vector3 direction(Vector3 d) const;  // without the translation
    friend Matrix4 operator*(const Matrix4& a, const Matrix4& b);
    friend constexpr bool operator==(const Matrix4&, const Matrix4&) = default;
};

// An axis-aligned box. Touching counts as intersecting.
struct Bounds {
    Vector3 center;
    // The full extent, not half: center 5 with size 4 reaches from 3 to 7. A negative size would
    // swap min and max and spoil the comparisons in intersects.
    Vector3 size;

    constexpr Vector3 min() const { return center - size * 0.5f; }
    constexpr Vector3 max() const { return center + size * 0.5f; }
    // No part of low may exceed that of high; the corners aren't sorted.
    static constexpr Bounds between(Vector3 low, Vector3 high) { return {(low + high) * 0.5f, high - low}; }
    bool intersects(const Bounds& other) const;
    bool contains(Vector3 point) const;
    Bounds including(const Bounds& other) const;
    friend constexpr bool operator==(const Bounds&, const Bounds&) = default;
};

// Unlike Bounds, it is given by its lowest corner and its extent.
struct Box2 {
    float x = 0, y = 0, width = 0, height = 0;

    // The low edges belong to the box, the high ones don't, so neighbors share no point: with x =
    // 0 and width 10, x = 10 belongs to the next box. An empty box contains nothing.
    constexpr bool contains(Vector2 p) const { return p.x >= x && p.y >= y && p.x < x + width && p.y < y + height; }
    friend constexpr bool operator==(const Box2&, const Box2&) = default;
};

struct Color {
    // Opaque white by default.
    float r = 1, g = 1, b = 1, a = 1;

    constexpr Color withAlpha(float alpha) const { return {r, g, b, alpha}; }
    friend constexpr bool operator==(const Color&, const Color&) = default;
};
// Alpha is mixed like the other channels, and colors aren't weighted by it.
constexpr Color mix(Color a, Color b, float f) {
    return {a.r + (b.r - a.r) * f, a.g + (b.g - a.g) * f, a.b + (b.b - a.b) * f, a.a + (b.a - a.a) * f};
}

}  // namespace Runtime
