#pragma once

#include <initializer_list>
#include <optional>
#include <unordered_map>
#include <vector>

#include "runtime/motion/Clip.h"
#include "runtime/scene/SceneObject.h"

namespace Runtime {

// A clip on its way.
struct ClipRun {
    const Clip* clip = nullptr;
    float time = 0;
    float rate = 1;
    float told = -1;  // its events until then have been called

    bool over() const { return !clip || (!clip->loop && time >= clip->length); }
    void advance(float delta) { time += delta * rate; }
};

// The moving parts below one object. Clips are shown on them, the first one that has a part wins; what none has
// goes back to how it was at first. A change of clips is faded over.
class Pose {
public:
    explicit Pose(SceneObject& root) : root(root) {}

    void fade(float seconds);
    void show(std::initializer_list<const ClipRun*> runs, float delta);

private:
    struct Part {
        Ref<SceneObject> object;
        ClipProperty property;
        Vector3 rest, shown, from;
        std::optional<Rotation> lastGoal;  // a turn's, in the last frame of this fade
        bool used = false;
        bool done = false;  // has its place for this frame
    };

    const std::vector<int>& partsOf(const Clip& clip);
    int partFor(const ClipTrack& track, const Clip& clip);

    Ref<SceneObject> root;
    std::vector<Part> parts;
    std::unordered_map<const Clip*, std::vector<int>> bound;  // a part for each track, or −1
    float fadeTime = 0, fadeLeft = 0;
};

// Calls what the clip says since the last time. A handler may end or replace the run.
void callEvents(SceneObject& object, ClipRun& run);

}  // namespace Runtime
