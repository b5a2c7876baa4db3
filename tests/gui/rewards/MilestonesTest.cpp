/*
 * Checks the window in which a player takes a reward for each milestone on his road, shown as a
 * card for a chapter and a stage. play() or the profile sets how far he has come, show() opens the
 * window, and header(), cards() and rewards() turn it into short texts that are compared as a
 * whole. After a reward is taken the window moves on to another milestone, which takes time, so
 * the tests wait for the header before they go on. Several of them lose or hold back what passes
 * between game and server on the way.
 */
#include <array>

#include "../HomeSession.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "features/run/Boosters.h"
#include "runtime/widgets/Button.h"

namespace {

using Korvath::Common::BonusType::ABILITY_TOKEN;

constexpr const char *WINDOW = "Menu/Milestones", *TAKE = "Menu/Milestones/Panel/Buttons/Take",
                     *TWICE = "Menu/Milestones/Panel/Buttons/Double", *CARDS = "Menu/Milestones/Panel/Cards";

struct Milestones : HomeSession {
    void show() {
        tap("Menu/Tabs/Map/Content/Sides/Left/Rewards/Button");
        probe->run(1);
        ASSERT_TRUE(shown(WINDOW));
    }
    void close() {
        tap("Menu/Milestones/Panel/Close");
        probe->run(1);
        ASSERT_FALSE(shown(WINDOW));
    }
    std::string header() const { return text("Menu/Milestones/Panel/Header"); }
    // "1-5* 1-10": the cards from left to right, with a mark where something can be taken.
    std::string cards() const {
        std::string all;
        for (const auto* card : probe->object(CARDS)->children()) {
            const std::string chapter = card->child("Chapter")->get<Runtime::Text>()->text();
            // The label holds a word in the player's language and a number, so reading starts at
            // the first digit that is not 0. A label without such a digit would make substr()
            // throw.
            const int number = std::stoi(chapter.substr(chapter.find_first_of("123456789")));
            all += (all.empty() ? "" : " ") + std::to_string(number) + "-" +
                   card->child("Flag")->child("Stage")->get<Runtime::Text>()->text() +
                   (card->child("Sparks")->active() ? "*" : "");
        }
        return all;
    }
    // Hidden cells are left out, and each count is followed by a blank, the last one too; expected
    // texts have to end with it.
    std::string rewards() const {
        std::string all;
        for (const auto* cell : probe->object("Menu/Milestones/Panel/Rewards")->children())
            if (cell->active()) all += cell->child("Count")->get<Runtime::Text>()->text() + " ";
        return all;
    }
};

TEST_F(Milestones, AreTakenOneAfterTheOther) {
    play(1, 10, 0);
    show();
    // The run reached stage 10 of chapter 1, so two cards can be taken and those of chapter 2
    // cannot.
    EXPECT_EQ(cards(), "1-5* 1-10* 2-5 2-10");
    EXPECT_EQ(header(), say("{Reach} {Chapter|1}, {Stage} 5"));
    EXPECT_EQ(rewards(), "x5 x10 x1 ");
    EXPECT_FALSE(probe->object("Menu/Bottom")->active());

    // In the order of the cells: energy, crystals, tokens. The cells say 5, 10 and 1, so the
    // doubled reward has to add 10, 20 and 2.
    const auto owned = [] {
        return std::array{profile().GetEnergy(), profile().GetCredits(), profile().GetBonusCount(ABILITY_TOKEN)};
    };
    const auto before = owned();
    ASSERT_TRUE(probe->tap(TWICE));
    closeRewards();
    EXPECT_EQ(owned(), (std::array{before[0] + 10, before[1] + 20, before[2] + 2}));
    EXPECT_TRUE(until([&] { return header() == say("{Reach} {Chapter|1}, {Stage} 10"); }));
    EXPECT_EQ(cards(), "1-5 1-10* 2-5 2-10");
    EXPECT_EQ(rewards(), "x20 x1 x2 ");
    EXPECT_FALSE(probe->object(TWICE)->active()) << "keys come once";

    tap(TAKE);
    closeRewards();
    EXPECT_TRUE(until([&] { return header() == say("{Reach} {Chapter|2}, {Stage} 5"); }));
    // Milestone 2-5 is not reached yet. The tap must do nothing, so the number of those taken
    // stays at 2.
    probe->tap(TAKE);
    settle();
    EXPECT_EQ(profile().GetStageRewardTaken().size(), 2u);
    close();
    EXPECT_TRUE(probe->object("Menu/Bottom")->active());
    tap("Menu/Tabs/Map/Content/Goal", 1);
    EXPECT_TRUE(shown(WINDOW)) << "by the next goal, too";
    expectSameAsServer("two milestones");
}

TEST_F(Milestones, KeepTheirButtonsUntilTheNextCardHasCome) {
    play(1, 10, 0);
    play(2, 10, 0);
    show();
    const auto stands = [&](int stage) {
        return header() == say("{Reach} {Chapter|2}, {Stage} ") + std::to_string(stage);
    };
    // Passes over the two open milestones of chapter 1 and picks 2-5, so that the window has to go
    // on from there to 2-10 and not back to the first one.
    probe->drag(CARDS, {-400, 0});
    tapAt({1040, 1100}, 0.5f);  // on the next card
    ASSERT_TRUE(until([&] { return stands(5); }));
    ASSERT_TRUE(probe->tap(TAKE));
    EXPECT_TRUE(until([&] {
        EXPECT_TRUE(probe->object(TWICE)->active());
        // Pressed again on each round while the old milestone still stands there. However many
        // presses that makes, just one milestone may be taken in the end.
        if (stands(5)) probe->object(TAKE)->get<Runtime::Button>()->press();  // a hasty finger
        return stands(10);
    }));
    settle();
    EXPECT_TRUE(stands(10));
    EXPECT_EQ(profile().GetStageRewardTaken().size(), 1u);
}

TEST_F(Milestones, TellAtOnceThatNoneIsLeft) {
    using Map = Korvath::Resources::ResourceManager::Index<Korvath::Resources::StageRewardResource>;
    const Map& all = GameRegister::Get<Korvath::Resources::ResourceManager>()->GetStageRewardResources();
    // Leaves the first milestone as the only one in the table that the game itself uses. The run
    // in beAtHome() has reached it, so it can be taken at once.
    const_cast<Map&>(all) = {*all.begin()};
    show();
    tap(TAKE);
    closeRewards();
    EXPECT_TRUE(shown("Menu/Milestones/Panel/AllTaken"));
    for (const char* gone : {TAKE, TWICE, CARDS}) EXPECT_FALSE(shown(gone)) << gone;
    // The window has to say the same when it is opened anew, not just right after the last reward.
    close();
    show();
    EXPECT_TRUE(shown("Menu/Milestones/Panel/AllTaken"));
}

// Nobody watches a video for what he has already.
TEST_F(Milestones, GoOnWhenTheAnswerOfOneGotLost) {
    play(1, 10, 0);
    show();
    // The server grants the reward, but its answer does not arrive. The window must go on to the
    // next milestone all the same.
    server.tell("half");
    tap(TAKE);
    EXPECT_TRUE(until([&] { return header() == say("{Reach} {Chapter|1}, {Stage} 10"); }));
    EXPECT_EQ(cards(), "1-5 1-10* 2-5 2-10");

    for (const char* lost : {"half", "drop"}) server.tell(lost);  // the profile behind it, too
    tap(TAKE);
    settle();
    settle();
    // With the profile lost as well, the game still offers a milestone that the server has already
    // given. This second tap clears that up, and no dialog may show a reward that was not given
    // again.
    tap(TAKE);
    EXPECT_TRUE(until([&] { return header() == say("{Reach} {Chapter|2}, {Stage} 5"); }));
    EXPECT_FALSE(shown("Dialogs/Rewards"));
    expectSameAsServer("two milestones whose answers got lost");
}

TEST_F(Milestones, AreOutOfReachAlsoForWhoLooksFurtherWhileAnAnswerIsLost) {
    play(1, 10, 0);
    show();
    // The first request is lost and what follows is held back, which leaves time to move on to
    // another card before the outcome is known.
    for (const char* lost : {"drop", "hold"}) server.tell(lost);
    tap(TAKE);
    for (int i = 0; i < 2; ++i) probe->drag(CARDS, {-400, 0});
    ASSERT_TRUE(until([&] { return header() == say("{Reach} {Chapter|2}, {Stage} 5"); }));
    server.tell("release");
    settle();
    probe->run(1);
    // The end of the failed request must not enable the button for 2-5, which is not reached.
    // Nothing was taken, so both cards of chapter 1 keep their marks.
    EXPECT_FALSE(probe->object(TAKE)->get<Runtime::Button>()->interactable());
    EXPECT_EQ(cards(), "1-5* 1-10* 2-5 2-10");
}

TEST_F(Milestones, ShowEachBonusHoweverTheyAreListed) {
    const auto& all = GameRegister::Get<Korvath::Resources::ResourceManager>()->GetStageRewardResources();
    auto& first = const_cast<Korvath::Resources::StageRewardResource&>(*all.begin()->second);
    first.energy = 0;
    // Commas, semicolons and blanks are mixed on purpose, and each entry must still be read. With
    // the energy at 0 its cell goes, so the crystals' x10 comes first, then 3, 2 and 4.
    first.bonusesStr = "GOLD_CHEST_KEY:3 , FAST_BATTLE_TOKEN:2; ABILITY_TOKEN : 4";
    show();
    EXPECT_EQ(rewards(), "x10 x3 x2 x4 ");
    EXPECT_EQ(lines("there is no sprite"), 0);
}

TEST_F(Milestones, GiveTheirBonusAtOnceToWhoSeesNoAdvertisements) {
    GameRegister::Get<Korvath::Services::Boosters::BoosterService>()->SetActiveBoosters({"DISABLE_ADS"});
    show();
    // Without advertisements the doubled reward costs nothing more, so the plain button is not
    // offered beside it.
    EXPECT_FALSE(shown(TAKE));
    ASSERT_TRUE(probe->tap(TWICE));
    ASSERT_TRUE(until([&] { return shown("Dialogs/Rewards"); }));
    EXPECT_FALSE(shown("Dialogs/Advertisement"));
}

TEST_F(Milestones, ShowTheRoadRoundThePlayer) {
    const auto& all = GameRegister::Get<Korvath::Resources::ResourceManager>()->GetStageRewardResources();
    // The road begins with the card before the milestone in the header, if there is one. With 1-5
    // and 1-10 taken the header names 2-5 and the cards start at 1-10; with only 1-5 taken it
    // names 1-10, although the player is already in chapter 2.
    const struct {
        const char* name;
        int32_t chapter, progress;
        size_t taken;  // of the first ones
        std::string cards, header;
    } CASES[] = {
        {"nothing reached", 1, 0, 0, "1-5 1-10 2-5", say("{Reach} {Chapter|1}, {Stage} 5")},
        {"all taken", 1, 10, 2, "1-10 2-5 2-10 2-15", say("{Reach} {Chapter|2}, {Stage} 5")},
        {"one left behind", 2, 5, 1, "1-5 1-10* 2-5* 2-10 2-15", say("{Reach} {Chapter|1}, {Stage} 10")},
        {"the end of the road", 99, 0, all.size(), "", ""},
    };
    for (const auto& wanted : CASES) {
        SCOPED_TRACE(wanted.name);
        profile().SetCurrentChapter(wanted.chapter);
        profile().SetChapterProgress(wanted.progress);
        Korvath::Set<int32_t> taken;
        for (const auto& [id, milestone] : all)
            if (taken.size() < wanted.taken) taken.insert(id);
        // The whole set is replaced, so nothing that an earlier case took is left in the next one.
        profile().SetStageRewardTaken(taken);
        show();
        EXPECT_EQ(cards(), wanted.cards);
        if (wanted.cards.empty()) {
            EXPECT_FALSE(probe->object(TAKE)->active());
            EXPECT_TRUE(shown("Menu/Milestones/Panel/AllTaken"));
            picture("milestones-taken");
        } else {
            EXPECT_EQ(header(), wanted.header);
        }
        // Closed after each case, so that the next show() builds the cards from the new profile.
        close();
    }
}

}  // namespace
