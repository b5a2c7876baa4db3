#pragma once

#include <array>
#include <string>

#include "runtime/base/Vectors.h"

namespace Engine::Physics {

// Where something is and where it heads in the battle, whose ground is x and z. Its functions change the vector itself
// and can be chained; +, - and * give a new one.
struct DVector3 {
    double x = 0, y = 0, z = 0;

    static const DVector3 Zero;

    constexpr DVector3() = default;
    constexpr DVector3(double x, double y, double z) : x(x), y(y), z(z) {}
    constexpr DVector3(Runtime::Vector3 v) : DVector3(v.x, v.y, v.z) {}
    explicit constexpr DVector3(const std::array<double, 3>& v) : DVector3(v[0], v[1], v[2]) {}
    explicit constexpr operator Runtime::Vector3() const {
        return {static_cast<float>(x), static_cast<float>(y), static_cast<float>(z)};
    }

    constexpr DVector3& Set(double newX, double newY, double newZ) { return *this = {newX, newY, newZ}; }
    constexpr DVector3& Set(const DVector3& v) { return *this = v; }
    constexpr DVector3& Set(const std::array<double, 3>& v) { return *this = DVector3(v); }
    constexpr DVector3& Set(const std::array<float, 3>& v) { return Set(v[0], v[1], v[2]); }
    constexpr DVector3 Clone() const { return *this; }

    constexpr DVector3& Add(double a, double b, double c) { return Set(x + a, y + b, z + c); }
    constexpr DVector3& Add(const DVector3& v) { return Add(v.x, v.y, v.z); }
    constexpr DVector3& Sub(double a, double b, double c) { return Set(x - a, y - b, z - c); }
    constexpr DVector3& Sub(const DVector3& v) { return Sub(v.x, v.y, v.z); }
    constexpr DVector3& Scale(double a, double b, double c) { return Set(x * a, y * b, z * c); }
    constexpr DVector3& Scale(const DVector3& v) { return Scale(v.x, v.y, v.z); }
    constexpr DVector3& Scale(double s) { return Scale(s, s, s); }

    constexpr double Dot(const DVector3& v) const { return x * v.x + y * v.y + z * v.z; }
    constexpr double SqrLength() const { return Dot(*this); }
    double Length() const;
    constexpr double SqrDistance(const DVector3& v) const { return Clone().Sub(v).SqrLength(); }
    double Distance(const DVector3& v) const;
    constexpr bool IsZero(double epsilon) const { return SqrLength() < epsilon; }  // the squared length
    constexpr bool Equals(const DVector3& v) const { return Equals(v.x, v.y, v.z); }
    constexpr bool Equals(double a, double b, double c) const { return x == a && y == b && z == c; }
    // Degrees on the ground from this to the other: from +x to +z 90.
    double Angle2d(const DVector3& v) const;

    // A zero vector becomes (1, 0, 0), and the answer is false.
    bool SafeNormalize();
    DVector3& Normalize();  // a zero vector is an error, besides

    std::string ToString() const;
};

inline constexpr DVector3 DVector3::Zero{};

constexpr DVector3 operator+(DVector3 a, const DVector3& b) { return a.Add(b); }
constexpr DVector3 operator-(DVector3 a, const DVector3& b) { return a.Sub(b); }
constexpr DVector3 operator*(DVector3 a, double factor) { return a.Scale(factor); }

}  // namespace Engine::Physics
