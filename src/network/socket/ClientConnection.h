#pragma once

#include <atomic>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

#include "network/socket/ConnectionState.h"

namespace Quorvane::Serialization {
struct ApplicationContext;
}

namespace Quorvane::Connection {

class TcpSocket;

// Called on a thread of the connection: whoever touches the game posts there.
using CommandListener = std::function<void(const Shared<AbstractCommand>&)>;

class IClientConnection {
public:
    virtual ~IClientConnection() = default;

    // By the command's full class name; a second one for a name raises ArgumentError.
    virtual void addCommandListener(const std::string& className, CommandListener commandListener) = 0;
    virtual CommandListener removeCommandListener(const std::string& className) = 0;
    virtual bool send(const AbstractCommand& msg) = 0;
    virtual void setDefaultCommandListener(CommandListener commandListener) = 0;
    virtual CommandListener getDefaultCommandListener() const = 0;
    virtual void close() = 0;
};

// What the stream connections share. Any thread may send and close.
class ClientConnection : public IClientConnection {
public:
    ClientConnection(std::string hostName, int port, Shared<AbstractCommand> ping, Shared<AbstractCommand> pong,
                     Logging::ILogger& log, Serialization::ApplicationContext& context);

    // Closes what is open first. False, and a line in the log, when the server can't be reached.
    bool connect();
    bool connected() const;
    void disconnect();
    void close() override { disconnect(); }

    bool send(const AbstractCommand& msg) override;
    Runtime::Bytes serializeToByteArray(const AbstractCommand& message) const;
    void addCommandListener(const std::string& className, CommandListener commandListener) override;
    CommandListener removeCommandListener(const std::string& className) override;
    void setDefaultCommandListener(CommandListener commandListener) override;
    CommandListener getDefaultCommandListener() const override;
    std::string getSessionKey() const;

protected:
    // The connection from one connect to the next disconnect. Its threads end with it, however soon another follows.
    struct Line {
        std::shared_ptr<TcpSocket> socket;
        std::atomic<bool> open = true;
        std::atomic<int64_t> lastReceived;  // monotonic milliseconds
    };

    static int64_t Millis();
    // Threads end before the derived class does: its destructor calls this.
    void Finish();
    void StartThread(std::function<void()> work);
    virtual void Opened(const std::shared_ptr<Line>& line) = 0;
    virtual void LoggedIn(const std::shared_ptr<Line>&) {}
    virtual std::string NobodyListens() const = 0;
    virtual void LogFailure(const std::exception& error) const = 0;

    void Receive(const std::shared_ptr<Line>& line, ConnectionState& state, bool remember);
    void Disconnect(const std::shared_ptr<Line>& line);

    Shared<AbstractCommand> ping, pong;
    Logging::ILogger& log;
    Logging::ILogger& traceLog;
    std::atomic<int64_t> lastSent = 0;  // or opened, in monotonic milliseconds

private:
    void fireCommandRecive(const std::shared_ptr<Line>& line, const Shared<AbstractCommand>& command);
    std::shared_ptr<Line> Current() const;
    void Join();

    std::string hostName;
    int port;
    const Serialization::BinarySerializer& serializer;

    mutable std::mutex lock;        // for the members below
    std::shared_ptr<Line> current;  // none while nothing is open
    std::map<std::string, CommandListener> commandListeners;
    CommandListener defaultCommandListener;
    std::string sessionKey;
    std::vector<std::thread> threads;

    std::mutex sending;  // one whole frame after another
    std::atomic<int> sendCount = 0;
};

// Reads on a thread of its own. Once the server has let it in, another one sends a ping whenever nothing has come for
// five seconds.
class SocketClientConnection : public ClientConnection {
public:
    using ClientConnection::ClientConnection;
    ~SocketClientConnection() override { Finish(); }

protected:
    void Opened(const std::shared_ptr<Line>& line) override;
    void LoggedIn(const std::shared_ptr<Line>& line) override;
    std::string NobodyListens() const override { return "no lister fond for "; }
    void LogFailure(const std::exception& error) const override;

private:
    static constexpr int64_t _socketMaxIdleTime = 5000;  // milliseconds

    std::weak_ptr<Line> authorized;  // the line that the server let in last
    bool answersPings = false;
};

// One thread does it all, and pings whenever nothing was sent for a while. Pings are answered from the start.
class RunnableClientConnection : public ClientConnection {
public:
    RunnableClientConnection(std::string hostName, int port, Shared<AbstractCommand> ping, Shared<AbstractCommand> pong,
                             Logging::ILogger& log, Serialization::ApplicationContext& context);
    ~RunnableClientConnection() override { Finish(); }

    void setPingInterval(int64_t millis) { pingInterval = millis; }
    // Whether it was time for one. The connection's own thread asks all the time.
    bool doPing();

protected:
    void Opened(const std::shared_ptr<Line>& line) override;
    std::string NobodyListens() const override { return "no listener found for "; }
    void LogFailure(const std::exception& error) const override;

private:
    std::atomic<int64_t> pingInterval = 10'000;
};

}  // namespace Quorvane::Connection
