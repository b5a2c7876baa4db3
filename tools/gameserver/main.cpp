#include <signal.h>
#include <sys/prctl.h>
#include <unistd.h>

#include <iostream>
#include <thread>

#include "data/DataProvider.h"
#include "data/ResourceManager.h"
#include "gameserver/Game.h"
#include "gameserver/Items.h"
#include "runtime/base/Error.h"
#include "runtime/base/Files.h"
#include "runtime/base/FolderLock.h"
#include "runtime/base/Options.h"
#include "runtime/scene/Resources.h"
#include "runtime/system/Device.h"
#include "services/GameRegister.h"

namespace {

namespace Files = Runtime::Files;

// Without its log and its port's file the server runs all the same: the game tells the player of a full disk.

bool logTo(const std::filesystem::path& file) {
    std::error_code ignored;
    std::filesystem::remove(file, ignored);  // somebody else's, perhaps
    const bool opened = std::freopen(file.c_str(), "w", stderr) || std::freopen("/dev/null", "w", stderr);
    if (opened) std::setvbuf(stderr, nullptr, _IOLBF, BUFSIZ);  // a signal ends the server, and would lose the rest
    return opened;
}

// The port is part of the server's address, and with another address clients sign in anew: it stays the same.
int keptPort(const std::filesystem::path& file) {
    try {
        return Runtime::parseWhole<int>(Runtime::trim(Files::readText(file))).value_or(0);
    } catch (const Runtime::FileError&) {
        return 0;
    }
}

void keepPort(const std::filesystem::path& file, int port) {
    try {
        Files::replace(file, std::to_string(port));
    } catch (const Runtime::FileError& error) {
        std::cerr << error.what() << std::endl;
    }
}

void loadDesignData(DataProvider& data) {
    DataProvider::SetInstance(&data);
    data.LoadDataFromFiles();
    auto* resources = Korvath::GameRegister::Get<Korvath::Resources::ResourceManager>();
    resources->Initialize(data, {});
    resources->InitDisassembling(GameServer::DisassembleConfig());
}

}  // namespace

// Takes the options of the game beside which it runs, and ends with whoever started it. Its first line is its address.
int main(int count, char** arguments) {
    prctl(PR_SET_PDEATHSIG, SIGTERM);
    signal(SIGPIPE, SIG_IGN);
    const int terminal = dup(STDERR_FILENO);
    try {
        Runtime::Options& options = Runtime::Options::current();
        options = Runtime::Options::parse({arguments + 1, arguments + std::max(count, 1)});
        const auto folder = Runtime::Device::dataFolder() / "server";
        options.data = folder;  // the game's own classes log there

        // What the game's own classes have to say here belongs in no player's console.
        Files::makeFolders(folder);
        const Runtime::FolderLock alone(folder);
        if (!logTo(folder / "log")) return 1;
        DataProvider design;
        loadDesignData(design);
        GameServer::Game game(folder);
        GameServer::HttpServer server(keptPort(folder / "port"),
                                      [&](const GameServer::HttpRequest& request) { return game.Answer(request); });
        keepPort(folder / "port", server.Port());
        std::cout << "http://127.0.0.1:" << server.Port() << std::endl;
        if (!std::cout) return 1;  // whoever started it had ended before the signal was asked for

        std::thread([&] {
            for (std::string line; std::getline(std::cin, line);) std::cout << game.Perform(line) << std::endl;
        }).detach();
        server.Run();
    } catch (const std::exception& error) {
        dprintf(terminal, "%s\n", error.what());
        return 1;
    }
}
