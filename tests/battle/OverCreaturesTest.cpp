/*
 * Checks what is drawn over creatures and how a collider keeps to its model. The fixture connects
 * the damage notifier to an overlay and a pool of number texts, and the colour test reads the
 * newest text back from that overlay. The bar and collider tests build their own objects, change a
 * creature, a camera or a button, play some frames and then read widths or local places, because
 * these are brought up to date as frames pass.
 */
#include "Battle.h"
#include "battle/damage/DamageNotifier.h"
#include "common/ObjectPool.h"
#include "runtime/drawing/Camera.h"
#include "runtime/physics/Collider.h"
#include "runtime/scene/Resources.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Canvas.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/Rectangle.h"
#include "scene/ColliderAdjuster.h"
#include "scene/FloatingText.h"
#include "scene/HealthBar.h"
#include "scene/visuals/GivesWayToTarget.h"
#include "services/GameRegister.h"
#include "windows/MessageColor.h"

namespace {

using Korvath::Game::Behaviours::Helpers::FloatingText;
using Korvath::GUI::Popup::MessageColor;
using Korvath::Model::Damage::DamageElement;

// What shows over a creature and around it.
struct OverCreatures : Battle {
    // The overlay is a member with its own initialiser, so it exists before this body hands it to
    // the notifier. Init has to come before a test shows a number.
    OverCreatures() {
        auto& pool = Runtime::Scene::create("Pool").add<Korvath::Utils::ObjectPool>();
        pool.source = Runtime::Resources::objectTemplate("Battle/Numbers");
        Korvath::GameRegister::Get<Korvath::Damage::DamageNotifier>()->Init(&overlay, &pool);
    }
    // Takes the last text below the overlay as the newest. There must be at least one, since
    // back() has no meaning on an empty list.
    const Runtime::Text& lastText() const { return *overlay.allBelow<Runtime::Text>().back(); }

