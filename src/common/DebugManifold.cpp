/*
 * Numbers event records as they are made and writes them as text with semicolons. Both
 * constructors take the next id from one counter. That id, not the timestamp, decides how records
 * sort.
 */
#include "common/DebugManifold.h"

#include <atomic>

#include "common/Compatibility.h"
#include "runtime/base/Text.h"
#include "runtime/base/TypeName.h"

namespace Korvath::Utils {

namespace {

// Atomic, so records made on several threads still get different ids; the first is 1.
std::atomic<int> lastId = 0;

}  // namespace

ArbitraryEventManifold::ArbitraryEventManifold() : id(++lastId) {}

ArbitraryEventManifold::ArbitraryEventManifold(int64_t timestamp, int frame, std::string eventName,
                                               std::string eventArgs)
    : id(++lastId),
      timestamp(timestamp),
      frame(frame),
      eventName(std::move(eventName)),
      eventArgs(std::move(eventArgs)) {}

std::string ArbitraryEventManifold::getCsvHeader() const { return "id;timestamp;frame;eventName;eventArgs"; }

// The order of the fields must match getCsvHeader.
std::string ArbitraryEventManifold::toCsvString() const {
    return Runtime::format("{0};{1};{2};{3};{4}", id, timestamp, frame, eventName, eventArgs);
}

int ArbitraryEventManifold::CompareTo(const DebugManifold& other) const {
    const auto* event = dynamic_cast<const ArbitraryEventManifold*>(&other);
    if (!event) throw Runtime::InvalidCastError("Only events compare with events, not " + Runtime::typeNameOf(other));
    return Quorvane::Common::Compatibility::compareTo(id, event->id);
}

}  // namespace Korvath::Utils
