/*
 * Drives colliders and bodies through whole world frames and checks what they report and where
 * they come to rest. The fixture's helpers put shapes into the scene, frames() advances the world,
 * and Listener components write down touches, leaves and strikes in the order they arrive.
 * Triggers report touches, while solid shapes report strikes to a moving body. Handlers run in the
 * middle of a frame, so several tests change or destroy things from there. The world is cleared
 * after each test, and within a test where rounds must not meet each other's objects.
 */
#include "runtime/physics/Physics.h"

#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "runtime/base/Random.h"
#include "runtime/base/Time.h"
#include "runtime/physics/Body.h"
#include "runtime/physics/Collider.h"
#include "runtime/physics/Navigation.h"
#include "runtime/scene/Layers.h"
#include "runtime/scene/Scene.h"
#include "runtime/scene/World.h"

using namespace Runtime;

namespace {

// Writes down the contacts of its object. A test can set onContact to act during the contact; it
// runs after the entry is made.
struct Listener : Component {
    std::vector<std::string> heard;
    Strike last;
    Vector3 velocityAtStrike;
    std::function<void()> onContact;

    void onTouch(SceneObject& other) override { hear("touch " + other.name()); }
    void onLeave(SceneObject& other) override { hear("leave " + other.name()); }
    void onStrike(SceneObject& other, const Strike& strike) override {
        // Strike and velocity are stored before hear(), so onContact finds them filled in, and a
        // velocity it sets doesn't alter the one noted here. The body is optional, since a struck
        // shape may have none.
        last = strike;
        if (const Body* body = object().get<Body>()) velocityAtStrike = body->velocity;
        hear("strike " + other.name());
    }
    void hear(std::string what) {
        heard.push_back(std::move(what));
        if (onContact) onContact();
    }
};

struct PhysicsTest : testing::Test {
    ~PhysicsTest() override { World::clear(); }

    SceneObject& object(const std::string& name, Vector3 at, const char* layer = "default") {
        SceneObject& made = Scene::create(name);
        made.setPosition(at);
        made.setLayer(Layers::named(layer).value());
        return made;
    }
    SceneObject& box(const std::string& name, Vector3 at, Vector3 size, bool trigger = false,
                     const char* layer = "default") {
        SceneObject& made = object(name, at, layer);
        auto& shape = made.add<BoxCollider>();
        shape.size = size;
        shape.trigger = trigger;
        return made;
    }
    SceneObject& ball(const std::string& name, Vector3 at, float radius, const char* layer = "default") {
        SceneObject& made = object(name, at, layer);
        made.add<SphereCollider>().radius = radius;
        return made;
    }
    void frames(int count, float delta = 0.02f) {
        for (int i = 0; i < count; ++i) World::frame(delta);
    }
};

using Heard = std::vector<std::string>;

}  // namespace

TEST_F(PhysicsTest, ATouchIsToldOnceToBothUntilTheyPart) {
    // The zone reaches to x 1 and the hero's shape covers 0.2 to 0.8, so they overlap for all
    // three frames, yet one touch is told. At x 5 they are well apart.
    SceneObject& zone = box("Zone", {}, {2, 2, 2}, true);
    SceneObject& hero = ball("Hero", {0.5f, 0, 0}, 0.3f);
    auto& atZone = zone.add<Listener>();
    auto& atHero = hero.add<Listener>();
    frames(3);
    EXPECT_EQ(atZone.heard, Heard{"touch Hero"});
    EXPECT_EQ(atHero.heard, Heard{"touch Zone"});
    hero.setPosition({5, 0, 0});
    frames(2);
    EXPECT_EQ(atHero.heard, (Heard{"touch Zone", "leave Zone"}));
}

TEST_F(PhysicsTest, SwitchingAShapeOffIsSilentAndSwitchingItOnBeginsAfresh) {
    SceneObject& zone = box("Zone", {}, {2, 2, 2}, true);
    auto& heard = ball("Hero", {}, 0.3f).add<Listener>();
    frames(1);
    // Inactivity ends the contact without a "leave", so whoever keeps count by touches and leaves
    // must not rely on one here. The contact is forgotten too, which is why the second activation
    // tells a new touch.
    zone.setActive(false);
    frames(2);
    EXPECT_EQ(heard.heard, Heard{"touch Zone"});
    zone.setActive(true);
    frames(2);
    EXPECT_EQ(heard.heard, (Heard{"touch Zone", "touch Zone"}));
}

