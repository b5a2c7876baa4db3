/*
 * Drives the running game for the tests and reads back what it did. Input goes through the probe,
 * which finds objects by their path, or as raw pointer events at a pixel; results come from the
 * scene, the painted quads, the recorded sounds and the console. Whatever goes through the probe
 * needs startIn to have made one first. Time passes only as far as a method steps or runs the
 * probe, so most actions end by running it for a while.
 */
#include "GameTest.h"

#include <unistd.h>

#include <algorithm>

#include "Consent.h"
#include "data/Items.h"
#include "data/ResourceManager.h"
#include "data/UserProfile.h"
#include "gui/menu/GuiInstructorController.h"
#include "gui/menu/MainMenu.h"
#include "runtime/drawing/Canvas2D.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/system/Input.h"
#include "runtime/system/Preferences.h"
#include "runtime/widgets/Canvas.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/Localisation.h"
#include "runtime/widgets/Pointer.h"
#include "runtime/widgets/Rectangle.h"
#include "windows/AppMenu.h"

// The process number keeps test programs that run at the same time out of each other's folders.
GameTest::GameTest(std::string assets)
    : data(std::filesystem::temp_directory_path() / ("korvath-test-" + std::to_string(getpid()))),
      assets(std::move(assets)) {
    std::filesystem::remove_all(data);  // of a process that was killed: their numbers come again
}

GameTest::~GameTest() {
    // The program has to end before its folder goes; by itself the member would be destroyed only
    // after this body.
    probe.reset();
    std::filesystem::remove_all(data);
}

void GameTest::startIn(const std::filesystem::path& folder, const std::string& scene) {
    // Assigning the new probe alone would build it while the old one still lives, and two programs
    // would run at once.
    probe.reset();
    Runtime::Options options;
    options.data = folder;
    options.assets = assets;
    options.scene = scene;
    probe = std::make_unique<Runtime::Probe>(options);
    answerConsent();
}

void GameTest::tap(std::string_view path, float seconds) {
    // Tries again until the tap lands. A failed ASSERT leaves only this method, so the calling
    // test goes on unless it checks for itself.
    ASSERT_TRUE(until([&] { return probe->tap(path); })) << "No finger reaches " << path;
    probe->run(seconds);
}

void GameTest::tapTwice(std::string_view path, Runtime::Vector2 besideItsMiddle) {
    // Measured once, before the first tap, because the object may have moved or gone by the
    // second.
    const Runtime::Box2 box = Runtime::rectangle(*probe->object(path)).pixels();
    const Runtime::Vector2 place = Runtime::Vector2{box.x + box.width / 2, box.y + box.height / 2} + besideItsMiddle;
    for (int tap = 0; tap < 2; ++tap) tapAt(place, 0.35f);
    probe->run(1);
}

void GameTest::tapOn(std::string_view path, float seconds) {
    constexpr float PAUSE = 0.2f;
    const Runtime::Vector2 place = Runtime::Touch::reach(*probe->object(path)).value();
    // A started pause counts as a whole one: for 0.5 seconds it taps at 0, 0.2 and 0.4.
    for (float passed = 0; passed < seconds; passed += PAUSE) tapAt(place, PAUSE);
}

void GameTest::tapAt(Runtime::Vector2 place, float seconds) {
    Runtime::Input::Feed::pointerDown(0, place);
    // The press gets a frame of its own, otherwise press and release would arrive together. The
    // release lies slightly off, as with a real finger.
    probe->step();
    Runtime::Input::Feed::pointerUp(0, place + Runtime::Vector2{2, 1});
    probe->run(seconds);
}

void GameTest::pickAbility() {
    // Taps the probe directly and ignores the answer: cells out of reach are passed over, where
    // the fixture's own tap would wait and then fail.
    for (char cell = '1'; cell <= '9'; ++cell) probe->tap(std::string("Screens/Roulette/Panel/Strip/Cells/") + cell);
}

