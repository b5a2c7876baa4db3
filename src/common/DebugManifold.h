/*
 * Describes a debug record that can write itself as CSV and be compared with another, and one such
 * record for named events.
 */
#pragma once

#include <cstdint>
#include <string>

namespace Quorvane::Utils {

// A record of what happened, for developers.
class DebugManifold {
public:
    virtual ~DebugManifold() = default;

    virtual std::string getCsvHeader() const = 0;
    virtual std::string toCsvString() const = 0;
    // Below 0 when this one sorts first.
    virtual int CompareTo(const DebugManifold& other) const = 0;
};

}  // namespace Quorvane::Utils

namespace Korvath::Utils {

class ArbitraryEventManifold : public Quorvane::Utils::DebugManifold {
public:
    // Leaves the numbers at zero and the strings empty but still uses up an id.
    ArbitraryEventManifold();
    ArbitraryEventManifold(int64_t timestamp, int frame, std::string eventName, std::string eventArgs);

    std::string getCsvHeader() const override;
    std::string toCsvString() const override;
    int CompareTo(const DebugManifold& other) const override;

    // Const, so a record cannot be assigned over; a copy has the same id as its source.
    const int id;
    int64_t timestamp = 0;
    int frame = 0;
    std::string eventName;
    std::string eventArgs;
};

}  // namespace Korvath::Utils