TEST_F(PhysicsTest, NothingTouchesWhileTheGameIsPaused) {
    auto& heard = box("Zone", {}, {2, 2, 2}, true).add<Listener>();
    ball("Hero", {}, 0.3f);
    // A scale of 0 only postpones the touch: the shapes already overlap and report in the first
    // frame that has time again.
    Time::setScale(0);
    frames(3);
    EXPECT_TRUE(heard.heard.empty());
    Time::setScale(1);
    frames(1);
    EXPECT_EQ(heard.heard.size(), 1u);
}

TEST_F(PhysicsTest, LayersDecideWhoTouches) {
    struct Row {
        const char *a, *b;
        bool touch;
    };
    for (const Row& row :
         {Row{"hero", "monsterMissile", true}, Row{"hero", "heroMissile", true}, Row{"pet", "heroMissile", false},
          Row{"monster", "heroMissile", true}, Row{"monster", "monsterMissile", false}, Row{"pet", "hero", false},
          Row{"zone", "hero", true}, Row{"zone", "walls", true}}) {
        // Both boxes are triggers on the same spot, so the layers alone decide. Clearing the world
        // after each row keeps earlier boxes from touching the next pair.
        auto& heard = box("A", {}, {1, 1, 1}, true, row.a).add<Listener>();
        box("B", {}, {1, 1, 1}, true, row.b);
        frames(1);
        EXPECT_EQ(!heard.heard.empty(), row.touch) << row.a << " and " << row.b;
        World::clear();
    }
}

TEST_F(PhysicsTest, ABallBouncesOffWallsWithoutLossAndKnowsItsNewWayWhenTold) {
    box("Wall", {3, 0, 0}, {1, 4, 10});
    SceneObject& ballObject = ball("Ball", {}, 0.25f);
    auto& heard = ballObject.add<Listener>();
    auto& body = ballObject.add<Body>();
    body.velocity = {10, 0, 2};
    // The wall's face is at x 2.5, so the ball strikes with its centre at 2.25. At 0.2 a frame
    // that is within the twelfth frame, and the rest of the 20 carries it back. The speed along
    // the wall, z 2, stays as it was.
    frames(20);
    EXPECT_EQ(heard.heard, Heard{"strike Wall"});
    EXPECT_EQ(body.velocity, (Vector3{-10, 0, 2}));
    // The body has its new velocity before the strike is told, so a handler that sets another one
    // has the last word.
    EXPECT_EQ(heard.velocityAtStrike, body.velocity);
    EXPECT_EQ(heard.last.normal, (Vector3{-1, 0, 0}));
    EXPECT_NEAR(heard.last.point.x, 2.5f, 0.05f);
    EXPECT_LT(ballObject.position().x, 2.25f);
}

TEST_F(PhysicsTest, AFastBodyMissesNoThinShape) {
    box("Pane", {1, 0, 0}, {0.1f, 4, 10}, true);
    SceneObject& arrow = ball("Arrow", {}, 0.1f);
    auto& heard = arrow.add<Listener>();
    auto& body = arrow.add<Body>();
    body.kinematic = true;
    // The first frame fixes where the arrow starts. The next move from 0 to 2 jumps over the pane
    // at 0.95 to 1.05: neither end overlaps it, so only a check along the way can find it.
    frames(1);
    arrow.setPosition({2, 0, 0});
    frames(1);
    EXPECT_EQ(heard.heard, Heard{"touch Pane"});

    // Taken from a pool again, or put somewhere else, it hasn't flown there.
    arrow.setActive(false);
    // This move from 2 back to 0 crosses the pane as well, but while inactive, so the way isn't
    // checked on return.
    arrow.setPosition({});
    arrow.setActive(true);
    frames(2);
    // A jump of 10 in one frame counts as being put there, unlike the 2 above, though the pane
    // lies between.
    arrow.setPosition({10, 0, 0});
    frames(2);
    EXPECT_EQ(heard.heard.size(), 1u);
}

