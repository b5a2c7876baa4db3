/*
 * Plays like somebody who can't sit still: each fidget() draws one deed by weight, carries it out
 * and lets a random time pass. While time passes, two rules are watched, that the clock stands
 * still exactly behind pausing windows and that no run goes on while the app is paused. The first
 * breach is kept as the fault, and the latest deeds are kept as a diary that tells how it came
 * about. comeHome() closes one thing after another until the map's Play button shows.
 */
#include "RestlessPlayer.h"

#include <algorithm>
#include <array>
#include <string_view>
#include <vector>

#include "ChapterPlayer.h"
#include "game/run/GameContext.h"
#include "gui/battle/AngelEventPopup.h"
#include "gui/battle/FortuneWheelEventPopup.h"
#include "gui/battle/MerchantEventPopup.h"
#include "gui/battle/NewAbilityWindow.h"
#include "gui/battle/PauseMenu.h"
#include "gui/battle/SceneMenu.h"
#include "gui/battle/TrainerEventPopup.h"
#include "runtime/base/Text.h"
#include "runtime/base/Time.h"
#include "runtime/drawing/Screen.h"
#include "runtime/scene/Scene.h"
#include "runtime/scene/World.h"
#include "runtime/system/Input.h"
#include "runtime/widgets/Pointer.h"
#include "scene/GameMaster.h"
#include "services/GameRegister.h"
#include "windows/AppMenu.h"

using Korvath::GameRegister;
using Runtime::SceneObject;
using Runtime::Vector2;

namespace {

// Older deeds are dropped, so a long session doesn't make the diary grow.
constexpr size_t REMEMBERED = 40;

// Names the object from the root down, with slashes between, in the form of the paths that the
// probe takes.
std::string pathOf(const SceneObject& object) {
    return object.parent() ? pathOf(*object.parent()) + "/" + object.name() : object.name();
}

bool takesTaps(const SceneObject& object) {
    return object.name() != "TouchShield" && std::ranges::any_of(object.components(), [](const auto* component) {
               return dynamic_cast<const Runtime::ClickHandler*>(component) != nullptr;
           });
}

// Looks through active objects only. The callers use the pointers before the next step, which may
// destroy what they point to.
std::vector<SceneObject*> whatTakesTaps() {
    std::vector<SceneObject*> found;
    for (auto* object = Runtime::Scene::firstActive(); object; object = Runtime::Scene::nextActive(*object))
        if (takesTaps(*object)) found.push_back(object);
    return found;
}

bool inRun() {
    const auto* context = GameRegister::Find<Korvath::Game::GameContext>();
    return context && context->playerHero;
}

}  // namespace

void RestlessPlayer::fidget() {
    struct Deed {
        int weight;
        void (RestlessPlayer::*act)();
    };
    // The weights add up to 100, so each draw from 0 to 99 meets exactly one deed. A 70 leaves 10
    // after the first and 2 after the second, which is below 8, so he drags. Whoever changes one
    // weight has to balance it with another.
    static constexpr std::array DEEDS{Deed{60, &RestlessPlayer::tapSomething},  Deed{8, &RestlessPlayer::tapAnywhere},
                                      Deed{8, &RestlessPlayer::drag},           Deed{6, &RestlessPlayer::pressKey},
                                      Deed{4, &RestlessPlayer::leaveTheWindow}, Deed{14, &RestlessPlayer::play}};
    int drawn = upTo(99);
    for (const Deed& deed : DEEDS) {
        if (drawn < deed.weight) {
            (this->*deed.act)();
            break;
        }
        drawn -= deed.weight;
    }
    constexpr std::array PATIENCE{0.0f, 0.05f, 0.1f, 0.2f, 0.3f, 0.5f, 1.0f};
    // A hasty player draws from the first three only and waits at most 0.1 seconds, others up to a
    // whole one.
    pass(PATIENCE[static_cast<size_t>(upTo(hasty ? 2 : PATIENCE.size() - 1))]);
}

Vector2 RestlessPlayer::anywhere() {
    return {static_cast<float>(upTo(Runtime::Screen::width())), static_cast<float>(upTo(Runtime::Screen::height()))};
}

Vector2 RestlessPlayer::onSomething() {
    const auto choice = whatTakesTaps();
    if (choice.empty()) return anywhere();
    const auto* object = choice[static_cast<size_t>(upTo(static_cast<int>(choice.size()) - 1))];
    // An object that no finger can reach is replaced by a random place, so there is always
    // somewhere to go.
    return Runtime::Touch::reach(*object).value_or(anywhere());
}

