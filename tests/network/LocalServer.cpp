#include "LocalServer.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/mman.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <cstring>

#include "runtime/base/Error.h"
#include "runtime/base/Files.h"
#include "runtime/base/Text.h"

namespace fs = std::filesystem;

static fs::path buildFolder() { return fs::canonical("/proc/self/exe").parent_path(); }

fs::path layAssets(const fs::path& folder, const std::map<std::string, std::string>& own) {
    const fs::path built = buildFolder() / "assets";
    fs::create_directories(folder / "Server");  // a copy would be as read-only as the original
    for (const auto& entry : fs::directory_iterator(built))
        if (entry.path().filename() != "Server") fs::create_symlink(entry, folder / entry.path().filename());
    fs::copy(built / "Server", folder / "Server");
    for (const auto& [name, text] : own) Runtime::Files::replace(folder / "Server" / name, text);
    return folder;
}

LocalServer::LocalServer(const fs::path& data, const fs::path& assets)
    : log(data / "server" / "log"), errors(memfd_create("errors", MFD_CLOEXEC)) {
    std::array<int, 2> in, out;  // to write into a pipe that nobody reads any more would end the tests
    if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, in.data()) != 0 || pipe2(out.data(), O_CLOEXEC) != 0)
        throw Runtime::InvalidOperationError("No pipe to the server.");
    const std::string folder = data;
    const std::string program = buildFolder() / "korvath-server";
    const std::string design = assets.empty() ? buildFolder() / "assets" : assets;
    process = fork();
    if (process == 0) {
        dup2(in[0], STDIN_FILENO);
        dup2(out[1], STDOUT_FILENO);
        dup2(errors, STDERR_FILENO);
        execl(program.c_str(), "korvath-server", "--data", folder.c_str(), "--assets", design.c_str(), nullptr);
        _exit(127);
    }
    close(in[0]);
    close(out[1]);
    toServer = in[1];
    fromServer = out[0];
    url = readLine();

    // The same noon in the middle of a season, whenever tests run. No device's clock is that late: the game would give
    // away energy until the server had told its own.
    using namespace std::chrono;
    constexpr sys_seconds MOMENT = sys_days(2034y / June / 8) + 12h;
    tell("ahead " + std::to_string((MOMENT - time_point_cast<seconds>(system_clock::now())).count()));
}

LocalServer::~LocalServer() {
    if (const std::string end = ending(WNOHANG); !end.empty()) ADD_FAILURE() << end;
    kill(process, SIGKILL);
    waitpid(process, nullptr, 0);
    close(toServer);
    close(fromServer);
    close(errors);
}

std::string LocalServer::tell(const std::string& line) {
    const std::string text = line + "\n";
    if (send(toServer, text.data(), text.size(), MSG_NOSIGNAL) < 0) throw Runtime::InvalidOperationError(ending());
    return readLine();
}

std::string LocalServer::ending(int options) const {
    siginfo_t end{};
    waitid(P_PID, static_cast<id_t>(process), &end, WEXITED | WNOWAIT | options);
    if (end.si_pid == 0) return {};
    const std::string how = end.si_code == CLD_EXITED ? "code {0}" : "signal {0}, {1}";
    std::string said;
    for (const fs::path& place : {log, fs::path("/proc/self/fd") / std::to_string(errors)})
        if (fs::exists(place)) said += Runtime::Files::readText(place);
    constexpr size_t LAST = 2000;
    return Runtime::format("The game server ended with " + how + ". It said last:\n{2}", end.si_status,
                           strsignal(end.si_status), said.substr(said.size() - std::min(said.size(), LAST)));
}

std::string LocalServer::readLine() {
    size_t end;
    while ((end = pending.find('\n')) == pending.npos) {
        char buffer[4096];
        const ssize_t count = read(fromServer, buffer, sizeof buffer);
        if (count <= 0) throw Runtime::InvalidOperationError(ending());
        pending.append(buffer, static_cast<size_t>(count));
    }
    std::string line = pending.substr(0, end);
    pending.erase(0, end + 1);
    return line;
}
