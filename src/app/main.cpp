/*
 * Starts the application from the command line without the program's name and turns an escaping
 * standard exception into a message on stderr and exit code 1.
 */
#include <cstdio>
#include <exception>
#include <utility>

#include "runtime/system/App.h"

int main(int count, char** arguments) {
    try {
        auto options = Runtime::Options::parse({arguments + 1, arguments + count});
        // Set after parsing, so it replaces any console path found there.
        options.console = "logs/Console.log";
        return Runtime::App(std::move(options)).run();
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
