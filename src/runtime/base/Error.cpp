/*
 * Notes where exceptions are thrown by standing in for the C++ runtime's __cxa_throw: a throw
 * first has its return addresses stored in a ring of 128 entries, shared by the threads under a
 * lock, and then goes on to the real function. Error itself carries message, cause and a reported
 * flag in a block that its copies share. The functions that make text find an exception in the
 * ring by the address of its object. Addresses become lines only then, and only with
 * KORVATH_BACKTRACE; otherwise stacks are empty.
 */
#include "runtime/base/Error.h"

#include <cxxabi.h>
#include <dlfcn.h>
#include <unwind.h>

#include <array>
#include <atomic>
#include <cstdlib>
#include <mutex>
#include <utility>

#include "runtime/base/TypeName.h"
#ifdef KORVATH_BACKTRACE
#include <backtrace.h>
#endif

namespace Runtime {

namespace {

struct Frames {
    const void* from = nullptr;  // the return address at which they begin, so that inlining doesn't matter
    std::array<uintptr_t, 32> places;
    size_t count = 0;
};

// _Unwind_Backtrace calls this frame by frame, innermost first. Frames are passed over until one
// returns to `from`; from then on count is above 0 and the rest is kept. If none matches, the
// result is empty.
_Unwind_Reason_Code addFrame(_Unwind_Context* context, void* data) {
    auto& frames = *static_cast<Frames*>(data);
    const uintptr_t returnsTo = _Unwind_GetIP(context);
    if (frames.count == 0 && returnsTo != reinterpret_cast<uintptr_t>(frames.from)) return _URC_NO_REASON;
    // A return address lies behind the call and may already belong to the next statement; one byte
    // back is still within the call.
    frames.places[frames.count++] = returnsTo - 1;  // the call's own line
    return frames.count < frames.places.size() ? _URC_NO_REASON : _URC_END_OF_STACK;
}

Frames framesFrom(const void* returnAddress) {
    Frames frames{returnAddress, {}, 0};
    _Unwind_Backtrace(addFrame, &frames);
    return frames;
}

struct Thrown {
    const void* object = nullptr;
    Frames frames;
    bool reported = false;
};

// The last exceptions thrown, on any thread. Places become text only when somebody asks.
class ThrownList {
public:
    // A new entry overwrites the oldest once 128 are there, and it starts unreported, even if its
    // object has the address of an earlier one.
    void add(const void* object, const Frames& frames) {
        const std::lock_guard guard(lock);
        items[next++ % items.size()] = {object, frames};
    }

    // `use` gets null when no entry fits. It runs under the lock and must not throw, because
    // __cxa_throw would ask for the same lock through add().
    template <class Use>
    auto use(const std::exception& error, Use&& use) {
        // The std::exception part may sit at an offset in the thrown object; this cast gives the
        // start of the whole object, which is what __cxa_throw was given.
        const void* object = dynamic_cast<const void*>(&error);
        const std::lock_guard guard(lock);
        // Newest first, since a later exception may reuse the address of a freed one. With next =
        // 3 the slots are 2, 1, 0, then 127: 3 - 4 wraps around, which does no harm as 128 is a
        // power of two.
        for (size_t back = 1; back <= items.size(); ++back)
            if (Thrown& item = items[(next - back) % items.size()]; item.object == object) return use(&item);
        return use(static_cast<Thrown*>(nullptr));
    }

private:
    std::mutex lock;
    std::array<Thrown, 128> items;
    size_t next = 0;
};

ThrownList& thrownList() {
    static auto& list = *new ThrownList;  // errors may be thrown until the very end
    return list;
}

#ifdef KORVATH_BACKTRACE
// Goes back from the end to the bracket that opens the argument list: "ns::f(void (*)(int)) const"
// gives "ns::f". A name without brackets comes back whole.
std::string withoutArguments(std::string_view function) {
    int depth = 0;
    for (size_t i = function.size(); i-- > 0;) {
        if (function[i] == ')') ++depth;
        if (function[i] == '(' && --depth == 0) return std::string(function.substr(0, i));
    }
    return std::string(function);
}

std::string readable(const char* symbol) {
    int status = 0;
    // The demangled name comes from malloc, hence std::free. A symbol that can't be demangled is
    // used as it is.
    const std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(symbol, nullptr, nullptr, &status),
                                                      std::free);
    return withoutArguments(status == 0 ? name.get() : symbol);
}

void ignore(void*, const char*, int) {}

backtrace_state* symbols() {
    // The 1 lets several threads use the state, which is made once and kept.
    static backtrace_state* state = backtrace_create_state(nullptr, 1, ignore, nullptr);
    return state;
}

// Some compilers write places without names; the linker knows those.
std::string functionAt(uintptr_t place, const char* written) {
    if (written) return readable(written);
    std::string name;
    // Without captures the lambda converts to the plain function pointer that the library takes,
    // so the string travels through the data pointer.
    const auto take = [](void* found, uintptr_t, const char* symbol, uintptr_t, uintptr_t) {
        if (symbol) *static_cast<std::string*>(found) = readable(symbol);
    };
    backtrace_syminfo(symbols(), place, take, ignore, &name);
    return name;
}

// Only the program's own sources are of use to a reader.
int addLine(void* text, uintptr_t place, const char* file, int line, const char* function) {
    if (!file) return 0;
    // Cuts the path at the last root that begins a path part: "/work/src/runtime/base/Json.cpp"
    // gives "src/runtime/base/Json.cpp".
    const std::string_view path = file;
    for (const std::string_view root : {"src/", "tests/", "bench/"})
        if (const size_t at = path.rfind(root); at != std::string_view::npos && (at == 0 || path[at - 1] == '/')) {
            std::string& lines = *static_cast<std::string*>(text);
            lines += (lines.empty() ? "" : "\n") + functionAt(place, function) + " () (at " +
                     std::string(path.substr(at)) + ":" + std::to_string(line) + ")";
            break;
        }
    // 0 asks libbacktrace to go on, so that calls inlined at this place get their lines too.
    return 0;
}

std::string linesOf(const Frames& frames, size_t skip) {
    static std::mutex reading;  // or two threads would load the symbols at once
    const std::lock_guard guard(reading);
    std::string lines;
    for (size_t i = skip; i < frames.count; ++i) backtrace_pcinfo(symbols(), frames.places[i], addLine, ignore, &lines);
    return lines;
}
#else
std::string linesOf(const Frames&, size_t) { return {}; }
#endif

}  // namespace

