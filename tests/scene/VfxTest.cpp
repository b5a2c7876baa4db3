/*
 * Tries out pooled effects: where they appear and how large, when they go back to the pool, when
 * their callbacks run and how chains connect targets. Effects are taken from the pool by name,
 * play moves the time forward, and ReturnAll takes back what is still out. Since the pool hands
 * the same objects out again, some tests look at a second use for leftovers of the first.
 */
#include "scene/Vfx.h"

#include "../battle/Stage.h"
#include "runtime/drawing/Particles.h"
#include "runtime/physics/Collider.h"
#include "scene/visuals/LinkEffect.h"

using Korvath::Game::Scene::EffectCallback;
using Korvath::Game::Scene::Vfx;
using Korvath::Game::Scene::Effects::LinkEffect;
using Runtime::SceneObject;
using Runtime::Vector3;

class VfxTest : public Stage {
protected:
    EffectCallback& portal() { return *effectPool.GetObject("SpawnPortal")->get<EffectCallback>(); }
    int calls = 0;
    Runtime::Action<> count{[this] { ++calls; }};
};

TEST_F(VfxTest, AnEffectKeepsItsOwnHeightAndSize) {
    const SceneObject& plain = *Vfx::GetFromPool("DeathExplosion", {1, 2, 3}, &level, 0);
    // The effect adds its own 0.4 to the requested height of 2, and a size of 0 leaves its scale
    // at 1.
    EXPECT_EQ(plain.position(), (Vector3{1, 2.4f, 3}));
    EXPECT_EQ(plain.localScale(), Vector3::ONE);
    EXPECT_EQ(plain.parent(), &level);
    EXPECT_EQ(Vfx::GetFromPool("DeathExplosion", {}, &level, 2)->localScale(), Vector3::ONE * 2);
    EXPECT_FALSE(Vfx::PlayFromPool("Fireworks", {}, &level, 0));
}

TEST_F(VfxTest, ALargeBodyWearsALargeEffect) {
    auto& view = viewOf(addMonster(0, 0));
    auto& body = *view.object().get<Runtime::CapsuleCollider>();
    // The pairs fit radius / 0.45 held between 1 and 1.6: 0.72 gives 1.6, 0.3 would give 0.67 and
    // is raised to 1, and 1.1 would give 2.44 and is cut to 1.6.
    for (const auto& [radius, size] : {std::pair{0.72f, 1.6f}, {0.45f, 1.0f}, {0.3f, 1.0f}, {1.1f, 1.6f}}) {
        body.radius = radius;
        SceneObject& effect = *Vfx::GetForBody("DeathExplosion", view);
        EXPECT_NEAR(effect.localScale().x, size, 1e-5f) << radius;
        effectPool.ReturnAll();
    }
}

TEST_F(VfxTest, APlayedEffectReturnsWhenItsTimeIsOver) {
    const SceneObject& effect = *Vfx::PlayFromPool("DeathExplosion", {}, &level, 0);
    play(effect.get<Runtime::Particles>()->duration - 0.05f);
    EXPECT_TRUE(effect.active());
    play(0.1f);
    EXPECT_FALSE(effect.active());
}

TEST_F(VfxTest, ACallbackComesOnceAfterItsDelay) {
    EffectCallback& effect = portal();
    ASSERT_TRUE(effect.Play(count, 2, 2));
    play(1.9f);
    EXPECT_EQ(calls, 0);
    play(0.2f);
    EXPECT_EQ(calls, 1);
    EXPECT_FALSE(effect.object().active());
    play(1);
    EXPECT_EQ(calls, 1);
}

TEST_F(VfxTest, ACallbackDoesntWaitForLongerThanItsParticles) {
    EffectCallback& effect = portal();
    effect.object().get<Runtime::Particles>()->duration = 0.1f;
    effect.Play(count, 5, 5);
    play(1);
    EXPECT_EQ(calls, 1);
    EXPECT_FALSE(effect.object().active());
}

TEST_F(VfxTest, AnEffectThatReturnsEarlyDoesntCall) {
    EffectCallback& effect = portal();
    effect.Play(count, 2, 2);
    effectPool.ReturnAll();
    // The pool hands out the very same object again, so a callback still pending from its former
    // use would go off now and be counted.
    EXPECT_EQ(&portal(), &effect);
    play(3);
    EXPECT_EQ(calls, 0);
}

TEST_F(VfxTest, AChainLinksEachTargetWithTheNext) {
    std::vector<SceneObject*> targets{&heroObject};
    Vfx::PlayChainVfx("HitShockConnect", targets);
    EXPECT_TRUE(heroObject.allBelow<LinkEffect>().empty());
    for (int i = 0; i < 2; ++i) targets.push_back(&Runtime::Scene::create("Target"));
    Vfx::PlayChainVfx("HitShockConnect", targets);
    ASSERT_EQ(heroObject.allBelow<LinkEffect>().size(), 1u);
    // A link hangs below the target it starts from and points to the next, so three targets make
    // two links and the last one carries none.
    EXPECT_EQ(heroObject.below<LinkEffect>()->other, targets[1]);
    ASSERT_EQ(targets[1]->allBelow<LinkEffect>().size(), 1u);
    EXPECT_EQ(targets[1]->below<LinkEffect>()->other, targets[2]);
    EXPECT_TRUE(targets[2]->allBelow<LinkEffect>().empty());
}

// The second chain is made of the first one's links.
TEST_F(VfxTest, AChainReachesItsTargetsBeforeItsFirstFrame) {
    SceneObject& target = Runtime::Scene::create("Target");
    for (const float way : {6.0f, 2.0f}) {
        target.setPosition({way, 0, 0});
        Vfx::PlayChainVfx("HitShockConnect", {&heroObject, &target});
        // No time has passed since the call, so the link must be stretched as it is made: 6 units
        // give a scale of 3, and 2 units bring the reused link back to 1.
        EXPECT_FLOAT_EQ(heroObject.below<LinkEffect>()->object().localScale().x, way / 2);
        effectPool.ReturnAll();
    }
}
