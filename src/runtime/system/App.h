#pragma once

#include <memory>

#include "runtime/base/Options.h"
#include "runtime/base/Signal.h"

namespace Runtime {

// The running program: loads the boot scene and plays frames, in a window or headless. It can be made again in the
// same process; one at a time. What keeps it from starting raises an Error whose message is for the player.
class App {
public:
    explicit App(Options options);
    ~App();

    int run();                // until quit(); gives the exit code
    void frame(float delta);  // one frame, for whoever steps the program by hand
    // The next frame, so long after the last one. After a standstill the game goes on where it was, but it's later.
    void frameAfter(double seconds);
    bool quitting() const;

private:
    void start();
    void end();

    struct Inside;
    std::unique_ptr<Inside> inside;
};

namespace Application {

void quit(int exitCode = 0);  // ends after this frame
Signal<>& onEnd();            // before scenes and services go: flush logs, clear static state
bool developmentBuild();
constexpr bool inEditor() { return false; }
inline void setRunInBackground(bool) {}  // every program on this system does

// A setting of this build or machine: from the environment, or from a line "NAME=value" in ~/.config/korvath/settings,
// which each game reads once. Empty when absent, never logged.
std::string setting(std::string_view name);

}  // namespace Application
}  // namespace Runtime
