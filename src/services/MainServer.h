#pragma once

#include <string>

#include "runtime/base/Names.h"

namespace Korvath::Settings {

// One game server with its statistics server. Both addresses end in "/".
struct MainServer {
    std::string Url;
    std::string StatsUrl;
    bool IsProduction = false;

    void Set(const MainServer& other) { *this = other; }
    bool IsTest() const { return !IsProduction; }
    void describe(Runtime::Fields& fields);
};

// Which server this run talks to, chosen once: the one in the asset, the test server at the address in the setting
// KORVATH_SERVER ("http://127.0.0.1:7070"), or the production server.
struct MainServerData {
    static constexpr const char* AssetPath = "MainServerData";

    static MainServer AndroidProduction();
    static MainServer IosProduction();
    static const MainServer& LoadedMainServer();
    static void reset();

    MainServer server;
    void describe(Runtime::Fields& fields);
};

}  // namespace Korvath::Settings
