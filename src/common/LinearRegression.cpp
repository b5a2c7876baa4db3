/*
 * Fits a straight line in one pass over the samples by gathering running sums, which then give the
 * slope, the intercept and r squared.
 */
#include "common/LinearRegression.h"

namespace Quorvane::Common::Math::LinearRegression {

Line Eval(std::span<const double> xVals, std::span<const double> yVals, int inclusiveStart, int exclusiveEnd) {
    double sumX = 0, sumY = 0, sumXY = 0, sumXX = 0, sumYY = 0;
    for (int i = inclusiveStart; i < exclusiveEnd; ++i) {
        const double x = xVals[i], y = yVals[i];
        sumX += x;
        sumY += y;
        sumXY += x * y;
        sumXX += x * x;
        sumYY += y * y;
    }
    const double n = exclusiveEnd - inclusiveStart;
    // Sums about the mean: for (0,1), (1,3), (2,5) sxy is 13 - 3*9/3 = 4 and sxx is 5 - 3 = 2, so
    // the slope is 2.
    const double sxy = sumXY - sumX * sumY / n;
    const double sxx = sumXX - sumX * sumX / n;
    const double syy = sumYY - sumY * sumY / n;
    const double slope = sxy / sxx;
    return {.rsquared = sxy * sxy / (sxx * syy), .yintercept = sumY / n - slope * sumX / n, .slope = slope};
}

}  // namespace Quorvane::Common::Math::LinearRegression
