/*
 * Takes effects from the scene's pools by name, places them and sees to their return. The
 * GetFromPool overloads and GetForBody end in the one that takes a position, which also arranges
 * for the particles to stop on return. PlayFromPool adds playing and a timed return through
 * PooledObject. EffectCallback runs its own clock instead: Play arms a callback and an end time,
 * onFrame watches both, and Disarm clears them when the object goes back.
 */
#include "scene/Vfx.h"

#include <algorithm>
#include <cmath>

#include "common/ObjectPoolContainer.h"
#include "runtime/base/Console.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Time.h"
#include "runtime/drawing/Particles.h"
#include "runtime/physics/Collider.h"
#include "runtime/scene/Fields.h"
#include "scene/CreatureBehaviour.h"
#include "scene/visuals/LinkEffect.h"

namespace Korvath::Game::Scene {

using Runtime::Particles;
using Runtime::SceneObject;
using Runtime::Vector3;
using Runtime::Time::gameTime;

void Vfx::SetPoolContainer(::Korvath::Utils::IObjectPoolContainer* container) { vfxPoolContainer = container; }

SceneObject* Vfx::GetFromPool(const std::string& name, Vector3 position, SceneObject* parent, float scale) {
    // Before a container is set this gives null, just like a failed lookup, so callers must test
    // the result.
    SceneObject* effect = vfxPoolContainer ? vfxPoolContainer->GetObject(name) : nullptr;
    if (!effect) return nullptr;
    // The effect's own height is kept as an offset: one at y 0.5 placed at y 1 ends up at 1.5.
    effect->setPosition(position.withY(effect->position().y + position.y));
    effect->setParent(parent);
    if (scale > 0.00001f) effect->setLocalScale({scale, scale, scale});
    // Needs a PooledObject on the effect; there is no test for one.
    effect->get<::Korvath::Utils::PooledObject>()->OnReturn.add(ResetParticleSystem);
    return effect;
}

SceneObject* Vfx::GetFromPool(const std::string& name, SceneObject& target) {
    return GetFromPool(name, target.position(), &target, 0);
}

SceneObject* Vfx::GetFromPool(const std::string& name, ::Client::Engine::CreatureBehaviour& view) {
    // The hit point gives only the place; the parent is still the creature's own object.
    const SceneObject& point = view.effectOnHit ? view.effectOnHit->object() : view.object();
    return GetFromPool(name, point.position(), &view.object(), 0);
}

SceneObject* Vfx::GetForBody(const std::string& name, ::Client::Engine::CreatureBehaviour& view) {
    // A radius of 0.54 gives a factor of 1.2. Small bodies stay at 1, and a radius of 0.9 would
    // give 2 but is held at 1.6.
    constexpr float USUAL_RADIUS = 0.45f, MOST = 1.6f;
    SceneObject* effect = GetFromPool(name, view);
    const auto* body = view.object().get<Runtime::CapsuleCollider>();
    if (effect && body)
        effect->setLocalScale(effect->localScale() * std::clamp(body->radius / USUAL_RADIUS, 1.0f, MOST));
    return effect;
}

SceneObject* Vfx::PlayFromPool(const std::string& name, Vector3 position, SceneObject* parent, float scale) {
    SceneObject* effect = GetFromPool(name, position, parent, scale);
    if (!effect) return nullptr;
    auto* particles = effect->get<Particles>();
    if (particles) particles->play();
    // Without particles the wait is 0, so such an effect isn't kept for any time.
    effect->get<::Korvath::Utils::PooledObject>()->ReturnAfter(particles ? particles->duration : 0);
    return effect;
}

SceneObject* Vfx::PlayFromPool(const std::string& name, SceneObject& target, float scale) {
    return PlayFromPool(name, target.position(), &target, scale);
}

void Vfx::PlayChainVfx(const std::string& name, const std::vector<SceneObject*>& targets) {
    // Links neighbours in order: targets A, B and C give A to B and B to C. Fewer than two targets
    // give nothing.
    for (size_t i = 1; i < targets.size(); ++i) {
        SceneObject* link = GetFromPool(name, *targets[i - 1]);
        // The other links use the same name, so the chain ends at the first failure.
        if (!link) return;
        if (auto* effect = link->get<Effects::LinkEffect>()) effect->Join(*targets[i]);
        if (auto* timer = link->get<EffectCallback>()) timer->Play(timer->duration);
    }
}

void Vfx::ResetParticleSystem(SceneObject& object) {
    if (auto* particles = object.get<Particles>()) particles->stop();
}

void EffectCallback::describe(Runtime::Fields& fields) { fields.value("duration", duration); }

// Playing again before the return replaces the callback and both times; the earlier callback is
// dropped without a call.
bool EffectCallback::Play(Runtime::Action<> action, float delay, float totalDuration) {
    if (!fx) fx = object().get<Particles>();
    if (!fx) {
        Runtime::Console::error("No ParticleSystem next to EffectCallback component!");
        return false;
    }
    if (auto* pooled = object().get<::Korvath::Utils::PooledObject>()) {
        // A set returnPool means Disarm is already hooked up, so playing again before the return
        // doesn't add it twice.
        if (!returnPool) pooled->OnReturn.add({this, &EffectCallback::Disarm});
        returnPool = pooled->pool;
    }
    callback = std::move(action);
    triggerTime = gameTime() + delay;
    // Started at time 10 with a total of 3, it returns after 13; with NaN and a duration of 5,
    // after 15.
    destroyTime = gameTime() + (std::isnan(totalDuration) ? duration : totalDuration);
    fx->play();
    return true;
}

void EffectCallback::onFrame() {
    // Firing goes first. If both times pass in one frame, returning first would disarm the
    // callback and lose it.
    if (callback && gameTime() > triggerTime) Fire();
    if (returnPool && gameTime() > destroyTime) Return();
}

// An effect that ends early fires its waiting callback now, ahead of the delay.
void EffectCallback::onEffectEnded() {
    if (callback) Fire();
    if (returnPool) Return();
}

void EffectCallback::Fire() {
    // The callback is emptied before it runs, so it can't fire a second time if it leads back
    // here.
    std::exchange(callback, {})();
    if (fx) fx->stop();
}

void EffectCallback::Return() { returnPool->ReturnObject(&object()); }

// Runs on the pool's return signal, so that a callback from this use can't fire during the next
// one.
void EffectCallback::Disarm(SceneObject&) {
    callback = {};
    returnPool = {};
}

}  // namespace Korvath::Game::Scene

template struct Runtime::Registered<Korvath::Game::Scene::EffectCallback>;
