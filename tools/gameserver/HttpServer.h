#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "runtime/base/Bytes.h"
#include "runtime/base/Ordered.h"

namespace GameServer {

using Headers = Runtime::OrderedMap<std::string, std::string>;

struct HttpRequest {
    std::string method;
    std::string path;
    Headers headers;  // names in lower case
    Runtime::Bytes body;
};

struct HttpAnswer {
    int status = 200;
    Headers headers;
    Runtime::Bytes body;
    // For trials: how many bytes of it go out before the line is cut; below 0 all, and the line stays.
    int cutAfter = -1;
};

// Answers requests that come from this machine, each connection on a thread of its own. When there are many, the one
// that has been silent for longest gives way.
class HttpServer {
public:
    using Handler = std::function<HttpAnswer(const HttpRequest&)>;

    // Any free port when the wanted one is taken or 0.
    HttpServer(int wantedPort, Handler handler);

    int Port() const { return port; }
    [[noreturn]] void Run();

private:
    class Silence;

    void Accept(int connection);
    void Serve(int connection, std::unique_ptr<Silence> silence);

    Handler handler;
    std::mutex lock;
    std::vector<int> silent;  // connections whose next request hasn't come yet, the latest last
    int listener;
    int port;
};

}  // namespace GameServer
