#include "runtime/system/Http.h"

#include <curl/curl.h>

#include <algorithm>
#include <atomic>
#include <mutex>
#include <thread>

#include "runtime/base/Error.h"
#include "runtime/base/Text.h"
#include "runtime/base/Threads.h"

namespace Runtime::Http {

// The HTTP thread owns everything but `state` until that says that the exchange has ended.
struct Exchange::Job {
    Request request;
    Response response;
    std::string error;
    std::function<void()> ended;
    std::atomic<State> state = State::Running;

    bool connected = false;
    size_t sent = 0;  // of the request's body
    char problem[CURL_ERROR_SIZE] = "";
    std::unique_ptr<curl_slist, void (*)(curl_slist*)> headers{nullptr, curl_slist_free_all};
    std::unique_ptr<CURL, void (*)(CURL*)> handle{nullptr, curl_easy_cleanup};
};

namespace {

using Job = Exchange::Job;

constexpr size_t LARGEST = 64u << 20;
constexpr long CONNECT_MILLIS = 20'000, TOTAL_MILLIS = 60'000;

std::atomic<int> open = 0;

// False when the exchange had ended before.
bool end(Job& job, State state) {
    State running = State::Running;
    if (!job.state.compare_exchange_strong(running, state)) return false;
    --open;
    return true;
}

size_t takeBody(const char* data, size_t, size_t size, void* to) {
    Job& job = *static_cast<Job*>(to);
    Bytes& body = job.response.body;
    if (body.size() + size > LARGEST) {
        job.error = "The answer is larger than 64 MB.";
        return 0;  // ends the transfer
    }
    body.insert(body.end(), data, data + size);
    return size;
}

// Curl repeats a request by itself when a kept connection breaks without an answer, though the server may have done
// what it asks. A body that can be had only once prevents that.
size_t giveBody(char* to, size_t, size_t room, void* from) {
    Job& job = *static_cast<Job*>(from);
    const BytesView rest = BytesView(*job.request.body).subspan(job.sent);
    const size_t count = std::min(room, rest.size());
    std::copy_n(rest.begin(), count, to);
    job.sent += count;
    return count;
}

// Curl's own times don't tell: newer versions set them for a connection that was never made, too.
int noteConnected(void* job, char*, char*, int, int) {
    static_cast<Job*>(job)->connected = true;
    return CURL_PREREQFUNC_OK;
}

// "https:///folder/": curl would take the folder for the host and send it everything.
bool lacksHost(const std::string& address) {
    const size_t scheme = address.find("://");
    return scheme != address.npos && address.compare(scheme, 4, ":///") == 0;
}

void prepare(Job& job) {
    job.handle.reset(curl_easy_init());
    CURL* handle = job.handle.get();
    const Request& request = job.request;
    curl_easy_setopt(handle, CURLOPT_PRIVATE, &job);
    curl_easy_setopt(handle, CURLOPT_URL, lacksHost(request.address) ? "" : request.address.c_str());
    curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(handle, CURLOPT_CONNECTTIMEOUT_MS,
                     request.connectMillis > 0 ? request.connectMillis : CONNECT_MILLIS);
    curl_easy_setopt(handle, CURLOPT_TIMEOUT_MS, request.totalMillis > 0 ? request.totalMillis : TOTAL_MILLIS);
    curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(handle, CURLOPT_QUICK_EXIT, 1L);  // never waits for a name look-up
    curl_easy_setopt(handle, CURLOPT_ERRORBUFFER, job.problem);
    curl_easy_setopt(handle, CURLOPT_PREREQFUNCTION, noteConnected);
    curl_easy_setopt(handle, CURLOPT_PREREQDATA, &job);
    curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, takeBody);
    curl_easy_setopt(handle, CURLOPT_WRITEDATA, &job);

    curl_slist* lines = nullptr;
    if (request.body) {
        curl_easy_setopt(handle, CURLOPT_UPLOAD, 1L);
        curl_easy_setopt(handle, CURLOPT_INFILESIZE_LARGE, static_cast<curl_off_t>(request.body->size()));
        curl_easy_setopt(handle, CURLOPT_READFUNCTION, giveBody);
        curl_easy_setopt(handle, CURLOPT_READDATA, &job);
        lines = curl_slist_append(lines, "Expect:");  // a name alone keeps curl from adding the header itself
    }
    for (const auto& [name, value] : request.headers)
        lines = curl_slist_append(lines, (value.empty() ? name + ";" : name + ": " + value).c_str());
    job.headers.reset(lines);
    curl_easy_setopt(handle, CURLOPT_HTTPHEADER, lines);
}

void readHead(Job& job) {
    long status = 0;
    curl_easy_getinfo(job.handle.get(), CURLINFO_RESPONSE_CODE, &status);
    job.response.status = static_cast<int>(status);
    for (curl_header* header = nullptr; (header = curl_easy_nextheader(job.handle.get(), CURLH_HEADER, -1, header));)
        if (const std::string name = toLower(header->name); !job.response.headers.contains(name))
            job.response.headers.set(name, header->value);
}

State outcome(Job& job, CURLcode code) {
    if (code == CURLE_OK) {
        readHead(job);
        return State::Finished;
    }
    if (job.error.empty()) job.error = job.problem[0] ? job.problem : curl_easy_strerror(code);
    if (code != CURLE_OPERATION_TIMEDOUT) return State::Failed;
    return job.connected ? State::TimedOut : State::ConnectTimedOut;
}

// The thread on which all exchanges run.
class Transport {
public:
    Transport() : multi(curl_multi_init()), thread([this] { run(); }) {}

