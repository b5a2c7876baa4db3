#pragma once

#include <functional>
#include <iosfwd>
#include <string_view>
#include <vector>

#include "runtime/base/Console.h"
#include "runtime/base/Json.h"
#include "runtime/base/Vectors.h"
#include "runtime/system/App.h"

namespace Runtime {

class SceneObject;

// Drives the real program headless: steps time, taps, reads. The same operations work as lines on standard input
// with --headless, each answered by one line of JSON.
class Probe {
public:
    static constexpr float FRAME = 1.0f / 60;  // seconds

    // Headless in any case. Without a data folder the player's files lie in a fresh one, which goes with the probe.
    explicit Probe(Options options = {});
    explicit Probe(App& running);
    ~Probe();

    void step(float delta = FRAME);
    void run(float seconds, float delta = FRAME);
    // False when the condition didn't come true within `limit` seconds.
    bool runUntil(const std::function<bool()>& condition, float limit = 30, float delta = FRAME);
    void setWallClock(int64_t utcMillis);
    void setSdkAnswer(std::string_view call, Value answer);  // see runtime/system/Sdk.h

    // Objects are named by path from a root: "Gui/MessageBox/Ok". Taps land where a finger would; false when none can
    // reach the object.
    bool tap(std::string_view path);
    bool drag(std::string_view path, Vector2 by, float seconds = 0.2f);
    void holdKey(std::string_view key);
    void releaseKey(std::string_view key);
    void back();
    void joystick(Vector2 axes, std::string_view phase);  // "Began", "Moved", "Stationary", "Ended"
    void pauseApp(bool paused);

    SceneObject* object(std::string_view path) const;  // inactive ones too
    // A described field of a component: "Gui/Title", "Runtime.Text.text"; deeper ones too: "Game.Menu.tabs.0.title".
    // Of the object itself: "name", "tag", "active", "position", "children", "components". What isn't there raises
    // KeyNotFoundError.
    Value read(std::string_view path, std::string_view field) const;
    bool visible(std::string_view path) const;  // active, and a finger could touch it
    std::vector<Console::Entry> console() const;
    // "sounds", "music", "links", "sdk": what happened, in order; "animator" from the first time that this is asked.
    Value record(std::string_view what) const;

    // One line of the standard-input form: {"value":…} or {"error":…}.
    Value perform(std::string_view line);
    // Answers line after line until the input or the program ends.
    void serve(std::istream& in, std::ostream& out);

    App& app();

private:
    struct Inside;
    std::unique_ptr<Inside> inside;
};

}  // namespace Runtime
