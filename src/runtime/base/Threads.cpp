/*
 * Carries work across the border of the main thread in both directions. Calls for the main thread
 * gather in one locked list, which runPosted swaps out and runs. Other work queues up for a single
 * worker thread that sleeps until something arrives. Both sides hold their lock only to move calls
 * about, so a running piece may post or queue more.
 */
#include "runtime/base/Threads.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

#include "runtime/base/Guard.h"

namespace Runtime {

namespace {

using Call = std::function<void()>;

struct Posted {
    std::mutex lock;
    std::vector<Call> calls;
};

Posted& posted() {
    static auto& posted = *new Posted;  // work may end behind everything else
    return posted;
}

// One thread, started with the first piece of work. At the program's end it finishes what it was given.
class Worker {
public:
    ~Worker() {
        {
            // Set under the lock, so that run can't check its condition, miss the change and then
            // sleep through the notification.
            const std::lock_guard held(lock);
            ending = true;
        }
        changed.notify_one();
        if (thread.joinable()) thread.join();
    }

    void add(Call work) {
        {
            const std::lock_guard held(lock);
            waiting.push_back(std::move(work));
            // The new thread first waits for the lock held here, so it finds the work already
            // queued.
            if (!thread.joinable()) thread = std::thread([this] { run(); });
        }
        changed.notify_one();
    }

private:
    void run() {
        std::unique_lock held(lock);
        while (true) {
            changed.wait(held, [this] { return ending || !waiting.empty(); });
            // Ending alone doesn't stop the loop: with three pieces waiting, all three still run
            // before the destructor's join returns.
            if (waiting.empty()) return;
            const Call work = std::move(waiting.front());
            waiting.pop_front();
            held.unlock();
            guarded(work);
            held.lock();
        }
    }

    std::mutex lock;
    std::condition_variable changed;
    std::deque<Call> waiting;
    std::thread thread;
    bool ending = false;
};

}  // namespace

void post(Call call) {
    const std::lock_guard held(posted().lock);
    posted().calls.push_back(std::move(call));
}

void background(Call work) {
    static Worker worker;
    worker.add(std::move(work));
}

void runPosted() {
    // A call posted by one of these lands in the emptied shared list and waits for the next
    // runPosted.
    std::vector<Call> calls;
    {
        const std::lock_guard held(posted().lock);
        calls.swap(posted().calls);
    }
    for (const Call& call : calls) guarded(call);
}

void dropPosted() {
    std::vector<Call> calls;  // freed outside the lock: what they hold may post
    const std::lock_guard held(posted().lock);
    calls.swap(posted().calls);
}

}  // namespace Runtime
