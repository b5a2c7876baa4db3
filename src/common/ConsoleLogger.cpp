/*
 * Prints log messages to the console, each level behind its own flag except warnings, which always
 * go out. One shared ConsoleLogger serves every name and type, so a flag changed through the
 * factory changes the output for all its users. Lookups go through the static impl pointer: those
 * of LoggerFactory throw while it is null, whereas those of ConsoleLoggerFactoryImpl install the
 * console factory first.
 */
#include "common/ConsoleLogger.h"

#include <string>

#include "runtime/base/Console.h"
#include "runtime/base/Error.h"
#include "runtime/base/TypeName.h"

namespace Quorvane::Logging {

namespace Console = Runtime::Console;

void ConsoleLogger::trace(std::string_view message) {
    if (traceEnabled) Console::info("TRACE " + std::string(message));
}

void ConsoleLogger::debug(std::string_view message) {
    if (debugEnabled) Console::info("DEBUG " + std::string(message));
}

void ConsoleLogger::info(std::string_view message) {
    if (infoEnabled) Console::info(message);
}

void ConsoleLogger::warn(std::string_view message) { Console::warning(message); }

void ConsoleLogger::error(std::string_view message) {
    if (errorEnabled) Console::error(message);
}

void ConsoleLogger::error(std::string_view message, const std::exception& exception) {
    // One test covers both calls, so the message and its exception appear together or not at all.
    if (!errorEnabled) return;
    Console::error(message);
    Console::exception(exception);
}

ILogger& LoggerFactory::getLogger(std::string_view name) {
    if (!impl) throw Runtime::InvalidOperationError("No logger factory is installed");
    return impl->loggerFor(name);
}

ILogger& LoggerFactory::getLogger(const std::type_info& type) { return getLogger(Runtime::typeName(type)); }

ConsoleLoggerFactoryImpl* ConsoleLoggerFactoryImpl::createFactory() {
    // A function static outlives the call, so impl can keep its address without owning it.
    static ConsoleLoggerFactoryImpl factory;
    if (!impl) impl = &factory;
    return dynamic_cast<ConsoleLoggerFactoryImpl*>(impl);
}

ILogger& ConsoleLoggerFactoryImpl::getLogger(std::string_view name) {
    createFactory();
    return LoggerFactory::getLogger(name);
}

ILogger& ConsoleLoggerFactoryImpl::getLogger(const std::type_info& type) {
    createFactory();
    return LoggerFactory::getLogger(type);
}

namespace {

// Built on first use, so flags can be set before a logger has been asked for.
ConsoleLogger& sharedLogger() {
    static ConsoleLogger logger;
    return logger;
}

}  // namespace

ConsoleLoggerFactoryImpl& ConsoleLoggerFactoryImpl::withDebugEnabled() {
    sharedLogger().debugEnabled = true;
    return *this;
}

ConsoleLoggerFactoryImpl& ConsoleLoggerFactoryImpl::withTraceEnabled() {
    sharedLogger().traceEnabled = true;
    // Trace implies debug, so both flags end up on.
    return withDebugEnabled();
}

ConsoleLoggerFactoryImpl& ConsoleLoggerFactoryImpl::withErrorDisabled() {
    sharedLogger().errorEnabled = false;
    return *this;
}

ILogger& ConsoleLoggerFactoryImpl::loggerFor(std::string_view) { return sharedLogger(); }

}  // namespace Quorvane::Logging
