/*
 * Opens the choice of a new ability and checks which cards can be taken, how often the strip may
 * be turned again and which abilities come up. The strip has nine cells with three of them in
 * view, so helpers that want some ability tap through all nine. A spin has to end before a card
 * can be chosen, which is why open() and spins() wait for rest and then half a second more. The
 * last test plays against a server and compares the events told to it with what was on view.
 */
#include "../../network/GameSession.h"
#include "StageTest.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "features/run/Boosters.h"
#include "gui/battle/AbilityCell.h"
#include "gui/battle/AbilityScrollView.h"
#include "gui/battle/NewAbilityWindow.h"
#include "gui/battle/SceneMenu.h"
#include "gui/menu/GuiInstructorController.h"
#include "runtime/base/Text.h"
#include "runtime/widgets/Rectangle.h"
#include "windows/AppMenu.h"

namespace {

constexpr const char *WATCH = "Screens/Roulette/Panel/Again/Watch", *PAY = "Screens/Roulette/Panel/Again/Pay";

struct Roulette : StageTest {
    Roulette() { the<Korvath::GUI::Helpers::GuiInstructorController>().FinishTutorial(); }
    Korvath::GUI::Ability::NewAbilityWindow& window() {
        return *the<Korvath::GUI::AppMenu>().sceneMenu()->newAbilityWindow;
    }
    // Returns once the strip rests and the cards can be chosen, so a test can tap at once.
    void open() {
        window().Show(-1, {}, {});
        ASSERT_TRUE(probe->runUntil([&] { return !window().IsSpinning(); }));
        probe->run(0.5f);
    }
    // Goes through the cells until one closes the window. The second after each tap lets it close,
    // so that no further card is tapped after a choice.
    void pick() {
        for (int i = 1; i <= 9 && window().object().active(); ++i) {
            probe->tap("Screens/Roulette/Panel/Strip/Cells/" + std::to_string(i));
            probe->run(1);
        }
        ASSERT_FALSE(window().object().active());
    }
    // How often the strip can be turned by this button.
    int spins(const char* button) {
        int count = 0;
        // The limit of 9 ends the loop if the button stays for ever; the count then fails the
        // comparison in the test.
        for (; probe->visible(button) && count < 9; ++count) {
            EXPECT_TRUE(probe->tap(button));
            // The start is awaited before the end. Otherwise the wait for rest could be over
            // before the strip has begun to turn.
            EXPECT_TRUE(probe->runUntil([&] { return window().IsSpinning(); }));
            EXPECT_FALSE(probe->visible(button));
            EXPECT_TRUE(probe->runUntil([&] { return !window().IsSpinning(); }));
            probe->run(0.5f);
        }
        return count;
    }
};

TEST_F(Roulette, SpinsAgainForVideosAsOftenAsTheServerAllows) {
    open();
    EXPECT_TRUE(probe->visible(PAY));
    EXPECT_EQ(spins(WATCH), 3);
    EXPECT_TRUE(probe->visible(PAY)) << "credits have a count of their own";
    pick();
    // Comes after the first choice is closed. The next opening counts its spins anew, and with
    // this booster there are two and not three.
    the<Korvath::Services::Boosters::BoosterService>().SetActiveBoosters({"DISABLE_ADS"});
    open();
    EXPECT_EQ(spins(WATCH), 2) << "who has premium watches nothing";
}

TEST_F(Roulette, WhoClicksOnChoosesOnceHeHasSeenWhatCame) {
    open();
    const Runtime::Box2 strip = Runtime::rectangle(*probe->object("Screens/Roulette/Panel/Strip")).pixels();
    const auto click = [&] { tapAt({strip.x + strip.width / 2, strip.y + strip.height / 2}, 0.35f); };
    click();
    EXPECT_EQ(run().abilities.size(), 1);
    // Meets the window after the choice is made, and must not choose a second time.
    click();
    window().Show(-1, {}, {});
    while (window().IsSpinning()) click();
    // Two clicks after the strip has come to rest still belong to the hurried clicking and choose
    // nothing. Of the next three one chooses, and the others must not add another.
    for (int unseen = 0; unseen < 2; ++unseen) click();
    EXPECT_EQ(run().abilities.size(), 1);
    for (int seen = 0; seen < 3; ++seen) click();
    EXPECT_EQ(run().abilities.size(), 2);
}

// Of the cards beside them only the edges show.
TEST_F(Roulette, GivesNoAbilityButTheThreeInView) {
    open();
    const Runtime::Box2 view = Runtime::rectangle(*probe->object("Screens/Roulette/Panel/Strip")).pixels();
    // A card counts as whole if both its lower and its upper end lie within the strip. One that is
    // cut off at either end does not.
    const auto isWhole = [&](Runtime::SceneObject& cell) {
        const Runtime::Box2 card = Runtime::rectangle(cell).pixels();
        return view.contains({card.x, card.y}) && view.contains({card.x, card.y + card.height});
    };
    int others = 0;
    for (auto* cell : probe->object("Screens/Roulette/Panel/Strip/Cells")->children()) {
        if (isWhole(*cell)) continue;
        ++others;
        probe->tap("Screens/Roulette/Panel/Strip/Cells/" + cell->name());
        EXPECT_TRUE(run().abilities.empty()) << cell->name();
    }
    // Nine cells less the three in view. Without this count the loop would also pass if it had
    // skipped every card.
    EXPECT_EQ(others, 6);
    pick();
    EXPECT_EQ(run().abilities.size(), 1);
}

TEST_F(Roulette, OfFewAbilitiesEachComesAgain) {
    using Korvath::Model::Abilities::AbilityType;
    open();
    auto& strip = *probe->object("Screens/Roulette/Panel/Strip")->get<Korvath::GUI::Ability::AbilityScrollView>();
    // Three abilities for nine cells: they are repeated in their order until the strip is full.
    strip.StartScrolling(9, {AbilityType(12), AbilityType(5), AbilityType(33)});
    std::string shown;
    for (const auto* cell : probe->object("Screens/Roulette/Panel/Strip/Cells")->children())
        shown += std::to_string(int(cell->get<Korvath::GUI::Ability::AbilityCell>()->Resource()->abilityType)) + " ";
    EXPECT_EQ(shown, "12 5 33 12 5 33 12 5 33 ");
    // A fixed number of frames, as waiting for rest would also accept a long spin.
    probe->step(3);
    EXPECT_FALSE(window().IsSpinning()) << "however slowly the strip turns";
}

// A beginner is helped by a strong one. It is drawn first, from a pool of its own, and perhaps once more with the
// others.
TEST_F(Roulette, ShowsABeginnerOneStrongAbilityInTheMiddle) {
    window().Show(-1, {}, {});
    probe->run(0.5f);
    // The first spin is broken off on purpose, so that the openings that follow begin from an
    // unusual position.
    window().ForceStopSpin();  // far from where it would have come to rest
    // Repeated because the abilities are drawn: a single spin could fit by luck.
    for (int spin = 0; spin < 40; ++spin) {
        open();
        const std::string sample = window().getSample();
        // The sample lists the abilities in view with the middle one first. That one must have a
        // tier other than 0 and differ from both its neighbours.
        const auto inView = Runtime::split(sample, ',');
        const int middle = std::stoi(std::string(inView[0]));
        EXPECT_NE(the<Korvath::Resources::ResourceManager>().GetAbility(middle)->tier, 0) << sample;
        EXPECT_TRUE(inView[0] != inView[1] && inView[0] != inView[2]) << sample;
    }
}

struct RouletteStatistics : GameSession {};

TEST_F(RouletteStatistics, TellWhatWasInViewAndWhatCameOfIt) {
    awaitCheckIn();
    ASSERT_TRUE(until([&] { return probe->visible("Screens/Fight/Hud/Pause"); }));
    // One token pays for the first repeat. The same button then takes credits for the second,
    // which the expected prices below rely on.
    receive("ABILITY_TOKEN:1");
    the<Korvath::GUI::Helpers::GuiInstructorController>().FinishTutorial();
    auto& window = *the<Korvath::GUI::AppMenu>().sceneMenu()->newAbilityWindow;
    int32_t chosen = 0;
    window.Show(-1, [&](auto ability) { chosen = static_cast<int32_t>(ability); }, {});
    server.tell("events");
    std::vector<std::string> told;
    // Waits for rest and notes the beginning of the event expected for this view. It has to run
    // before the next spin, which changes the sample.
    const auto rest = [&] {
        ASSERT_TRUE(until([&] { return !window.IsSpinning(); }));
        probe->run(0.5f);
        told.push_back(R"("eventType":"AbilityChoice","Sample":")" + window.getSample() + R"(","Choice":")");
    };
    for (const auto& [button, price] : {std::pair(PAY, "ABILITY_TOKEN"), {PAY, "CREDITS"}, {WATCH, "ADVERTISING"}}) {
        rest();
        told.back() += std::string(R"(REPEAT","RepeatPrice":")") + price;
        ASSERT_TRUE(probe->tap(button));
        ASSERT_TRUE(until([&] { return window.IsSpinning(); }));
    }
    rest();
    // Ends as soon as the callback has set the choice, so that no more cells are tapped than
    // needed.
    for (int i = 1; i <= 9 && chosen == 0; ++i) probe->tap("Screens/Roulette/Panel/Strip/Cells/" + std::to_string(i));
    told.back() += std::to_string(chosen);
    settle();
    const std::string events = server.tell("events");
    // The closing quote is added here for all events. It keeps a choice of 3 from being found in
    // one of 33.
    for (const std::string& event : told) EXPECT_NE(events.find(event + "\""), std::string::npos) << event << events;
}

}  // namespace
