/*
 * Starts, steps and ends the program. The constructor prepares folders, clocks, window and the
 * first scene; run() then plays frames by the machine's clock or lets a Probe drive them. end()
 * shuts down in a fixed order, after the frame in which quit() was called or at the latest in the
 * destructor. What the Application functions need is kept in program(), outside App, so it can be
 * reached before an App is made.
 */
#include "runtime/system/App.h"

#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <ctime>
#include <iostream>
#include <map>
#include <optional>

#include "runtime/base/Console.h"
#include "runtime/base/Error.h"
#include "runtime/base/Files.h"
#include "runtime/base/FolderLock.h"
#include "runtime/base/Random.h"
#include "runtime/base/Recording.h"
#include "runtime/base/Text.h"
#include "runtime/base/Threads.h"
#include "runtime/base/Time.h"
#include "runtime/scene/Resources.h"
#include "runtime/scene/Scene.h"
#include "runtime/scene/World.h"
#include "runtime/system/Device.h"
#include "runtime/system/Http.h"
#include "runtime/system/Preferences.h"
#include "runtime/system/Probe.h"
#include "runtime/system/Window.h"

namespace Runtime {

namespace {

// In seconds. Whatever goes beyond it is skipped rather than played.
constexpr double LONGEST_FRAME = 0.25;
constexpr double SHORTEST_SLEEP = 5;  // of the machine; no frame takes as long

// Also while the machine sleeps.
double machineSeconds() {
    timespec now{};
    clock_gettime(CLOCK_BOOTTIME, &now);
    return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) / 1e9;
}

using Settings = std::map<std::string, std::string, std::less<>>;

struct Program {
    bool running = false;
    bool quitting = false;
    int exitCode = 0;
    std::optional<Settings> settings;  // once they were asked for
    Signal<> ending;
};

// Made at its first use, so that others can subscribe to onEnd() while statics are still being set
// up.
Program& program() {
    static Program program;
    return program;
}

void requireFolders() {
    const auto assets = Resources::folder();
    if (!std::filesystem::is_directory(assets))
        throw FileError("The game's assets are missing: there is no folder " + assets.string() + ".");
    const auto data = Device::dataFolder();
    Files::makeFolders(data);
    // A folder that was there already may refuse writing, which would otherwise show only when
    // something is saved.
    if (access(data.c_str(), W_OK) != 0)
        throw FileError("The folder for the player's files can't be written to: " + data.string() + ".");
}

// Lines "NAME=value" in the user's own configuration folder.
Settings readSettings() {
    const auto file = Device::userFolder("XDG_CONFIG_HOME", ".config") / "korvath" / "settings";
    if (!Files::exists(file)) return {};
    Settings settings;
    const std::string text = Files::readText(file);
    for (const std::string_view line : split(text, '\n')) {
        const size_t equals = line.find('=');
        // The first '=' divides, so "A=b=c" gives A the value "b=c". Of lines with the same name
        // the first counts, as emplace() doesn't replace. Lines without '=' are passed over.
        if (equals != line.npos) settings.emplace(trim(line.substr(0, equals)), trim(line.substr(equals + 1)));
    }
    return settings;
}

}  // namespace

// Its members go in reverse order: the window closes before the lock is released.
struct App::Inside {
    std::optional<FolderLock> files;
    std::unique_ptr<Window> window;
    bool ended = false;
};

App::App(Options options) : inside(std::make_unique<Inside>()) {
    if (program().running) throw InvalidOperationError("The program runs already.");
    // All starts afresh except the listeners of onEnd(), who may have come before this App.
    program() = {.running = true, .ending = std::move(program().ending)};
    Options::current() = std::move(options);
    try {
        start();
    } catch (const std::exception& error) {
        // No destructor runs for an App whose constructor throws, so without this the next one
        // would be refused.
        program().running = false;
        if (!Options::current().headless) Window::showFailure(error.what());
        throw;
    }
}

