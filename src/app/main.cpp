#include <cstdio>
#include <exception>

#include "runtime/base/Console.h"
#include "runtime/system/App.h"
#include "runtime/system/Device.h"

int main(int count, char** arguments) {
    using namespace Runtime;
    try {
        App app(Options::parse({arguments + 1, arguments + count}));
        // Whoever plays in a window hears of errors alone; a headless run has readers of all.
        const auto told = Options::current().headless ? Console::Kind::Warning : Console::Kind::Error;
        Console::writeTo(Device::dataFolder() / "logs" / "Console.log", told);
        return app.run();
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
