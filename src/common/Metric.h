#pragma once

#include <cstdint>
#include <string>

namespace Korvath::Utils {

// Measures how long a piece of work takes and tells the console.
class Metric {
public:
    static Metric Start(std::string metricId) { return Metric(std::move(metricId)); }
    void Stop() const;

private:
    explicit Metric(std::string metricId);

    std::string metricId;
    int64_t startTime;
};

}  // namespace Korvath::Utils
