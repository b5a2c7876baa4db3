/*
 * Checks how objects are found by component, name and tag, how their place in the world follows
 * from their parents, how children are ordered, and what references show after destruction. The
 * tests share one global World, so the fixture clears it before and after each of them. Objects
 * made with make() join their parent with Keep::Local, so they keep their local values.
 */
#include "runtime/scene/SceneObject.h"

#include <gtest/gtest.h>

#include "runtime/base/Error.h"
#include "runtime/scene/Scene.h"
#include "runtime/scene/World.h"

namespace Runtime {
namespace {

struct Swimmer {
    virtual ~Swimmer() = default;
};
struct Fish : Component, Swimmer {};
struct Shark : Fish {};

// Allows a small distance, because rotations leave rounding errors.
void expectNear(Vector3 a, Vector3 b) {
    EXPECT_LT(distance(a, b), 1e-4f) << a.x << " " << a.y << " " << a.z << " instead of " << b.x << " " << b.y << " "
                                     << b.z;
}

class SceneObjects : public testing::Test {
protected:
    void SetUp() override { World::clear(); }
    void TearDown() override { World::clear(); }

    static SceneObject& make(const char* name, SceneObject* parent = nullptr) {
        SceneObject& object = Scene::create(name);
        object.setParent(parent, Keep::Local);
        return object;
    }
};

TEST_F(SceneObjects, LookUpsJudgeTheFlagsBelowTheSearchedObject) {
    SceneObject& wave = make("wave");
    SceneObject& pond = make("pond", &wave);
    SceneObject& weed = make("weed", &pond);
    Shark& hidden = weed.add<Shark>();
    Fish& seen = make("stone", &pond).add<Fish>();
    weed.setActive(false);
    wave.setActive(false);
    pond.setActive(false);
    // pond is off itself, but only flags under the searched object count: weed hides its Shark,
    // while the stone is still found.
    EXPECT_EQ(pond.below<Swimmer>(), &seen);
    EXPECT_EQ(pond.below<Swimmer>(true), &hidden);
    // From wave the search meets pond, which is off, and so finds neither fish.
    EXPECT_EQ(wave.below<Fish>(), nullptr);
    EXPECT_EQ(weed.below<Fish>(), &hidden);
    EXPECT_EQ(wave.allBelow<Fish>(true), (std::vector<Fish*>{&hidden, &seen}));
    EXPECT_EQ(pond.get<Fish>(), nullptr);
    EXPECT_EQ(pond.child("stone"), &seen.object());
    EXPECT_EQ(wave.child("stone"), nullptr);
    // A search of the whole scene has no starting object to excuse, so wave and pond must both be
    // on.
    EXPECT_EQ(Scene::one<Fish>(), nullptr);
    wave.setActive(true);
    pond.setActive(true);
    EXPECT_EQ(Scene::one<Swimmer>(), &seen);
}

TEST_F(SceneObjects, ScenesAreSearchedInOrderOfCreationAmongActiveOnes) {
    SceneObject& first = make("hero");
    SceneObject& second = make("hero");
    SceneObject& third = make("pet");
    for (SceneObject* object : {&first, &second, &third}) object->setTag("friend");
    // Being a child of third doesn't move second behind it: allTagged still lists second first.
    second.setParent(&third);
    EXPECT_EQ(Scene::find("hero"), &first);
    first.setActive(false);
    EXPECT_EQ(Scene::find("hero"), &second);
    EXPECT_EQ(Scene::findTagged("friend"), &second);
    EXPECT_EQ(Scene::allTagged("friend"), (std::vector{&second, &third}));
    // Takes its child second along, and first is inactive, so neither search has anything left to
    // find.
    third.destroy();
    EXPECT_EQ(Scene::find("hero"), nullptr);
    EXPECT_EQ(Scene::allTagged("friend").size(), 0u);
}

TEST_F(SceneObjects, RefsReadAsNullFromTheMomentOfDestruction) {
    SceneObject& box = make("box");
    const Ref<Shark> shark = box.add<Shark>();
    // Swimmer is the second base of Fish and no Component, yet both references must compare equal.
    const Ref<Swimmer> swimmer = shark;
    const Ref<SceneObject> object = box;
    EXPECT_EQ(swimmer, shark);
    EXPECT_NE(swimmer, nullptr);
    box.destroy();
    EXPECT_EQ(swimmer, nullptr);
    EXPECT_FALSE(object);
    EXPECT_THROW(object->name(), NullReferenceError);
    // Lets a frame pass before the next object is made, so an old reference must not come alive
    // through a newcomer.
    World::frame(0.1f);
    make("reuses the place");
    EXPECT_FALSE(object);
    EXPECT_EQ(object, Ref<SceneObject>());
}

TEST_F(SceneObjects, WorldValuesFollowTheParents) {
    SceneObject& ship = make("ship");
    SceneObject& mast = make("mast", &ship);
    ship.setLocalScale({2, 2, 2});
    mast.setLocalPosition({1, 0, 0});
    expectNear(mast.position(), {2, 0, 0});
    ship.setLocalAngles({0, 90, 0});
    ship.setPosition({10, 0, 0});
    // The turn by 90 degrees takes +x to -z: the scaled offset (2, 0, 0) becomes (0, 0, -2), added
    // to the ship's (10, 0, 0).
    expectNear(mast.position(), {10, 0, -2});
    expectNear(mast.forward(), {1, 0, 0});
    expectNear(mast.worldScale(), {2, 2, 2});
    expectNear(mast.toLocal({10, 0, -2}), {0, 0, 0});

    mast.setPosition({10, 4, 0});
    mast.setAngles({0, 0, 0});
    // (10, 4, 0) less the ship's (10, 0, 0) is (0, 4, 0), halved by the scale of 2. The local
    // angle undoes the ship's 90 degrees and reads as 270, not -90.
    expectNear(mast.localPosition(), {0, 2, 0});
    expectNear(mast.localAngles(), {0, 270, 0});
    // A zero vector has no direction, so the rotation stays.
    mast.setForward({0, 0, 0});
    expectNear(mast.angles(), {0, 0, 0});

    // Without Keep::Local the world values are kept, so the local scale takes over the ship's 2
    // and returns to 1 under the ship.
    mast.setParent(nullptr);
    expectNear(mast.localPosition(), {10, 4, 0});
    expectNear(mast.localScale(), {2, 2, 2});
    mast.setParent(&ship);
    expectNear(mast.localScale(), {1, 1, 1});
    mast.setParent(nullptr, Keep::Local);
    expectNear(mast.position(), {0, 2, 0});
}

TEST_F(SceneObjects, ChildrenKeepTheirOrder) {
    SceneObject& row = make("row");
    SceneObject& a = make("a", &row);
    SceneObject& b = make("b", &row);
    SceneObject& c = make("c", &row);
    const auto order = [&] {
        std::string names;
        for (const SceneObject* child : row.children()) names += child->name();
        return names;
    };
    // An index past the end means the last place, here 2.
    a.setChildIndex(99);
    EXPECT_EQ(order(), "bca");
    EXPECT_EQ(a.childIndex(), 2);
    c.setChildIndex(0);
    EXPECT_EQ(order(), "cba");
    // Setting the same parent again changes nothing, but leaving and coming back puts the child
    // last.
    c.setParent(&row);
    EXPECT_EQ(order(), "cba");
    c.setParent(nullptr);
    c.setParent(&row);
    EXPECT_EQ(order(), "bac");
    EXPECT_THROW(row.setParent(&b), ArgumentError);
}

}  // namespace
}  // namespace Runtime
