#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "runtime/base/Bytes.h"
#include "runtime/base/Ordered.h"
#include "runtime/scene/Routine.h"

// HTTP exchanges. They run on a thread of their own, but everything here belongs to the main thread.
namespace Runtime::Http {

struct Request {
    std::string address;                                       // http or https
    std::optional<Bytes> body;                                 // goes out by PUT; without one this is a GET
    std::vector<std::pair<std::string, std::string>> headers;  // sent in this order
    int connectMillis = 0;                                     // time-outs; 0 or less = the built-in ones
    int totalMillis = 0;                                       // includes connecting
};

struct Response {
    int status = 0;
    OrderedMap<std::string, std::string> headers;  // names in lower case, each with its first value
    Bytes body;

    bool success() const { return status >= 200 && status < 300; }
    std::string text() const;
};

enum class State { Running, Finished, Failed, Aborted, ConnectTimedOut, TimedOut };

// One exchange, from send() until it ended in any way. A routine waits for it with stepped(exchange).
class Exchange : public Stepper {
public:
    struct Job;
    explicit Exchange(std::shared_ptr<Job> job);
    ~Exchange() override;  // releases

    State state() const;
    const Response* response() const;  // only of a finished exchange
    std::string error() const;         // why it failed, for a log; may be empty
    void release();                    // drops the response; a running exchange is aborted
    bool step() override { return state() == State::Running; }

private:
    std::shared_ptr<Job> job;
    bool released = false;
};

// Starts at once. A line break in a header raises ArgumentError; all other trouble ends the exchange.
std::shared_ptr<Exchange> send(Request request);

// `answered` is called at the start of a frame once the exchange has ended; it may be empty.
void send(Request request, std::function<void(const Exchange&)> answered);

// Whether any exchange is still running.
bool busy();

// Aborts what runs and ends the thread; a later send() begins anew. Part of the program's end.
void close();

}  // namespace Runtime::Http
