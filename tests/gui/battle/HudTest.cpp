/*
 * Drives a stage through the probe and checks what the fight's screen shows: the wave counter, the
 * experience bar, the notice of a learnt ability, the skill button and the boss bar. The tests
 * change the model or call the screen directly, let time run, and then read widths, texts,
 * positions and visibility by scene path. Since much of it is animated, the run between a change
 * and its reading belongs to the expectation. The boss tests share a fixture that names a boss
 * before he arrives and measures the bar against the HP expected of him.
 */
#include <algorithm>
#include <cmath>
#include <functional>

#include "StageTest.h"
#include "battle/AiCreature.h"
#include "battle/CreatureDef.h"
#include "battle/hero/ActiveSkill.h"
#include "battle/levels/WaveSpawner.h"
#include "data/Enums.h"
#include "game/config/ConfigRepository.h"
#include "game/config/IChapterDef.h"
#include "game/run/LevelParams.h"
#include "game/run/LocalLevelRunner.h"
#include "game/run/SceneObjects.h"
#include "gui/battle/BattleUI.h"
#include "gui/battle/BossHpBar.h"
#include "gui/battle/SceneMenu.h"
#include "protocol/Items.h"
#include "protocol/Profile.h"
#include "runtime/base/Time.h"
#include "runtime/drawing/Canvas2D.h"
#include "runtime/drawing/Particles.h"
#include "runtime/drawing/Screen.h"
#include "runtime/scene/Routine.h"
#include "runtime/scene/Scene.h"
#include "runtime/widgets/Canvas.h"
#include "runtime/widgets/Rectangle.h"
#include "scene/Gateway.h"
#include "scene/makers/CreatureData.h"
#include "scene/makers/SceneObjectMaker.h"
#include "windows/AppMenu.h"

namespace {

// Stands in for the level's spawner with numbers that the test sets by hand. Update does nothing,
// so neither the wave nor its seconds move on by themselves while frames run.
struct Waves : Korvath::Model::Levels::WaveSpawner {
    int32_t current = 1, count = 3;
    bool limited = true, all = false;
    float seconds = 0;

    int32_t CurWave() const override { return current; }
    int32_t WavesCount() const override { return count; }
    bool IsWaveTimeLimited() const override { return limited; }
    float SecondsToNextWave() const override { return seconds; }
    void Update() override {}
    bool AllWavesSpawned() const override { return all; }
    bool DistributeDrop(const Drops&) override { return false; }
};

struct Hud : StageTest {
    float width(std::string_view path) const { return Runtime::rectangle(*probe->object(path)).width(); }

