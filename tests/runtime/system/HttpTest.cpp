/*
 * Checks the HTTP client against servers on loopback: the bytes it sends, the answer it hands back
 * and the state in which an exchange ends. A test makes a LocalServer with a fixed answer, sends a
 * request to its address() and drives the exchange with finish(), or with runPosted() where a
 * callback is awaited. The server works on its own thread and writes asked without a lock, so
 * asked is read only after the exchange has ended; the order of steps in serve() makes that
 * enough.
 */
#include "runtime/system/Http.h"

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <thread>

#include "runtime/base/Error.h"
#include "runtime/base/Threads.h"

namespace {

using namespace Runtime;
using namespace std::chrono_literals;
using namespace std::string_literals;

// Answers each connection on loopback with the same bytes and remembers what it was asked.
class LocalServer {
public:
    // Port 0 lets the kernel pick a free one, which getsockname() reads back, so servers can run
    // side by side. The socket listens before the constructor returns, so a client can connect at
    // once.
    explicit LocalServer(std::string answer, std::chrono::milliseconds delay = 0ms) : answer(std::move(answer)) {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof address;
        listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
        EXPECT_EQ(bind(listener, reinterpret_cast<sockaddr*>(&address), size), 0);
        EXPECT_EQ(listen(listener, 8), 0);
        getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
        port = ntohs(address.sin_port);
        thread = std::thread([this, delay] { serve(delay); });
    }
    ~LocalServer() {
        // closing ends a running delay and shutdown() wakes a blocked accept(), or join() would
        // wait for both. The listener is closed after the join, so its number can't go to another
        // file while the thread still uses it.
        closing = true;
        shutdown(listener, SHUT_RDWR);
        thread.join();
        close(listener);
    }

    std::string address(const std::string& scheme = "http") const {
        return scheme + "://127.0.0.1:" + std::to_string(port) + "/path";
    }
    // What was asked; valid once the exchange has ended.
    std::string asked;

private:
    void serve(std::chrono::milliseconds delay) {
        for (int peer; (peer = accept(listener, nullptr, nullptr)) >= 0; close(peer)) {
            char buffer[4096];
            std::string request;
            while (!isWhole(request)) {
                const ssize_t got = recv(peer, buffer, sizeof buffer, 0);
                if (got <= 0) break;
                request.append(buffer, static_cast<size_t>(got));
            }
            // Stored before the first byte of the answer goes out, so a client that has the answer
            // finds the request here.
            asked = request;
            const auto until = std::chrono::steady_clock::now() + delay;
            while (!closing && std::chrono::steady_clock::now() < until) std::this_thread::sleep_for(1ms);
            for (std::string_view rest = answer; !rest.empty();) {
                // send() may take just a part, so the rest goes out in further rounds.
                // MSG_NOSIGNAL turns a client that has hung up into an error; SIGPIPE would end
                // the test program.
                const ssize_t put = ::send(peer, rest.data(), rest.size(), MSG_NOSIGNAL);
                if (put <= 0) break;
                rest.remove_prefix(static_cast<size_t>(put));
            }
        }
    }
    static bool isWhole(const std::string& request) {
        const size_t end = request.find("\r\n\r\n"), length = request.find("Content-Length: ");
        if (end == std::string::npos) return false;
        // 16 is the length of "Content-Length: ". With end at 100 and a length of 3, the request
        // is whole from 100 + 4 + 3 = 107 bytes on.
        const size_t body = length == std::string::npos ? 0 : std::stoul(request.substr(length + 16));
        return request.size() >= end + 4 + body;
    }

