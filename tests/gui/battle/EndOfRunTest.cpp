/*
 * Follows a run from the hero's fall to its results: the offer of another life with its countdown,
 * the choice of abilities, and the record that is written in the end. EndOfRun loses the run on
 * purpose, and most tests then take, decline or ignore the offer and look at which screen is open.
 * The offer comes about a second after the loss and counts down from six, so the seconds that the
 * tests let pass are chosen around these two times. Others leave through the menu, lose the server
 * or win the last stage, where no offer may come.
 */
#include "StageTest.h"
#include "battle/AiCreature.h"
#include "features/dao/ChapterRunDao.h"
#include "features/dao/SavePointDao.h"
#include "features/economy/Prices.h"
#include "game/config/ConfigRepository.h"
#include "game/run/AdventureLevelUpController.h"
#include "game/run/LocalLevelRunner.h"
#include "game/run/RunEvents.h"
#include "gui/battle/GameOverMenu.h"
#include "gui/battle/SceneMenu.h"
#include "protocol/ChapterRuns.h"
#include "protocol/Equipment.h"
#include "protocol/Items.h"
#include "protocol/Profile.h"
#include "runtime/system/Input.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Pointer.h"
#include "scene/CreatureBehaviour.h"
#include "scene/makers/SceneObjectMaker.h"
#include "windows/AppMenu.h"

