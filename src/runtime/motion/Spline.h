#pragma once

#include <vector>

#include "runtime/base/Vectors.h"
#include "runtime/scene/Component.h"

namespace Runtime {

// A smooth curve through the places of other objects, in their order.
class Spline : public Component {
public:
    float length() const;
    Vector3 at(float distance) const;  // from its start, along the curve; held to its ends

    void describe(Fields& fields) override;

private:
    std::vector<Vector3> trace() const;  // so many short straight pieces

    std::vector<Ref<SceneObject>> points;
};

// An object whose place is somewhere on a spline.
class SplineFollower : public Component {
public:
    enum class PositionMode { Relative, WorldUnits };  // from 0 to 1, or as a length

    void setPositionMode(PositionMode value) { mode = value; }
    void setPosition(float value);
    float position() const { return place; }

    void describe(Fields& fields) override;

private:
    Ref<Spline> spline;
    PositionMode mode = PositionMode::Relative;
    float place = 0;
};

}  // namespace Runtime