void RestlessPlayer::pass(float seconds) {
    // The condition does the watching as a side effect each time the probe asks it, and ends the
    // wait early only when the player has quit. Once set, played stays true.
    probe.runUntil(
        [this] {
            watchTheClock();
            watchTheRun();
            played |= inRun();
            return hasQuit();
        },
        seconds);
}

// Game time stands still exactly while a window is open that pauses it.
void RestlessPlayer::watchTheClock() {
    const auto* menus = GameRegister::Find<Korvath::GUI::AppMenu>();
    const auto* screens = menus ? menus->sceneMenu() : nullptr;
    // The first fault stays; later ones may be mere consequences of it.
    if (!screens || !fault.empty()) return;
    const auto& wheel = *screens->fortuneWheelPopup;
    if (wheel.object().active()) return;  // its last reward flies while it is still there
    std::string open;
    const auto look = [&](const auto& window) {
        // While a window opens or closes, the clock may rightly be in either state, so the verdict
        // waits for a later check.
        if (window->IsAnimating()) return false;
        if (window->object().active()) open += window->object().name() + " ";
        return true;
    };
    if (!look(screens->pauseMenu) || !look(screens->newAbilityWindow) || !look(screens->angelEventPopup) ||
        !look(screens->trainerEventPopup) || !look(screens->merchantEventPopup))
        return;
    const bool stands = Runtime::Time::scale() == 0;
    // The two sides are equal in just the wrong cases: time stands and nothing is open, or time
    // runs and something is.
    if (stands == open.empty())
        fault = stands ? "Time stands still though nothing is open" : "Time goes on behind " + open;
}

// A window may take a moment to close before the run can be paused.
void RestlessPlayer::watchTheRun() {
    constexpr float MOMENT = 0.6f;
    const auto* context = GameRegister::Find<Korvath::Game::GameContext>();
    const bool fights = context && context->gameMaster && context->playerHero &&
                        context->gameMaster->status() == Korvath::Game::GameStatus::Active;
    // Only an unbroken stretch counts: as soon as the fight ends or the app is back, the sum
    // starts again from 0.
    unattended = fights && Runtime::World::appPaused() ? unattended + Runtime::Time::delta() : 0;
    if (unattended > MOMENT && fault.empty()) fault = "The run goes on without him";
}

void RestlessPlayer::note(std::string deed) {
    deeds.push_back(std::move(deed));
    if (deeds.size() > REMEMBERED) deeds.pop_front();
}

std::string RestlessPlayer::diary() const {
    return Runtime::join("\n", std::vector<std::string>(deeds.begin(), deeds.end()));
}

void RestlessPlayer::tapSomething() {
    auto choice = whatTakesTaps();
    // The order is shuffled and the first object within reach gets the tap, so hidden ones don't
    // use up the turn.
    std::ranges::shuffle(choice, chance);
    for (const SceneObject* object : choice)
        if (tap(*object)) return;
}

bool RestlessPlayer::tap(const SceneObject& object) {
    const auto place = Runtime::Touch::reach(object);
    if (!place) return false;
    // One tap in six is a double one.
    const int times = upTo(5) == 0 ? 2 : 1;
    // The path is noted before the tap, which may destroy the object.
    note((times == 2 ? "tap twice " : "tap ") + pathOf(object));
    for (int i = 0; i < times; ++i) tapAt(*place);
    return true;
}

// No finger lifts exactly where it pressed.
void RestlessPlayer::tapAt(Vector2 place) {
    Runtime::Input::Feed::pointerDown(0, place);
    probe.step();
    // He lets go up to 4 to either side of where he pressed. The step in between lets the press be
    // handled before the release.
    Runtime::Input::Feed::pointerUp(0, place + Vector2{static_cast<float>(upTo(8) - 4), 1});
    probe.step();
}

void RestlessPlayer::tapAnywhere() {
    const Vector2 place = anywhere();
    note(Runtime::format("tap at {0}, {1}", place.x, place.y));
    tapAt(place);
}

