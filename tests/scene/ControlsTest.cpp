/*
 * Steers the hero by keys, by a stick or by direct calls, and reads back the direction his
 * navigation then holds. One fixture wires both controls to a shared handler, the next puts stones
 * in his way, and a separate one looks at the arrow drawn on the stick. Input from keys and stick
 * is taken up as frames go by, so time has to pass between a press and a check. Keys stay down
 * until they are let go, which means that a case has to release what it pressed before it can
 * count on a standstill.
 */
#include "../battle/Battle.h"
#include "runtime/drawing/Camera.h"
#include "runtime/physics/Navigation.h"
#include "runtime/scene/Resources.h"
#include "runtime/widgets/Canvas.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/Joystick.h"
#include "scene/Navigation.h"
#include "scene/controls/GuiControls.h"
#include "scene/controls/KeyboardControls.h"
#include "scene/controls/NavMeshInputHandler.h"
#include "scene/controls/PlayerCamera.h"
#include "services/GameRegister.h"
#include "windows/AppMenu.h"

namespace {

using Runtime::TouchPhase;
using Runtime::Vector3;

// Both controls sit on the hero and feed the same handler, so a case can tell whether one of them
// disturbs the other. Members are built in the order they are declared and before the
// constructor's body, which is why the handler can be passed on there.
struct Steering : Battle {
    explicit Steering(const std::string& assets = KORVATH_TEST_ASSETS) : Battle(assets) {
        addMonster(-4, -5);
        // The stick is registered before Init and the first frame, so it is there whenever the
        // touch controls look for it.
        Korvath::GameRegister::Get<Korvath::GUI::AppMenu>()->joystick = stick;
        keys.Init(handler);
        touch.Init(handler);
        frame();
    }

    // Empty means that he is not steered anywhere, which is not the same as a direction of length
    // zero.
    std::optional<Vector3> way() const { return hero.navigation->GetDirection(); }
    // The keys are still down when this returns; the 0.1 s only let the controls take up the
    // press.
    void hold(std::initializer_list<const char*> names) {
        for (const char* name : names) probe->holdKey(name);
        play(0.1f);
    }
    void letGo(std::initializer_list<const char*> names) {
        for (const char* name : names) probe->releaseKey(name);
        play(0.1f);
    }

