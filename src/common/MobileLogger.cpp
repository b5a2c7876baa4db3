/*
 * Collects log entries in a shared buffer and moves them to one file. A call to log opens the file
 * if needed, appends under outputLock and starts a background flushAll unless one is already
 * pending. Flushing takes flushLock, empties the buffer in one step and writes the text, so
 * callers that log never wait for the disk write itself. The path and the time of the last write
 * are used under flushLock, and close resets them so that the next entry opens the file again.
 */
#include "common/MobileLogger.h"

#include <atomic>
#include <filesystem>
#include <mutex>
#include <optional>
#include <utility>

#include "common/DateTimeUtils.h"
#include "common/DebugManifold.h"
#include "runtime/base/Console.h"
#include "runtime/base/Error.h"
#include "runtime/base/Files.h"
#include "runtime/base/Text.h"
#include "runtime/base/Threads.h"
#include "runtime/base/Time.h"
#include "runtime/system/Device.h"

namespace Quorvane::Logging {

namespace {

namespace Console = Runtime::Console;
namespace Files = Runtime::Files;

constexpr const char* fileName = "Korvath";
constexpr const char* folderName = "logs";

// Whoever needs both locks takes that of the file first. Nobody writes the file while holding that of the output.
struct State {
    std::mutex outputLock;
    std::string output;
    // Set by the log call that starts the background work, cleared by nothingLeft once the buffer
    // is empty.
    bool flushQueued = false;

    std::mutex flushLock;
    std::atomic<bool> opened = false;
    std::filesystem::path logFilePath;  // empty when there is no folder to write to
    // Time of the last write in this run; its date decides whether the file is continued or begun
    // anew.
    std::optional<Runtime::Date> written;
};

State& state() {
    static auto& only = *new State;  // threads may log until the very end
    return only;
}

void open() {
    // The quick check spares later calls the lock. Of several threads that get past it, the
    // exchange lets just one do the work.
    if (state().opened) return;
    const std::lock_guard writing(state().flushLock);
    if (state().opened.exchange(true)) return;
    try {
        const auto folder = Runtime::Device::dataFolder() / folderName;
        const auto file = folder / (std::string(fileName) + ".log");
        Files::makeFolders(folder);
        Files::append(file, {});  // tells whether it can be written
        // Set only after the folder and the file have proved usable. After a failure the path
        // stays empty, and write drops its text.
        state().logFilePath = file;
        Console::warning("MobileLogger file >>> " + file.string());
    } catch (const std::exception&) {
        Console::warning("MobileLogger can't create directory >>> False");
    }
}

std::string takeOutput() {
    const std::lock_guard appending(state().outputLock);
    return std::exchange(state().output, {});
}

// The caller must hold flushLock. If the last write was at 23:59 and it is now 00:01, the dates
// differ and the new text replaces the whole file. Before the first write of a run, the file's own
// modification time stands in for the last write.
void write(std::string_view text) {
    const auto& file = state().logFilePath;
    if (file.empty()) return;
    const auto last = state().written ? state().written : Files::modified(file);
    const auto now = Runtime::Time::localNow();
    if (last && last->date() == now.date())
        Files::append(file, text);
    else
        Files::replace(file, text);
    state().written = now;
}

// What was logged while the file was written is written too, or an end or crash would lose it.
bool nothingLeft() {
    const std::lock_guard appending(state().outputLock);
    state().flushQueued = !state().output.empty();
    return !state().flushQueued;
}

void flushAll() {
    do {
        try {
            MobileLogger::flush();
        } catch (const std::exception&) {
            // A full disk costs these entries, not the game.
        }
    } while (!nothingLeft());
}

bool isBlank(std::string_view text) { return Runtime::trim(text).empty(); }

}  // namespace

void MobileLogger::log(std::string_view message, bool writeToConsole) {
    open();
    bool queued;
    {
        const std::lock_guard appending(state().outputLock);
        state().output += Runtime::Time::localNow().text("HH:mm:ss.fffzzz");
        state().output += "  ";
        state().output += message;
        state().output += '\n';
        // Must happen in the same locked block as the append, or nothingLeft could clear the flag
        // in between and leave the entry waiting for the next log call.
        queued = std::exchange(state().flushQueued, true);
    }
    if (!queued) Runtime::background(flushAll);
    if (writeToConsole) Console::info(message);
}

void MobileLogger::logWarning(std::string_view message, bool writeToConsole) {
    // Leaves out writeToConsole on purpose: the console gets the message once, below, as a warning
    // and without the prefix.
    log("WARNING: " + std::string(message));
    if (writeToConsole) Console::warning(message);
}

void MobileLogger::logError(std::string_view message, bool writeToConsole) {
    log("ERROR: " + std::string(message));
    if (writeToConsole) Console::error(message);
}

void MobileLogger::logError(std::string_view message, const std::exception& exception, bool writeToConsole) {
    log("ERROR: " + std::string(message) + (isBlank(message) ? "" : "\n") + Runtime::errorText(exception));
    if (!writeToConsole) return;
    if (!isBlank(message)) Console::error(message);
    Console::exception(exception);
}

void MobileLogger::log(const Utils::DebugManifold& manifold) { log(manifold.toCsvString()); }

// Fields are joined by semicolons: name "hit", frame 12 and arguments "a" and "b" give the time in
// milliseconds followed by ";hit;12;a;b".
void MobileLogger::logManifold(std::string_view name, int frame, std::initializer_list<std::string> args) {
    std::string entry = std::to_string(Common::DateTimeUtils::currentTimeMillis());
    entry += ";" + std::string(name) + ";" + std::to_string(frame);
    for (const auto& argument : args) entry += ";" + argument;
    log(entry);
}

void MobileLogger::flush() {
    // Taken before the buffer is emptied, so two flushes can't write their texts in the wrong
    // order.
    const std::lock_guard writing(state().flushLock);
    const std::string text = takeOutput();
    if (!text.empty()) write(text);
}

Runtime::Bytes MobileLogger::readAllLog() {
    open();
    // Has to come before the lock below, as flush takes the same mutex and a std::mutex can't be
    // locked twice by one thread.
    flush();
    const std::lock_guard writing(state().flushLock);
    const auto& file = state().logFilePath;
    return Files::exists(file) ? Files::readBytes(file) : Runtime::Bytes();
}

void MobileLogger::reset() { takeOutput(); }

void MobileLogger::close() {
    flushAll();
    const std::lock_guard writing(state().flushLock);
    state().opened = false;
    state().logFilePath.clear();
    state().written.reset();
}

}  // namespace Quorvane::Logging