TEST_F(PhysicsTest, AHandlerSendsABallThroughWhatItStrikes) {
    box("Monster", {3, 0, 0}, {1, 4, 10});
    SceneObject& missile = ball("Missile", {}, 0.25f);
    auto& heard = missile.add<Listener>();
    auto& body = missile.add<Body>();
    body.velocity = {10, 0, 0};
    // Setting the old velocity again undoes the bounce. The missile then passes through and
    // strikes the monster only once: 30 frames at 0.2 bring it to x 6, as if nothing stood there.
    heard.onContact = [&] { body.velocity = {10, 0, 0}; };
    frames(30);
    EXPECT_EQ(heard.heard, Heard{"strike Monster"});
    EXPECT_NEAR(missile.position().x, 6, 0.01f);
    // On the layer "walls" the same handler doesn't help: the missile stays before the face at
    // 7.5, where free flight would have reached 12.
    box("Wall", {8, 0, 0}, {1, 4, 10}, false, "walls");
    frames(30);
    EXPECT_EQ(heard.heard[1], "strike Wall");
    EXPECT_LT(missile.position().x, 7.5f);
}

TEST_F(PhysicsTest, AShapeThatLeavesItsBodyStaysBehind) {
    SceneObject& carrier = object("Carrier", {});
    auto& body = carrier.add<Body>();
    SceneObject& shield = object("Belt", {});
    shield.setParent(&carrier);
    // The orb is two levels below the body and still belongs to it. Moving along, it would strike
    // the wall's face at 1.5 with its centre at 1.3.
    SceneObject& orb = ball("Orb", {0, 0, 1}, 0.2f);
    orb.setParent(&shield);
    box("Wall", {2, 0, 1}, {1, 4, 1});
    auto& heard = orb.add<Listener>();
    body.velocity = {5, 0, 0};
    frames(1);
    shield.setParent(nullptr);
    // One frame with the belt and 50 without, at 0.1 each, bring the carrier to 5.1. The orb left
    // behind must neither move nor stop it.
    frames(50);
    EXPECT_NEAR(carrier.position().x, 5.1f, 0.01f) << "no shape of its own is left to bounce";
    EXPECT_TRUE(heard.heard.empty());
}

TEST_F(PhysicsTest, ACoinFallsToTheFloorAndRests) {
    SceneObject& coin = ball("Coin", {0, 2, 0}, 0.2f, "pickup");
    auto& body = coin.add<Body>();
    body.gravity = 100;
    body.velocity = {1, 8, 0};
    frames(1);
    EXPECT_FALSE(body.resting());
    // No collider lies below, so the coin comes down to y 0 itself and rests at its radius, 0.2.
    // Thrown up at 8 from y 2 it first lands after about 0.29 seconds; 35 frames give 0.7.
    frames(34);
    EXPECT_TRUE(body.resting());
    EXPECT_NEAR(coin.position().y, 0.2f, 1e-4f);
}

TEST_F(PhysicsTest, WhatFallsRestsOnWhateverCarriesIt) {
    box("Ground", {0, -0.5f, 0}, {20, 1, 20});
    SceneObject& rock = box("Rock", {3, 0.5f, 0}, {2, 1, 2}, false, "walls");
    struct Row {
        float from, height;
    };
    std::vector<SceneObject*> coins;
    for (const Row& row :
         {Row{0, 0.2f}, Row{1.9f, 1.2f}, Row{3, 1.2f}}) {  // beside the rock, over its edge and over it
        SceneObject& coin = ball("Coin", {row.from, 3, 0}, 0.2f, "pickup");
        auto& body = coin.add<Body>();
        body.gravity = 20;
        frames(100);
        EXPECT_TRUE(body.resting()) << row.from;
        // At x 1.9 the centre is 0.1 outside the rock, whose edge is at 2, but the ball of radius
        // 0.2 still lies on it. Resting on the edge would give 1 + 0.173 in height, hence the
        // tolerance of 0.04.
        EXPECT_NEAR(coin.position().y, row.height, 0.04f) << row.from;
        coins.push_back(&coin);
    }
    // Resting coins must notice that their support is gone and fall on to the ground.
    rock.destroy();
    frames(50);
    for (const SceneObject* coin : coins) EXPECT_NEAR(coin->position().y, 0.2f, 0.01f);
}