    // Bound while the fixture is constructed, after its base, so the fight's screen must exist by
    // then.
    Korvath::GUI::Battle::BattleUI& hud = *probe->object("Screens/Fight/Hud")->get<Korvath::GUI::Battle::BattleUI>();
};

TEST_F(Hud, CountsWavesAndTheSecondsToTheNext) {
    auto made = std::make_unique<Waves>();
    // The reference is taken before ownership moves to the game master. The object itself stays
    // where it is on the heap, so the test can go on changing its fields.
    Waves& waves = *made;
    context.gameMaster->SetWaveSpawner(std::move(made));
    const auto informer = [&](int32_t current, float seconds) {
        waves.current = current;
        waves.seconds = seconds;
        probe->run(0.7f);
        return shown("Screens/Fight/Hud/Waves") ? text("Screens/Fight/Hud/Waves/Text") : "";
    };
    EXPECT_EQ(informer(0, 0), "") << "those who stand there from the start are no wave";
    // Seconds are rounded up: 12.2 reads 13 and 0.2 still reads 1. Only at exactly 0 does the
    // countdown drop out and leave the bare wave number.
    EXPECT_EQ(informer(1, 12.2f), say("{Wave} 1/3 {WaveCountdown}: 13 {SecondsShort}"));
    EXPECT_EQ(informer(2, 0.2f), say("{Wave} 2/3 {WaveCountdown}: 1 {SecondsShort}"));
    EXPECT_EQ(informer(2, 0), say("{Wave} 2/3"));
    EXPECT_EQ(informer(3, 5), say("{Wave} 3/3")) << "nothing comes behind the last one";
    waves.limited = false;
    EXPECT_EQ(informer(2, 5), say("{Wave} 2/3"));
    // With all waves out, or with just one wave in the level, the whole informer goes, not only
    // its countdown.
    waves.all = true;
    EXPECT_EQ(informer(3, 5), "");
    waves.all = false;
    waves.count = 1;
    EXPECT_EQ(informer(1, 5), "");
}

TEST_F(Hud, FillsTheExperienceAlsoInAPausedGame) {
    constexpr const char* FILL = "Screens/Fight/Hud/Bars/Experience/Fill";
    int called = 0;
    hud.SetLevel(3, false);
    hud.AddExpProgress(0.25f, false, false);
    // The full bar is 752 wide, so a quarter of it is 188.
    EXPECT_EQ(width(FILL), 188);
    // Game time stands still from here, yet the bar must grow, so its animation may not depend on
    // the scaled clock.
    Runtime::Time::setScale(0);
    hud.AddExpProgress(1, true, true, {&hud, [&] { ++called; }});
    hud.AnimateExpProgress();
    // Halfway the bar has grown but the callback must not have come. After 0.3 s in all it has
    // been full, has fallen back to 0 and has called exactly once.
    probe->run(0.15f);
    EXPECT_GT(width(FILL), 188);
    EXPECT_EQ(called, 0);
    probe->run(0.15f);
    EXPECT_EQ(width(FILL), 0) << "a new level begins";
    EXPECT_EQ(called, 1);
    Runtime::Time::setScale(1);
    probe->run(0.2f);
    // Filling the bar doesn't raise the number by itself: it stays 3 until SetLevel is called.
    // With the second argument true, MAX replaces the number, so 11 is not shown.
    EXPECT_EQ(text("Screens/Fight/Hud/Bars/Experience/Level"), say("{Lvl} 3"));
    hud.SetLevel(11, true);
    probe->run(0.2f);
    EXPECT_EQ(text("Screens/Fight/Hud/Bars/Experience/Level"), say("{Lvl} MAX"));
}

// Who goes on with a run at its highest level, and may then grow further.
TEST_F(Hud, EndsALevelAlsoWhereTheBarIsFull) {
    // The second call adds to a bar that is already full, so there is no way left to animate. The
    // level must end all the same, with an empty bar and one call, or whoever waits for the
    // callback would wait forever.
    int called = 0;
    hud.AddExpProgress(1, false, false);
    hud.AddExpProgress(1, true, true, {&hud, [&] { ++called; }});
    hud.AnimateExpProgress();
    probe->run(0.3f);
    EXPECT_EQ(width("Screens/Fight/Hud/Bars/Experience/Fill"), 0);
    EXPECT_EQ(called, 1);
}

TEST_F(Hud, TellsForFiveSecondsWhatWasLearnt) {
    hud.ShowAbility(Korvath::Model::Abilities::AbilityType::FireShots);
    probe->run(1);
    EXPECT_TRUE(shown("Screens/Fight/Hud/Learnt"));
    EXPECT_EQ(text("Screens/Fight/Hud/Learnt/Title"), say("{AbilityFireShots}"));
    probe->run(3);
    EXPECT_TRUE(shown("Screens/Fight/Hud/LearntMore"));
    const auto& words = *probe->object("Screens/Fight/Hud/LearntMore");
    const auto& plate = *probe->object("Screens/Fight/Hud/LearntPlate");
    // Checked again and again until the notice is gone, so the plate and the words are compared
    // along the whole way out and not just at its end. Four seconds have passed by now, and three
    // more are allowed.
    const auto gone = [&] {
        EXPECT_EQ(plate.active(), words.active());
        EXPECT_EQ(plate.localPosition().x, words.localPosition().x) << "the words lost their plate";
        return !words.active();
    };
    EXPECT_TRUE(probe->runUntil(gone, 3));
    EXPECT_FALSE(shown("Screens/Fight/Hud/Learnt"));
}

TEST_F(Hud, TellsItBetweenTheCoinsOfALongRunAndThePause) {
    hud.UpdateCoins(2'888);
    hud.ShowAbility(Korvath::Model::Abilities::AbilityType::FireShots);
    probe->run(1);
    const auto box = [&](std::string_view path) { return Runtime::rectangle(*probe->object(path)).pixels(); };
    const auto& coins = *probe->object("Screens/Fight/Hud/Coins/Count")->get<Runtime::Text>();
    const Runtime::Box2 notice = box("Screens/Fight/Hud/LearntPlate");
    // What counts is the width of the text as laid out plus its outline, since the text's
    // rectangle alone doesn't tell where the digits end.
    EXPECT_LT(coins.rectangle().pixels().x + coins.textSize().x + coins.outline, notice.x);
    EXPECT_LT(notice.x + notice.width, box("Screens/Fight/Hud/Pause").x);
}

TEST_F(Hud, LetsTheHeroGlowFromHisFirstChoiceOn) {
    profile().SetExperience(1);  // or the tutorial comes again, which has none
    the<Korvath::GUI::AppMenu>().sceneMenu()->QuitToMainMenu();
    play();
    // The tap fails as long as the cell can't be pressed, so repeating it also waits for the
    // roulette to arrive.
    ASSERT_TRUE(until([&] { return probe->tap("Screens/Roulette/Panel/Strip/Cells/1"); }));
    probe->run(1);
    EXPECT_TRUE(shown("Screens/Fight/Hud/Learnt"));
    const auto glows = context.playerObject->child("Around")->allBelow<Runtime::Particles>();
    EXPECT_EQ(std::ranges::count_if(glows, &Runtime::Particles::playing), 1);
}

TEST_F(Hud, FinishesItsNoticeWhileAWindowHoldsTheFight) {
    hud.ShowAbility(Korvath::Model::Abilities::AbilityType::FireShots);
    // Stops the notice while it is still on its way in. All three parts must then reach x 0, their
    // place of rest, although the fight is held.
    probe->run(0.2f);
    hud.OnPauseClick();
    probe->run(1);
    for (const char* part : {"LearntPlate", "Learnt", "LearntMore"})
        EXPECT_EQ(probe->object(std::string("Screens/Fight/Hud/") + part)->localPosition().x, 0) << part;
}

// Who chooses in the door is in the next room before the notice has come.
TEST_F(Hud, TellsNothingInTheNextRoomOfWhatWasLearntInTheLast) {
    // Kept only to be compared: another game master means that the next room has begun.
    const auto* lastRoom = context.gameMaster;
    context.gameMaster->ChangeStatus(Korvath::Game::GameStatus::Win);
    hud.ShowAbility(Korvath::Model::Abilities::AbilityType::FireShots);
    // Raised by hand, so that the hero need not walk to the door and the notice is still pending
    // when the room changes.
    probe->object("Battle/Stage/Door")->get<Korvath::GUI::Scene::Gateway>()->Entered.raise();
    ASSERT_TRUE(until([&] { return context.gameMaster != lastRoom; }));
    probe->run(1);
    for (const char* part : {"LearntPlate", "Learnt", "LearntMore"})
        EXPECT_FALSE(shown(std::string("Screens/Fight/Hud/") + part)) << part;
}

TEST_F(Hud, LetsTheHeroBeSeenBelowTheSkillsButton) {
    Runtime::SceneObject& button = *probe->object("Screens/Fight/Hud/Skill");
    // Switched on by hand, because no amulet has been put on in this test.
    button.setActive(true);
    Runtime::Screen::resize(1536, 2048);
    const auto alphaAt = [&](Runtime::Vector3 place) {
        // The scene object and the hero of the model each hold a position, and both must be moved
        // to the same place.
        context.playerObject->setPosition(place);
        context.playerHero->Place(place.x, place.z);
        probe->run(0.7f);
        return button.get<Runtime::CanvasGroup>()->alpha();
    };
    // On the wide 3:4 screen x 4.4 lies beneath the button, which must fade below half. On 9:16
    // the same place is clear of it, and the button stays opaque.
    EXPECT_LT(alphaAt({4.4f, 0, -11.6f}), 0.5f);
    EXPECT_GT(alphaAt({0, 0, -11.6f}), 0.95f);
    Runtime::Screen::resize(1080, 1920);
    EXPECT_GT(alphaAt({4.4f, 0, -11.6f}), 0.95f) << "nothing covers him there";
}

TEST_F(Hud, TheSkillsButtonLooksClosedUntilItIsCharged) {
    using namespace Korvath::Common;
    // Put into the run's equipment, which the hero only takes over when the next stage is entered.
    run().hero->equipment.at(static_cast<size_t>(EquipmentType::AMULET)) =
        Korvath::makeShared<Generated::Korvath::Model::EquipmentItem>(CurrencyType::FIRE_AMULET, int16_t{1});
    enterNextStage();
    // Judges by what is painted: it steps one frame, finds the quad that carries the icon's
    // picture and calls the skill closed if that quad is translucent. The icon must therefore be
    // on the screen.
    const auto looksClosed = [&] {
        probe->step();
        const auto* icon = probe->object("Screens/Fight/Hud/Skill/Icon")->get<Runtime::Image>()->picture();
        return std::ranges::find(Runtime::paintCanvases(), icon, &Runtime::Quad2D::picture)->color.a < 1;
    };
    // Looked up anew at each call, since a new stage may bring another hero with another skill
    // object.
    const auto skill = [&]() -> auto& { return *context.playerHero->activeSkill; };
    // One short of the required charge still counts as closed, and the single increase after it
    // opens the button.
    skill().SetCharge(skill().def.requiredCharge - 1);
    EXPECT_TRUE(looksClosed());
    skill().IncreaseCharge();
    EXPECT_FALSE(looksClosed());

    lose();
    context.levelRunner->Revive();
    EXPECT_FALSE(looksClosed()) << "he has risen again";
    enterNextStage();
    EXPECT_FALSE(looksClosed()) << "the next room";
    skill().SetCharge(0);
    probe->run(0.5f);
    EXPECT_TRUE(looksClosed());
}

// The experience bar and the boss bar take turns in the same place, so the tests check both: one
// shown, the other hidden.
struct BossHud : Hud {
    static constexpr const char* EXPERIENCE = "Screens/Fight/Hud/Bars/Experience";
    static constexpr const char* BOSSES = "Screens/Fight/Hud/Bars/Bosses";
    static constexpr const char* FILL = "Screens/Fight/Hud/Bars/Bosses/Fill";

    // Puts an inactive object with the boss's id among the level's waves. UpdateBossHp can then
    // count him in before any such creature exists.
    void nameBoss() {  // one whom the level expects
        auto& named = Runtime::Scene::create("Named");
        named.setParent(the<Korvath::Scene::SceneObjects>().levelRoot->child("Waves"));
        named.setActive(false);
        named.add<Korvath::Game::Behaviours::CreatureData>().id = def.id;
        bar.UpdateBossHp(context);
    }

    Korvath::GUI::Battle::BossHpBar& bar =
        *probe->object("Screens/Fight/Hud/Bars")->get<Korvath::GUI::Battle::BossHpBar>();
    const Korvath::Model::Agents::CreatureDef& def =
        *the<Korvath::Game::Config::ConfigRepository>().GetCreatureDef(190);
    // Must stay below def, which it reads, because members are initialised in the order of their
    // declaration. Rounded to a whole number, as HP are counted in whole points.
    const float expected = std::nearbyint(context.levelParams->enemyHpModifier * def.baseHpLevel * 165);
};

TEST_F(BossHud, SumsTheBossesUp) {
    EXPECT_TRUE(shown(EXPERIENCE) && !shown(BOSSES));

    nameBoss();
    EXPECT_TRUE(!shown(EXPERIENCE) && shown(BOSSES));
    EXPECT_EQ(width(FILL), 752);

    context.maker->CreateMonsterAndAddToCreatures(def, 0, -3, true);
    auto& boss = *context.currentGame->GetCreatures().back();
    const int32_t hit = boss.hp.maxValue / 4;
    boss.hp.Change(-hit);  // before the bar knows it
    probe->run(0.8f);
    // If the boss has just the expected HP, a quarter lost leaves 564 of 752 and a second quarter
    // leaves 376.
    EXPECT_NEAR(width(FILL), 752 * (1 - static_cast<float>(hit) / expected), 1);
    boss.hp.Change(-hit);
    probe->run(0.3f);
    EXPECT_NEAR(width(FILL), 752 * (1 - static_cast<float>(2 * hit) / expected), 1);
    // More than the bar still holds, which must end it and not turn its width negative.
    bar.OnBossDamaged(-boss.hp.maxValue);
    probe->run(0.3f);
    EXPECT_TRUE(shown(EXPERIENCE) && !shown(BOSSES));
}

TEST_F(BossHud, GivesWayAlsoWhenTheLastBlowCostsNextToNothing) {
    // Leaves a single point. With 10000 expected that would be less than a tenth of a pixel, so
    // the bar has to decide by HP and not by its visible width.
    const auto most = static_cast<int32_t>(expected) - 1;
    nameBoss();
    for (const float pause : {0.3f, 0.17f}) {  // also while the bar still shrinks
        bar.UpdateBossHp(context);
        bar.OnBossDamaged(-most);
        probe->run(pause);
        EXPECT_TRUE(shown(BOSSES));
        bar.OnBossDamaged(-1);
        probe->run(0.3f);
        EXPECT_TRUE(shown(EXPERIENCE) && !shown(BOSSES)) << pause;
    }
}

// Few frames a second, and a blow in each.
TEST_F(BossHud, FollowsQuickBlows) {
    constexpr float FRAME = 0.125f;
    // Each blow takes a twentieth, about 38 pixels, so ten blows bring the bar to half. The
    // tolerance of 75 lets it lag by roughly two blows. An animation that started over at each
    // blow without catching up would fall further behind.
    const auto hit = static_cast<int32_t>(expected / 20);
    int32_t lost = 0;
    nameBoss();
    Runtime::repeatEvery(bar, FRAME, [&] {
        bar.OnBossDamaged(-hit);
        lost += hit;
    });
    for (int frame = 1; frame <= 10; ++frame) {
        probe->step(FRAME);
        EXPECT_NEAR(width(FILL), 752 * (1 - static_cast<float>(lost) / expected), 75) << frame;
    }
}

TEST_F(BossHud, StaysForWhoIsHealedOrComesNext) {
    const auto all = static_cast<int32_t>(expected);
    // Two ways back for an empty bar: a positive change, which heals, and a fresh count of the
    // level's bosses.
    const std::function<void()> ROWS[] = {[&] { bar.OnBossDamaged(all); }, [&] { bar.UpdateBossHp(context); }};
    nameBoss();
    for (const auto& comeBack : ROWS) {
        bar.UpdateBossHp(context);
        bar.OnBossDamaged(-all);
        // Short enough that the bar has not yet given way to the experience, so its leaving must
        // be called off.
        probe->run(0.1f);
        comeBack();
        probe->run(0.3f);
        EXPECT_TRUE(!shown(EXPERIENCE) && shown(BOSSES));
        EXPECT_EQ(width(FILL), 752);
    }
}

TEST_F(Hud, CountsABossOnceWhoStandsInHisLevel) {
    auto& stages = *context.levelRunner;
    const auto& chapter = *stages.currentChapterDef();
    const auto& last = *chapter.GetChapterStagesDef(10);
    const auto& level = *last.Levels().front();
    const auto& scene = the<Korvath::Scene::SceneObjects>();
    // The old level must be shut down and its root destroyed before the new one is created, or
    // both would stand in the scene.
    stages.Shutdown();
    scene.levelRoot->destroy();
    stages.StartLevelLoad(level.CreateLevelObject(*scene.rootSceneObject), chapter, level, "", false, {}, last);
    probe->run(0.1f);
    context.gameMaster->ChangeStatus(Korvath::Game::GameStatus::Inactive);
    const auto& creatures = context.currentGame->GetCreatures();
    const auto boss = std::ranges::find_if(creatures, [](const auto* creature) { return creature->def->isBoss; });
    ASSERT_NE(boss, creatures.end());
    probe->run(0.6f);
    (*boss)->hp.Change(-(*boss)->hp.maxValue / 2);
    probe->run(0.3f);
    // Half of his HP gone must show about 376. Were he counted once by name and once as a
    // creature, three quarters would remain and the bar would show 564.
    EXPECT_NEAR(width("Screens/Fight/Hud/Bars/Bosses/Fill"), 752 * (*boss)->hp.GetRate(), 5)
        << "the hero strikes it too";
}

}  // namespace
