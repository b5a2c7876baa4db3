/*
 * Speaks HTTP/1.1 over loopback sockets: Run accepts connections and gives each a detached thread.
 * That thread loops in Serve, where a Reader cuts the byte stream into requests, the handler
 * answers, and the answer goes out before the next request is read. While a request is awaited, a
 * Silence object keeps the connection in the shared list `silent`, and `lock` guards that list
 * alone. The handler is called outside the lock, possibly on several threads at once, so it has to
 * guard what it shares.
 */
#include "gameserver/HttpServer.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <iostream>
#include <memory>
#include <optional>
#include <thread>
#include <utility>

#include "runtime/base/Error.h"
#include "runtime/base/Text.h"

namespace GameServer {

namespace {

// Checked while the end of the head hasn't come yet, so that an endless head can't fill the
// memory.
constexpr size_t LARGEST_HEAD = 64u << 10;
constexpr size_t LARGEST_BODY = 64u << 20;
constexpr size_t MOST_SILENT = 64;

bool bindTo(int socket, int port) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(static_cast<uint16_t>(port));
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    return bind(socket, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0;
}

// After binding to port 0 only the socket knows which number the system chose.
int portOf(int socket) {
    sockaddr_in address{};
    socklen_t size = sizeof address;
    getsockname(socket, reinterpret_cast<sockaddr*>(&address), &size);
    return ntohs(address.sin_port);
}

// The requests of one connection, one after another.
class Reader {
public:
    explicit Reader(int connection) : connection(connection) {}

    // Nothing when the other side is gone or talks nonsense.
    std::optional<HttpRequest> Next() {
        size_t end;
        while ((end = pending.find("\r\n\r\n")) == pending.npos)
            if (pending.size() > LARGEST_HEAD || !Fill()) return std::nullopt;
        HttpRequest request = Head(std::string_view(pending).substr(0, end));
        const std::string* length = request.headers.get("content-length");
        // Without a length the body counts as empty. A length that can't be read ends the
        // connection, because the start of the next request couldn't be found.
        const auto size = length ? Runtime::parseWhole<size_t>(*length) : 0;
        if (!size || *size > LARGEST_BODY) return std::nullopt;
        pending.erase(0, end + 4);
        while (pending.size() < *size)
            if (!Fill()) return std::nullopt;
        request.body.assign(pending.begin(), pending.begin() + static_cast<std::ptrdiff_t>(*size));
        // What is left over stays for the next call: a client may send its next request before it
        // has the answer to this one.
        pending.erase(0, *size);
        return request;
    }

private:
    // Blocks until bytes come. A count of 0 means that the other side has closed or that a Silence
    // has shut this connection down.
    bool Fill() {
        char buffer[16384];
        const ssize_t count = recv(connection, buffer, sizeof buffer, 0);
        if (count <= 0) return false;
        pending.append(buffer, static_cast<size_t>(count));
        return true;
    }

    static HttpRequest Head(std::string_view head) {
        HttpRequest request;
        const auto lines = Runtime::split(head, "\r\n");
        const auto words = Runtime::split(lines.front(), ' ');
        request.method = words[0];
        if (words.size() > 1) request.path = words[1];
        // The request line is skipped, as its path may hold a colon too. Names are put in lower
        // case, so that "Content-Length" is found as "content-length".
        for (const std::string_view line : lines)
            if (const size_t colon = line.find(':'); colon != line.npos && line != lines.front())
                request.headers.set(Runtime::toLower(line.substr(0, colon)),
                                    std::string(Runtime::trim(line.substr(colon + 1))));
        return request;
    }

    int connection;
    std::string pending;
};

bool sendAll(int connection, std::string_view bytes) {
    while (!bytes.empty()) {
        // send may take only a part, so the loop goes on with the rest. MSG_NOSIGNAL turns a lost
        // connection into an error here instead of a signal that would end the process.
        const ssize_t count = send(connection, bytes.data(), bytes.size(), MSG_NOSIGNAL);
        if (count <= 0) return false;
        bytes.remove_prefix(static_cast<size_t>(count));
    }
    return true;
}

std::string written(const HttpAnswer& answer) {
    std::string text = Runtime::format("HTTP/1.1 {0} -\r\nContent-Length: {1}\r\n", answer.status, answer.body.size());
    for (const auto& [name, value] : answer.headers) text += name + ": " + value + "\r\n";
    return text + "\r\n" + std::string(Runtime::asText(answer.body));
}

}  // namespace

// As long as it lasts, the connection may be asked to give way.
class HttpServer::Silence {
public:
    Silence(HttpServer& server, int connection) : server(server), connection(connection) {
        const std::scoped_lock hold(server.lock);
        server.silent.push_back(connection);
        if (server.silent.size() <= MOST_SILENT) return;
        // With the 65th silent connection the first in the list goes. shutdown wakes its thread
        // out of recv, and that thread closes the socket itself; a close here would free the
        // number while the thread still uses it.
        shutdown(server.silent.front(), SHUT_RDWR);
        server.silent.erase(server.silent.begin());
    }
    // A connection that had to give way is no longer in the list, and then this erases nothing.
    ~Silence() {
        const std::scoped_lock hold(server.lock);
        std::erase(server.silent, connection);
    }

private:
    HttpServer& server;
    const int connection;
};

HttpServer::HttpServer(int wantedPort, Handler handler)
    : handler(std::move(handler)), listener(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
    const int yes = 1;
    setsockopt(listener, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    if (!bindTo(listener, wantedPort) && !bindTo(listener, 0))
        throw Runtime::InvalidOperationError("No port of this machine can be opened.");
    if (listen(listener, 64) != 0) throw Runtime::InvalidOperationError("The port can't be listened to.");
    port = portOf(listener);
}

void HttpServer::Run() {
    for (;;) {
        const int connection = accept4(listener, nullptr, nullptr, SOCK_CLOEXEC);
        if (connection < 0)
            std::this_thread::sleep_for(std::chrono::milliseconds(50));  // others have to end first
        else
            Accept(connection);
    }
}

void HttpServer::Accept(int connection) {
    const int yes = 1;
    setsockopt(connection, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
    // It begins here and not in the thread: so they give way in the order in which they came.
    std::thread([this, connection, silence = std::make_unique<Silence>(*this, connection)]() mutable {
        try {
            Serve(connection, std::move(silence));
        } catch (const std::exception& error) {
            std::cerr << "A connection failed: " << error.what() << std::endl;
        }
        // The Silence is gone by now, so the list can't hold this number when the system gives it
        // to a new connection.
        close(connection);
    }).detach();
}

void HttpServer::Serve(int connection, std::unique_ptr<Silence> silence) {
    Reader reader(connection);
    for (;; silence = std::make_unique<Silence>(*this, connection)) {
        const auto request = reader.Next();
        // From here until the answer is out the connection isn't in the list, so it can't be shut
        // in the middle of its work.
        silence.reset();
        if (!request) return;
        const HttpAnswer answer = handler(*request);
        const std::string text = written(answer);
        if (answer.cutAfter >= 0) {
            // The count includes the head: with status 200 and cutAfter 10, "HTTP/1.1 2" goes out.
            // Returning then closes the connection.
            sendAll(connection, std::string_view(text).substr(0, static_cast<size_t>(answer.cutAfter)));
            return;
        }
        if (!sendAll(connection, text)) return;
    }
}

}  // namespace GameServer
