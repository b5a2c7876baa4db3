#include <cstdio>
#include <exception>

#include "runtime/base/Console.h"
#include "runtime/system/App.h"
#include "runtime/system/Device.h"

int main(int count, char** arguments) {
    using namespace Runtime;
    try {
        App app(Options::parse({arguments + 1, arguments + count}));
        Console::writeTo(Device::dataFolder() / "logs" / "Console.log");
        return app.run();
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