// At any frame rate, and whoever of the two is older.
TEST_F(PhysicsTest, AnArrowMeetsFirstWhatStandsFirst) {
    for (const float frame : {0.01f, 1 / 30.0f, 0.1f})
        for (const bool flies : {false, true})
            for (const bool felt : {false, true})
                for (const float start : {0.0f, 0.07f, 0.19f}) {
                    // The arrow meets the monster with its centre at 2.2 and the wall at 2.65. A
                    // frame of 0.1 moves it 2.5, so from 0.19 it gets to 2.69 and passes both in
                    // one step. The wall is made first, so reporting by age would name the wrong
                    // one.
                    box("Wall", {3, 0, 0}, {0.5f, 4, 10}, false, "walls");
                    box("Monster", {2.5f, 0, 0}, {0.4f, 2, 2}, felt, "monster");
                    SceneObject& arrow = ball("Arrow", {start, 0, 0}, 0.1f, "heroMissile");
                    auto& heard = arrow.add<Listener>();
                    auto& body = arrow.add<Body>();
                    body.kinematic = !flies;
                    // The velocity comes after this frame without length, so the arrow still
                    // stands exactly at its start when the timed frames begin.
                    frames(1, 0);
                    if (flies) body.velocity = {25, 0, 0};
                    for (float time = 0; time < 0.2f && heard.heard.empty(); time += frame) {
                        if (!flies) arrow.setPosition(arrow.position() + Vector3{25 * frame, 0, 0});
                        frames(1, frame);
                    }
                    ASSERT_FALSE(heard.heard.empty());
                    EXPECT_EQ(heard.heard[0], felt ? "touch Monster" : "strike Monster") << frame << flies << start;
                    World::clear();
                }
}

TEST_F(PhysicsTest, AHandlerMayDestroyWhatTouchesNext) {
    SceneObject& first = box("First", {}, {1, 1, 1}, true);
    SceneObject& second = box("Second", {}, {1, 1, 1}, true);
    auto& heard = first.add<Listener>();
    heard.onContact = [&] { second.destroy(); };
    auto& later = first.add<Listener>();
    ball("Ball", {}, 0.2f).add<Listener>();
    frames(2);
    EXPECT_EQ(heard.heard, (Heard{"touch Second", "touch Ball"}));
    // The second listener sits on the same object, and its turn for the same contact comes after
    // the first has destroyed the other side.
    EXPECT_EQ(later.heard, Heard{"touch Ball"}) << "nobody hears of what is gone";
}

// Every contact destroys, hides, re-parents, stops or makes something. Worth most under the sanitizers.
TEST_F(PhysicsTest, HandlersMayDoAnything) {
    std::vector<Ref<SceneObject>> things;
    int contacts = 0;
    const auto any = [&]() -> SceneObject* { return things[static_cast<size_t>(Random::whole(0, 40))].get(); };
    const std::function<void(size_t)> put = [&](size_t place) {
        SceneObject& thing = ball("Thing", {Random::range(-2, 2), 0.5f, Random::range(-2, 2)}, 0.4f);
        things[place] = thing;
        // Every third thing is a trigger, so handlers are called from touches as well as from
        // strikes.
        thing.get<Collider>()->trigger = place % 3 == 0;
        thing.add<Body>().velocity = {Random::range(-9, 9), 0, Random::range(-9, 9)};
        thing.add<Listener>();
        thing.add<Listener>().onContact = [&] {
            ++contacts;
            SceneObject *one = any(), *other = any();
            // A reference to something destroyed gives null, and the two drawn may also be the
            // same thing.
            if (!one || !other) return;
            const int what = Random::whole(0, 8);
            if (what == 0) one->destroy();
            if (what == 1) one->setActive(!one->activeSelf());
            // Hanging a thing under one of its own descendants would close a ring in the tree, so
            // that case is skipped.
            if (what == 2 && !other->isBelow(*one)) one->setParent(other);
            if (what == 3) one->setParent(nullptr);
            if (what == 4 && one->get<Body>()) one->destroy(*one->get<Body>());
            if (what == 5 && one->get<Collider>()) one->destroy(*one->get<Collider>());
            if (what == 6) one->add<SphereCollider>();
            if (what == 7) one->add<Body>().velocity = {5, 0, 5};
        };
    };
    Random::seed(11);
    things.resize(40);
    for (int frame = 0; frame < 200; ++frame) {
        // All places are empty at first and filled in frame 0. Later, gaps are filled before each
        // frame and all forty are renewed every fiftieth, so contacts don't run dry.
        for (size_t i = 0; i < things.size(); ++i)
            if (!things[i] || frame % 50 == 0) put(i);
        frames(1);
    }
    // Guards the test itself: with few contacts, surviving the run would say little.
    EXPECT_GT(contacts, 200);
}

