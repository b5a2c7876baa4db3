/*
 * Declares the logging interface, the flags behind it and the factories that hand loggers out.
 * Callers hold an ILogger reference, and ConsoleLogger decides from its flags what is printed. The
 * factory base finds the implementation through one static pointer and asks it for a logger
 * through the virtual loggerFor, so another implementation can take the console's place without
 * changes to callers of LoggerFactory.
 */
#pragma once

#include <exception>
#include <string_view>
#include <typeinfo>

// The loggers of the protocol: they write to the console only.
namespace Quorvane::Logging {

class ILogger {
public:
    virtual ~ILogger() = default;

    virtual void trace(std::string_view message) = 0;
    virtual void debug(std::string_view message) = 0;
    virtual void info(std::string_view message) = 0;
    virtual void warn(std::string_view message) = 0;
    virtual void error(std::string_view message) = 0;
    virtual void error(std::string_view message, const std::exception& exception) = 0;

    // A caller can ask these before it builds a costly message, since the message is complete
    // before a logger can drop it.
    virtual bool isTraceEnabled() const = 0;
    virtual bool isDebugEnabled() const = 0;
    virtual bool isInfoEnabled() const = 0;
    virtual bool isWarnEnabled() const = 0;
    virtual bool isErrorEnabled() const = 0;
};

}  // namespace Quorvane::Logging

namespace Quorvane::Common {

class Logger : public Logging::ILogger {
public:
    bool traceEnabled = false;
    bool debugEnabled = false;
    bool infoEnabled = false;
};

}  // namespace Quorvane::Common

namespace Quorvane::Logging {

class ConsoleLogger : public Common::Logger {
public:
    ConsoleLogger() { infoEnabled = true; }

    void trace(std::string_view message) override;
    void debug(std::string_view message) override;
    void info(std::string_view message) override;
    void warn(std::string_view message) override;
    void error(std::string_view message) override;
    void error(std::string_view message, const std::exception& exception) override;

    bool isTraceEnabled() const override { return traceEnabled; }
    bool isDebugEnabled() const override { return debugEnabled; }
    bool isInfoEnabled() const override { return infoEnabled; }
    bool isWarnEnabled() const override { return true; }
    bool isErrorEnabled() const override { return errorEnabled; }

    // Covers both error overloads and starts on; withErrorDisabled clears it.
    bool errorEnabled = true;
};

// Hands out loggers by name or type, once an implementation is installed.
class LoggerFactory {
public:
    virtual ~LoggerFactory() = default;

    static ILogger& getLogger(std::string_view name);
    static ILogger& getLogger(const std::type_info& type);

protected:
    virtual ILogger& loggerFor(std::string_view name) = 0;

    // Inline makes this one pointer for the whole program. It owns nothing, so the factory it
    // points to must outlive every lookup.
    static inline LoggerFactory* impl = nullptr;
};

// Every name and type gets the same console logger.
class ConsoleLoggerFactoryImpl : public LoggerFactory {
public:
    // Installs the factory unless another one is there; that one gives null.
    static ConsoleLoggerFactoryImpl* createFactory();

    // Hides the base function of the same name: called through this class it installs the factory
    // first, called through LoggerFactory it does not.
    static ILogger& getLogger(std::string_view name);
    static ILogger& getLogger(const std::type_info& type);

    ConsoleLoggerFactoryImpl& withDebugEnabled();
    ConsoleLoggerFactoryImpl& withTraceEnabled();
    ConsoleLoggerFactoryImpl& withErrorDisabled();

protected:
    ILogger& loggerFor(std::string_view name) override;
};

}  // namespace Quorvane::Logging