// From a button or a cell as often as from anywhere else, and sometimes with two fingers.
void RestlessPlayer::drag() {
    struct Finger {
        Vector2 from, way;
    };
    // One drag in four uses two fingers.
    std::vector<Finger> fingers(upTo(3) == 0 ? 2 : 1);
    for (auto& [from, way] : fingers) {
        from = upTo(1) ? anywhere() : onSomething();
        way = anywhere() - from;
        note(Runtime::format("drag from {0}, {1} by {2}, {3}", from.x, from.y, way.x, way.y));
    }
    // Sends the same event for all fingers before the single step, so that they move together. The
    // share is the part of the way already covered: 0 at the press, 1 at the release.
    const auto feed = [&](void (*event)(int, Vector2), float share) {
        for (size_t i = 0; i < fingers.size(); ++i)
            event(static_cast<int>(i), fingers[i].from + fingers[i].way * share);
        probe.step();
    };
    constexpr int MOVES = 8;
    feed(Runtime::Input::Feed::pointerDown, 0);
    for (int i = 1; i <= MOVES; ++i) feed(Runtime::Input::Feed::pointerMove, static_cast<float>(i) / MOVES);
    feed(Runtime::Input::Feed::pointerUp, 1);
}

void RestlessPlayer::pressKey() {
    // Escape is listed three times to be drawn three times out of ten.
    constexpr std::array KEYS{"Escape", "Escape", "Escape", "W", "A", "S", "D", "Space", "Return", "Tab"};
    const char* key = KEYS[static_cast<size_t>(upTo(KEYS.size() - 1))];
    note(std::string("press ") + key);
    probe.holdKey(key);
    // The extra frame keeps the key down for a moment even when the draw is 0.
    pass(static_cast<float>(upTo(5)) / 10 + Runtime::Probe::FRAME);
    probe.releaseKey(key);
}

void RestlessPlayer::leaveTheWindow() {
    note("leave the window");
    probe.pauseApp(true);
    // At least half the time the first factor is 0 and he is back at once; otherwise he stays away
    // for up to 6 seconds.
    pass(static_cast<float>(upTo(1) * upTo(12)) / 2);
    // One time in four the app stays paused.
    if (upTo(3)) probe.pauseApp(false);  // else he taps on without the focus
}

// For some time he really plays.
void RestlessPlayer::play() {
    // Outside a run he starts one with the Play button; if that is there but out of reach, he taps
    // something else instead.
    if (const auto* button = probe.object(PLAY); !inRun() && button && !tap(*button)) return tapSomething();
    pass(static_cast<float>(upTo(20)) / 10);
    if (!inRun()) return;
    note("play on");
    ChapterPlayer(probe).play(
        [this] {
            // Time passes here without pass(), so the clock has to be watched from this condition.
            watchTheClock();
            return hasQuit() || !inRun();
        },
        static_cast<float>(upTo(60)));
}

bool RestlessPlayer::comeHome() {
    constexpr int PATIENCE = 300;
    // At least 0.4 seconds go by in each round, so he gives up after two minutes or somewhat more.
    for (int i = 0; i < PATIENCE && !hasQuit(); ++i) {
        if (probe.visible(PLAY)) {
            pass(1);  // something may still be on its way
            if (probe.visible(PLAY)) return true;
        }
        closeSomething();
        pass(0.4f);
    }
    return false;
}

bool RestlessPlayer::closeSomething() {
    static const std::vector<std::string_view> WINDOWS{
        "Close", "TapToClose", "CloseCollider", "Everywhere", "NoThanks", "Options", "Skip", "Exit", "Cancel", "Go"};
    static const std::vector<std::string_view> QUESTIONS{"Ok", "Accept", "Dim"};
    // Some windows of a run wait for a choice.
    static const std::vector<std::string_view> RUN{"Back", "First", "Start", "1", "2",    "3",
                                                   "4",    "5",     "6",     "7", "Home", "Pause"};
    static const std::vector<std::string_view> MENU{"MapSmall"};
    // One look serves all the names, because the first successful tap ends the method and with it
    // the use of these pointers.
    const auto choice = whatTakesTaps();
    // Who wants to leave a run says yes.
    const auto ways = inRun() ? std::array{&QUESTIONS, &WINDOWS, &RUN} : std::array{&WINDOWS, &MENU, &QUESTIONS};
    // The order of the groups and of the names within them decides, not the order on the screen.
    // Outside a run the questions come last, so windows are closed before anything is agreed to.
    for (const auto* names : ways)
        for (const std::string_view way : *names)
            for (const SceneObject* object : choice)
                if (object->name() == way && tap(*object)) return true;
    return probe.tap("Screens/Results/Popup/Panel/Foot/TapToClose");  // a tap anywhere does
}