    std::string answer;
    std::atomic<bool> closing = false;
    int listener;
    int port = 0;
    std::thread thread;
};

// Polls until step() says there is no more to do. The limit keeps a stuck exchange from hanging
// the run; the last step() then still returns true and fails the test.
void finish(Http::Exchange& exchange) {
    const auto limit = std::chrono::steady_clock::now() + 600s;
    while (exchange.step() && std::chrono::steady_clock::now() < limit) std::this_thread::sleep_for(1ms);
    EXPECT_FALSE(exchange.step());
}

TEST(Http, PutsABodyAndReadsTheAnswer) {
    // The s suffix keeps the zero byte in the text; without it the answer would end there, 2 bytes
    // into a body of 5.
    const LocalServer server(
        "HTTP/1.1 201 Created\r\nX-Key: first\r\nx-key: second\r\nContent-Type: text/plain\r\nContent-Length: 5\r\n\r\na\xFF\0bc"s);
    const auto exchange = Http::send({.address = server.address(),
                                      .body = Bytes{1, 0, 2},
                                      .headers = {{"Zeta", "1"}, {"Alpha", ""}, {"Mid", "x: y"}}});
    finish(*exchange);

    ASSERT_EQ(exchange->state(), Http::State::Finished) << exchange->error();
    const Http::Response& response = *exchange->response();
    EXPECT_EQ(response.status, 201);
    EXPECT_TRUE(response.success());
    EXPECT_EQ(response.headers.at("x-key"), "first");
    EXPECT_EQ(response.headers.at("content-type"), "text/plain");
    EXPECT_EQ(response.body.size(), 5u);
    EXPECT_EQ(response.text(), "a\uFFFD\0bc"s);

    EXPECT_TRUE(server.asked.starts_with("PUT /path HTTP/1.1\r\n")) << server.asked;
    // Headers go out in the order given, not sorted, and an empty value is sent as a bare
    // "Alpha:".
    EXPECT_TRUE(server.asked.ends_with("\r\nZeta: 1\r\nAlpha:\r\nMid: x: y\r\nContent-Length: 3\r\n\r\n\1\0\2"s))
        << server.asked;
    EXPECT_EQ(server.asked.find("Expect"), std::string::npos);
    EXPECT_EQ(server.asked.find("Content-Type"), std::string::npos);

    exchange->release();
    EXPECT_EQ(exchange->response(), nullptr);
}

TEST(Http, FollowsNoRedirect) {
    const LocalServer server("HTTP/1.1 302 Found\r\nLocation: /other\r\nContent-Length: 0\r\n\r\n");
    const auto exchange = Http::send({.address = server.address()});
    finish(*exchange);
    EXPECT_EQ(exchange->response()->status, 302);
    EXPECT_FALSE(exchange->response()->success());
    EXPECT_TRUE(server.asked.starts_with("GET /path "));
}

TEST(Http, EndsInTheStateThatTellsWhatWentWrong) {
    const LocalServer slow("HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n", 10s);
    const LocalServer silent("", 0ms), cut("HTTP/1.1 200 OK\r\nContent-Length: 9\r\n\r\nabc");
    const LocalServer large("HTTP/1.1 200 OK\r\n\r\n" + std::string((64 << 20) + 1, 'x'));
    // The https case reaches the port, but nobody answers its TLS handshake, so the connect limit
    // must cover the handshake too. silent hangs up without a byte, cut sends 3 bytes of 9, and
    // large goes one byte beyond 64 MiB without naming a length.
    const std::pair<Http::Request, Http::State> cases[] = {
        {{.address = slow.address(), .totalMillis = 100}, Http::State::TimedOut},
        {{.address = slow.address("https"), .connectMillis = 100}, Http::State::ConnectTimedOut},
        {{.address = silent.address()}, Http::State::Failed},
        {{.address = cut.address()}, Http::State::Failed},
        {{.address = large.address()}, Http::State::Failed},
        {{.address = "http://127.0.0.1:1/"}, Http::State::Failed},
        {{.address = "file:///etc/hostname"}, Http::State::Failed},
        {{.address = "http:///" + slow.address().substr(7)}, Http::State::Failed},  // a folder is no host
    };
    for (const auto& [request, state] : cases) {
        const auto exchange = Http::send(request);
        finish(*exchange);
        EXPECT_EQ(exchange->state(), state) << request.address << ": " << exchange->error();
        EXPECT_EQ(exchange->response(), nullptr);
        EXPECT_FALSE(exchange->error().empty());
    }
    EXPECT_FALSE(Http::busy());
}

TEST(Http, RefusesHeadersOfTwoLines) {
    EXPECT_THROW(Http::send({.address = "http://127.0.0.1:1/", .headers = {{"Key", "a\r\nHost: b"}}}), ArgumentError);
}

TEST(Http, CallsBackOnTheMainThread) {
    const LocalServer server("HTTP/1.1 200 OK\r\nContent-Length: 4\r\n\r\npong");
    std::string text;
    std::thread::id calledOn;
    // The exchange isn't kept here, so it has to live on by itself until the callback has run.
    Http::send({.address = server.address()}, [&](const Http::Exchange& exchange) {
        text = exchange.response()->text();
        calledOn = std::this_thread::get_id();
    });
    Http::send({.address = server.address()}, {});
    while (Http::busy() || text.empty()) runPosted();
    EXPECT_EQ(text, "pong");
    EXPECT_EQ(calledOn, std::this_thread::get_id());
}

TEST(Http, AbortsAtOnce) {
    const LocalServer slow("", 10s);
    const auto exchange = Http::send({.address = slow.address()}), other = Http::send({.address = slow.address()});
    // Releasing one exchange ends it alone: the other keeps Http busy until close() aborts it.
    exchange->release();
    EXPECT_EQ(exchange->state(), Http::State::Aborted);
    EXPECT_TRUE(Http::busy());
    Http::close();
    EXPECT_EQ(other->state(), Http::State::Aborted);
    EXPECT_FALSE(Http::busy());
}

}  // namespace
