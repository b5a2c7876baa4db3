#pragma once

#include <vector>

#include "runtime/base/Vectors.h"

namespace Quorvane::Common::Math::GeomUtils {

// Where the endless line through two points meets a sphere: none, one or two points, the one nearer the middle between
// the two first.
std::vector<Runtime::Vector3> LineSphereIntersections(Runtime::Vector3 linePoint0, Runtime::Vector3 linePoint1,
                                                      Runtime::Vector3 circleCenter, float circleRadius);

}  // namespace Quorvane::Common::Math::GeomUtils