void App::start() {
    const Options& options = Options::current();
    // Comes first, because the lock and the console's file need the data folder.
    requireFolders();
    if (options.scene == Options().scene) inside->files.emplace(Device::dataFolder());  // trials may run side by side
    // Whoever plays in a window hears of errors alone; a headless run has readers of all.
    if (!options.console.empty())
        Console::writeTo(Device::dataFolder() / options.console,
                         options.headless ? Console::Kind::Warning : Console::Kind::Error);
    Time::restart();
    if (options.seed) Random::seed(*options.seed);
    if (options.headless)
        Time::simulate(Time::utcMillis());
    else
        inside->window = std::make_unique<Window>(options.width, options.height);
    dropPosted();  // by an earlier program
    Recording::clear();
    Recording::keep(options.headless);
    Console::clearEntries();
    Console::keepEntries(options.headless);
    if (inside->window) {
        inside->window->drawSplash();
        inside->window->present();
        background(loadSymbols);  // or the first exception would stop the game for a while
    }
    if (!options.scene.empty()) Scene::load(options.scene);
}

App::~App() {
    // Does nothing if frame() has ended the program already. `running` stays true until it is
    // done, so no second App can begin meanwhile.
    end();
    program().running = false;
    Options::current() = {};
}

bool App::quitting() const { return program().quitting; }

void App::frame(float delta) {
    if (inside->ended) return;
    World::frame(delta);
    // Only here, so that the frame in which quit() was called is played to its end.
    if (program().quitting) end();
}

void App::frameAfter(double seconds) {
    const double played = std::min(seconds, LONGEST_FRAME);
    // After 3 s the clocks skip 2.75 s and the game plays 0.25 s. In an ordinary frame the skip is
    // 0.
    Time::skip(seconds - played);
    frame(static_cast<float>(played));
}

int App::run() {
    if (const Options& options = Options::current(); !options.screenshot.empty()) {
        Probe(*this).run(options.after);
        Window::photograph(options.screenshot);
        return program().exitCode;
    }
    if (Options::current().headless) {
        Probe(*this).serve(std::cin, std::cout);
        return program().exitCode;
    }
    double last = machineSeconds();
    while (!quitting()) {
        inside->window->pump();
        // `last` moves on once per round, so the time spent drawing and presenting counts for the
        // next frame.
        const double now = machineSeconds(), passed = now - std::exchange(last, now);
        if (passed > SHORTEST_SLEEP) Window::leave();  // it wakes before anybody has logged in
        frameAfter(passed);
        // After quitting, frame() has already cleared the world, and there is nothing left to
        // show.
        if (!quitting()) inside->window->present();
    }
    return program().exitCode;
}

void App::end() {
    // Marked before the rest is done, so that a second call, even one from a listener, returns at
    // once.
    if (std::exchange(inside->ended, true)) return;
    program().quitting = true;
    // Listeners still find the scenes and services, and preferences they change are saved
    // afterwards. They are then cleared, or the next App in this process would call them again.
    program().ending.raiseGuarded();
    program().ending.clear();
    Preferences::save();
    guarded(Http::close);
    World::clear();
}

void Application::quit(int exitCode) {
    // Only a mark, on which frame() acts. If it is called twice, the later exit code counts.
    program().quitting = true;
    program().exitCode = exitCode;
}

Signal<>& Application::onEnd() { return program().ending; }

bool Application::developmentBuild() {
#ifdef NDEBUG
    return false;
#else
    return true;
#endif
}

std::string Application::setting(std::string_view name) {
    // The environment goes before the file, even if the value there is empty.
    if (const char* value = std::getenv(std::string(name).c_str())) return value;
    auto& settings = program().settings;
    // Read when first needed, and once more after a new App was made, as that resets program().
    if (!settings) settings = readSettings();
    const auto found = settings->find(name);
    return found != settings->end() ? found->second : "";
}

}  // namespace Runtime
