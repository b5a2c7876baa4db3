/*
 * Exchanges commands with a server over a stream, on threads that read, dispatch and keep the line
 * alive. Each connect makes a new Line, and its threads hold on to that one, so a late thread of a
 * closed connection can't close its successor. Bytes pass from Receive through the parser to
 * fireCommandRecive, which calls the listener for the command's class or else the default one.
 * Derived classes start the threads in Opened and LoggedIn. The lock guards the shared members and
 * is never held while a listener runs or a thread is joined.
 */
#include "network/socket/ClientConnection.h"

#include <algorithm>
#include <chrono>

#include "common/ConsoleLogger.h"
#include "network/socket/TcpSocket.h"
#include "protocol/BinarySerializeUtils.h"
#include "protocol/BinarySerializer.h"
#include "runtime/base/Error.h"

namespace Quorvane::Connection {

using Serialization::BasicEnterAccount;

namespace {

constexpr int POLL_MILLIS = 20;  // how soon a thread notices that its line is closed
constexpr int HEARTBEAT_MILLIS = 1000;

// Tells when a call begins and ends.
class Traced {
public:
    // Only the pointer to the name is kept, so it must outlive the object; the destructor writes
    // the exit line on early returns and exceptions too.
    Traced(Logging::ILogger& log, const char* call) : log(log), call(call) { write("In "); }
    ~Traced() { write("Exit "); }

private:
    void write(const char* what) const {
        if (log.isTraceEnabled()) log.trace(std::string(what) + call);
    }

