/*
 * Samples the keyframes of a track and hands out clips by name. A clip is read the first time it
 * is asked for and then kept, so the pointers given out hold until a clear empties the map.
 * ClipTrack::at expects a time inside the clip; looping is left to its caller.
 */
#include "runtime/motion/Clip.h"

#include <algorithm>
#include <memory>
#include <unordered_map>

#include "runtime/base/Console.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/Resources.h"
#include "runtime/scene/World.h"

namespace Runtime {

Vector3 ClipTrack::at(float time) const {
    const size_t count = std::min(times.size(), values.size());
    if (count == 0) return {};
    const auto end = times.begin() + static_cast<std::ptrdiff_t>(count);
    // The times must ascend: this finds the first key later than `time`. With times 0, 1, 2 and
    // time 1, next is 2 and progress 0.
    const auto next = static_cast<size_t>(std::upper_bound(times.begin(), end, time) - times.begin());
    if (next == 0) return values[0];
    if (next == count) return values[count - 1];
    // Being active has no halfway, so the last key reached holds until the next.
    if (property == ClipProperty::Active) return values[next - 1];
    const float progress = (time - times[next - 1]) / (times[next] - times[next - 1]);
    return mix(values[next - 1], values[next], Runtime::ease(ease, progress));
}

void ClipTrack::describe(Fields& fields) {
    fields.value("target", target);
    fields.value("property", property);
    fields.value("ease", ease);
    fields.value("times", times);
    fields.value("values", values);
}

void ClipEvent::describe(Fields& fields) {
    fields.value("time", time);
    fields.value("call", call);
}

void Clip::describe(Fields& fields) {
    fields.value("length", length);
    fields.value("loop", loop);
    fields.value("hold", hold);
    fields.record("tracks", tracks);
    fields.record("events", events);
}

namespace {
std::unordered_map<std::string, std::unique_ptr<const Clip>> loaded;  // null for those that there aren't
const OnClear forgetClips([] { loaded.clear(); });
}  // namespace

const Clip* Clip::findIfAny(const std::string& name) {
    // A new name starts as null and a failed read leaves it so, which keeps the file from being
    // tried again.
    const auto [place, fresh] = loaded.try_emplace(name);
    if (!fresh) return place->second.get();
    auto read = Resources::asset<Clip>("clips/" + name);
    if (!read) return nullptr;
    read->name = name;
    place->second = std::make_unique<const Clip>(std::move(*read));
    return place->second.get();
}

const Clip& Clip::find(const std::string& name) {
    if (const Clip* clip = findIfAny(name)) return *clip;
    Console::error("There is no clip \"" + name + "\": what it should move stands still.");
    Clip still;
    still.name = name;
    // Takes the null's place, so the error comes once for a name; findIfAny gives this empty clip
    // from then on.
    return *(loaded[name] = std::make_unique<const Clip>(std::move(still)));
}

}  // namespace Runtime