// Missiles among boxes and a crowd that starts on one spot.
TEST_F(PhysicsTest, TheSameSeedGivesTheSameRun) {
    const auto play = [this] {
        // Seeding again makes the second run draw the same numbers. Braced lists are evaluated
        // from left to right, so the order of the draws inside them is fixed as well.
        Random::seed(3);
        SceneObject& arena = object("Arena", {});
        SceneObject& floor = box("Floor", {0, -0.5f, 0}, {10, 1, 10});
        floor.get<BoxCollider>()->walking = Walking::Ground;
        floor.setParent(&arena);
        for (int i = 0; i < 8; ++i)
            box("Box", {Random::range(-4, 4), 0.5f, Random::range(-4, 4)}, {1, 1, 1}, false, "walls").setParent(&arena);
        Navigation::build(arena);
        std::vector<SceneObject*> movers;
        for (int i = 0; i < 20; ++i) {
            movers.push_back(&ball("Missile", {Random::range(-4, 4), 0.5f, Random::range(-4, 4)}, 0.1f, "heroMissile"));
            movers.back()->add<Body>().velocity = {Random::range(-9, 9), 0, Random::range(-9, 9)};
            // All twenty walkers share start and destination, so only the way they are pushed
            // apart tells them from each other. Any dependence on addresses or leftover state
            // would show here.
            movers.push_back(&object("Walker", {}));
            movers.back()->add<Walker>().setDestination({4, 0, 4});
        }
        frames(100);
        std::vector<Vector3> places;
        for (const SceneObject* mover : movers) places.push_back(mover->position());
        World::clear();
        return places;
    };
    // The places are compared exactly, without tolerance, since the smallest difference would grow
    // with every frame.
    EXPECT_EQ(play(), play());
}

TEST_F(PhysicsTest, RaysFindTheNearestSurface) {
    box("Near", {5, 0, 0}, {2, 2, 2}, true);
    box("Far", {9, 0, 0}, {2, 2, 2});
    ball("Around", {}, 1);
    SceneObject& turned = box("Turned", {0, 0, 6}, {2, 2, 2});
    turned.setAngles({0, 45, 0});

    // The ray starts inside the ball "Around" and doesn't find it. The direction has length 2, yet
    // the distance to the face at x 4 is 4, so distances are in world units and not in multiples
    // of the direction. Triggers are found too.
    const auto hit = Physics::ray({}, {2, 0, 0}, INFINITY, Physics::EVERYTHING);
    ASSERT_TRUE(hit);
    EXPECT_EQ(hit->object->name(), "Near");
    EXPECT_FLOAT_EQ(hit->distance, 4);
    EXPECT_EQ(hit->normal, (Vector3{-1, 0, 0}));

    const auto corner = Physics::ray({0, 0, 2}, {0, 0, 1}, 100, Physics::EVERYTHING);
    ASSERT_TRUE(corner);
    // Turned by 45 degrees, the box points an edge at the ray. That edge is √2 before its centre
    // at z 6, and from z 2 this leaves 4 - √2, about 2.59.
    EXPECT_NEAR(corner->distance, 4 - std::sqrt(2.0f), 1e-3f);

    // Thrown back from a surface, a ray doesn't find that surface again.
    const auto back = Physics::ray(hit->point, {-1, 0, 0}, 100, Physics::EVERYTHING);
    ASSERT_TRUE(back);
    EXPECT_EQ(back->object->name(), "Around");
    // Just short of the face at 4, so the length limits the ray. The next ray is long enough, but
    // its mask has none of these shapes' layers.
    EXPECT_FALSE(Physics::ray({}, {1, 0, 0}, 3.9f, Physics::EVERYTHING));
    EXPECT_FALSE(Physics::ray({}, {1, 0, 0}, 100, Layers::bit(8)));
}