    Runtime::Joystick& stick = Runtime::Scene::create("Stick").add<Runtime::Joystick>();
    Client::Controls::NavMeshInputHandler handler{heroView};
    Client::Controls::KeyboardControls& keys = heroObject.add<Client::Controls::KeyboardControls>();
    Client::Controls::GuiControls& touch = heroObject.add<Client::Controls::GuiControls>();
};

TEST_F(Steering, KeysAddUpToOneDirection) {
    constexpr float ASLANT = 0.70710677f;
    struct Row {
        std::initializer_list<const char*> held;
        std::optional<Vector3> way;
    };
    // Keys are summed and the sum is brought to length 1: Up and W together give 1 and not 2,
    // while W and Right give (1, 0, 1) / 1.414, about 0.707 each. W and S cancel out, and that
    // must read as empty.
    for (const Row& row : {Row{{"W"}, Vector3{0, 0, 1}}, Row{{"Up", "W"}, Vector3{0, 0, 1}},
                           Row{{"W", "Right"}, Vector3{ASLANT, 0, ASLANT}}, Row{{"Left"}, Vector3{-1, 0, 0}},
                           Row{{"S", "A"}, Vector3{-ASLANT, 0, -ASLANT}}, Row{{"W", "S"}, {}}}) {
        hold(row.held);
        EXPECT_EQ(way(), row.way) << *row.held.begin();
        letGo(row.held);
        EXPECT_FALSE(way());
    }
}

TEST_F(Steering, AnOppositeKeyStopsHim) {
    hold({"W"});
    EXPECT_TRUE(way());
    hold({"S"});
    EXPECT_FALSE(way());
    // Only S goes up. W has been down since the start and must count again without a new press.
    letGo({"S"});
    EXPECT_TRUE(way());
}

TEST_F(Steering, IdleKeysLeaveTheStickAlone) {
    // A push of 0.2 still yields a direction of length 1, because normalising is on unless a case
    // turns it off. The key controls run through the same frames with no key down; if they
    // reported a stop each time, the stick's direction would be lost.
    stick.play({0.2f, 0}, TouchPhase::Began);
    play(0.5f);
    EXPECT_EQ(way(), (Vector3{1, 0, 0}));
    EXPECT_GT(heroObject.position().x, 0.3f);
    stick.play({0, 0}, TouchPhase::Ended);
    play(0.1f);
    EXPECT_FALSE(way());
    EXPECT_EQ(touch.stickDirection, Vector3::ZERO);
}

TEST_F(Steering, NothingIsHeardWhileTheHandlerIsOffOrHeIsDead) {
    hold({"D"});
    handler.SetActive(false);
    // This release falls into the time when the handler is off, so the old direction stays until
    // the next input that is accepted.
    letGo({"D"});
    EXPECT_TRUE(way()) << "a stop is ignored, too";
    handler.SetActive(true);
    hold({"A"});
    EXPECT_EQ(way(), (Vector3{-1, 0, 0}));
    // Ignored input leaves the former direction in place, so he has to be stopped before he is
    // made inactive, or the last check could not find it empty.
    letGo({"A"});
    hero.active = false;
    hold({"A"});
    EXPECT_FALSE(way());
}

TEST_F(Steering, AStickCanMeanASlowWalk) {
    touch.alwaysNormalizeDirection = false;
    // Speed does not grow in proportion to the push: 0.1 already gives half of it, 0.225 gives
    // three quarters and 0.9 the whole.
    for (const auto& [push, speed] : {std::pair{0.1f, 0.5f}, {0.225f, 0.75f}, {0.9f, 1.0f}, {0.0f, 0.0f}}) {
        touch.UpdateMovement(0, push);
        EXPECT_NEAR(way()->length(), speed, 1e-5f) << push;
    }
}

TEST_F(Steering, APointNextToHimIsReached) {
    handler.OnMove(3, -4);
    // 3 and -4 make a length of 5, hence 0.6 and -0.8.
    EXPECT_NEAR(distance(*way(), {0.6f, 0, -0.8f}), 0, 1e-5f);
    // About 0.14 away counts as arrived, and this also clears the direction set by the call
    // before.
    handler.OnMove(0.1f, 0.1f);
    EXPECT_FALSE(way());
}

TEST_F(Steering, WithoutAStickKeysWork) {
    touch.object().destroy(touch);
    stick.object().destroy();
    auto& other = heroObject.add<Client::Controls::GuiControls>();
    other.Init(handler);
    // Many frames go by, yet the complaint about the absent stick may be logged just once.
    play(0.5f);
    EXPECT_EQ(lines("GuiControls"), 1);
    hold({"W"});
    EXPECT_TRUE(way());
}

// Only its depth follows, and a leap of more than 2 is no walk.
TEST_F(Steering, TheCameraFollowsInDepth) {
    SceneObject& eye = Runtime::Scene::create("Eye");
    eye.setTag("MainCamera");
    eye.setPosition({1, 20, 5});
    eye.add<Runtime::Camera>();
    eye.add<Korvath::Controls::PlayerCamera>().offset.z = -6;
    // The wanted depth is -1 - 6 = -7. The eye starts at 5, which is 12 away, so a single frame
    // takes it there.
    heroObject.setPosition({0, 0, -1});
    frame();
    EXPECT_EQ(eye.position(), (Vector3{1, 20, -7}));
    struct Row {
        Vector3 place;
        float delta, depth;
    };
    // In the first row he moves only sideways and the depth stays. Then the target is 0.9 - 6 =
    // -5.1, which is 1.9 away: 0.1 s covers 0.4 of that, giving -6.24, and 0.3 s covers it all
    // without overshooting. The last target, -2.5, is 2.6 away and is reached at once, however
    // short the frame.
    for (const Row& row : {Row{{3, 0, -1}, 0.1f, -7}, Row{{3, 0, 0.9f}, 0.1f, -6.24f}, Row{{3, 0, 0.9f}, 0.3f, -5.1f},
                           Row{{3, 0, 3.5f}, 0.01f, -2.5f}}) {
        heroObject.setPosition(row.place);
        frame(row.delta);
        EXPECT_NEAR(eye.position().z, row.depth, 1e-4f) << row.place.z;
    }
}

// He stands in the middle and pushes against stones.
struct AtStones : Steering {
    AtStones() : Steering(KORVATH_ASSETS) { hero.speed = 5; }