namespace {

using Korvath::Common::BonusType;

constexpr const char* OFFER = "Screens/Revive/Panel";
constexpr const char* RESULTS = "Screens/Results/Popup/Panel";

struct EndOfRun : StageTest {
    // A run that is told of once has one record.
    int records() const { return the<Korvath::Dao::ChapterRunDao>().RowCount(); }
    // The 1.4 seconds cover the second before the offer and its opening. Times in the tests that
    // use this count from there, with nearly the whole countdown still ahead.
    void loseWithALife() {
        profile().AddBonus(BonusType::LIFE, 1);
        lose();
        probe->run(1.4f);
        ASSERT_TRUE(probe->visible(OFFER));
    }
    // The choices are owed before he falls and asked for only afterwards, as happens when the last
    // coins bring a level to somebody already dead.
    void loseWithChoicesOwed() {
        run().choicesOwed = 2;
        lose();
        the<Korvath::Game::Player::AdventureLevelUpController>().CheckAbilitiesToPick();
    }
    std::string heardWithin(float seconds) {
        return heardWhile([&] { probe->run(seconds); });
    }
    // One more ability is granted on top, since coins may still arrive after the end. It must not
    // open the choice or delay the results.
    void expectResultsAtOnce() {
        the<Korvath::Game::Player::AdventureLevelUpController>().GiveAbilities(1);  // for coins that were still flying
        probe->run(2);
        EXPECT_TRUE(probe->visible(RESULTS));
        EXPECT_FALSE(shown("Screens/Roulette"));
    }
};

TEST_F(EndOfRun, AHeldLifeIsOfferedASecondAfterTheLoss) {
    profile().AddBonus(BonusType::LIFE, 1);
    lose();
    probe->run(0.9f);
    EXPECT_FALSE(shown("Screens/Revive"));
    probe->run(0.5f);
    // The life he holds costs one life and no crystals, so the button says "1". The number of
    // attempts falls from 2 to 1 with the next offer.
    EXPECT_EQ(text("Screens/Revive/Panel/Timer/Text"), "6");
    EXPECT_EQ(text("Screens/Revive/Panel/Buttons/Revive/Label"), "1");
    EXPECT_NE(text("Screens/Revive/Panel/Attempts").find('2'), std::string::npos);

    ASSERT_TRUE(probe->tap("Screens/Revive/Panel/Buttons/Revive"));
    probe->run(2);
    EXPECT_EQ(context.gameMaster->status(), Korvath::Game::GameStatus::Active);
    EXPECT_EQ(profile().GetBonusCount(BonusType::LIFE), 0);
    // The loss must not have ended saving for good: after the revival there has to be a save point
    // again.
    EXPECT_FALSE(the<Korvath::Dao::SavePointDao>().RowCount() == 0) << "a revived run can be saved again";

    // The next life costs crystals.
    lose();
    probe->run(1.4f);
    EXPECT_EQ(text("Screens/Revive/Panel/Buttons/Revive/Label"), std::to_string(Korvath::GUI::Bank::GetOneLifeCost(2)));
    EXPECT_NE(text("Screens/Revive/Panel/Attempts").find('1'), std::string::npos);
}

// By a missile that was still on its way. Who waits at the door is there already.
TEST_F(EndOfRun, AStageIsWonOnceAlsoByWhoFallsBehindItsLastFoe) {
    int won = 0;
    the<Korvath::Game::RunEvents>().OnStageWon.add([&] { ++won; });
    context.gameMaster->ChangeStatus(Korvath::Game::GameStatus::Win);
    loseWithALife();
    ASSERT_TRUE(probe->tap("Screens/Revive/Panel/Buttons/Revive"));
    // Falling behind the last foe and being revived leads back to Win. Abilities are picked on the
    // way, as an open choice would hold the game up, and the win may be told only once.
    EXPECT_TRUE(until([&] {
        pickAbility();
        return context.gameMaster->status() == Korvath::Game::GameStatus::Win;
    }));
    EXPECT_EQ(won, 1);
}

// It opens at his back in the moment in which he falls with his last foe.
TEST_F(EndOfRun, NobodyWalksThroughTheDoorDead) {
    profile().AddBonus(BonusType::LIFE, 2);
    // Two orders of the same moment. Either he is dead before the door opens and touches it, or he
    // touches it alive and dies one step later, already on his way out.
    const auto fallAtDoor = [&](bool onHisWayOut) {
        if (!onHisWayOut) context.playerHero->hp.ChangeTo(0, true);
        context.gameMaster->ChangeStatus(Korvath::Game::GameStatus::Win);
        probe->object("Battle/Stage/Door")->get<Korvath::GUI::Scene::Gateway>()->onTouch(*context.playerObject);
        if (!onHisWayOut) return;
        probe->step();
        context.playerHero->hp.ChangeTo(0, true);
    };
    for (const bool onHisWayOut : {false, true}) {
        SCOPED_TRACE(onHisWayOut);
        const auto* fallen = context.playerHero;
        // Set back so that each round gets an offer as if it were the first. The two lives granted
        // above pay for the two revivals.
        run().wastedLives = 0;
        fallAtDoor(onHisWayOut);
        ASSERT_TRUE(until([&] { return probe->visible(OFFER); }));
        // Still the same hero, so he hasn't been taken to the next room while dead. After the
        // revival he goes through without touching the door again.
        ASSERT_EQ(context.playerHero, fallen);
        ASSERT_TRUE(probe->tap("Screens/Revive/Panel/Buttons/Revive"));
        ASSERT_TRUE(until([&] { return context.playerHero != fallen; })) << "he still leans on the door";
        EXPECT_GT(context.playerHero->hp.value, 0);
        probe->run(1);
    }

    const auto* healed = context.playerHero;
    fallAtDoor(false);
    // Healed before the offer comes, he lives again and has to walk on, and the offer that was due
    // must not open.
    healed->behaviour->Heal(100);  // by a heart that was on its way
    EXPECT_TRUE(until([&] { return context.playerHero != healed; }));
    EXPECT_FALSE(shown("Screens/Revive"));
}

// The last coins reach him, and bring a level.
TEST_F(EndOfRun, AChoiceComesAfterTheOffer) {
    profile().AddBonus(BonusType::LIFE, 1);
    lose();
    the<Korvath::Game::Player::AdventureLevelUpController>().GiveAbilities(1);
    ASSERT_TRUE(probe->runUntil([&] { return probe->visible(OFFER); }));
    probe->run(2);
    EXPECT_FALSE(shown("Screens/Roulette")) << "it would be seen behind the offer, and stop its countdown";
    ASSERT_TRUE(probe->tap("Screens/Revive/Panel/Buttons/Revive"));
    // The choice was only put off. It comes once he is alive again and the offer has gone.
    ASSERT_TRUE(until([&] { return shown("Screens/Roulette"); }));
    EXPECT_FALSE(shown("Screens/Revive"));
}

TEST_F(EndOfRun, NobodyChoosesForARunThatHeGaveUp) {
    profile().AddBonus(BonusType::LIFE, 1);
    loseWithChoicesOwed();
    tap("Screens/Revive/Panel/Close");
    expectResultsAtOnce();
}

TEST_F(EndOfRun, NobodyChoosesForARunThatCannotGoOn) {
    // With three lives bought and three spent there is nothing more to offer, so the results come
    // without a question.
    run().purchasedLives = run().wastedLives = 3;
    loseWithChoicesOwed();
    expectResultsAtOnce();
}

TEST_F(EndOfRun, ADeclinedOfferBringsOneResult) {
    loseWithALife();
    const int32_t coins = profile().GetCoins();
    run().coins = 25;
    // Late in the countdown, so that its end would follow soon after the refusal. Both declining
    // and running out lead to the results, and together they may write one record and one line in
    // the log.
    probe->run(4.8f);
    EXPECT_TRUE(probe->tap("Screens/Revive/Panel/Close"));
    probe->run(5);  // longer than the countdown had left
    EXPECT_TRUE(probe->visible(RESULTS));
    EXPECT_EQ(profile().GetCoins(), coins + 25);
    EXPECT_EQ(records(), 1);
    EXPECT_EQ(lines("revive rejected"), 1);
}

// Whoever still fights when it comes, or has been elsewhere, would give up a run that he can go on with.
TEST_F(EndOfRun, APressBesideTheOfferCountsOnceHeHasSeenIt) {
    loseWithALife();
    probe->run(1);
    ASSERT_TRUE(probe->tap("Screens/Revive/Panel/Buttons/Revive"));  // the next offer is seen anew
    probe->run(2);
    lose();
    probe->run(1.4f);
    // Taken while the offer is open. The places beside it decline the offer, but only when the
    // press comes after he has had time to see it.
    const auto beside = Runtime::Touch::reach(*probe->object("Screens/Revive/Dim")).value();
    // He has been elsewhere for two seconds, so the time needed to see the offer starts again when
    // he is back. The short tap and the long press that follow both come too early.
    probe->pauseApp(true);
    probe->run(2);
    tapAt(beside, 0.1f);
    Runtime::Input::Feed::pointerDown(0, beside);
    probe->run(1);
    Runtime::Input::Feed::pointerUp(0, beside);
    probe->run(0.1f);
    EXPECT_TRUE(probe->visible(OFFER));
    tapAt(Runtime::Touch::reach(*probe->object("Screens/Revive/Panel/Title")).value(), 0.8f);
    EXPECT_TRUE(probe->visible(OFFER)) << "the panel is no place beside it";
    // By now the offer has been in front of him long enough, and the same spot that was ignored
    // twice declines it.
    tapAt(beside, 1.5f);
    EXPECT_TRUE(probe->visible(RESULTS));
}

TEST_F(EndOfRun, WhoClicksOnHisFoesKeepsHisRun) {
    loseWithALife();
    // The cross can be located only while the offer is open, so its place is noted now and pressed
    // later, during the fight and while the next offer appears.
    const auto cross = Runtime::Touch::reach(*probe->object("Screens/Revive/Panel/Close")).value();
    probe->run(1);
    ASSERT_TRUE(probe->tap("Screens/Revive/Panel/Buttons/Revive"));
    // Half the time goes to quick clicks, half to presses of 0.6 seconds. For two seconds the long
    // ones begin at 0 and 0.8, as 1.6 lies beyond the half.
    const auto fightOn = [&](float seconds) {
        for (const float held : {0.05f, 0.6f})
            for (float since = 0; since < seconds / 2; since += held + 0.2f) {
                Runtime::Input::Feed::pointerDown(-1, cross);
                probe->run(held);
                Runtime::Input::Feed::pointerUp(-1, cross);
                probe->run(0.2f);
            }
    };
    fightOn(2);
    lose();
    fightOn(4.5f);
    EXPECT_TRUE(probe->visible(OFFER));
    // A second without a click, and then one on the same spot is taken as an answer.
    probe->run(1);
    tapAt(cross, 1.5f);
    EXPECT_TRUE(probe->visible(RESULTS)) << "he has seen it";
}

// The offer would end before his hand has rested. What has a price he sees first.
TEST_F(EndOfRun, WhoClicksOnALifeGetsIt) {
    for (auto* foe : context.currentGame->GetCreatures()) foe->hp.Reset(1'000'000);  // or he wins meanwhile
    profile().AddBonus(BonusType::LIFE, 1);
    loseWithALife();
    const auto placeOf = [&](const char* button) { return Runtime::Touch::reach(*probe->object(button)).value(); };
    // Both places have to be noted before the life is taken, as the buttons are gone afterwards.
    const auto held = placeOf("Screens/Revive/Panel/Buttons/Revive"),
               free = placeOf("Screens/Revive/Panel/Buttons/Watch");
    tap("Screens/Revive/Panel/Buttons/Revive", 2);
    const auto clickOn = [&](Runtime::Vector2 place, float seconds) {
        // One tap every 0.7 seconds: three in two seconds, at 0, 0.7 and 1.4, and five in three
        // seconds.
        for (float since = 0; since < seconds; since += 0.7f) tapAt(place, 0.7f);
    };
    const auto loseWhileHeClicksOn = [&](Runtime::Vector2 place) {
        run().wastedLives = 0;
        // Prepares the offer as for a new run, so that the second round doesn't depend on what the
        // first one left behind.
        probe->object("Screens/Revive")->get<Korvath::GUI::Scene::GameOverMenu>()->OnStartGame();
        clickOn(place, 2);
        lose();
        clickOn(place, 3);
    };
    loseWhileHeClicksOn(held);
    EXPECT_TRUE(probe->visible(OFFER));
    // The clicks never paused for long, yet two seconds more are enough: the life is taken before
    // the countdown can end. The free one needs less, as nothing is spent on it.
    clickOn(held, 2);
    EXPECT_EQ(context.gameMaster->status(), Korvath::Game::GameStatus::Active);
    loseWhileHeClicksOn(free);
    EXPECT_FALSE(probe->visible(OFFER)) << "the video begins";
    EXPECT_FALSE(shown(RESULTS));
}

TEST_F(EndOfRun, NobodyIsAskedWhetherHeQuitsBeforeTheResults) {
    loseWithALife();
    probe->run(1);
    tap("Screens/Revive/Panel/Close", 0.2f);
    // Between the refusal and the results no screen is open that would take the back key. It must
    // not reach the question whether he wants to quit.
    for (int press = 0; press < 3; ++press) {
        probe->back();
        probe->run(0.2f);
    }
    EXPECT_FALSE(probe->visible(RESULTS));
    // The results count as shown before they are fully visible. Pressing back in between must not
    // close the game or keep them from appearing.
    ASSERT_TRUE(until([&] { return shown(RESULTS); }));
    for (int press = 0; press < 2; ++press) {
        probe->back();
        probe->run(0.1f);
    }
    EXPECT_FALSE(probe->app().quitting()) << "they are still coming";
    probe->run(1);
    EXPECT_TRUE(probe->visible(RESULTS));
}

// In which order window and press tell of him depends on the desktop.
TEST_F(EndOfRun, APressThatBringsHimBackDeclinesNothing) {
    loseWithALife();
    const auto beside = Runtime::Touch::reach(*probe->object("Screens/Revive/Dim")).value();
    // In the first round the press arrives while the game still counts as left, in the second the
    // window has reported his return already. In neither may it decline the offer.
    for (const bool windowTellsFirst : {false, true}) {
        SCOPED_TRACE(windowTellsFirst);
        probe->run(1.2f);
        probe->pauseApp(true);
        probe->run(2);
        if (windowTellsFirst) probe->pauseApp(false);
        tapAt(beside, 0.5f);
        ASSERT_TRUE(probe->visible(OFFER));
    }
}

TEST_F(EndOfRun, TheCountdownDeclines) {
    loseWithALife();
    // More than the six seconds of the countdown, so the offer closes by itself and the results
    // follow as after a refusal.
    probe->run(6.2f);
    EXPECT_FALSE(shown("Screens/Revive"));
    probe->run(1);
    EXPECT_TRUE(probe->visible(RESULTS));
}

TEST_F(EndOfRun, TheOfferWaitsForWhoIsInAnotherWindow) {
    loseWithALife();
    probe->run(2);
    const std::string left = text("Screens/Revive/Panel/Timer/Text");
    probe->pauseApp(true);
    probe->run(10);
    EXPECT_EQ(text("Screens/Revive/Panel/Timer/Text"), left);
    EXPECT_FALSE(shown("Screens/Pause"));
    probe->pauseApp(false);
    // Two seconds had passed before he left, and the ten he was away don't count. After three more
    // it is five of six and the offer is still open; four later it has ended.
    probe->run(3);
    EXPECT_TRUE(probe->visible(OFFER));
    probe->run(4);
    EXPECT_TRUE(probe->visible(RESULTS));
}

TEST_F(EndOfRun, NothingPausesWhileALifeIsOffered) {
    loseWithALife();
    probe->back();
    // Neither the back key nor leaving the game may open the pause screen over the offer, and the
    // offer has to react to its own buttons afterwards.
    probe->pauseApp(true);
    probe->pauseApp(false);
    probe->run(0.5f);
    EXPECT_FALSE(shown("Screens/Pause"));
    EXPECT_TRUE(probe->tap("Screens/Revive/Panel/Close"));
    probe->run(2);
    EXPECT_TRUE(probe->visible(RESULTS));
}

TEST_F(EndOfRun, ALifeThatCannotBeBoughtLeavesTheOfferAsItWas) {
    profile().SetCredits(1000);
    lose();
    probe->run(1.4f);
    auto& offer = *probe->object("Screens/Revive")->get<Korvath::GUI::Scene::GameOverMenu>();
    // The purchase is under way when Decline() is called, and that call has to be ignored. The
    // offer is still open at the end and the run is still lost, not given up.
    offer.OnBuyBtnClick();
    EXPECT_FALSE(probe->object("Screens/Revive/Panel/Close")->get<Runtime::Button>()->interactable())
        << "nobody answers while he pays";
    offer.Decline();
    ASSERT_TRUE(probe->runUntil([&] { return lines("GameOverMenu.onBuyOneLifeFail") > 0; }));
    // Without crystals the countdown would have run out within these eight seconds. It has to
    // stand still as long as the small bank is open over the offer.
    profile().SetCredits(0);
    probe->run(8);
    EXPECT_TRUE(probe->tap("Dialogs/ReducedBank/Close")) << "the countdown waits for who looks for crystals";
    EXPECT_EQ(lines("GameOverMenu.onBuyOneLifeFail(2)"), 1);
    EXPECT_TRUE(probe->visible(OFFER));
    EXPECT_EQ(context.gameMaster->status(), Korvath::Game::GameStatus::Lose);
}

// No pool takes back his companion, nor a creature that the chapter hadn't planned.
TEST_F(EndOfRun, NobodyFightsOnBehindTheResults) {
    using namespace Korvath::Common;
    // The companion comes with the equipment, so he is put there before the next stage is built.
    run().hero->equipment.at(static_cast<size_t>(EquipmentType::PET)) =
        Korvath::makeShared<Generated::Korvath::Model::EquipmentItem>(CurrencyType::FLYING_EYE, int16_t{1});
    enterNextStage();
    const auto& foxfire = *the<Korvath::Game::Config::ConfigRepository>().GetCreatureDef("Foxfire");
    const auto& stranger = context.maker->CreateMonsterAndAddToCreatures(foxfire, 2, -4, true);
    // So many points that nobody kills the creature before the end. It is added by hand and is not
    // part of the stage's plan, the case that is easily forgotten when a stage is cleared.
    stranger.get<Client::Engine::CreatureBehaviour>()->creature->hp.Reset(1'000'000);
    const auto place = stranger.position();
    EXPECT_NE(heardWithin(3).find("MagicShot"), std::string::npos) << "of his companion";
    // A place that he can't reach keeps him for some seconds.
    EXPECT_TRUE(until([&] { return stranger.position() != place; }));

    run().purchasedLives = run().wastedLives = 3;
    context.playerHero->hp.ChangeTo(0, true);
    ASSERT_TRUE(until([&] { return probe->visible(RESULTS); }));
    probe->run(3);  // what flew has come down
    const auto last = stranger.position();
    // Ten seconds without a sound or a step: neither the companion shoots nor the stranger walks
    // behind the results.
    EXPECT_EQ(heardWithin(10), "");
    EXPECT_EQ(stranger.position(), last);
}

TEST_F(EndOfRun, WithoutAServerTheResultsFollowAtOnce) {
    Korvath::Settings::GameSettings::ServerPingEnabled = true;
    // Waits until a ping has failed, as the loss is judged by what is known of the server at that
    // moment.
    ASSERT_TRUE(probe->runUntil([&] { return lines("success=False") > 0; }));
    profile().AddBonus(BonusType::LIFE, 1);
    lose();
    // Not Lose but Inactive right away, so no offer is prepared. The life he holds must not be
    // used up.
    EXPECT_EQ(context.gameMaster->status(), Korvath::Game::GameStatus::Inactive);
    probe->run(1.5f);
    EXPECT_TRUE(probe->visible(RESULTS));
    EXPECT_EQ(profile().GetBonusCount(BonusType::LIFE), 1);
}

// What was to open doesn't, and the next run begins where the menu will.
TEST_F(EndOfRun, WhoLeavesBeforeTheOfferIsAskedNothingMore) {
    profile().AddBonus(BonusType::LIFE, 1);
    lose();
    // Half a second after the fall, before the offer is due. What was planned for later has to be
    // dropped when he leaves, while the run is still recorded, once.
    probe->run(0.5f);
    the<Korvath::GUI::AppMenu>().sceneMenu()->QuitToMainMenu();
    probe->run(3);
    EXPECT_FALSE(shown("Screens/Revive"));
    EXPECT_FALSE(shown("Screens/Results"));
    EXPECT_EQ(records(), 1);
    EXPECT_TRUE(probe->visible("Menu/Tabs/Map/Content/Play"));
}

TEST_F(EndOfRun, WhoGainedLevelsAtTheLastDoorChoosesBeforeTheResults) {
    auto& levels = the<Korvath::Game::Player::AdventureLevelUpController>();
    context.levelRunner->Shutdown();
    levels.GiveAbilities(4);  // each leaves some time between it and the next
    the<Korvath::GUI::AppMenu>().sceneMenu()->ShowVictoryMenu();
    ASSERT_TRUE(until([&] {
        // Tries all nine cells at each turn, since it isn't known which can be tapped. The results
        // may come only when the four choices have been made.
        for (int cell = 1; cell <= 9; ++cell) probe->tap("Screens/Roulette/Panel/Strip/Cells/" + std::to_string(cell));
        return shown("Screens/Results");
    }));
    EXPECT_FALSE(levels.IsChoiceDue());
    EXPECT_FALSE(shown("Screens/Roulette"));
}

TEST_F(EndOfRun, NothingPausesAStageThatIsOver) {
    run().coins = 5;
    context.levelRunner->Shutdown();
    the<Korvath::GUI::AppMenu>().sceneMenu()->ShowVictoryMenu();
    // The result of this tap is left open, as the button may be gone already. What counts is that
    // no pause screen appears and the results aren't held up.
    probe->tap("Screens/Fight/Hud/Pause");
    probe->pauseApp(true);
    probe->pauseApp(false);
    probe->run(1.5f);
    EXPECT_FALSE(shown("Screens/Pause"));
    EXPECT_TRUE(probe->visible(RESULTS));
}

}  // namespace
