#include "runtime/system/Input.h"

#include <algorithm>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "runtime/scene/World.h"
#include "runtime/widgets/Pointer.h"
#include "runtime/widgets/PointerEvents.h"

namespace Runtime::Input {
namespace {

constexpr int MOUSE = -1, FIRST_FINGER = 0;

struct KeyEvent {
    std::string key;
    bool down;
};

struct State {
    std::vector<KeyEvent> keysToCome;
    std::vector<PointerEvent> pointersToCome;

    std::vector<std::string> held, down;
    std::map<int, Vector2> pointers;   // the mouse stays where it was, fingers go
    std::vector<PointerEvent> events;  // of this frame
    Vector2 primary;
    bool primaryHeld = false, primaryReleased = false;
};

State& state() {
    static State all;
    return all;
}

bool contains(const std::vector<std::string>& keys, std::string_view key) {
    return std::find(keys.begin(), keys.end(), key) != keys.end();
}

void take(const KeyEvent& event) {
    State& now = state();
    if (event.down == contains(now.held, event.key)) return;  // keys repeat while they are held
    if (!event.down) {
        std::erase(now.held, event.key);
        return;
    }
    now.held.push_back(event.key);
    now.down.push_back(event.key);
}

void take(const PointerEvent& event) {
    State& now = state();
    if (event.kind == PointerEvent::Kind::Wheel) return;
    now.pointers[event.pointer] = event.position;
    const bool ends = event.kind == PointerEvent::Kind::Up || event.kind == PointerEvent::Kind::Cancel;
    if (ends && event.pointer != MOUSE) now.pointers.erase(event.pointer);
    if (event.pointer != MOUSE && event.pointer != FIRST_FINGER) return;
    now.primary = event.position;
    if (event.kind == PointerEvent::Kind::Down) now.primaryHeld = true;
    if (!ends) return;
    now.primaryReleased = now.primaryHeld;
    now.primaryHeld = false;
}

void sample() {
    State& now = state();
    now.down.clear();
    now.primaryReleased = false;
    for (const KeyEvent& event : now.keysToCome) take(event);
    for (const PointerEvent& event : now.pointersToCome) take(event);
    now.keysToCome.clear();
    now.events = std::exchange(now.pointersToCome, {});
}

const OnPhase sampling(Phase::Input, sample);
const OnPhase pointing(Phase::Pointers, [] { sendPointerEvents(state().events); });
const OnClear clearing([] { state() = {}; });

}  // namespace

bool keyHeld(std::string_view key) { return contains(state().held, key); }
bool keyDown(std::string_view key) { return contains(state().down, key); }
bool back() { return keyDown("Escape"); }

bool primaryHeld() { return state().primaryHeld; }
bool primaryReleased() { return state().primaryReleased; }
Vector2 pointerPosition() { return state().primary; }

std::optional<Vector2> pointerPosition(int pointer) {
    const auto found = state().pointers.find(pointer);
    return found == state().pointers.end() ? std::nullopt : std::optional(found->second);
}

bool pointerOverUi(int pointer) {
    const auto position = pointerPosition(pointer);
    return position && Touch::hit(*position);
}

namespace Feed {

// Whoever presses something is here, also in a window that never has the focus.
static void noticePlayer() { World::pauseApp(false); }

void key(std::string_view key, bool down) {
    if (down) noticePlayer();
    state().keysToCome.push_back({std::string(key), down});
}

void pointerDown(int pointer, Vector2 position) {
    noticePlayer();
    state().pointersToCome.push_back({PointerEvent::Kind::Down, pointer, position, {}});
}
void pointerMove(int pointer, Vector2 position) {
    state().pointersToCome.push_back({PointerEvent::Kind::Move, pointer, position, {}});
}
void pointerUp(int pointer, Vector2 position) {
    state().pointersToCome.push_back({PointerEvent::Kind::Up, pointer, position, {}});
}
void wheel(Vector2 turn) {
    state().pointersToCome.push_back({PointerEvent::Kind::Wheel, MOUSE, state().primary, turn});
}

void releaseAll() {
    for (const std::string& held : state().held) key(held, false);
    for (const auto& [pointer, position] : state().pointers)
        state().pointersToCome.push_back({PointerEvent::Kind::Cancel, pointer, position, {}});
}

}  // namespace Feed
}  // namespace Runtime::Input
