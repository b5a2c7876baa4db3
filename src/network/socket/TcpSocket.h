#pragma once

#include <span>
#include <string>

#include "runtime/base/Bytes.h"

namespace Quorvane::Connection {

// One open stream to a server. What fails raises an error with the system's reason.
class TcpSocket {
public:
    // Waits until it is connected.
    TcpSocket(const std::string& hostName, int port);
    ~TcpSocket();
    TcpSocket(const TcpSocket&) = delete;
    TcpSocket& operator=(const TcpSocket&) = delete;

    void Send(Runtime::BytesView bytes);
    // Waits for bytes; 0 when the other side has closed.
    size_t Receive(std::span<uint8_t> into);
    bool Readable(int withinMillis) const;
    // Ends both directions, also for a thread that waits.
    void Shutdown();
    const std::string& Remote() const { return remote; }  // the address behind the name

private:
    int socket = -1;
    std::string remote;
};

}  // namespace Quorvane::Connection
