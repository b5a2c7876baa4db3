#pragma once

#include <sys/types.h>

#include <filesystem>
#include <map>
#include <string>

// Makes a folder of the game's assets, but for some files of the server.
std::filesystem::path layAssets(const std::filesystem::path& folder, const std::map<std::string, std::string>& own);

// The local game server as a program of its own, told what to do by lines.
class LocalServer {
public:
    explicit LocalServer(const std::filesystem::path& data, const std::filesystem::path& assets = {});
    ~LocalServer();
    LocalServer(const LocalServer&) = delete;
    LocalServer& operator=(const LocalServer&) = delete;

    const std::string& address() const { return url; }
    // A line of docs/server.md; gives the answer.
    std::string tell(const std::string& line);

private:
    std::string readLine();
    // How it ended by itself, and why; nothing while it runs, for which WNOHANG doesn't wait.
    std::string ending(int options = 0) const;

    const std::filesystem::path log;  // where it writes once it has begun
    const int errors;                 // and before
    pid_t process = 0;
    int toServer = -1;
    int fromServer = -1;
    std::string pending;
    std::string url;
};
