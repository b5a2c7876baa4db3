/*
 * Wraps one blocking TCP connection: the constructor resolves the name and connects, Send and
 * Receive move bytes, and the destructor closes the descriptor. System calls that a signal can
 * interrupt go through whole, and their failures through fail, which turns errno into an
 * exception.
 */
#include "network/socket/TcpSocket.h"

#include <netdb.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>
#include <memory>

#include "runtime/base/Error.h"
#include "runtime/base/Text.h"

namespace Quorvane::Connection {

namespace {

// Reads errno, so nothing that may change it should run between the failed call and this one.
[[noreturn]] void fail(const std::string& what) {
    throw Runtime::InvalidOperationError(what + ": " + std::strerror(errno) + ".");
}

// Once more when a signal came in between.
template <class Call>
auto whole(Call call) {
    auto result = call();
    while (result < 0 && errno == EINTR) result = call();
    return result;
}

// "127.0.0.1:80", "[::1]:80"
std::string textOf(const addrinfo& address) {
    char host[NI_MAXHOST] = "", port[NI_MAXSERV] = "";
    // The numeric flags give the address and port as digits, without a reverse name lookup.
    getnameinfo(address.ai_addr, address.ai_addrlen, host, sizeof host, port, sizeof port,
                NI_NUMERICHOST | NI_NUMERICSERV);
    return Runtime::format(address.ai_family == AF_INET6 ? "[{0}]:{1}" : "{0}:{1}", host, port);
}

}  // namespace

// Until the connection stands, remote holds the name as it was asked for, so that the error below
// can tell it. Afterwards the numeric address takes its place.
TcpSocket::TcpSocket(const std::string& hostName, int port) : remote(hostName + ":" + std::to_string(port)) {
    addrinfo wanted{};
    wanted.ai_socktype = SOCK_STREAM;
    addrinfo* found = nullptr;
    // getaddrinfo returns its own error codes, so the text comes from gai_strerror and not from
    // fail.
    if (const int problem = getaddrinfo(hostName.c_str(), std::to_string(port).c_str(), &wanted, &found))
        throw Runtime::ArgumentError(hostName + ": " + gai_strerror(problem));
    // Frees the address list on every way out, also when an exception leaves the constructor.
    const std::unique_ptr<addrinfo, decltype(&freeaddrinfo)> owned(found, freeaddrinfo);

    socket = ::socket(found->ai_family, SOCK_STREAM | SOCK_CLOEXEC, 0);
    if (socket < 0) fail("No socket");
    const int yes = 1;
    setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);  // small frames leave at once
    if (whole([&] { return connect(socket, found->ai_addr, found->ai_addrlen); }) != 0) {
        // The destructor doesn't run for an object whose constructor raises, so the descriptor is
        // closed here. close may change errno, which fail still needs, hence the copy.
        const int reason = errno;
        close(socket);
        errno = reason;
        fail("No connection to " + remote);
    }
    remote = textOf(*found);
}

TcpSocket::~TcpSocket() { close(socket); }

void TcpSocket::Send(Runtime::BytesView bytes) {
    while (!bytes.empty()) {
        // The system may take only a part: of 1000 bytes it may accept 600, and the loop then
        // sends the other 400. MSG_NOSIGNAL makes a closed connection an error here instead of a
        // SIGPIPE, which would by default end the process.
        const ssize_t count = whole([&] { return send(socket, bytes.data(), bytes.size(), MSG_NOSIGNAL); });
        if (count < 0) fail("Can't send to " + remote);
        bytes = bytes.subspan(static_cast<size_t>(count));
    }
}

size_t TcpSocket::Receive(std::span<uint8_t> into) {
    const ssize_t count = whole([&] { return recv(socket, into.data(), into.size(), 0); });
    if (count < 0) fail("Can't read from " + remote);
    return static_cast<size_t>(count);
}

// Also true when the other side has closed or the connection broke; the next Receive then tells
// which. A limit of 0 asks without waiting, a negative one waits without end.
bool TcpSocket::Readable(int withinMillis) const {
    pollfd waiting{socket, POLLIN, 0};
    return poll(&waiting, 1, withinMillis) > 0;
}

// The descriptor stays open until the destructor, so its number can't go to another file while a
// waiting thread still uses it.
void TcpSocket::Shutdown() { shutdown(socket, SHUT_RDWR); }

}  // namespace Quorvane::Connection