    static SceneObject& add(const std::string& prefab, Vector3 at) {
        SceneObject& thing = copy(*Runtime::Resources::objectTemplate("Prefabs/" + prefab), {});
        thing.setPosition(at);
        return thing;
    }
    static SceneObject& addStone(Vector3 at) {
        SceneObject& stone = Runtime::Scene::create("Stone");
        stone.setPosition(at);
        stone.add<Runtime::Obstacle>().size = {1.1f, 1, 1.1f};
        return stone;
    }

    // How often he turns until he lets go.
    int push(const char* key, float seconds) {
        int turns = 0;
        std::optional<Vector3> last;
        probe->holdKey(key);
        for (float played = 0; played < seconds; played += Runtime::Probe::FRAME) {
            frame();
            // The first direction is no turn, as there is none before it. Losing the direction
            // altogether would count as one.
            turns += last && way() != last;
            last = way();
        }
        probe->releaseKey(key);
        frame();
        EXPECT_FALSE(way());
        return turns;
    }
};

TEST_F(AtStones, HeWalksAroundASingleOne) {
    for (const auto& [key, ahead] :
         {std::pair{"W", Vector3{0, 0, 1}}, {"S", {0, 0, -1}}, {"A", {-1, 0, 0}}, {"D", {1, 0, 0}}}) {
        // Swapping x and z gives a line at right angles to the way ahead, so the same offsets
        // serve all four keys.
        const Vector3 aside{ahead.z, 0, ahead.x};
        for (const float off : {-0.4f, -0.1f, 0.0f, 0.1f, 0.4f}) {
            heroObject.setPosition({});
            SceneObject& stone = addStone(ahead * 1.5f + aside * off);
            // One turn to the side and one back to the pushed direction; more would mean that he
            // wavers.
            EXPECT_EQ(push(key, 1.2f), 2) << key << off;
            // The stone's far edge lies at 1.5 + 0.55 = 2.05, so he is clearly past it.
            EXPECT_GT(dot(heroObject.position(), ahead), 2.5f) << key << off;
            // A product of zero or less means that he ended on the side away from the offset. With
            // an offset of 0 either side will do.
            EXPECT_LE(dot(heroObject.position(), aside) * off, 0) << "the nearer side, " << key << off;
            stone.destroy();
        }
    }
}

// On his way up, where the left side is the nearer one.
TEST_F(AtStones, HeIsLedIntoNothingElse) {
    constexpr float CELL = 1.08f, ROW = 1.5f, BEFORE = ROW - CELL, BEHIND = ROW + CELL;
    constexpr const char* SPIKES = "Hazards/Spikes";
    enum Side { LEFT = -1, NONE, RIGHT };
    struct Row {
        const char* what;
        std::vector<Vector3> stones;
        std::vector<std::pair<const char*, Vector3>> others;
        Side side;
    };
    // The first stone, at x = 0.1, is shared by all rows and makes left the shorter way. In the
    // wall row that side is still open, but he is not to walk around a stone that has another
    // beside it.
    for (const Row& row : {
             Row{"one stone", {}, {}, LEFT},
             Row{"a wall", {{CELL, 0, ROW}}, {}, NONE},
             Row{"a niche", {{-CELL, 0, BEFORE}, {CELL, 0, BEFORE}}, {}, NONE},
             Row{"a stone on his way", {{-CELL, 0, BEFORE}}, {}, RIGHT},
             Row{"spikes beside it", {}, {{SPIKES, {-CELL, 0, ROW}}}, RIGHT},
             Row{"spikes behind these", {}, {{SPIKES, {-CELL, 0, BEHIND}}}, RIGHT},
             Row{"spikes farther on", {}, {{SPIKES, {-CELL, 0, BEHIND + CELL}}}, RIGHT},
             Row{"spikes on his way", {}, {{SPIKES, {-CELL, 0, BEFORE}}}, RIGHT},
             Row{"spikes on both sides", {}, {{SPIKES, {-CELL, 0, ROW}}, {SPIKES, {CELL, 0, ROW}}}, NONE},
             Row{"a saw that will come", {}, {{"Hazards/HorizontalSaw", {-CELL - 3, 0, BEHIND}}}, RIGHT},
             Row{"a pool", {}, {{"Hazards/SlowPool", {-CELL, 0, ROW}}}, RIGHT},
             Row{"a creature", {}, {{"Creatures/Monster", {-CELL, 0, ROW}}}, RIGHT},
             Row{"a creature behind it", {}, {{"Creatures/Monster", {0.1f, 0, BEHIND}}}, LEFT},
         }) {
        heroObject.setPosition({});
        std::vector<SceneObject*> things{&addStone({0.1f, 0, ROW})};
        for (const Vector3 place : row.stones) things.push_back(&addStone(place));
        for (const auto& [prefab, place] : row.others) things.push_back(&add(prefab, place));
        push("W", 0.8f);
        const Vector3 place = heroObject.position();
        // Short of the stone's middle he has not got past, whatever his x is.
        EXPECT_EQ(place.z < ROW ? NONE : place.x < 0 ? LEFT : RIGHT, row.side) << row.what;
        for (SceneObject* thing : things) thing->destroy();
    }
}

// One cell wide, in a wall.
TEST_F(AtStones, HeSlipsIntoAGapBesideHim) {
    // Stones of 1.1 at steps of 1.08 overlap a little and leave no slits. Leaving out the middle
    // one opens 2 * 1.08 - 1.1 = 1.06 around the gap's centre.
    constexpr float CELL = 1.08f;
    for (const float gap : {-0.5f, -0.3f, 0.3f, 0.5f}) {
        heroObject.setPosition({});
        std::vector<SceneObject*> wall;
        for (const float cells : {-2.0f, -1.0f, 1.0f, 2.0f}) wall.push_back(&addStone({gap + cells * CELL, 0, 1.5f}));
        push("W", 1);
        EXPECT_GT(heroObject.position().z, 2) << gap;
        for (SceneObject* stone : wall) stone->destroy();
    }
}

TEST_F(AtStones, HeIsLedNoLongerThanHePushes) {
    constexpr Vector3 UP{0, 0, 1};
    addStone({0, 0, 1.5f});
    // W is still down when this returns, so the caller decides how the leading ends. A direction
    // without depth means that he is being led sideways along the stone.
    const auto isLed = [&] {
        heroObject.setPosition({});
        hold({"W"});
        EXPECT_EQ(way(), UP) << "he begins anew";
        play(0.4f);
        return way() && way()->z == 0;
    };
    EXPECT_TRUE(isLed());
    letGo({"W"});
    EXPECT_FALSE(way());
    EXPECT_TRUE(isLed());
    // Another key changes what he pushes for, which ends the leading: he goes aslant at once, and
    // straight up again after D is released.
    hold({"D"});
    EXPECT_EQ(way(), (UP + Vector3::RIGHT).normalized());
    letGo({"D"});
    EXPECT_EQ(way(), UP);
    letGo({"W"});
    EXPECT_TRUE(isLed());
    // W stays down all the while. After the pause and the leap he must follow the key afresh and
    // not go on sideways.
    handler.SetActive(false);
    frame();
    heroObject.setPosition({});  // by a leap
    handler.SetActive(true);
    frame();
    EXPECT_EQ(way(), UP);
}

struct RouteArrow : Battle {
    RouteArrow() : Battle(KORVATH_ASSETS) {}
};

TEST_F(RouteArrow, AppearsWhereTheStickIsPushed) {
    SceneObject& overlay = Runtime::Scene::create("Overlay");
    overlay.add<Runtime::Canvas>();
    SceneObject& object = copy(*Runtime::Resources::objectTemplate("Gui/Battle/Stick"), {.parent = &overlay});
    auto& stick = *object.get<Runtime::Joystick>();
    Korvath::GameRegister::Get<Korvath::GUI::AppMenu>()->joystick = stick;
    const SceneObject& base = *object.child("Base");
    const auto& arrow = *base.child("Route")->below<Runtime::Image>();
    play(0.1f);
    // Touching the stick without pushing it gives no direction, so the arrow has to stay hidden.
    stick.play({0, 0}, TouchPhase::Began);
    play(0.3f);
    EXPECT_EQ(arrow.alpha(), 0) << "nowhere yet";
    // Each way has length 1, so it can be compared directly with the normalised offset of the
    // arrow from the base.
    for (const Vector3 way : {Vector3{0, 1, 0}, Vector3{1, 0, 0}, Vector3{-0.6f, -0.8f, 0}}) {
        stick.play({way.x, way.y}, TouchPhase::Moved);
        play(0.3f);
        EXPECT_EQ(arrow.alpha(), 1);
        EXPECT_NEAR(distance((arrow.object().position() - base.position()).normalized(), way), 0, 1e-3f);
    }
    stick.play({0, 0}, TouchPhase::Ended);
    play(0.3f);
    EXPECT_EQ(arrow.alpha(), 0);
}

}  // namespace
