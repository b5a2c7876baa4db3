/*
 * Funnels failures from the console, from exceptions and from failed assertions into bug reports.
 * Such a failure must pass a check of kind and limit and then take a place in the counter; its
 * texts are built on the failing thread. They are posted to the main thread and wait in a list
 * until a sender is set. Counter and debug flag are atomic, while sender and list have no lock.
 */
#include "services/DebugUtils.h"

#include <atomic>
#include <utility>
#include <vector>

#include "common/MobileLogger.h"
#include "common/SelfProfiler.h"
#include "runtime/base/Error.h"
#include "runtime/base/Text.h"
#include "runtime/base/Threads.h"

namespace Korvath::Utils {

namespace {

namespace Console = Runtime::Console;
using Quorvane::Logging::MobileLogger;

std::atomic<bool> debugMode = false;
// Can pass the limit, since frequent plain reports add to it without asking; compare it with < or
// >=, not with ==.
std::atomic<int> reportedErrorsCount = 0;

// These belong to the main thread.
std::function<void(const BugReportText&)> sender;
std::vector<BugReportText> waiting;

// Two threads that fail at once don't both get the last place.
bool takePlace() {
    // A failed exchange loads the current count into `taken`, and the loop tests the limit again.
    // With the count at 1, two threads may both try to write 2: one succeeds, the other reads 2
    // and gets false.
    int taken = reportedErrorsCount;
    while (taken < DebugUtils::MaxSubsequentErrReportCount) {
        if (reportedErrorsCount.compare_exchange_weak(taken, taken + 1)) return true;
    }
    return false;
}

void deliver() {
    if (!sender) return;
    // The list is emptied before the first send, so a delivery started from within the sender
    // doesn't repeat these reports.
    for (const BugReportText& report : std::exchange(waiting, {})) sender(report);
}

void handOver(std::string subject, std::string message) {
    Runtime::post([report = BugReportText{std::move(subject), std::move(message)}] {
        waiting.push_back(report);
        deliver();
    });
}

void report(std::string_view prefix, std::string_view message, std::string_view stack, std::string_view shownStack) {
    if (!takePlace()) return;
    handOver(DebugUtils::BuildSubject(prefix, stack), DebugUtils::BuildErrMessage(prefix, message, shownStack));
}

void HandleLogThreaded(const Console::Entry& entry) {
    if (!DebugUtils::ShouldReportMessage(entry.kind)) return;
    std::string stack = entry.stack;
    // An error that reportBug has already claimed is only written to the log here. An entry
    // without an error object can't be claimed and counts as new.
    const bool reported = entry.error && !Runtime::claimReport(*entry.error);
    if (!debugMode && !reported) {
        if (Runtime::trim(stack).empty()) stack = Runtime::callStack();
        // The subject comes from the entry's own stack. Where that is empty it stays a bare
        // "EXCEPTION" or "ASSERT", and the stack taken here appears only in the body.
        report(entry.kind == Console::Kind::Exception ? "EXCEPTION" : "ASSERT", entry.message, entry.stack, stack);
    }
    MobileLogger::logError(entry.message + "\n" + stack);
}

std::string_view firstLine(std::string_view text) { return text.substr(0, text.find_first_of("\r\n")); }

std::string_view fileName(std::string_view path) {
    const size_t slash = path.find_last_of("/\\");
    return slash == std::string_view::npos ? path : path.substr(slash + 1);
}

// "Type.Method (File.cpp:12)" of whoever made the failing check, which is the second line of the stack.
std::string assertingPlace(std::string_view stack) {
    const auto lines = Runtime::split(stack, '\n');
    const std::string_view line = lines[lines.size() > 1 ? 1 : 0];
    // "Hero::Hit (/src/Hero.cpp:12)" becomes "Hero.Hit" here; the part after the last slash,
    // "Hero.cpp:12)", brings the closing bracket along.
    const std::string method = Runtime::replaceAll(line.substr(0, line.find(" (")), "::", ".");
    return method + " (" + std::string(fileName(line));
}

}  // namespace

void DebugUtils::Initialize(bool debug) {
    debugMode = debug;
    Console::onEntry(HandleLogThreaded);
}

void DebugUtils::sendWith(std::function<void(const BugReportText&)> newSender) {
    sender = std::move(newSender);
    deliver();
}

bool DebugUtils::ShouldReportMessage(Console::Kind kind) {
    if (reportedErrorsCount >= MaxSubsequentErrReportCount) return false;
    return kind == Console::Kind::Exception || kind == Console::Kind::Assertion;
}

void DebugUtils::reportBug(const std::exception& error, bool logToMobileLogger) {
    if (!ShouldReportMessage(Console::Kind::Exception)) return;
    if (!debugMode && Runtime::claimReport(error)) {
        const std::string stack = Runtime::errorStack(error);
        report("EXCEPTION", error.what(), stack, stack);
    }
    if (logToMobileLogger) MobileLogger::logError("", error);
}

void DebugUtils::reportBug(std::string_view subject, std::string_view message, bool mayHappenFrequently) {
    if (debugMode) return;
    // Counts without asking for a place: the text goes out even past the limit, but leaves fewer
    // places to exceptions and assertions.
    if (mayHappenFrequently) ++reportedErrorsCount;
    handOver(std::string(subject), std::string(message));
}

void DebugUtils::HandleAssertionFailed(const std::string& stack, const std::string& message) {
    if (!ShouldReportMessage(Console::Kind::Assertion)) return;
    if (!debugMode && takePlace()) {
        // Goes around report(), because this subject names the second line of the stack, while
        // BuildSubject reads the first.
        handOver("ASSERT at: " + assertingPlace(stack), BuildErrMessage("ASSERT", message, stack));
    }
    MobileLogger::logError("ASSERT FAILED: " + message + "\n" + stack);
}

std::string DebugUtils::BuildSubject(std::string_view prefix, std::string_view stackTrace) {
    std::string subject(prefix);
    if (stackTrace.empty()) return subject;
    std::string_view place = fileName(firstLine(stackTrace));
    // Cuts the closing bracket, so "Hero.cpp:12)" ends as "EXCEPTION at: Hero.cpp:12". An empty
    // view has nothing to cut, and remove_suffix would be undefined on it.
    if (!place.empty()) place.remove_suffix(1);
    return subject + " at: " + std::string(place);
}

std::string DebugUtils::BuildErrMessage(std::string_view prefix, std::string_view message,
                                        std::string_view stackTrace) {
    return Runtime::format("{2}: {0}\n\nStacktrace:\n{1}\n", message, stackTrace, prefix);
}

void DebugUtils::StartProfiler(int startFrame) {
    using Profiler = com::quorvane::common::utils::SelfProfiler;
    const Profiler::Slots frames{500, 750, 1000, 1500, 2000, 3000, 5000, 10000, 20000, 30000, 50000, 100000};
    Profiler::build({}, {}, startFrame, 10800, 32400);
    Profiler::addTopic(Profiler::TOTAL_NAME, {10000, 15000, 20000, 30000, 40000, 50000, 60000, 70000, 80000, 100000});
    Profiler::addTopic(Profiler::UPDATE_GAME, frames);
    Profiler::addTopic(Profiler::FRAME_NAME, frames);
    Profiler::addTopic(Profiler::PING_NAME, {10000, 20000, 30000, 50000, 70000, 100000, 110000, 120000, 130000, 140000,
                                             150000, 175000, 200000, 220000, 250000, 300000, 500000});
    Profiler::addTopic(Profiler::SYNC_NAME, {50, 100, 200, 500, 1000, 2000, 5000, 10000, 20000, 50000, 100000});
    Profiler::start();
}

void DebugUtils::reset() {
    Console::onEntry({});
    debugMode = false;
    reportedErrorsCount = 0;
    sender = {};
    waiting.clear();
}

}  // namespace Korvath::Utils
