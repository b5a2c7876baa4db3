#pragma once

#include <exception>
#include <initializer_list>
#include <string>
#include <string_view>

#include "runtime/base/Bytes.h"

namespace Quorvane::Utils {
class DebugManifold;
}

namespace Quorvane::Logging {

// The game's log file: today's entries, each with its time. Any thread may log; a call only appends to a buffer, which
// a piece of background work writes out. With `writeToConsole` the bare message goes to the console too.
class MobileLogger {
public:
    static void log(std::string_view message, bool writeToConsole = false);
    static void logWarning(std::string_view message, bool writeToConsole = false);
    static void logError(std::string_view message, bool writeToConsole = false);
    static void logError(std::string_view message, const std::exception& exception, bool writeToConsole = false);

    static void log(const Utils::DebugManifold& manifold);
    static void logManifold(std::string_view name, int frame, std::initializer_list<std::string> args = {});

    // Writes what is buffered now.
    static void flush();
    static Runtime::Bytes readAllLog();
    // Drops what is buffered.
    static void reset();

    // Writes what is left and forgets the file: the next entry belongs to another run of the program.
    static void close();
};

}  // namespace Quorvane::Logging
