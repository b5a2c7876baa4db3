#include "LocalServer.h"

#include <fcntl.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <ctime>

#include "runtime/base/Error.h"

LocalServer::LocalServer(const std::filesystem::path& data, const std::filesystem::path& assets) {
    std::array<int, 2> in, out;
    if (pipe2(in.data(), O_CLOEXEC) != 0 || pipe2(out.data(), O_CLOEXEC) != 0)
        throw Runtime::InvalidOperationError("No pipe to the server.");
    const std::string folder = data;
    const auto build = std::filesystem::canonical("/proc/self/exe").parent_path();
    const std::string program = build / "korvath-server";
    const std::string design = assets.empty() ? build / "assets" : assets;
    process = fork();
    if (process == 0) {
        dup2(in[0], STDIN_FILENO);
        dup2(out[1], STDOUT_FILENO);
        execl(program.c_str(), "korvath-server", "--data", folder.c_str(), "--assets", design.c_str(), nullptr);
        _exit(127);
    }
    close(in[0]);
    close(out[1]);
    toServer = in[1];
    fromServer = out[0];
    url = readLine();

    // With its day end the offers and maybe the season, and the game renews all that a test has laid out.
    constexpr time_t HOUR = 60 * 60, DAY = 24 * HOUR;
    if (time(nullptr) % DAY > DAY - HOUR) tell("ahead " + std::to_string(HOUR));
}

LocalServer::~LocalServer() {
    kill(process, SIGKILL);
    waitpid(process, nullptr, 0);
    close(toServer);
    close(fromServer);
}

std::string LocalServer::tell(const std::string& line) {
    const std::string text = line + "\n";
    if (write(toServer, text.data(), text.size()) < 0) throw Runtime::InvalidOperationError("The server is gone.");
    return readLine();
}

std::string LocalServer::readLine() {
    size_t end;
    while ((end = pending.find('\n')) == pending.npos) {
        char buffer[4096];
        const ssize_t count = read(fromServer, buffer, sizeof buffer);
        if (count <= 0) throw Runtime::InvalidOperationError("The server is gone.");
        pending.append(buffer, static_cast<size_t>(count));
    }
    std::string line = pending.substr(0, end);
    pending.erase(0, end + 1);
    return line;
}
