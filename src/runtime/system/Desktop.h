#pragma once

#include <chrono>
#include <fstream>
#include <memory>
#include <string>

namespace Runtime {

// Knows when the desktop covers all windows, with its lock screen or with GNOME's overview of them. A window isn't told
// of either and may keep the focus, but the session's bus tells. Some lock screens have a virtual terminal of their own
// instead, as another user has: then the system tells that it shows another one than the player's.
class Desktop {
public:
    Desktop();
    ~Desktop();

    // False when no bus answers within half a second; it may do so later.
    bool connect(const char* shownTerminal = "/sys/class/tty/tty0/active");
    // To what came since the last time, without waiting. True when it changed something, and for a moment after all
    // windows were covered: a key that is held still repeats into them.
    bool listen();
    bool coversWindows() const { return locked || overview || shown != own; }

private:
    void hearBus();
    void lookAtTerminal();

    struct Bus;
    std::unique_ptr<Bus> bus;
    bool locked = false;
    bool overview = false;
    std::ifstream terminal;
    std::string shown, own;
    std::chrono::steady_clock::time_point coveredAt;
};

}  // namespace Runtime
