#include "../battle/Battle.h"
#include "runtime/drawing/Camera.h"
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

struct Steering : Battle {
    Steering() {
        addMonster(-4, -5);
        Korvath::GameRegister::Get<Korvath::GUI::AppMenu>()->joystick = stick;
        keys.Init(handler);
        touch.Init(handler);
        frame();
    }

    std::optional<Vector3> way() const { return hero.navigation->GetDirection(); }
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
    letGo({"S"});
    EXPECT_TRUE(way());
}

TEST_F(Steering, IdleKeysLeaveTheStickAlone) {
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
    letGo({"D"});
    EXPECT_TRUE(way()) << "a stop is ignored, too";
    handler.SetActive(true);
    hold({"A"});
    EXPECT_EQ(way(), (Vector3{-1, 0, 0}));
    letGo({"A"});
    hero.active = false;
    hold({"A"});
    EXPECT_FALSE(way());
}

TEST_F(Steering, AStickCanMeanASlowWalk) {
    touch.alwaysNormalizeDirection = false;
    for (const auto& [push, speed] : {std::pair{0.1f, 0.5f}, {0.225f, 0.75f}, {0.9f, 1.0f}, {0.0f, 0.0f}}) {
        touch.UpdateMovement(0, push);
        EXPECT_NEAR(way()->length(), speed, 1e-5f) << push;
    }
}

TEST_F(Steering, APointNextToHimIsReached) {
    handler.OnMove(3, -4);
    EXPECT_NEAR(distance(*way(), {0.6f, 0, -0.8f}), 0, 1e-5f);
    handler.OnMove(0.1f, 0.1f);
    EXPECT_FALSE(way());
}

TEST_F(Steering, WithoutAStickKeysWork) {
    touch.object().destroy(touch);
    stick.object().destroy();
    auto& other = heroObject.add<Client::Controls::GuiControls>();
    other.Init(handler);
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
    heroObject.setPosition({0, 0, -1});
    frame();
    EXPECT_EQ(eye.position(), (Vector3{1, 20, -7}));
    struct Row {
        Vector3 place;
        float delta, depth;
    };
    for (const Row& row : {Row{{3, 0, -1}, 0.1f, -7}, Row{{3, 0, 0.9f}, 0.1f, -6.24f}, Row{{3, 0, 0.9f}, 0.3f, -5.1f},
                           Row{{3, 0, 3.5f}, 0.01f, -2.5f}}) {
        heroObject.setPosition(row.place);
        frame(row.delta);
        EXPECT_NEAR(eye.position().z, row.depth, 1e-4f) << row.place.z;
    }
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
    stick.play({0, 0}, TouchPhase::Began);
    play(0.3f);
    EXPECT_EQ(arrow.alpha(), 0) << "nowhere yet";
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
