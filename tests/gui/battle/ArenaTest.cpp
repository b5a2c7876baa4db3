/*
 * Checks the room in which a run is fought: its door, its borders, what the camera shows of it,
 * the stick, and the change from one room to the next. Arena starts each test in a running stage
 * and reaches the parts of the scene through its container. ShallowArena starts in a chapter of
 * its own, and CameraFits builds bare cameras to check sizes by numbers. A room is left by setting
 * the status to Win and touching the door; a new hero or a new level root is the sign that the
 * next one stands.
 */
#include "StageTest.h"
#include "battle/AiCreature.h"
#include "battle/damage/DamageInstance.h"
#include "game/config/IChapterDef.h"
#include "game/run/LevelParams.h"
#include "game/run/LocalLevelRunner.h"
#include "game/run/SceneObjectContainer.h"
#include "game/run/SceneObjects.h"
#include "runtime/base/Text.h"
#include "runtime/base/Time.h"
#include "runtime/drawing/Camera.h"
#include "runtime/drawing/Renderer.h"
#include "runtime/drawing/Screen.h"
#include "runtime/physics/Collider.h"
#include "runtime/physics/Navigation.h"
#include "runtime/scene/Scene.h"
#include "runtime/system/Input.h"
#include "runtime/widgets/Rectangle.h"
#include "scene/BorderAligner.h"
#include "scene/CreatureBehaviour.h"
#include "scene/Gateway.h"
#include "scene/controls/CameraFit.h"

