#pragma once

#include <chrono>
#include <memory>

namespace Runtime {

// Knows when the desktop covers all windows, with its lock screen or with GNOME's overview of them. A window isn't told
// of either and may keep the focus, but the session's bus tells. Without one, nothing ever covers them.
class Desktop {
public:
    Desktop();
    ~Desktop();

    bool connect();  // false when no bus answers within half a second; it may do so later
    // To what came since the last time, without waiting. True when it changed something, and for a moment after all
    // windows were covered: a key that is held still repeats into them.
    bool listen();
    bool coversWindows() const { return locked || overview; }

private:
    struct Bus;
    std::unique_ptr<Bus> bus;
    bool locked = false;
    bool overview = false;
    std::chrono::steady_clock::time_point coveredAt;
};

}  // namespace Runtime
