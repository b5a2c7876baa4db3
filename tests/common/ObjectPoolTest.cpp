/*
 * Checks pools that lend out copies of a template and take them back, first one pool by itself,
 * then containers that find a pool by name or key. The fixture builds a pool from the coin
 * template, whose place is (1, 2, 3) and whose scale is 2. A parked copy is a child of the pool's
 * object and a borrowed one isn't, so counting children shows what is at home.
 */
#include "common/ObjectPool.h"

#include "PlayTest.h"
#include "common/ObjectPoolContainerEx.h"
#include "runtime/base/Time.h"

namespace {

using namespace Korvath::Utils;
using Runtime::SceneObject;
using Runtime::Vector3;

class Pools : public PlayTest {
protected:
    ObjectPool& makePool(int precreated = 0) {
        auto& pool = Runtime::Scene::create("Coins").add<ObjectPool>();
        pool.source = Runtime::Resources::objectTemplate("Common/Coin");
        // Copies wanted in advance aren't there right away: GrowAndReuse steps the probe before it
        // counts them.
        pool.precreatedInstances = precreated;
        return pool;
    }
    static size_t parked(const ObjectPool& pool) { return pool.object().children().size(); }
};

TEST_F(Pools, GrowAndReuse) {
    ObjectPool& pool = makePool(3);
    probe->step();
    EXPECT_EQ(parked(pool), 3u);
    std::vector<SceneObject*> taken;
    // The fourth request finds the pool empty and gets a new copy.
    for (int i = 0; i < 4; ++i) taken.push_back(pool.GetObject());
    EXPECT_EQ(parked(pool), 0u);
    for (SceneObject* copy : taken) pool.ReturnObject(copy);
    pool.ReturnObject(taken[1]);  // a second time changes nothing
    EXPECT_EQ(parked(pool), 4u);
    // The last one returned is the first one out. Had the repeated return of taken[1] been
    // recorded, that copy would come out here.
    EXPECT_EQ(pool.GetObject(), taken[3]);
    EXPECT_EQ(pool.GetObject(), taken[2]);
}

TEST_F(Pools, GiveBackTheFirstPlace) {
    ObjectPool& pool = makePool();
    SceneObject& coin = *pool.GetObject();
    EXPECT_EQ(coin.position(), (Vector3{1, 2, 3}));
    coin.setPosition({9, 9, 9});
    coin.setLocalScale({5, 5, 5});
    pool.ReturnObject(&coin);
    EXPECT_FALSE(coin.active());
    EXPECT_EQ(pool.GetObject(), &coin);
    EXPECT_EQ(coin.position(), (Vector3{1, 2, 3}));
    EXPECT_EQ(coin.localScale(), (Vector3{2, 2, 2}));
}

TEST_F(Pools, WhatWasBorrowedIsForgottenOnceItReturned) {
    ObjectPool& pool = makePool();
    Borrowed first(pool.GetObject());
    pool.ReturnObject(first.get());
    EXPECT_FALSE(first);
    // This is the same copy again, as the pool has no other. The first handle stands for its own
    // loan and not for the object, so it stays empty, and its Return() must not take the coin from
    // the second.
    Borrowed second(pool.GetObject());
    EXPECT_FALSE(first);
    first.Return();
    EXPECT_TRUE(second.get()->active());
    second.Return();
    EXPECT_EQ(parked(pool), 1u);
}

TEST_F(Pools, TakeCopiesBackWhenTheirTimeIsOver) {
    ObjectPool& pool = makePool();
    SceneObject& coin = *pool.GetObject();
    int returns = 0;
    coin.get<PooledObject>()->OnReturn.add([&](SceneObject&) { ++returns; });
    coin.get<PooledObject>()->ReturnAfter(2);
    Runtime::Time::setScale(0);
    // Five seconds pass with time standing still, and none of them may count towards the two.
    probe->run(5, 0.25f);
    EXPECT_TRUE(coin.active());
    Runtime::Time::setScale(1);
    // Eight steps of 0.25 make exactly 2 seconds, and the coin is still out; the ninth brings it
    // back.
    for (int i = 0; i < 8; ++i) probe->step(0.25f);
    EXPECT_TRUE(coin.active());
    probe->step(0.25f);
    EXPECT_FALSE(coin.active());
    // The coin goes out and returns once more, but the count stays at 1: a listener hears of one
    // return only.
    pool.ReturnObject(pool.GetObject());
    EXPECT_EQ(returns, 1);
}

// Whoever hears of a return may take the copy again at once.
TEST_F(Pools, BearListenersThatTakeCopies) {
    ObjectPool& pool = makePool();
    SceneObject* again = nullptr;
    SceneObject* first = pool.GetObject();
    pool.GetObject();
    first->get<PooledObject>()->OnReturn.add([&](SceneObject&) {
        again = pool.GetObject();
        again->setPosition({7, 7, 7});
    });
    // Two copies are out, and the listener takes the first again while the pool is still
    // collecting. That copy has to stay out where the listener put it, so just the other one is
    // parked.
    pool.ReturnAll();
    EXPECT_EQ(again, first);
    EXPECT_TRUE(first->active());
    EXPECT_EQ(first->position(), (Vector3{7, 7, 7}));
    EXPECT_EQ(parked(pool), 1u);
}

TEST_F(Pools, AllComeBackEvenIfAListenerFails) {
    ObjectPool& pool = makePool();
    for (int i = 0; i < 3; ++i) {
        SceneObject& coin = *pool.GetObject();
        coin.setPosition({9, 9, 9});
        coin.get<PooledObject>()->OnReturn.add([](SceneObject&) { throw Runtime::ArgumentError("for the test"); });
    }
    // Each listener throws, yet none may keep the remaining copies out or its own from being put
    // back in place.
    pool.ReturnAll();
    EXPECT_EQ(parked(pool), 3u);
    EXPECT_EQ(pool.GetObject()->position(), (Vector3{1, 2, 3}));
}

TEST_F(Pools, RefuseStrangersAndMissingCopies) {
    ObjectPool& pool = makePool();
    const Runtime::Ref<SceneObject> stranger = Runtime::Scene::create("Stranger");
    pool.ReturnObject(stranger.get());
    // The reference turns empty because the pool destroyed the stranger.
    EXPECT_FALSE(stranger);
    EXPECT_EQ(lines("Stranger was returned to a pool it wasn't spawned from! Destroying."), 1);
    pool.ReturnObject(nullptr);
    pool.GetObject()->destroy();
    pool.ReturnAll();
    // The null return and the destroyed copy together leave a single such line.
    EXPECT_EQ(lines("Returning null object to the pool of Coin!"), 1);
    // A pool without a template gives null instead of failing.
    EXPECT_EQ(Runtime::Scene::create("Empty").add<ObjectPool>().GetObject(), nullptr);
}

TEST_F(Pools, AreFoundByTemplateName) {
    auto& container = Runtime::Scene::create("Pools").add<ObjectPoolContainer>();
    const auto* coin = Runtime::Resources::objectTemplate("Common/Coin");
    // The coin is listed twice and one entry has no template. One complaint is expected although
    // Init() runs twice, so the second run must not go through the list again.
    container.templates = {{coin, 2}, {nullptr, 1}, {coin, 5}};
    container.Init();
    container.Init();
    EXPECT_EQ(lines("There is already a pool for prefab Coin!"), 1);
    EXPECT_TRUE(container.GetObject("Coin")->active());
    EXPECT_EQ(container.GetObject("Gem"), nullptr);
    EXPECT_EQ(lines("There's no pool for prefab Gem!"), 1);
    container.CreatePool("Common/Nothing", 1);
    EXPECT_EQ(lines("Can't create pool, prefab Common/Nothing not found!"), 1);

    SceneObject& root = Runtime::Scene::create("Root");
    // Here pools go by a key chosen freely instead of by the prefab's name. Without a container to
    // fall back on, asking by prefab name throws; the wrapping one further down passes such
    // requests on.
    ObjectPoolContainerExImpl<std::string> meshes(root, nullptr, "mesh");
    meshes.CreatePool("1:7", "Common/Coin", 0);
    EXPECT_TRUE(meshes.GetObjectEx("1:7"));
    EXPECT_TRUE(root.child("mesh_pool")->child("Pool_1:7"));
    EXPECT_THROW(meshes.GetObject("Coin"), Runtime::NotSupportedError);
    ObjectPoolContainerExImpl<std::string> wrapping(root, &container, "creature");
    EXPECT_TRUE(wrapping.GetObject("Coin"));
}

}  // namespace
