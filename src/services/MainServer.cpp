/*
 * Chooses the server addresses once and keeps them until the reset. An asset with a filled Url
 * wins, then a server named in the application settings, then Android production. The choice waits
 * for the first request, and a lock lets threads that ask together share one result.
 */
#include "services/MainServer.h"

#include <mutex>
#include <optional>

#include "runtime/scene/Fields.h"
#include "runtime/scene/Resources.h"
#include "runtime/system/App.h"

namespace Korvath::Settings {

namespace {

std::mutex selecting;  // any thread may ask first
std::optional<MainServer> lazyMainServer;

MainServer serverAt(const std::string& address, const std::string& platform, bool production) {
    // The address must come without a final slash: platform "ios" adds "/brennet/ios", and Url
    // then ends in "/brennet/ios/main/1.0/".
    const std::string base = address + "/brennet/" + platform;
    return {.Url = base + "/main/1.0/", .StatsUrl = base + "/stats/1.0/", .IsProduction = production};
}

std::string productionAddress() { return "https://" + Runtime::Application::setting("KORVATH_PRODUCTION_HOST"); }

MainServer LoadMainServer() {
    const auto asset = Runtime::Resources::asset<MainServerData>(MainServerData::AssetPath);
    if (asset && !asset->server.Url.empty()) return asset->server;
    const std::string test = Runtime::Application::setting("KORVATH_SERVER");
    return test.empty() ? MainServerData::AndroidProduction() : serverAt(test, "android", false);
}

}  // namespace

void MainServer::describe(Runtime::Fields& fields) {
    fields.value("Url", Url);
    fields.value("StatsUrl", StatsUrl);
    fields.value("IsProduction", IsProduction);
}

void MainServerData::describe(Runtime::Fields& fields) { fields.record("server", server); }

MainServer MainServerData::AndroidProduction() { return serverAt(productionAddress(), "android", true); }
MainServer MainServerData::IosProduction() { return serverAt(productionAddress(), "ios", true); }

const MainServer& MainServerData::LoadedMainServer() {
    const std::scoped_lock hold(selecting);
    // If loading throws, the optional stays empty and the next request tries again.
    if (!lazyMainServer) lazyMainServer = LoadMainServer();
    return *lazyMainServer;
}

void MainServerData::reset() { lazyMainServer.reset(); }

}  // namespace Korvath::Settings
