#pragma once

#include <exception>
#include <functional>
#include <string>
#include <string_view>

#include "runtime/base/Console.h"
#include "runtime/base/TypeName.h"

namespace Korvath::Utils {

// What the developers get to read about a failure.
struct BugReportText {
    std::string subject;
    std::string body;
};

// Turns failures into bug reports. Any thread may report; the report goes out on the main thread, as soon as there is
// somebody to send it. After two reports, exceptions are no longer reported or written down for the rest of the run.
class DebugUtils {
public:
    static constexpr const char* LOG = "log";
    static constexpr const char* FEEDBACK = "feedback";
    static constexpr int MaxSubsequentErrReportCount = 2;

    // Every exception and failed assertion on the console becomes a report from here on, unless in debug mode.
    static void Initialize(bool debugMode);

    // Who sends the reports. What was reported before waits for it.
    static void sendWith(std::function<void(const BugReportText&)> sender);

    static bool ShouldReportMessage(Runtime::Console::Kind kind);

    static void reportBug(const std::exception& error, bool logToMobileLogger);
    // Always sent; counts toward the limit when it may happen often.
    static void reportBug(std::string_view subject, std::string_view message, bool mayHappenFrequently);

    static void HandleAssertionFailed(const std::string& stack, const std::string& message);

    static std::string BuildSubject(std::string_view prefix, std::string_view stackTrace);
    static std::string BuildErrMessage(std::string_view prefix, std::string_view message, std::string_view stackTrace);

    // "HeroMaker.CreatePlayerAgent", for messages.
    template <class T>
    static std::string MethodName(const T& object, std::string_view method) {
        return Runtime::simpleTypeName(typeid(object)) + "." + std::string(method);
    }

    // Begins to measure with the game's own topics, from that frame on.
    static void StartProfiler(int startFrame);

    static void reset();
};

}  // namespace Korvath::Utils
