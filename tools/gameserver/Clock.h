#pragma once

#include <atomic>
#include <cstdint>

#include "runtime/base/Time.h"

namespace GameServer {

inline constexpr int32_t HOUR = 60 * 60, DAY = 24 * HOUR;  // in seconds

inline std::atomic<int32_t> aheadOfTime = 0;  // for trials of what takes hours

inline int32_t Now() { return static_cast<int32_t>(Runtime::Time::utcMillis() / 1000) + aheadOfTime; }

}  // namespace GameServer
