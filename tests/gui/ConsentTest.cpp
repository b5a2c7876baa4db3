/*
 * Checks that the consent dialog comes before the first check-in with the server, that one answer
 * is enough, and that a player who has got further is spared it. The fixture clears the stored
 * decision, and wait() gives the dialog a second to appear. What the client reported is then read
 * from the server's events.
 */
#include "../network/GameSession.h"
#include "app/GdprService.h"
#include "gui/menu/MapMenu.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/system/Preferences.h"

using Korvath::GUI::Main::MapMenu;
using Korvath::Services::GdprService;
namespace Preferences = Runtime::Preferences;

namespace {

constexpr const char* CONSENT = "Dialogs/Consent";

struct Consent : GameSession {
    Consent() {
        // Taken back in the destructor, as the environment outlives the test and would reach the
        // ones after it.
        setenv("KORVATH_PUBLISHER_SITE", "https://publisher.example", 1);
        Preferences::remove(GdprService::GdprServicePref);
    }
    ~Consent() override { unsetenv("KORVATH_PUBLISHER_SITE"); }
    void wait() { probe->run(1); }
    // How many events of this type came since the last time.
    int64_t told(const std::string& type) {
        const auto events = Runtime::parseJson(server.tell("events"));
        return std::ranges::count_if(events.toList(),
                                     [&](const auto& event) { return event.get("eventType")->toText() == type; });
    }
};

TEST_F(Consent, ComesFirstAndOnce) {
    wait();
    ASSERT_TRUE(probe->visible(CONSENT + std::string("/Panel")));
    EXPECT_EQ(told("showGdpr"), 1);
    // No check-in may be sent until the player has answered.
    EXPECT_EQ(server.tell("received").find("CheckIn"), std::string::npos);

    EXPECT_TRUE(probe->tap("Dialogs/Consent/Panel/Links/Terms"));
    EXPECT_TRUE(probe->tap("Dialogs/Consent/Panel/Links/Privacy"));
    EXPECT_EQ(probe->record("links").toList().size(), 2u);
    wait();
    EXPECT_TRUE(probe->visible(CONSENT));
    // Following the links is not an answer.
    EXPECT_EQ(told("gdprUserDecision"), 0);

    EXPECT_TRUE(probe->tap("Dialogs/Consent/Panel/Answers/Decline"));
    EXPECT_FALSE(probe->object(CONSENT)->active());
    awaitCheckIn();
    settle();
    EXPECT_EQ(told("gdprUserDecision"), 1);

    // A second start checks in without asking again.
    start();
    awaitCheckIn();
    EXPECT_FALSE(probe->object(CONSENT)->active());
}

TEST_F(Consent, IsNotAskedOfWhoHasPlayed) {
    wait();
    // Makes him look like someone who was never asked, so that the chapter set below has to speak
    // for him.
    Preferences::remove(GdprService::GdprServicePref);
    probe->object(CONSENT)->setActive(false);
    Preferences::set(MapMenu::SELECTED_CHAPTER_NUMBER_PREF, 2);
    int answers = 0;
    const auto ask = [&] { GdprService().ShowPopupIfNeed([&] { ++answers; }); };
    ask();
    EXPECT_EQ(answers, 1);
    // Set back to chapter 1, he still gets his answer at once and no dialog.
    Preferences::set(MapMenu::SELECTED_CHAPTER_NUMBER_PREF, 1);
    ask();
    EXPECT_EQ(answers, 2);
    EXPECT_FALSE(probe->object(CONSENT)->active());
}

}  // namespace
