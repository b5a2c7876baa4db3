/*
 * Simulates and draws small sprites that an object gives off. A hook in the particle phase
 * advances the running components that are enabled, and drawing turns the living spots into
 * sprites. An effect has two states: while it streams, new spots come; after that it still runs
 * until the last spot has died, and then the components of its object are told.
 */
#include "runtime/Particles.h"

#include <algorithm>

#include "runtime/DrawList.h"
#include "runtime/Factory.h"
#include "runtime/Fields.h"
#include "runtime/Numbers.h"
#include "runtime/Random.h"
#include "runtime/SceneObject.h"
#include "runtime/Time.h"
#include "runtime/World.h"

namespace Runtime {
namespace {

// Spots beyond this are dropped, not made up for later: `advance` has already taken them off
// `due`.
constexpr size_t MOST_SPOTS = 200;

const Registered<Component(), Particles> registered;
std::vector<Particles*> enabledParticles;

}  // namespace

void playParticles() {
    const float delta = Time::delta();
    if (delta <= 0) return;
    // A copy, because `advance` calls other components, which may enable, disable or destroy
    // particles and so change the list during the loop.
    const std::vector<Ref<Particles>> all(enabledParticles.begin(), enabledParticles.end());
    for (const Ref<Particles>& each : all)
        if (each && each->running && each->activeAndEnabled()) each->advance(delta);
}

namespace {
const OnPhase particles(Phase::Particles, playParticles);
}  // namespace

void Particles::play() {
    // Spots that still live from an earlier start stay; only the clock and the fraction owed begin
    // anew.
    time = due = 0;
    running = streaming = true;
    emit(burst);
}

void Particles::stop() { streaming = false; }

void Particles::emit(int count) {
    for (int i = 0; i < count && spots.size() < MOST_SPOTS; ++i)
        spots.push_back({.at = Random::inBall() * radius, .speed = Random::inBall() * spread});
}

void Particles::advance(float delta) {
    // Spots move in the object's own space. Gravity changes a spot's own speed, while `velocity`
    // is added unchanged.
    std::erase_if(spots, [&](Spot& spot) {
        spot.age += delta;
        spot.speed.y -= gravity * delta;
        spot.at += (spot.speed + velocity) * delta;
        return spot.age >= life;
    });
    time += delta;
    if (streaming) {
        // The fraction is carried over: at rate 30 and a delta of 0.05, `due` is 1.5, one spot
        // comes and 0.5 stays, so the next frame gives two.
        due += rate * delta;
        const int count = static_cast<int>(due);
        due -= static_cast<float>(count);
        emit(count);
        streaming = loop || time < duration;
    }
    if (streaming || !spots.empty()) return;

    // Cleared before the calls, so that a component may start the effect again from
    // `onEffectEnded`.
    running = false;
    SceneObject& carrier = object();
    // Size and active state are read anew for each component, since a call may add some or switch
    // the object off.
    for (size_t i = 0; i < carrier.components().size() && carrier.active(); ++i) {
        Component& component = *carrier.components()[i];
        if (!component.missing()) guarded([&] { component.onEffectEnded(); });
    }
}

Bounds Particles::bounds() const {
    const float reach = radius + (spread + velocity.length()) * life + size;
    return {object().position(), Vector3::ONE * (2 * reach)};
}

void Particles::draw(DrawList& list) const {
    const Matrix4& place = object().toWorld();
    const float scale = object().worldScale().x;
    for (const Spot& spot : spots) {
        const float age = spot.age / life;
        list.sprite({.at = place.point(spot.at),
                     .size = mix(size, endSize, age) * scale,
                     .color = mix(color, endColor, age),
                     .picture = picture,
                     .glowing = glowing});
    }
}

void Particles::describe(Fields& fields) {
    Renderer::describe(fields);
    fields.value("duration", duration);
    fields.value("loop", loop);
    fields.value("playsWhenEnabled", playsWhenEnabled);
    fields.value("rate", rate);
    fields.value("burst", burst);
    fields.value("life", life);
    fields.value("size", size);
    fields.value("endSize", endSize);
    fields.value("spread", spread);
    fields.value("gravity", gravity);
    fields.value("radius", radius);
    fields.value("color", color);
    fields.value("endColor", endColor);
    fields.value("velocity", velocity);
    fields.value("glowing", glowing);
    fields.value("picture", picture);
    fields.call("Play", &Particles::play);
    fields.call("Stop", &Particles::stop);
}

void Particles::onEnabled() {
    enabledParticles.push_back(this);
    if (playsWhenEnabled) play();
}

void Particles::onDisabled() {
    std::erase(enabledParticles, this);
    // Switching off ends the effect at once, without `onEffectEnded`.
    running = streaming = false;
    spots.clear();
}

}  // namespace Runtime