// Copies of an Error share this, so a claim made through one copy counts for the others.
struct Error::Content {
    std::string message;
    std::exception_ptr cause;
    mutable std::atomic<bool> reported = false;
};

Error::Error(std::string message) : Error(std::move(message), nullptr) {}
Error::Error(std::string message, std::exception_ptr cause)
    : content(std::make_shared<Content>(std::move(message), std::move(cause))) {}

const char* Error::what() const noexcept { return content->message.c_str(); }
const std::string& Error::message() const { return content->message; }
const std::exception_ptr& Error::cause() const { return content->cause; }
// The atomic exchange gives true to just one caller, even when threads claim at the same moment.
bool Error::claim() const { return !content->reported.exchange(true); }

// The message stays as it was written; full texts name the argument behind it.
struct Argument : Error {
    using Error::Error;
};

// The parameter becomes a cause of its own: "count" and "7" give a cause with the message "count =
// 7", and an empty value gives just "count".
ArgumentError::ArgumentError(std::string_view message, std::string_view parameter, std::string_view value)
    : Error(std::string(message), std::make_exception_ptr(Argument(
                                      std::string(parameter) + (value.empty() ? "" : " = " + std::string(value))))) {}

std::string errorType(const std::exception& error) { return typeNameOf(error); }

std::string errorStack(const std::exception& error) {
    // The frames are copied out under the lock and become text after it is free, so that slow
    // symbol work doesn't hold up threads that throw.
    const Frames frames =
        thrownList().use(error, [](const Thrown* thrown) { return thrown ? thrown->frames : Frames{}; });
    return linesOf(frames, 0);
}

std::string errorMessage(const std::exception& error) {
    std::string text = errorType(error) + ": " + error.what();
    const auto* own = dynamic_cast<const Error*>(&error);
    for (std::exception_ptr cause = own ? own->cause() : nullptr; cause;) {
        try {
            // An exception_ptr can only be looked into by rethrowing it. Emptying `cause` first
            // ends the loop unless a handler sets the next one.
            std::rethrow_exception(std::exchange(cause, nullptr));
        } catch (const std::exception& inner) {
            text += "\n caused by " + errorType(inner) + ": " + inner.what();
            if (const auto* next = dynamic_cast<const Error*>(&inner)) cause = next->cause();
        } catch (...) {
            text += "\n caused by something that is no exception";
        }
    }
    return text;
}

std::string errorText(const std::exception& error) {
    const std::string stack = errorStack(error);
    return errorMessage(error) + (stack.empty() ? "" : "\n" + stack);
}

// An Error has its own flag; other exceptions use the one in their ring entry, and without an
// entry they count as unreported.
bool claimReport(const std::exception& error) {
    if (const auto* own = dynamic_cast<const Error*>(&error)) return own->claim();
    return thrownList().use(error, [](Thrown* thrown) { return !thrown || !std::exchange(thrown->reported, true); });
}

// The text is dropped; making it is what gets the symbols read.
void loadSymbols() { callStack(); }

[[gnu::noinline]] std::string callStack(int skip) {  // or it would take its caller for itself
    return linesOf(framesFrom(__builtin_return_address(0)), static_cast<size_t>(skip));
}

}  // namespace Runtime

// Every throw passes here first, so that also errors of the standard library know their place.
extern "C" void __cxxabiv1::__cxa_throw(void* thrown, std::type_info* type, void (*destroy)(void*)) {
    using Throw = void (*)(void*, std::type_info*, void (*)(void*));
    // RTLD_NEXT finds the definition that comes after this one in search order, where the plain
    // name would lead back here.
    static const auto original = reinterpret_cast<Throw>(dlsym(RTLD_NEXT, "__cxa_throw"));
    Runtime::thrownList().add(thrown, Runtime::framesFrom(__builtin_return_address(0)));
    original(thrown, type, destroy);
    std::abort();
}
