#pragma once

#include <span>

namespace Quorvane::Common::Math::LinearRegression {

struct Line {
    double rsquared;
    double yintercept;
    double slope;
};

// The least-squares line through the samples [inclusiveStart, exclusiveEnd).
Line Eval(std::span<const double> xVals, std::span<const double> yVals, int inclusiveStart, int exclusiveEnd);

}  // namespace Quorvane::Common::Math::LinearRegression
