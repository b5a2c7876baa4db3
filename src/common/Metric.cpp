/*
 * Takes the time when a metric is made and, at each Stop, logs the milliseconds since then without
 * resetting the start.
 */
#include "common/Metric.h"

#include "common/DateTimeUtils.h"
#include "runtime/base/Console.h"

namespace Korvath::Utils {

Metric::Metric(std::string metricId)
    : metricId(std::move(metricId)), startTime(Quorvane::Common::DateTimeUtils::now()) {}

void Metric::Stop() const {
    const int64_t wasted = Quorvane::Common::DateTimeUtils::now() - startTime;
    Runtime::Console::info("Metric {0} waste {1} ms.", metricId, wasted);
}

}  // namespace Korvath::Utils
