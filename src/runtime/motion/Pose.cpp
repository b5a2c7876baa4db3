/*
 * Puts clips onto the objects below a root and calls their events. Pose::show binds a clip's
 * tracks to parts when it first meets the clip, samples them at the run's time, fades from the
 * last shown values if asked and writes the result; used parts that no run claims go back to rest.
 * The caller advances the run before both show and callEvents, and callEvents compares its time
 * with `told` so that no moment is called twice.
 */
#include "runtime/motion/Pose.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

#include "runtime/base/Console.h"
#include "runtime/base/Text.h"
#include "runtime/motion/Fading.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/World.h"

namespace Runtime {
namespace {

SceneObject* follow(SceneObject& root, std::string_view path) {
    SceneObject* object = &root;
    if (path.empty()) return object;
    for (const std::string_view name : split(path, '/')) {
        object = object->child(name);
        if (!object) return nullptr;
    }
    return object;
}

Fading* fadingOf(const SceneObject& object) {
    if (Fading* group = object.get<FadingGroup>()) return group;
    return object.get<Fading>();
}

Vector3 read(const SceneObject& object, ClipProperty property) {
    switch (property) {
        case ClipProperty::Position:
            return object.localPosition();
        case ClipProperty::Turn:
            return object.localAngles();
        case ClipProperty::Scale:
            return object.localScale();
        case ClipProperty::Active:
            return {object.activeSelf() ? 1.0f : 0.0f, 0, 0};
        case ClipProperty::Alpha:
            if (const Fading* shown = fadingOf(object)) return {shown->alpha(), 0, 0};
            break;
        case ClipProperty::Tint:
            if (const Fading* shown = fadingOf(object)) return {shown->tintShare(), 0, 0};
            return {};
    }
    return {1, 0, 0};
}

void write(SceneObject& object, ClipProperty property, Vector3 value) {
    switch (property) {
        case ClipProperty::Position:
            return object.setLocalPosition(value);
        case ClipProperty::Turn:
            return object.setLocalAngles(value);
        case ClipProperty::Scale:
            return object.setLocalScale(value);
        case ClipProperty::Active:
            return object.setActive(value.x > 0.5f);
        case ClipProperty::Alpha:
            if (Fading* shown = fadingOf(object)) shown->setAlpha(value.x);
            return;
        case ClipProperty::Tint:
            if (Fading* shown = fadingOf(object)) shown->setTintShare(value.x);
    }
}

float dot(Rotation a, Rotation b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }

// The short way at first. Where the goal itself turns on past half a turn, it is followed on the side of `lastGoal`.
Rotation turnTo(Rotation from, Rotation to, float progress, std::optional<Rotation>& lastGoal) {
    // A rotation and its negative are the same turn, but the sign decides from which side the goal
    // is approached. The first frame of a fade compares with `from`, later ones with the last
    // goal, so a goal that crosses half a turn does not make the object swing to the other side.
    if (dot(lastGoal.value_or(from), to) < 0) to = {-to.x, -to.y, -to.z, -to.w};
    lastGoal = to;
    if (dot(from, to) >= 0) return slerp(from, to, progress);
    // A dot below 0 means more than half a turn, so it goes over the middle in two shorter ones:
    // 270 degrees become twice 135.
    const Rotation middle = Rotation{from.x + to.x, from.y + to.y, from.z + to.z, from.w + to.w}.normalized();
    return progress < 0.5f ? slerp(from, middle, 2 * progress) : slerp(middle, to, 2 * progress - 1);
}

Vector3 blend(ClipProperty property, Vector3 from, Vector3 to, float progress, std::optional<Rotation>& lastGoal) {
    if (property == ClipProperty::Active) return to;
    if (property != ClipProperty::Turn) return mix(from, to, progress);
    return turnTo(Rotation::euler(from), Rotation::euler(to), progress, lastGoal).angles();
}

}  // namespace

void Pose::fade(float seconds) {
    fadeTime = fadeLeft = seconds;
    for (Part& part : parts) {
        // What was shown last is the start, even in the middle of another fade, so nothing jumps.
        part.from = part.shown;
        part.lastGoal.reset();
    }
}

int Pose::partFor(const ClipTrack& track, const Clip& clip) {
    SceneObject* object = follow(*root, track.target);
    if (!object) {
        Console::error("Clip \"" + clip.name + "\": " + root->name() + " has no \"" + track.target + "\" below it.");
        return -1;
    }
    const bool fades = track.property == ClipProperty::Alpha || track.property == ClipProperty::Tint;
    if (fades && !fadingOf(*object)) return -1;
    // Tracks for the same property of an object share one part, and with it the rest value from
    // the first binding.
    const auto known = std::find_if(parts.begin(), parts.end(), [&](const Part& part) {
        return part.object == object && part.property == track.property;
    });
    if (known != parts.end()) return static_cast<int>(known - parts.begin());
    const Vector3 now = read(*object, track.property);
    parts.push_back({.object = object, .property = track.property, .rest = now, .shown = now, .from = now});
    // An index and not a pointer, as the vector may move its parts when it grows.
    return static_cast<int>(parts.size()) - 1;
}

const std::vector<int>& Pose::partsOf(const Clip& clip) {
    // Tracks are bound once per clip: a missing child is reported once, and one that is added
    // later is not found.
    const auto [place, fresh] = bound.try_emplace(&clip);
    if (fresh)
        for (const ClipTrack& track : clip.tracks) place->second.push_back(partFor(track, clip));
    return place->second;
}

void Pose::show(std::initializer_list<const ClipRun*> runs, float delta) {
    if (!root) return;
    fadeLeft = std::max(fadeLeft - delta, 0.0f);
    // After fade(0.4), a first show with delta 0.1 leaves 0.3 and gives progress 0.25.
    const float progress = fadeTime > 0 ? 1 - fadeLeft / fadeTime : 1;
    const auto put = [progress](Part& part, Vector3 wanted) {
        part.shown = progress < 1 ? blend(part.property, part.from, wanted, progress, part.lastGoal) : wanted;
        if (part.object) write(*part.object, part.property, part.shown);
    };

    for (Part& part : parts) part.done = false;
    for (const ClipRun* run : runs) {
        if (!run->clip) continue;
        const std::vector<int>& places = partsOf(*run->clip);
        const float length = run->clip->length;
        // With length 2, a run at time 5 shows the clip at 1 when it loops and at 2 otherwise.
        const float time = run->clip->loop && length > 0 ? std::fmod(run->time, length) : std::min(run->time, length);
        for (size_t i = 0; i < places.size(); ++i) {
            if (places[i] < 0) continue;
            Part& part = parts[static_cast<size_t>(places[i])];
            // The first run to claim a part keeps it; later runs, and a second track of the same
            // clip for it, are passed over.
            if (std::exchange(part.done, true)) continue;
            part.used = true;
            put(part, run->clip->tracks[i].at(time));
        }
    }
    for (Part& part : parts) {
        if (part.done || !part.used) continue;
        // In a fade this goes on until progress is 1; then rest is written a last time and the
        // part is left alone.
        put(part, part.rest);
        part.used = progress < 1;  // back at rest it belongs to others again
    }
}

namespace {

void callEvent(SceneObject& object, const Clip& clip, const std::string& name) {
    // The first component that describes the name gets the call, and no other.
    for (Component* component : object.components())
        if (const Action<> call = describedCall(*component, name)) return guarded([&] { call(); });
    Console::error("Clip \"" + clip.name + "\": no component of " + object.name() + " describes \"" + name + "\".");
}

}  // namespace

void callEvents(SceneObject& object, ClipRun& run) {
    if (!run.clip) return;
    // A handler may destroy the object, which empties this Ref and ends the calls.
    const Ref<SceneObject> alive(object);
    const Clip& clip = *run.clip;
    // Noted before any handler runs, since one may replace the run; the loop below does not read
    // it again.
    const float now = run.time, before = std::exchange(run.told, now);
    const bool round = clip.loop && clip.length > 0;
    // Starts with the round that `before` was in: with length 2, from 3.5 to 4.5, the rounds at 2
    // and 4 are looked through, and an event at 0.2 is called for 4.2. The first -1 is raised to
    // 0, or an event at the very end of the clip could come at its beginning.
    for (float start = round ? std::floor(std::max(before, 0.0f) / clip.length) * clip.length : 0; start <= now;
         start += clip.length) {
        for (const ClipEvent& event : clip.events) {
            const float moment = start + event.time;
            if (moment > before && moment <= now && alive) callEvent(object, clip, event.call);
        }
        if (!round) return;
    }
}

}  // namespace Runtime
