#pragma once

#include <exception>
#include <filesystem>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "runtime/base/Enum.h"
#include "runtime/base/Text.h"

// The console: standard error, the program's own file and, headless, a list that can be read. Any thread may log.
namespace Runtime::Console {

enum class Kind { Info, Warning, Error, Exception, Assertion };
constexpr auto enumRows(Kind) {
    return std::to_array<EnumRow<Kind>>({{Kind::Info, "Info"},
                                         {Kind::Warning, "Warning"},
                                         {Kind::Error, "Error"},
                                         {Kind::Exception, "Exception"},
                                         {Kind::Assertion, "Assertion"}});
}

struct Entry {
    Kind kind;
    std::string message;
    std::string stack;
    const std::exception* error = nullptr;  // what was thrown, for the hook alone
};

void info(std::string_view message);
void warning(std::string_view message);
void error(std::string_view message);
void exception(const std::exception& error);
void assertion(std::string_view message);

// With values the message is a pattern, as in format(); without any it is written as it is.
template <class... A>
requires(sizeof...(A) > 0) void info(std::string_view pattern, const A&... values) {
    info(Runtime::format(pattern, values...));
}
template <class... A>
requires(sizeof...(A) > 0) void warning(std::string_view pattern, const A&... values) {
    warning(Runtime::format(pattern, values...));
}
template <class... A>
requires(sizeof...(A) > 0) void error(std::string_view pattern, const A&... values) {
    error(Runtime::format(pattern, values...));
}

// From here on every entry goes to this file, which begins anew, and standard error keeps those of a kind and worse.
// Without a path, or if it can't be written, all of them go to standard error.
void writeTo(const std::filesystem::path& file, Kind alsoTold = Kind::Warning);

// Called for every entry on the thread that logged. What the hook itself logs is printed but not handed to it.
// There is one hook; an empty function removes it.
using Hook = std::function<void(const Entry&)>;
void onEntry(Hook hook);

// Kept entries, oldest first; only while keeping is on (headless runs and tests).
void keepEntries(bool keep);
std::vector<Entry> entries();
void clearEntries();

}  // namespace Runtime::Console
