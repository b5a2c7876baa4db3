#include "protocol/ChapterRuns.h"

#include <numeric>

namespace Generated::Korvath::Messages::Structures {

int32_t ChapterRun::TotalCoins() const {
    return static_cast<int32_t>(std::accumulate(coins.begin(), coins.end(), int64_t{0}));
}

}  // namespace Generated::Korvath::Messages::Structures
