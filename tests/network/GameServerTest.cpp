#include <gtest/gtest.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <filesystem>
#include <list>

#include "LocalServer.h"
#include "runtime/base/Text.h"

namespace {

// Somebody on this machine who isn't the game.
class Visitor {
public:
    explicit Visitor(const LocalServer& server) : connection(socket(AF_INET, SOCK_STREAM, 0)) {
        const std::string& url = server.address();
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_port = htons(Runtime::parseWhole<uint16_t>(url.substr(url.rfind(':') + 1)).value());
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        EXPECT_EQ(connect(connection, reinterpret_cast<const sockaddr*>(&address), sizeof address), 0);
    }
    ~Visitor() { close(connection); }
    Visitor(const Visitor&) = delete;

    // The first line of the answer.
    std::string put(const std::string& path, const std::string& headers, const std::string& body = {}) {
        const std::string text =
            Runtime::format("PUT {0} HTTP/1.1\r\n{1}Content-Length: {2}\r\n\r\n", path, headers, body.size()) + body;
        for (size_t sent = 0; sent < text.size();) {
            const ssize_t count = send(connection, text.data() + sent, text.size() - sent, MSG_NOSIGNAL);
            if (count <= 0) return "";
            sent += static_cast<size_t>(count);
        }
        char answer[4096];
        const ssize_t count = recv(connection, answer, sizeof answer, 0);
        const std::string_view read(answer, static_cast<size_t>(std::max<ssize_t>(count, 0)));
        return std::string(read.substr(0, read.find('\r')));
    }
    bool isSentAway() {
        pollfd wait{connection, POLLIN, 0};
        char byte;
        return poll(&wait, 1, 60'000) == 1 && recv(connection, &byte, 1, 0) == 0;
    }

private:
    const int connection;
};

class GameServer : public testing::Test {
protected:
    ~GameServer() override { std::filesystem::remove_all(data); }

    const std::filesystem::path data = testing::TempDir() + "korvath-visited-" + std::to_string(getpid());
    LocalServer server{data};
};

TEST_F(GameServer, WhoIsSilentForLongestGivesWay) {
    std::list<Visitor> visitors;
    for (int i = 0; i < 80; ++i) visitors.emplace_back(server);
    EXPECT_TRUE(visitors.front().isSentAway());
    EXPECT_EQ(visitors.back().put("/record-event/", ""), "HTTP/1.1 200 -");
}

TEST_F(GameServer, KeepsTheNewestEvents) {
    Visitor visitor(server);
    for (const char event : {'a', 'b'}) visitor.put("/record-event/", "", std::string(3'000'000, event));
    const std::string events = server.tell("events");
    EXPECT_EQ(events.size(), 3'000'002u);
    EXPECT_EQ(events[1], 'b');
}

TEST_F(GameServer, WelcomesAHundredNewPlayersAnHour) {
    Visitor visitor(server);
    for (int i = 0; i < 103; ++i)
        visitor.put("/",
                    Runtime::format("X-Krv-Platform: 1\r\nX-Krv-Platform-User: {0}\r\nX-Krv-Platform-Token: k\r\n", i));
    EXPECT_TRUE(std::filesystem::exists(data / "server" / "100.json"));
    EXPECT_FALSE(std::filesystem::exists(data / "server" / "101.json"));
}

}  // namespace
