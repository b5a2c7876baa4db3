#pragma once

#include "rewards/HomeSession.h"

// For who wants to see what a test does: KORVATH_PICTURES names a folder.
inline void picture(Runtime::Probe& probe, const std::string& name) {
    if (const char* folder = getenv("KORVATH_PICTURES"))
        probe.perform("screenshot " + std::string(folder) + "/" + name + ".png");
}

// On the map, with gifts whenever a test wants them.
struct MapSession : HomeSession {
    void give(const std::string& awards) {
        HomeSession::give(awards);
        closeRewards();
        probe->run(2);  // coins fly home
    }
    bool tap(const std::string& path) {
        const bool tapped = HomeSession::tap(path);
        probe->run(0.6f);
        return tapped;
    }
    bool visible(const std::string& path) const { return probe->visible(path); }
    void picture(const std::string& name) { ::picture(*probe, name); }
};