std::string GameTest::heardWhile(const std::function<void()>& happens) const {
    // The record keeps earlier sounds too, so its length now marks where the new ones begin. With
    // 3 before and 5 after, the last two are returned, each followed by a space.
    const size_t before = probe->record("sounds").toList().size();
    happens();
    const auto sounds = probe->record("sounds");
    std::string heard;
    for (size_t i = before; i < sounds.toList().size(); ++i) heard += sounds.toList()[i].toText() + ' ';
    return heard;
}

std::string GameTest::text(std::string_view path) const { return probe->object(path)->get<Runtime::Text>()->text(); }

std::vector<std::string> GameTest::toasts() const {
    std::vector<std::string> found;
    for (const auto* toast : probe->object("Dialogs/Toasts")->allBelow<Runtime::CanvasGroup>())
        if (toast->alpha() > 0) found.push_back(toast->object().below<Runtime::Text>()->text());
    return found;
}

bool GameTest::shown(std::string_view path) const { return probe->object(path)->active(); }

bool GameTest::seen(Runtime::SceneObject& object, Runtime::Vector2 pixel) {
    const auto inFront = [&] {
        Runtime::Quad2D last;
        for (const Runtime::Quad2D& quad : Runtime::paintCanvases())
            if (quad.color.a >= 1 &&
                Runtime::Box2{quad.corner.x, quad.corner.y, quad.across.x, quad.up.y}.contains(pixel))
                last = quad;
        return last;
    };
    const Runtime::Quad2D with = inFront();
    object.setActive(false);
    const Runtime::Quad2D without = inFront();
    // Switched on whatever it was before, so the object should be active when it is passed in.
    object.setActive(true);
    return with != without;
}

void GameTest::expectRoomForAllItemNames(std::string_view frame, std::string_view text) {
    auto& name = *probe->object(text)->get<Runtime::Text>();
    const Runtime::Box2 around = Runtime::rectangle(*probe->object(frame)).pixels(), room = name.rectangle().pixels();
    const Runtime::Vector2 middle{room.x + room.width / 2, room.y + room.height / 2};
    const auto items = the<Korvath::Resources::ResourceManager>().FindCurrencies([](const auto&) { return true; });
    for (const std::string& language : Runtime::Localisation::languages()) {
        Runtime::Localisation::setLanguage(language);
        for (const auto* item : items) {
            name.setText(Runtime::Localisation::translate(item->nameKey));
            // The text is taken as centred in its box, and the outline widens it on both sides:
            // 100 pixels with an outline of 2 reach 52 from the middle. Two opposite corners are
            // enough, as the frame is upright. The last language and name stay set afterwards.
            const Runtime::Vector2 half{name.textSize().x / 2 + name.outline, name.textSize().y / 2};
            EXPECT_TRUE(around.contains(middle - half) && around.contains(middle + half)) << name.text();
        }
    }
}

void GameTest::picture(const std::string& name) {
    if (const char* folder = getenv("KORVATH_PICTURES"))
        probe->perform("screenshot " + std::string(folder) + "/" + name + ".png");
}

int GameTest::lines(std::string_view text) {
    const auto entries = Runtime::Console::entries();
    // Counts entries, not occurrences: a message that holds the text twice counts once.
    return static_cast<int>(std::ranges::count_if(
        entries, [&](const auto& entry) { return entry.message.find(text) != entry.message.npos; }));
}

std::vector<std::string> GameTest::errors() {
    // Once in some hundred runs chance finds no stage for a merchant. The game says so and goes on.
    constexpr const char* CHANCE = "Could not place all merchants";
    std::vector<std::string> messages;
    for (const auto& entry : Runtime::Console::entries())
        if (entry.kind >= Runtime::Console::Kind::Error && !entry.message.starts_with(CHANCE))
            messages.push_back(entry.message);
    return messages;
}

Korvath::Model::UserProfile& GameTest::profile() { return the<Korvath::Model::UserProfile>(); }

Korvath::GUI::MainMenu& GameTest::menu() { return *the<Korvath::GUI::AppMenu>().mainMenu; }

void GameTest::skipGuides() {
    using Korvath::GUI::Helpers::GuiInstructorController;
    Runtime::Preferences::set(GuiInstructorController::EQUIP_TUTORIAL_PASSED, 1);
    Runtime::Preferences::set(GuiInstructorController::TALENTS_TUTORIAL_PASSED, 1);
}