    SceneObject& overlay = Runtime::Scene::create("Overlay");
};

struct Shown {
    DamageElement element;
    bool isCrit;
    const char* text;
    const MessageColor& color;
};

// For physical damage a critical hit changes the colour as well, from white to red. A critical hit
// also adds the exclamation mark, and a heal gets a plus sign.
TEST_F(OverCreatures, HitsHaveTheColourOfTheirElement) {
    const FloatingText words(heroObject);
    for (const Shown& shown : {Shown{DamageElement::Physical, false, "-40", MessageColor::White},
                               Shown{DamageElement::Physical, true, "-40!", MessageColor::Red},
                               Shown{DamageElement::Energy, false, "-40", MessageColor::YellowBright},
                               Shown{DamageElement::Fire, true, "-40!", MessageColor::Orange},
                               Shown{DamageElement::Frost, false, "-40", MessageColor::Blue},
                               Shown{DamageElement::Poison, true, "-40!", MessageColor::Purple}}) {
        words.ShowDamageNumber({.element = shown.element, .value = 40, .isCrit = shown.isCrit});
        EXPECT_EQ(lastText().text(), shown.text);
        EXPECT_EQ(lastText().color(), shown.color.GetColor());
    }
    words.ShowHealNumber(12);
    EXPECT_EQ(lastText().text(), "+12");
    EXPECT_EQ(lastText().color(), MessageColor::Green.GetColor());
}

// The full bar is 170 wide and the monster has 1650 hit points, so a hit of 825 halves the fill to
// 85 at once. The trail shrinks after it: still between the two widths at 0.5 seconds, there by
// 1.5.
TEST_F(OverCreatures, TheBarFollowsTheHitPoints) {
    SceneObject& body = Runtime::Scene::create("Monster");
    SceneObject& bar = copy(*Runtime::Resources::objectTemplate("Battle/HealthBar"), {.parent = &body});
    const auto width = [&bar](const char* part) { return Runtime::rectangle(*bar.child(part)).width(); };
    AiCreature& monster = addMonster(body, monsterDef());
    hit(monster, 825);
    EXPECT_EQ(width("Fill"), 85);
    play(0.5f);
    EXPECT_GT(width("Trail"), 85);
    EXPECT_LT(width("Trail"), 170);
    play(1);
    EXPECT_EQ(width("Trail"), 85);
    // More than what is missing: the value stops at the maximum of 1650, and the fill at its full
    // 170.
    monster.behaviour->Heal(2000);
    EXPECT_EQ(width("Fill"), 170);
    EXPECT_EQ(bar.child("Text")->get<Runtime::Text>()->text(), "1650");
    hit(monster, 2000);
    EXPECT_EQ(width("Fill"), 0);
    play(0.1f);
    EXPECT_FALSE(bar.active());
}

// The second hit point bar reuses the body of the first. The first monster is removed 0.1 seconds
// after its hit, while the trail is still on its way from 170 to 85, so a leftover animation or
// width would show in the new monster's trail.
TEST_F(OverCreatures, ANewMonstersBarKeepsNothingOfTheLastOnes) {
    auto& pool = Runtime::Scene::create("Pool").add<Korvath::Utils::ObjectPool>();
    pool.source = Runtime::Resources::objectTemplate("Common/Coin");
    SceneObject& body = *pool.GetObject();
    SceneObject& bar = copy(*Runtime::Resources::objectTemplate("Battle/HealthBar"), {.parent = &body});
    AiCreature& last = addMonster(body, monsterDef());
    play(0.1f);
    hit(last, 825);
    play(0.1f);
    viewOf(last).RemoveFromScene();
    // Without the same body coming back from the pool, the check at the end would prove nothing.
    ASSERT_EQ(pool.GetObject(), &body);
    addMonster(body, monsterDef());
    play(0.5f);
    EXPECT_EQ(Runtime::rectangle(*bar.child("Trail")).width(), 170);
}

// The bar moves to its other place, at z -1, when the target is 1 unit behind the hero on the z
// axis. It stays at 0 for a target in front of him or 4 units behind. A second of play gives it
// time to get there.
TEST_F(OverCreatures, TheHerosBarGivesWayToWhomHeFightsRightBehindHim) {
    SceneObject& bar = Runtime::Scene::create("Bar");
    bar.setParent(&heroObject);
    bar.add<Korvath::Game::Scene::Effects::GivesWayToTarget>().otherPlace = {0, 0, -1};
    auto& monster = addMonster(0, 1);
    hero.target = &monster;
    for (const auto& [place, barPlace] : {std::pair{1.0f, -1.0f}, {-1.0f, 0.0f}, {4.0f, 0.0f}}) {
        viewOf(monster).object().setPosition({0, 0, place});
        play(1);
        EXPECT_NEAR(bar.localPosition().z, barPlace, 0.01f) << place;
    }
}

TEST_F(OverCreatures, TheHerosBarStaysOverHimWhereTheWindowEndsAtHisFeet) {
    SceneObject& eye = Runtime::Scene::create("Camera");
    eye.setTag("MainCamera");
    // Looking straight down, with z upward in the window.
    eye.setAngles({90, 0, 0});
    eye.add<Runtime::Camera>().orthographicSize = 5;
    SceneObject& bar = Runtime::Scene::create("Bar");
    bar.setParent(&heroObject);
    bar.add<Korvath::Game::Scene::Effects::GivesWayToTarget>().otherPlace = {0, 0, -1};
    hero.target = &addMonster(0, 1);
    for (const auto& [lowerEdge, barPlace] : {std::pair{-2.0f, -1.0f}, {-1.0f, 0.0f}, {-0.5f, 0.0f}}) {
        // The orthographic size is half the height of the view, so the camera stands 5 above the
        // wanted lower edge. With the edge at -2 the other place, z -1, is well inside the window.
        // With the edge at -1 it is cut by it, and at -0.5 it is out of sight, so the bar doesn't
        // go there.
        eye.setPosition({0, 10, lowerEdge + 5});
        play(1);
        EXPECT_NEAR(bar.localPosition().z, barPlace, 0.01f) << lowerEdge;
    }
}

TEST_F(OverCreatures, TheHerosBarStaysOverHimWhereAButtonCoversHisFeet) {
    SceneObject& eye = Runtime::Scene::create("Camera");
    eye.setTag("MainCamera");
    eye.setAngles({90, 0, 0});
    eye.setPosition({0, 10, 0});
    eye.add<Runtime::Camera>().orthographicSize = 5;
    SceneObject& bar = Runtime::Scene::create("Bar");
    bar.setParent(&heroObject);
    bar.add<Korvath::Game::Scene::Effects::GivesWayToTarget>().otherPlace = {0, 0, -1};
    hero.target = &addMonster(0, 1);
    SceneObject& screen = Runtime::Scene::create("Screen");
    screen.add<Runtime::Canvas>();
    SceneObject& button = Runtime::Scene::create("Button");
    button.setParent(&screen, Runtime::Keep::Local);
    button.add<Runtime::Image>();
    button.add<Runtime::Button>();
    for (const auto& [place, barPlace] : {std::pair{2.0f, -1.0f}, {0.7f, 0.0f}, {-0.7f, 0.0f}}) {
        // Puts the button level with the bar's other place and `place` units to its side,
        // converted to the screen where the canvas lies. At 2 units it leaves that place free, at
        // 0.7 on either side it covers it.
        button.setPosition(Runtime::Camera::main()->toScreen({place, 0, -1}));
        play(1);
        EXPECT_NEAR(bar.localPosition().z, barPlace, 0.01f) << place;
    }
}

// The adjustment is turned by the model's yaw and added to the centre the capsule began with. At
// yaw 0 that gives (0.5, 1.25, 1), and at 180 x and z change sign while the height stays. Adding
// to the last result instead would raise y to 1.5 in the second round. Until a rotation source is
// set, the centre is left alone.
TEST_F(OverCreatures, ACapsuleFollowsATurningBody) {
    SceneObject& beast = Runtime::Scene::create("Beast");
    SceneObject& model = Runtime::Scene::create("Model");
    model.setParent(&beast);
    auto& shape = beast.add<Runtime::CapsuleCollider>();
    shape.center = {0, 1, 0};
    auto& adjuster = beast.add<Korvath::Game::Behaviours::ColliderAdjuster>();
    adjuster.adjustment = {0.5f, 0.25f, 1};
    play(0.05f);
    EXPECT_EQ(shape.center, (Runtime::Vector3{0, 1, 0}));
    adjuster.rotationSource = model;
    for (const float yaw : {0.0f, 180.0f}) {
        model.setAngles({0, yaw, 0});
        play(0.05f);
        const float side = yaw == 0 ? 1 : -1;
        EXPECT_NEAR(shape.center.x, side * 0.5f, 1e-5f);
        EXPECT_NEAR(shape.center.y, 1.25f, 1e-5f);
        EXPECT_NEAR(shape.center.z, side, 1e-5f);
    }
}

}  // namespace
