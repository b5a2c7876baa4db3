#include <cstdio>
#include <exception>

#include "runtime/system/App.h"

int main(int count, char** arguments) {
    using namespace Runtime;
    try {
        const Options options = Options::parse({arguments + 1, arguments + count});
        if (options.help) {
            std::fputs(Options::helpText(), stdout);
            return 0;
        }
        return App(options).run();
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
