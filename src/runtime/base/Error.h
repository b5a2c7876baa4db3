#pragma once

#include <exception>
#include <memory>
#include <string>
#include <string_view>

namespace Runtime {

// What everything in this program throws. It knows where it was thrown and what caused it.
class Error : public std::exception {
public:
    explicit Error(std::string message);
    Error(std::string message, std::exception_ptr cause);

    const char* what() const noexcept override;
    const std::string& message() const;
    const std::exception_ptr& cause() const;
    bool claim() const;  // see claimReport

private:
    struct Content;
    std::shared_ptr<const Content> content;
};

struct ArgumentError : Error {
    explicit ArgumentError(std::string message) : Error(std::move(message)) {}
    ArgumentError(std::string message, std::exception_ptr cause) : Error(std::move(message), std::move(cause)) {}
    // "text, parameter name, offending value", in the form that argument errors print.
    ArgumentError(std::string_view message, std::string_view parameter, std::string_view value = {});
};
struct IndexRangeError : Error {
    using Error::Error;
};
struct InvalidCastError : Error {
    using Error::Error;
};
struct NullReferenceError : Error {
    using Error::Error;
};
struct FormatError : Error {
    using Error::Error;
};
struct KeyNotFoundError : Error {
    using Error::Error;
};
struct NotSupportedError : Error {
    using Error::Error;
};
struct NotImplementedError : Error {
    using Error::Error;
};
struct InvalidOperationError : Error {
    using Error::Error;
};
struct EndOfStreamError : Error {
    using Error::Error;
};
struct AssertionError : Error {
    using Error::Error;
};
struct FileError : Error {
    using Error::Error;
};

// These work for every exception, also for those of the standard library.
std::string errorType(const std::exception& error);     // "Runtime.ArgumentError"
std::string errorMessage(const std::exception& error);  // type, message, causes
std::string errorStack(const std::exception& error);    // one line a frame: "Function () (at src/path/File.cpp:123)"
std::string errorText(const std::exception& error);     // all of it

// The first call for an error gives true, later ones false: one failure is reported once.
bool claimReport(const std::exception& error);

// Reads what the texts of stacks need, which takes some tenths of a second: best done aside, before there is one.
void loadSymbols();

// The place that calls, in the form of errorStack, without `skip` innermost frames.
std::string callStack(int skip = 0);

}  // namespace Runtime