namespace {

using Korvath::GUI::Scene::BorderAligner;
using Korvath::GUI::Scene::CameraFit;
using Korvath::GUI::Scene::Gateway;
using Korvath::Scene::SceneObjectContainer;
using Runtime::SceneObject;

struct Arena : StageTest {
    // Bound after the base has been built, so the probe already has the scene. The tests change
    // these parts directly, as when one takes the lower background away.
    SceneObjectContainer& parts = *probe->object("Battle")->get<SceneObjectContainer>();
};

TEST_F(Arena, TheDoorBarsTheWayUntilItOpens) {
    Gateway& door = *parts.gateway;
    int entered = 0;
    const auto listening = door.Entered.connect([&] { ++entered; });
    // The door bars the way by an obstacle somewhere below its object. It is looked up at each
    // call, so the same question can be asked before and after opening.
    const auto barred = [&] { return door.object().below<Runtime::Obstacle>(true)->enabled(); };
    EXPECT_TRUE(barred() && shown("Battle/Stage/Door/Closed") && !shown("Battle/Stage/Door/Glow"));

    door.onTouch(Runtime::Scene::create("Stranger"));
    // Whoever isn't the player doesn't count. His own touch does, even on a closed door, so
    // listeners have to decide for themselves whether he may pass.
    EXPECT_EQ(entered, 0);
    door.onTouch(*context.playerObject);
    EXPECT_EQ(entered, 1) << "a closed door tells, too";

    Runtime::Time::setScale(1);                                       // behind the choice of his first ability
    context.playerObject->get<Runtime::Walker>()->setEnabled(false);  // he would be led back
    // Put into the doorway, he is noticed by the running scene without a call of onTouch().
    // Opening then has to tell of him once more, though he hasn't moved in or out.
    context.playerObject->setPosition(door.object().position());
    probe->run(0.1f);
    EXPECT_EQ(entered, 2);
    door.Open();
    EXPECT_FALSE(barred() || shown("Battle/Stage/Door/Closed"));
    EXPECT_TRUE(shown("Battle/Stage/Door/Glow"));
    probe->run(0.1f);
    EXPECT_EQ(entered, 3) << "he stood in it already";
}

TEST_F(Arena, TheLowerBorderFollowsTheWalkArea) {
    const float border = parts.bottomCollider->position().z, land = parts.bottomBackground->position().z;
    const float full = parts.fullGround->bounds().size.z;
    BorderAligner aligner(parts);
    // The full depth leaves border and land where they are; a walk area 4 shorter moves both up by
    // 4. The distance between them stays the same.
    for (const float depth : {full, full - 4}) {
        auto& walk = Runtime::Scene::create("Walk").add<Runtime::BoxCollider>();
        walk.size = {9, 1, depth};
        aligner.Align(walk);
        EXPECT_FLOAT_EQ(parts.bottomCollider->position().z, border + full - depth);
        EXPECT_FLOAT_EQ(parts.bottomBackground->position().z, land + full - depth);
    }
    parts.bottomBackground = nullptr;
    // A new aligner is needed, made after the background was removed. It logs once that it is
    // disabled and leaves the border where the last round put it, at + 4.
    BorderAligner lame(parts);
    lame.Align(*context.levelRunner->WalkSurface());
    EXPECT_EQ(lines("BorderAligner is disabled: bottomBackground is missing"), 1);
    EXPECT_FLOAT_EQ(parts.bottomCollider->position().z, border + 4);
}

// The deepest room, as one who comes in sees it and one who goes on with a run at its door.
TEST_F(Arena, TheWholeRoomIsSeenBetweenBarsAndStick) {
    const auto& scene = the<Korvath::Scene::SceneObjects>();
    auto& stages = *context.levelRunner;
    const auto& chapter = *stages.currentChapterDef();
    const auto& last = *chapter.GetChapterStagesDef(10);
    const auto& level = *last.Levels().front();
    const auto pixels = [&](const char* path) { return Runtime::rectangle(*probe->object(path)).pixels(); };
    // Each way of entering loads the same level anew, and the old one has to be shut down and its
    // root destroyed first.
    for (const bool resumed : {false, true}) {
        stages.Shutdown();
        scene.levelRoot->destroy();
        Korvath::Game::Local::LevelParams params;
        params.resumeFromSavePoint = resumed;
        stages.StartLevelLoad(level.CreateLevelObject(*scene.rootSceneObject), chapter, level, "", false, params, last);
        probe->run(0.1f);
        const auto& room = stages.WalkSurface()->bounds();
        for (const auto& [width, height] : {std::pair{1080, 1920}, {1080, 2400}, {1440, 1920}, {1920, 1080}}) {
            SCOPED_TRACE(Runtime::format("{0} x {1}, resumed: {2}", width, height, resumed));
            Runtime::Screen::resize(width, height);
            const auto& camera = *Runtime::Camera::main();
            const Runtime::Vector3 upper = camera.toScreen({0, 0, room.max().z});
            const Runtime::Vector3 lower = camera.toScreen({0, 0, room.min().z});
            // In pixels from the lower left corner, so a greater y lies higher. The room's upper
            // edge has to stay under the bars and its lower edge above the bottom of the window.
            const Runtime::Box2 stick = pixels("Screens/Fight/Stick/Base");
            EXPECT_LT(upper.y, pixels("Screens/Fight/Hud/Bars").y);
            EXPECT_GT(lower.y, 0);
            // The stick lies either wholly below the room or clearly left of its middle. With a
            // stick 200 pixels wide and the middle at 960, its right edge must stay under 910.
            EXPECT_TRUE(stick.y + stick.height < lower.y || stick.x + stick.width < lower.x - stick.width / 4);
        }
    }
}

TEST_F(Arena, TheLandFillsTheWidestWindow) {
    // The corners of the land have to fall outside the window on both sides, or an empty strip
    // would be seen beside it.
    Runtime::Screen::resize(5120, 1440);
    for (const char* path : {"Arena/Around", "Bank/Ground"}) {
        const auto land = probe->object(path)->get<Runtime::Renderer>()->bounds();
        EXPECT_LT(Runtime::Camera::main()->toScreen(land.min()).x, 0) << path;
        EXPECT_GT(Runtime::Camera::main()->toScreen(land.max()).x, 5120) << path;
    }
}

TEST_F(Arena, NumbersStayInTheirRoom) {
    const auto numbers = [this] {
        // Counts the texts on all screens that show one of the two hits. Damage of 7 appears as
        // "-7".
        int count = 0;
        for (const auto* text : probe->object("Screens")->allBelow<Runtime::Text>())
            count += text->text() == "-7" || text->text() == "-8";
        return count;
    };
    const auto hit = [this](int32_t value) { context.playerHero->behaviour->Damage({.value = value}); };
    hit(7);
    probe->run(1);
    hit(8);
    EXPECT_EQ(numbers(), 2);
    // Numbers that are still floating have to go with their room. The hit that follows shows that
    // a number which was cut short doesn't spoil the next one.
    enterNextStage();
    EXPECT_EQ(numbers(), 0);
    hit(7);
    probe->run(1);
    EXPECT_EQ(numbers(), 1) << "as high and as long as any other";
}

TEST_F(Arena, AFingerInTheLowerHalfLeadsHim) {
    const float before = context.playerObject->position().z;
    const auto dragged = [&](const char* from, float up) { return probe->drag(from, {0, up}, 0.5f); };
    ASSERT_TRUE(dragged("Screens/Fight/Stick", 200));
    EXPECT_GT(context.playerObject->position().z, before + 0.5f);
}

TEST_F(Arena, TheStickGoesHomeFromWhoeverHoldsItAtTheEndOfARun) {
    SceneObject& fight = *probe->object("Screens/Fight");
    const SceneObject& base = *probe->object("Screens/Fight/Stick/Base");
    const Runtime::Vector3 home = base.position();
    Runtime::Input::Feed::pointerDown(0, {300, 700});
    probe->step();
    EXPECT_GT(distance(base.position(), home), 100);
    // Switched off and on while the finger is still down, the screen has to put the stick back by
    // itself, as nobody has let go of it.
    fight.setActive(false);
    fight.setActive(true);
    EXPECT_EQ(base.position(), home);
    Runtime::Input::Feed::pointerUp(0, {300, 700});
}

TEST_F(Arena, TheNextRoomIsFirstSeenWithAllWhoLiveInIt) {
    const auto& scene = the<Korvath::Scene::SceneObjects>();
    size_t met = 0;
    for (int room = 0; room < 4; ++room) {
        // Kept to see when the root is exchanged. From that moment, without another step, he has
        // to stand in the lower half and each creature has to have him as its target.
        const auto last = scene.levelRoot;
        context.playerObject->setPosition({0, 0, -1});
        context.gameMaster->ChangeStatus(Korvath::Game::GameStatus::Win);
        parts.gateway->onTouch(*context.playerObject);
        ASSERT_TRUE(until([&] { return scene.levelRoot != last; }));
        EXPECT_LT(context.playerObject->position().z, context.levelRunner->WalkSurface()->bounds().center.z);
        for (const auto* creature : context.currentGame->GetCreatures())
            EXPECT_EQ(creature->target, context.playerHero) << "it hasn't begun to live";
        met += context.currentGame->GetCreatures().size();
    }
    // Rooms without creatures would pass the check above without testing anything, so some must
    // have been met in the four.
    EXPECT_GT(met, 0u);
}

// Here he comes closer to the door than anywhere else.
struct ShallowArena : PlayTest {
    ShallowArena() : PlayTest("Chapter10/Faultline", KORVATH_ASSETS) {}
};

TEST_F(ShallowArena, WhoLeansOnTheDoorIsThroughWhenItOpensAndWhoStandsThereStays) {
    const auto& context = the<Korvath::Game::GameContext>();
    ASSERT_TRUE(until([&] { return context.playerHero && probe->visible("Screens/Fight/Hud/Pause"); }));
    for (const bool leans : {true, false}) {
        const auto* hero = context.playerHero;
        context.playerObject->setPosition({0, 0, -1});
        probe->holdKey("W");
        probe->run(1);
        // A second of walking against the closed door must not bring him through. A new hero here
        // would mean that he had passed.
        ASSERT_EQ(context.playerHero, hero);
        if (!leans) probe->releaseKey("W");
        for (auto* creature : context.currentGame->GetCreatures()) creature->hp.ChangeTo(0, false);
        // With the last foe dead the door opens. If W is still held he has to be in the next room
        // within three seconds; if he let go, he has to stay for those three.
        EXPECT_EQ(probe->runUntil([&] { return context.playerHero != hero; }, 3), leans);
    }
}

struct CameraFits : PlayTest {};

// Half the height of the view, for the design width of 1080.
TEST_F(CameraFits, ShowTheWholeWidthAndNeverTooLittleDepth) {
    // The full view is 1080 x 1920 with a half height of 9.6, so half its width is 5.4. At 0.8 of
    // the width it takes 9.6 / 0.8 = 12 to keep that. At 0.3 of the height 9.6 x 0.3 = 2.88 would
    // do for the width, but the lower limit of 8.1 applies.
    struct Case {
        Runtime::Box2 view;  // of a screen of 1080 x 1920
        float size;
    };
    for (const auto& [view, size] :
         {Case{{0, 0, 1, 1}, 9.6f}, Case{{0, 0, 0.8f, 1}, 12}, Case{{0, 0, 1, 0.3f}, 8.1f}}) {
        auto& camera = Runtime::Scene::create("Camera");
        auto& lens = camera.add<Runtime::Camera>();
        lens.view = view;
        camera.add<CameraFit>();
        probe->step();
        EXPECT_NEAR(lens.orthographicSize, size, 1e-4f);
    }
}

}  // namespace