    ~Transport() {
        stopping = true;
        wake();
        thread.join();
        running.insert(running.end(), incoming.begin(), incoming.end());
        for (const auto& job : running) {
            end(*job, State::Aborted);
            forget(*job);
            job->ended = nullptr;
        }
        curl_multi_cleanup(multi);
    }

    void add(std::shared_ptr<Job> job) {
        {
            const std::lock_guard guard(lock);
            incoming.push_back(std::move(job));
        }
        wake();
    }
    void wake() { curl_multi_wakeup(multi); }

private:
    void run() {
        while (!stopping) {
            begin();
            std::erase_if(running, [this](const auto& job) {
                if (job->state == State::Running) return false;
                forget(*job);
                return true;
            });
            int left = 0;
            curl_multi_perform(multi, &left);
            while (const CURLMsg* message = curl_multi_info_read(multi, &left))
                if (message->msg == CURLMSG_DONE) finish(message->easy_handle, message->data.result);
            curl_multi_poll(multi, nullptr, 0, 1000, nullptr);
        }
    }

    void begin() {
        std::vector<std::shared_ptr<Job>> fresh;
        {
            const std::lock_guard guard(lock);
            fresh.swap(incoming);
        }
        for (auto& job : fresh) {
            prepare(*job);
            curl_multi_add_handle(multi, job->handle.get());
            running.push_back(std::move(job));
        }
    }

    void finish(CURL* handle, CURLcode code) {
        const auto found =
            std::find_if(running.begin(), running.end(), [&](const auto& job) { return job->handle.get() == handle; });
        const std::shared_ptr<Job> job = *found;
        running.erase(found);
        const State state = outcome(*job, code);
        forget(*job);
        auto ended = std::move(job->ended);
        if (end(*job, state) && ended) post(std::move(ended));
    }

    void forget(Job& job) {
        if (job.handle) curl_multi_remove_handle(multi, job.handle.get());
        job.handle.reset();
    }

    CURLM* multi;
    std::atomic<bool> stopping = false;
    std::mutex lock;
    std::vector<std::shared_ptr<Job>> incoming;
    std::vector<std::shared_ptr<Job>> running;  // the thread's own
    std::thread thread;
};

std::unique_ptr<Transport>& transport() {
    static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);  // first, so that it outlives the thread
    if (ready != CURLE_OK) throw NotSupportedError("The system's HTTP library can't be used.");
    static std::unique_ptr<Transport> only;
    return only;
}

std::shared_ptr<Job> makeJob(Request request) {
    const auto oneLine = [](const std::string& text) {
        return text.find_first_of(std::string_view("\r\n\0", 3)) == std::string::npos;
    };
    for (const auto& [name, value] : request.headers)
        if (name.empty() || !oneLine(name) || !oneLine(value) || name.find(':') != std::string::npos)
            throw ArgumentError("An HTTP header needs a name without a colon and a value of one line.", "headers",
                                name);
    auto job = std::make_shared<Job>();
    job->request = std::move(request);
    return job;
}

void run(std::shared_ptr<Job> job) {
    if (!transport()) transport() = std::make_unique<Transport>();
    ++open;
    transport()->add(std::move(job));
}

}  // namespace

std::string Response::text() const { return validUtf8(asText(body)); }

Exchange::Exchange(std::shared_ptr<Job> job) : job(std::move(job)) {}
Exchange::~Exchange() { release(); }

State Exchange::state() const { return job->state; }
const Response* Exchange::response() const {
    return state() == State::Finished && !released ? &job->response : nullptr;
}
std::string Exchange::error() const { return state() == State::Running || state() == State::Aborted ? "" : job->error; }

void Exchange::release() {
    if (end(*job, State::Aborted)) {
        if (transport()) transport()->wake();
    } else if (state() == State::Finished && !std::exchange(released, true)) {
        job->response = {};
    }
}

std::shared_ptr<Exchange> send(Request request) {
    auto job = makeJob(std::move(request));
    auto exchange = std::make_shared<Exchange>(job);
    run(std::move(job));
    return exchange;
}

void send(Request request, std::function<void(const Exchange&)> answered) {
    auto job = makeJob(std::move(request));
    job->ended = [exchange = std::make_shared<Exchange>(job), answered = std::move(answered)] {
        if (answered) answered(*exchange);
    };
    run(std::move(job));
}

bool busy() { return open > 0; }
void close() { transport().reset(); }

}  // namespace Runtime::Http
