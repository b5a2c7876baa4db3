/*
 * Simulates short-lived spots and shows them as sprites in the scene or as pictures on a canvas.
 * play starts a run, and playParticles advances all enabled effects once in each Particles phase:
 * old spots move and age, then the stream adds new ones. A run ends when the stream is over and
 * the last spot is gone, and the object's components are told then. draw and paint only read the
 * spots, and an effect below a canvas is left to paint.
 */
#include "runtime/drawing/Particles.h"

#include <algorithm>

#include "runtime/base/Factory.h"
#include "runtime/base/Numbers.h"
#include "runtime/base/Random.h"
#include "runtime/base/Time.h"
#include "runtime/drawing/DrawList.h"
#include "runtime/drawing/FlatPlace.h"
#include "runtime/drawing/Painter.h"
#include "runtime/drawing/Picture.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/scene/World.h"

namespace Runtime {
namespace {

constexpr size_t MOST_SPOTS = 200;

std::vector<Particles*> enabledParticles;

}  // namespace

void playParticles() {
    const float delta = Time::delta();
    if (delta <= 0) return;
    static std::vector<Ref<Particles>> all;  // keeps its memory from frame to frame
    // Advancing can call onEffectEnded, which may enable, disable or destroy effects and so change
    // the list. The loop therefore walks a copy, and its references are tested again at each step.
    all.assign(enabledParticles.begin(), enabledParticles.end());
    for (const Ref<Particles>& each : all)
        if (each && each->running && each->activeAndEnabled()) each->advance(delta);
}

namespace {
const OnPhase particles(Phase::Particles, playParticles);
}  // namespace

void Particles::play() {
    if (!activeAndEnabled()) return;
    // Spots still flying from an earlier run stay and count towards the limit.
    time = due = 0;
    running = streaming = true;
    emit(burst);
}

// The run goes on until advance finds the last spot gone, so the components are told after a stop
// as well.
void Particles::stop() { streaming = false; }

void Particles::emit(int count) {
    // A share of 0.25 gives factors from 0.75 to 1.25.
    const auto varied = [](float share) { return 1 + Random::range(-share, share); };
    // Spots beyond the limit are dropped, not saved for later.
    for (int i = 0; i < count && spots.size() < MOST_SPOTS; ++i) {
        Spot spot{.at = Random::inBall() * radius,
                  .speed = Random::inBall() * spread + velocity,
                  .size = varied(sizeSpread),
                  .life = life * varied(lifeSpread),
                  .turn = Random::range(-turnSpread, turnSpread)};
        // Place and speed are converted once, at birth; later movements of the object no longer
        // touch the spot.
        if (staysInWorld) {
            const Matrix4& place = object().toWorld();
            spot.at = place.point(spot.at);
            spot.speed = place.direction(spot.speed);
        }
        spots.push_back(spot);
    }
}

void Particles::advance(float delta) {
    std::erase_if(spots, [&](Spot& spot) {
        spot.age += delta;
        // Gravity pulls along y of the space the spot lives in: the world's if it stays there,
        // otherwise the object's, which may be turned.
        spot.speed.y -= gravity * delta;
        spot.at += spot.speed * delta;
        return spot.age >= spot.life;
    });
    time += delta;
    if (streaming) {
        // The fraction is carried over, or a low rate would never emit. At 20 a second and frames
        // of 0.016 each adds 0.32; the fourth reaches 1.28, emits one and keeps 0.28.
        due += rate * delta;
        const int count = static_cast<int>(due);
        due -= static_cast<float>(count);
        emit(count);
        // Tested after emitting, so the frame that passes the duration still adds its spots.
        streaming = loop || time < duration;
    }
    if (streaming || !spots.empty()) return;

    // Cleared before the callbacks, so that one of them may call play and the new run isn't
    // undone.
    running = false;
    // Activity is asked for each component, since an earlier callback may have switched the object
    // off.
    for (Component* component : object().components())
        if (!component->missing() && object().active()) guarded([&] { component->onEffectEnded(); });
}

Bounds Particles::bounds() const {
    // An estimate from the settings, not from the live spots. A spread of 2, a life of 0.8 and a
    // size of 0.2 without radius or velocity reach 1.8, so the box is 3.6 wide.
    const float reach = radius + (spread + velocity.length()) * life + size;
    return {object().position(), Vector3::ONE * (2 * reach)};
}

std::vector<const Particles*> Particles::onCanvases() {
    std::vector<const Particles*> found;
    for (const Particles* each : enabledParticles)
        if (!each->spots.empty() && FlatRoot::isAbove(each->object())) found.push_back(each);
    return found;
}

void Particles::paint(Painter& painter) const {
    const Picture& shown = picture ? *picture : Picture::softSpot();
    const Vector2 pixels{static_cast<float>(shown.width()), static_cast<float>(shown.height())};
    for (const Spot& spot : spots) {
        const float age = spot.age / spot.life;
        // The longer side gets the spot's size and the other keeps the proportions: 128 by 64
        // pixels at size 0.5 become 0.5 by 0.25.
        const Vector2 side = pixels * (spot.size * mix(size, endSize, age) / std::max(pixels.x, pixels.y));
        // The box is given in the object's own units, so spots kept in the world are brought back
        // first.
        const Vector3 at = staysInWorld ? object().toLocal(spot.at) : spot.at;
        painter.picture({at.x - side.x / 2, at.y - side.y / 2, side.x, side.y}, shown, mix(color, endColor, age));
    }
}

void Particles::draw(DrawList& list) const {
    // Effects on a canvas are shown by paint and would otherwise appear twice.
    if (spots.empty() || FlatRoot::isAbove(object())) return;
    const Matrix4& place = object().toWorld();
    const float scale = object().worldScale().x;
    for (const Spot& spot : spots) {
        const float age = spot.age / spot.life;
        list.sprite({.at = staysInWorld ? spot.at : place.point(spot.at),
                     .size = spot.size * mix(size, endSize, age) * scale,
                     .turn = spot.turn,
                     .color = mix(color, endColor, age),
                     .picture = picture,
                     .glowing = glowing,
                     .ahead = ahead * scale});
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
    fields.value("sizeSpread", sizeSpread);
    fields.value("lifeSpread", lifeSpread);
    fields.value("turnSpread", turnSpread);
    fields.value("staysInWorld", staysInWorld);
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
    // Disabling ends the run silently: the spots go at once and onEffectEnded isn't called.
    running = streaming = false;
    spots.clear();
}

}  // namespace Runtime

template struct Runtime::Registered<Runtime::Particles>;
