/*
 * Runs the program frame by frame without a window and lets a test or a script act as the player.
 * A probe either owns a fresh App or borrows a running one, and step() is the one place that
 * advances it; run(), runUntil(), drag() and back() are built on that. Input is fed as touches and
 * keys, which the following frame can then see. Reading goes the other way: a path is resolved to
 * an object, and its described fields are written as JSON and parsed back into a Value.
 */
#include "runtime/system/Probe.h"

#include <stdlib.h>

#include <algorithm>
#include <chrono>
#include <istream>
#include <ostream>
#include <string>
#include <thread>

#include "runtime/base/Error.h"
#include "runtime/base/Recording.h"
#include "runtime/base/Text.h"
#include "runtime/base/Time.h"
#include "runtime/drawing/Camera.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/Scene.h"
#include "runtime/scene/World.h"
#include "runtime/system/Http.h"
#include "runtime/system/Input.h"
#include "runtime/system/ProbeLines.h"
#include "runtime/system/Sdk.h"
#include "runtime/widgets/Joystick.h"
#include "runtime/widgets/Pointer.h"

namespace Runtime {

namespace {

using Clock = std::chrono::steady_clock;

constexpr int FINGER = 0;

class TemporaryFolder {
public:
    // mkdtemp writes the folder's real name over the six X in place, so the pattern is the path
    // once it succeeds.
    TemporaryFolder() {
        std::string pattern = std::filesystem::temp_directory_path() / "korvath-XXXXXX";
        if (!mkdtemp(pattern.data())) throw FileError("No temporary folder can be made at " + pattern + ".");
        path = pattern;
    }
    ~TemporaryFolder() {
        std::error_code ignored;
        std::filesystem::remove_all(path, ignored);
    }
    std::filesystem::path path;
};

// Several objects may bear one name, so each is tried.
SceneObject* findBelow(const Members<SceneObject>& objects, std::string_view path) {
    // For "Gui/MessageBox/Ok" the name is "Gui" and the rest goes one level down. If a first "Gui"
    // holds no "MessageBox", the loop goes on to the next "Gui" instead of giving up. Without a
    // slash, npos makes substr take the whole path.
    const size_t slash = path.find('/');
    const std::string_view name = path.substr(0, slash);
    for (SceneObject* object : objects) {
        if (object->name() != name) continue;
        if (slash == path.npos) return object;
        if (SceneObject* found = findBelow(object->children(), path.substr(slash + 1))) return found;
    }
    return nullptr;
}

// "tabs.0.title" in what a component shows.
const Value* descend(const Value* value, std::string_view path) {
    for (const std::string_view step : split(path, '.')) {
        if (!value) return nullptr;
        // read() passes what follows the type name, such as ".tabs.0.title", whose leading dot
        // gives an empty first step.
        if (step.empty()) continue;
        if (value->isList()) {
            // A step that is no number or lies beyond the end gives null, which ends the search in
            // the next round or at the return.
            const auto index = parseWhole<size_t>(step);
            value = index && *index < value->toList().size() ? &value->toList()[*index] : nullptr;
        } else {
            value = value->get(step);
        }
    }
    return value;
}

// Goes through JSON text because the describing functions write to a JsonWriter; parsing it gives
// a Value that can be searched.
Value shown(const std::function<void(JsonWriter&)>& show) {
    std::string text;
    JsonWriter out(text);
    show(out);
    return parseJson(text);
}

Value namesOf(const Members<SceneObject>& objects) {
    Value::List names;
    for (const SceneObject* object : objects) names.push_back(object->name());
    return names;
}

// Null means that the object itself has no such field, and read() then turns to the components.
Value fieldOfObject(const SceneObject& object, std::string_view field) {
    if (field == "name") return object.name();
    if (field == "tag") return object.tag();
    if (field == "active") return object.active();
    if (field == "position") return shown([&](JsonWriter& out) { showField(out, object.position()); });
    if (field == "children") return namesOf(object.children());
    if (field != "components") return nullptr;
    Value::List names;
    for (const Component* component : object.components()) names.push_back(typeNameOf(*component));
    return names;
}

}  // namespace

// Members are destroyed in reverse order, so an owned App is gone before its temporary folder is
// deleted. Keep the folder declared ahead of it. The plain pointer serves both constructors and
// owns nothing.
struct Probe::Inside {
    std::unique_ptr<TemporaryFolder> folder;
    std::unique_ptr<App> own;
    App* app = nullptr;
    Clock::time_point lastFrame = Clock::now();
};

Probe::Probe(Options options) : inside(std::make_unique<Inside>()) {
    options.headless = true;
    if (options.data.empty()) {
        // Has to happen before the App is built, since the options are moved into it.
        inside->folder = std::make_unique<TemporaryFolder>();
        options.data = inside->folder->path;
    }
    inside->own = std::make_unique<App>(std::move(options));
    inside->app = inside->own.get();
}

// The running App is borrowed and must outlive the probe.
Probe::Probe(App& running) : inside(std::make_unique<Inside>()) { inside->app = &running; }

Probe::~Probe() = default;

App& Probe::app() { return *inside->app; }

// While the program talks to a server, time passes no faster than it does there.
void Probe::step(float delta) {
    if (Http::busy()) std::this_thread::sleep_until(inside->lastFrame + std::chrono::duration<float>(delta));
    // Taken after the wait, so that the next one counts from the start of this frame. With no
    // request under way, frames follow each other without a pause.
    inside->lastFrame = Clock::now();
    inside->app->frame(delta);
}

void Probe::run(float seconds, float delta) {
    runUntil([] { return false; }, seconds, delta);
}

bool Probe::runUntil(const std::function<bool()>& condition, float limit, float delta) {
    // The small deduction absorbs rounding: one second in steps of 1/60 may divide to slightly
    // more than 60, which would otherwise round up to 61 frames. A limit of 0 gives 0 frames, and
    // the condition is still asked once.
    const int frames = static_cast<int>(std::ceil(limit / delta - 1e-3f));
    for (int i = 0; !condition(); ++i) {  // asked once a frame: it may tap
        if (i >= frames) return false;
        step(delta);
    }
    return true;
}

void Probe::setWallClock(int64_t utcMillis) { Time::simulate(utcMillis); }

void Probe::setSdkAnswer(std::string_view call, Value answer) { Runtime::setSdkAnswer(call, std::move(answer)); }

// No finger lifts exactly where it pressed.
bool Probe::tap(std::string_view path) { return drag(path, {2, 1}, 0); }

// The start point is worked out once and kept as a copy, so the gesture can finish even if the
// object vanishes on the way. Press, moves and release each get a frame of their own.
bool Probe::drag(std::string_view path, Vector2 by, float seconds) {
    if (Time::frameNumber() == 0) step();  // before it nothing is on the screen
    const SceneObject* target = object(path);
    const auto from = target ? Touch::reach(*target) : std::nullopt;
    if (!from) return false;
    Input::Feed::pointerDown(FINGER, *from);
    step();
    // 0.2 seconds give 12 moves, the sixth of them halfway. With 0 seconds, as in tap(), the loop
    // is skipped and the finger lifts at the offset.
    const int moves = static_cast<int>(std::ceil(seconds / FRAME));
    for (int i = 1; i <= moves; ++i) {
        Input::Feed::pointerMove(FINGER, *from + by * (static_cast<float>(i) / static_cast<float>(moves)));
        step();
    }
    Input::Feed::pointerUp(FINGER, *from + by);
    step();
    return true;
}

void Probe::holdKey(std::string_view key) { Input::Feed::key(key, true); }
void Probe::releaseKey(std::string_view key) { Input::Feed::key(key, false); }

void Probe::back() {
    holdKey("Escape");
    // The frame between press and release lets the program see the key held. The release itself
    // shows in the next frame that the caller steps.
    step();
    releaseKey("Escape");
}

void Probe::joystick(Vector2 axes, std::string_view phase) {
    Joystick* stick = Scene::one<Joystick>();
    if (!stick) throw KeyNotFoundError("There is no joystick now.");
    const auto touch = parseEnum<TouchPhase>(phase);
    if (!touch) throw ArgumentError("A joystick has no phase \"" + std::string(phase) + "\".");
    stick->play(axes, *touch);
}

void Probe::pauseApp(bool paused) { World::pauseApp(paused); }

SceneObject* Probe::object(std::string_view path) const { return findBelow(Scene::roots(), path); }

Value Probe::read(std::string_view path, std::string_view field) const {
    // The roots have no common parent object, so "/" is answered here, and for "children" alone.
    if (path == "/" && field == "children") return namesOf(Scene::roots());
    const SceneObject* holder = object(path);
    if (!holder) throw KeyNotFoundError("There is no object \"" + std::string(path) + "\".");
    if (const Value own = fieldOfObject(*holder, field); !own.isNull()) return own;
    for (Component* component : holder->components()) {
        const std::string& type = typeNameOf(*component);
        // The type name must end the field or be followed by a dot. For "Runtime.Text.text" this
        // admits the type "Runtime.Text" but not one called "Runtime.Te". The bare type name
        // yields all of the component's fields.
        if (!field.starts_with(type) || (field.size() > type.size() && field[type.size()] != '.')) continue;
        const Value fields = shown([&](JsonWriter& out) { showFields(out, *component); });
        // A component without the field doesn't end the search: another one of the same type may
        // have it.
        if (const Value* found = descend(&fields, field.substr(type.size()))) return *found;
    }
    throw KeyNotFoundError("The object \"" + std::string(path) + "\" has no field \"" + std::string(field) + "\".");
}

bool Probe::visible(std::string_view path) const {
    const SceneObject* shown = object(path);
    return shown && Touch::visible(*shown);
}

std::vector<Console::Entry> Probe::console() const { return Console::entries(); }

Value Probe::record(std::string_view what) const { return Recording::entries(what); }

Value Probe::perform(std::string_view line) { return performLine(*this, line); }

void Probe::serve(std::istream& in, std::ostream& out) {
    std::string line;
    // Quitting is asked before the read, so that after a quit command the loop doesn't wait for
    // another line. Blank lines get no answer, and endl flushes each answer for a caller that
    // waits for it.
    while (!app().quitting() && std::getline(in, line))
        if (!trim(line).empty()) out << toJson(perform(line)) << std::endl;
}

}  // namespace Runtime
