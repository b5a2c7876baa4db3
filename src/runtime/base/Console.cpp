/*
 * Sends each log entry to the file, standard error, the kept list and the hook. The public
 * functions build an Entry and pass it to add, which formats it, writes it under the lock and then
 * calls the hook without the lock. One State, guarded by its mutex, is shared by all threads.
 */
#include "runtime/base/Console.h"

#include <cstdio>
#include <memory>
#include <mutex>
#include <utility>

#include "runtime/base/Error.h"

namespace Runtime::Console {

namespace {

struct State {
    std::mutex lock;
    std::shared_ptr<const Hook> hook;
    std::vector<Entry> kept;
    bool keeping = false;
    std::FILE* file = nullptr;
    Kind alsoTold = Kind::Info;  // on standard error, beside the file
};

State& state() {
    static auto& only = *new State;  // threads may log until the very end
    return only;
}

std::string_view prefix(Kind kind) {
    switch (kind) {
        case Kind::Info:
            return "";
        case Kind::Warning:
            return "warning: ";
        case Kind::Error:
            return "error: ";
        case Kind::Exception:
            return "exception: ";
        case Kind::Assertion:
            return "assertion: ";
    }
    return "";
}

// The three outputs are served under one lock, so entries of different threads don't mix and keep
// the same order in each.
void add(const Entry& entry) {
    std::string line(prefix(entry.kind));
    line += entry.message + "\n";
    if (!entry.stack.empty()) line += entry.stack + "\n";

    std::shared_ptr<const Hook> hook;
    {
        const std::lock_guard guard(state().lock);
        if (std::FILE* file = state().file) {
            std::fwrite(line.data(), 1, line.size(), file);
            // Flushed per entry, so that the file is up to date even if the program crashes right
            // after.
            std::fflush(file);
        }
        // Relies on the order in which Kind is declared, from Info up to Assertion.
        if (!state().file || entry.kind >= state().alsoTold) std::fwrite(line.data(), 1, line.size(), stderr);
        // The error pointer is left out, because the exception may be gone by the time the list is
        // read.
        if (state().keeping) state().kept.push_back({entry.kind, entry.message, entry.stack});
        hook = state().hook;
    }

    // The hook runs outside the lock, so it may log or replace itself without a deadlock. The flag
    // is per thread and stops a logging hook from calling itself endlessly.
    thread_local bool inHook = false;
    if (!hook || inHook) return;
    inHook = true;
    try {
        (*hook)(entry);
    } catch (const std::exception& error) {
        // Comes back into add while inHook is set, so the failure is written but not handed to the
        // hook again.
        exception(error);
    }
    inHook = false;
}

}  // namespace

void info(std::string_view message) { add({Kind::Info, std::string(message), {}}); }
void warning(std::string_view message) { add({Kind::Warning, std::string(message), {}}); }
void error(std::string_view message) { add({Kind::Error, std::string(message), {}}); }
void exception(const std::exception& error) { add({Kind::Exception, errorMessage(error), errorStack(error), &error}); }
void assertion(std::string_view message) { add({Kind::Assertion, std::string(message), callStack(1)}); }

void writeTo(const std::filesystem::path& file, Kind alsoTold) {
    std::error_code failed;
    // A failure here is ignored, since fopen then fails too and everything goes to standard error.
    std::filesystem::create_directories(file.parent_path(), failed);
    std::FILE* opened = file.empty() ? nullptr : std::fopen(file.c_str(), "we");
    const std::lock_guard guard(state().lock);
    state().alsoTold = alsoTold;
    // Closed under the lock, when no thread can still be writing to it.
    if (std::FILE* last = std::exchange(state().file, opened)) std::fclose(last);
}

void onEntry(Hook hook) {
    auto held = hook ? std::make_shared<const Hook>(std::move(hook)) : nullptr;
    const std::lock_guard guard(state().lock);
    // The old hook ends up in `held`, which is destroyed after the guard has released the lock, so
    // its destructor may log. A thread already in add may still call it.
    state().hook.swap(held);
}

void keepEntries(bool keep) {
    const std::lock_guard guard(state().lock);
    state().keeping = keep;
}

std::vector<Entry> entries() {
    const std::lock_guard guard(state().lock);
    return state().kept;
}

void clearEntries() {
    const std::lock_guard guard(state().lock);
    state().kept.clear();
}

}  // namespace Runtime::Console
