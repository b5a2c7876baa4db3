/*
 * Derives a run's progress and coin total from its lists; a null list raises an error instead of
 * counting as zero.
 */
#include "protocol/ChapterRuns.h"

#include <numeric>

#include "runtime/base/Numbers.h"

namespace Generated::Korvath::Messages::Structures {

namespace {

const List<int16_t>& told(const List<int16_t>& list) {
    if (list == nullptr) throw Runtime::NullReferenceError("The run doesn't tell its stages or coins.");
    return list;
}

}  // namespace

int16_t ChapterRun::Progress() const { return static_cast<int16_t>(told(stages).size()); }

int32_t ChapterRun::TotalCoins() const {
    const auto& all = told(coins);
    // The int64_t start value makes accumulate add in 64 bits, so the sum can't overflow before it
    // is narrowed.
    return Runtime::saturated(std::accumulate(all.begin(), all.end(), int64_t{0}));
}

}  // namespace Generated::Korvath::Messages::Structures
