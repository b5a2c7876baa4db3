#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "runtime/App.h"
#include "runtime/Console.h"
#include "runtime/Json.h"

namespace Runtime {

// Drives the real program headless: steps time, taps, reads. The same operations work as lines on standard input
// with --headless, each answered by one line of JSON.
class Probe {
public:
    explicit Probe(Options options = {});  // headless in any case
    ~Probe();

    void step(float delta = 1.0f / 60);
    void run(float seconds, float delta = 1.0f / 60);
    // False when the condition didn't come true within `limit` seconds of game time.
    bool runUntil(const std::function<bool()>& condition, float limit = 30, float delta = 1.0f / 60);
    void setWallClock(int64_t utcMillis);

    // Objects are named by path from a root: "Gui/MessageBox/Ok". Taps land where a finger would.
    bool tap(std::string_view path);
    void drag(std::string_view path, Vector2 by, float seconds = 0.2f);
    void holdKey(std::string_view key);
    void releaseKey(std::string_view key);
    void back();
    void joystick(Vector2 axes, std::string_view phase);
    void pauseApp(bool paused);

    SceneObject* object(std::string_view path) const;  // inactive ones too
    // A described field or a widget's property: "Gui/Title", "Runtime.Text.text".
    Value read(std::string_view path, std::string_view field) const;
    bool visible(std::string_view path) const;
    std::vector<Console::Entry> console() const;
    Value record(std::string_view what) const;  // "sounds", "links", "sdk", "animator": what happened, in order

    // One line of the standard-input form, answered as JSON.
    Value perform(std::string_view line);

    App& app();

private:
    struct Inside;
    std::unique_ptr<Inside> inside;
};

}  // namespace Runtime
