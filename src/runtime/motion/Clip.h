#pragma once

#include <string>
#include <vector>

#include "runtime/base/Enum.h"
#include "runtime/base/Vectors.h"
#include "runtime/motion/Tween.h"

namespace Runtime {

class Fields;

enum class ClipProperty { Position, Turn, Scale, Alpha, Tint, Active };
constexpr auto enumRows(ClipProperty) {
    return std::to_array<EnumRow<ClipProperty>>({{ClipProperty::Position, "position"},
                                                 {ClipProperty::Turn, "turn"},
                                                 {ClipProperty::Scale, "scale"},
                                                 {ClipProperty::Alpha, "alpha"},
                                                 {ClipProperty::Tint, "tint"},
                                                 {ClipProperty::Active, "active"}});
}

// One property of one object below the one that is animated; an empty target is that object itself.
struct ClipTrack {
    std::string target;
    ClipProperty property = ClipProperty::Turn;
    Ease ease = Ease::InOutSine;  // between two times
    std::vector<float> times;
    std::vector<Vector3> values;  // alpha, tint (how strong it is) and active use x alone

    Vector3 at(float time) const;
    void describe(Fields& fields);
};

// A described operation of a component on the animated object, called on the way.
struct ClipEvent {
    float time = 0;
    std::string call;

    void describe(Fields& fields);
};

// A movement in a file of the clips folder.
struct Clip {
    std::string name;
    float length = 1;
    bool loop = false;
    bool hold = false;  // its end stays
    std::vector<ClipTrack> tracks;
    std::vector<ClipEvent> events;

    void describe(Fields& fields);

    // An unknown name gives an empty clip and one console line.
    static const Clip& find(const std::string& name);
    static const Clip* findIfAny(const std::string& name);
};

}  // namespace Runtime