    Logging::ILogger& log;
    const char* call;
};

}  // namespace

ClientConnection::ClientConnection(std::string hostName, int port, Shared<AbstractCommand> ping,
                                   Shared<AbstractCommand> pong, Logging::ILogger& log,
                                   Serialization::ApplicationContext& context)
    : ping(std::move(ping)),
      pong(std::move(pong)),
      log(log),
      traceLog(Logging::LoggerFactory::getLogger("socket_client_connection_trace")),
      hostName(std::move(hostName)),
      port(port),
      serializer(context.serializer) {}

int64_t ClientConnection::Millis() {
    using namespace std::chrono;
    // A steady clock, so setting the system's time can't upset the idle and ping intervals.
    return duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count();
}

std::shared_ptr<ClientConnection::Line> ClientConnection::Current() const {
    // The caller gets a share of its own, which keeps the line alive even if another thread
    // disconnects meanwhile.
    const std::scoped_lock hold(lock);
    return current;
}

bool ClientConnection::connected() const {
    const auto line = Current();
    return line && line->open;
}

bool ClientConnection::connect() {
    // Closing comes before joining: the threads loop while their line is open, and Join would
    // otherwise wait for them without end.
    disconnect();
    Join();
    try {
        const auto line = std::make_shared<Line>();
        line->socket = std::make_shared<TcpSocket>(hostName, port);
        lastSent = line->lastReceived = Millis();
        {
            // Published only when the socket and both times are set, so no other thread meets a
            // half-made line.
            const std::scoped_lock hold(lock);
            current = line;
        }
        if (traceLog.isDebugEnabled()) traceLog.debug("Socket connected to " + line->socket->Remote());
        Opened(line);
    } catch (const std::exception& error) {
        LogFailure(error);
        disconnect();
    }
    // Asked anew, because the reading thread may have lost the line already.
    return connected();
}

void ClientConnection::disconnect() {
    if (const auto line = Current()) Disconnect(line);
}

void ClientConnection::Disconnect(const std::shared_ptr<Line>& line) {
    // The exchange lets one caller through, however many close the line at once. The flag falls
    // before the shutdown, so Receive doesn't log the error that this may cause.
    if (!line->open.exchange(false)) return;
    line->socket->Shutdown();
    const std::scoped_lock hold(lock);
    // By now a newer line may have taken the place, and it must stay.
    if (current == line) current = nullptr;  // the socket closes when the line's threads are through with it
}

void ClientConnection::StartThread(std::function<void()> work) {
    const std::scoped_lock hold(lock);
    threads.emplace_back(std::move(work));
}

// A listener may connect anew: the thread that it runs on is left for the next time.
void ClientConnection::Join() {
    std::vector<std::thread> ending;
    {
        const std::scoped_lock hold(lock);
        // The calling thread goes to the front and stays in the list, since a thread can't join
        // itself. The others are joined after the lock is released, as they may need it to finish.
        const auto others = std::partition(threads.begin(), threads.end(), [](const std::thread& thread) {
            return thread.get_id() == std::this_thread::get_id();
        });
        std::move(others, threads.end(), std::back_inserter(ending));
        threads.erase(others, threads.end());
    }
    for (std::thread& thread : ending) thread.join();
}

void ClientConnection::Finish() {
    disconnect();
    Join();
}

bool ClientConnection::send(const AbstractCommand& msg) {
    const auto line = Current();
    if (!line || !line->open) {
        log.error("Not connected");
        return false;
    }
    Runtime::Bytes frame;
    // A message that can't be serialized leaves the line open, as nothing of it has been sent. A
    // failure of the socket below closes the line, since part of a frame may be out.
    try {
        frame = serializeToByteArray(msg);
    } catch (const std::exception& error) {
        LogFailure(error);
        return false;
    }
    try {
        // The count rises only while info logging is on, so it numbers the logged messages, not
        // all that are sent.
        const int number = log.isInfoEnabled() ? ++sendCount : sendCount.load();
        if (log.isInfoEnabled()) log.info("sending " + std::to_string(number) + " >> " + msg.ToString());
        {
            const std::scoped_lock whole(sending);
            line->socket->Send(frame);
        }
        lastSent = Millis();
        if (log.isDebugEnabled()) log.debug("message sent " + std::to_string(number));
        return true;
    } catch (const std::exception& error) {
        LogFailure(error);
        Disconnect(line);
        return false;
    }
}

Runtime::Bytes ClientConnection::serializeToByteArray(const AbstractCommand& message) const {
    Ported::Buffers::DynamicChannelBufferBE buffer(100);
    serializer.serializeCommand(message, buffer);
    return Serialization::BinarySerializeUtils::getBytes(buffer);
}

void ClientConnection::addCommandListener(const std::string& className, CommandListener commandListener) {
    const std::scoped_lock hold(lock);
    // When the name is taken, emplace leaves the earlier listener in place.
    if (!commandListeners.emplace(className, std::move(commandListener)).second)
        throw Runtime::ArgumentError("Somebody listens for " + className + " already.");
}

CommandListener ClientConnection::removeCommandListener(const std::string& className) {
    const std::scoped_lock hold(lock);
    // Without a listener for the name the result is an empty function. A call already under way
    // runs on its own copy.
    auto found = commandListeners.extract(className);
    return found ? std::move(found.mapped()) : CommandListener();
}

void ClientConnection::setDefaultCommandListener(CommandListener commandListener) {
    const std::scoped_lock hold(lock);
    defaultCommandListener = std::move(commandListener);
}

CommandListener ClientConnection::getDefaultCommandListener() const {
    const std::scoped_lock hold(lock);
    return defaultCommandListener;
}

std::string ClientConnection::getSessionKey() const {
    const std::scoped_lock hold(lock);
    return sessionKey;
}

void ClientConnection::Receive(const std::shared_ptr<Line>& line, ConnectionState& state, bool remember) {
    const Traced traced(traceLog, "ReceiveCallback");
    size_t count = 0;
    try {
        // If this throws, count stays 0, so an error and the end of the stream both lead to
        // Disconnect.
        count = line->socket->Receive(state.buffer);
    } catch (const std::exception& error) {
        if (line->open) LogFailure(error);
    }
    if (traceLog.isTraceEnabled()) traceLog.trace("bytesRead=" + std::to_string(count));
    if (count == 0) return Disconnect(line);  // the server is gone
    line->lastReceived = Millis();
    // Stored before parsing, so that the log of a parse error can show the bytes that led to it.
    if (remember) state.rememberReceive(Runtime::BytesView(state.buffer).first(count));
    try {
        state.parse(
            static_cast<int>(count), serializer, traceLog, log, line->socket->Remote(),
            [&](const auto& command) { fireCommandRecive(line, command); },
            [&](const std::exception& error) {
                if (remember) log.error(state.ToString(), error);
            });
    } catch (const std::exception& error) {
        // Logged and left at that: the line stays open, and the exception can't leave the thread's
        // function, which would end the program.
        LogFailure(error);
    }
    state.pack();
}

void ClientConnection::fireCommandRecive(const std::shared_ptr<Line>& line, const Shared<AbstractCommand>& command) {
    const Traced traced(traceLog, "fireCommandRecive");
    const std::string& className = command->getClassName();
    const bool heartbeat = className == ping->getClassName() || className == pong->getClassName();
    if (heartbeat && traceLog.isTraceEnabled()) traceLog.trace("message in << " + command->ToString());
    if (!heartbeat && log.isInfoEnabled()) log.info("message in << " + command->ToString());
    // The session key is stored before the listener is called, so the listener can already read
    // it.
    if (const auto account = command.as<BasicEnterAccount>()) {
        {
            const std::scoped_lock hold(lock);
            sessionKey = account->getSessionKey();
        }
        if (traceLog.isDebugEnabled()) traceLog.debug("The connection is authorized.");
        LoggedIn(line);
    }
    // Copied under the lock but called without it, so a listener may itself add or remove
    // listeners.
    CommandListener listener;
    {
        const std::scoped_lock hold(lock);
        const auto found = commandListeners.find(className);
        listener = found == commandListeners.end() ? defaultCommandListener : found->second;
    }
    if (listener)
        listener(command);
    else
        log.error(NobodyListens() + command->ToString());
}

void SocketClientConnection::Opened(const std::shared_ptr<Line>& line) {
    StartThread([this, line] {
        // Made anew for each line, so leftovers of one stream never mix with the next.
        ConnectionState state;
        while (line->open) Receive(line, state, false);
        if (traceLog.isDebugEnabled()) traceLog.debug("stop wait command.");
    });
}

void SocketClientConnection::LogFailure(const std::exception& error) const { log.error(error.what()); }

void SocketClientConnection::LoggedIn(const std::shared_ptr<Line>& line) {
    // Registered at the first login only: listeners outlive a reconnect, and a second one for the
    // name would raise an error.
    if (!std::exchange(answersPings, true))
        addCommandListener(ping->getClassName(), [this](const auto&) { send(*pong); });
    // A repeated login on the same line must not start a second heartbeat thread.
    if (authorized.lock() == line) return;
    authorized = line;
    StartThread([this, line] {
        for (int64_t next = Millis() + HEARTBEAT_MILLIS; line->open;) {
            // Short sleeps let the thread end soon after the line closes, while idleness is
            // checked about once a second. A ping thus goes out some 5 to 6 seconds after the last
            // bytes, then every second until something arrives.
            std::this_thread::sleep_for(std::chrono::milliseconds(POLL_MILLIS));
            if (Millis() < next) continue;
            next = Millis() + HEARTBEAT_MILLIS;
            if (Millis() - line->lastReceived > _socketMaxIdleTime) send(*ping);
        }
    });
}

RunnableClientConnection::RunnableClientConnection(std::string hostName, int port, Shared<AbstractCommand> ping,
                                                   Shared<AbstractCommand> pong, Logging::ILogger& log,
                                                   Serialization::ApplicationContext& context)
    : ClientConnection(std::move(hostName), port, std::move(ping), std::move(pong), log, context) {
    // this-> is needed: the parameters of the same names have been moved from.
    addCommandListener(this->ping->getClassName(), [this](const auto&) { send(*this->pong); });
}

void RunnableClientConnection::Opened(const std::shared_ptr<Line>& line) {
    StartThread([this, line] {
        ConnectionState state;
        // Waits up to 20 ms for data and uses the quiet moments to see whether a ping is due.
        while (line->open)
            if (line->socket->Readable(POLL_MILLIS))
                Receive(line, state, true);
            else
                doPing();
        if (traceLog.isDebugEnabled()) traceLog.debug("stop wait command.");
    });
}

void RunnableClientConnection::LogFailure(const std::exception& error) const { log.error(error.what(), error); }

bool RunnableClientConnection::doPing() {
    // Whatever is sent, pongs included, puts the ping off: after a message at 2,000 ms, the
    // default interval makes it due at 12,000.
    if (Millis() - lastSent < pingInterval) return false;
    send(*ping);
    // True even if sending failed; send has then closed the line, which ends the loop in Opened.
    return true;
}

}  // namespace Quorvane::Connection
