#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "runtime/base/Vectors.h"

namespace Runtime {

// The geometry of one simple solid, in a cube of size 1 around the middle.
struct Solid {
    enum class Detail {
        Rough,  // for shadows, whose edges are soft anyway, and for what is tiny
        Plain,
        Fine,
        Close,  // for what fills the screen
    };
    // How its edges stay round whatever it is stretched to.
    enum class Rounding {
        None,
        Edges,  // a narrow bevel, as wide in a plank as in a cube
        Ends,   // half balls at top and bottom
    };
    struct Vertex {
        Vector3 at;  // with rounding: the corner that `normal` leads away from
        Vector3 normal;
        Vector3 grows;  // where it moves when the solid gets thicker all around: no face tears off its neighbour
    };

    std::string_view name;
    Rounding rounding = Rounding::None;
    bool faces = false;  // only its upper half is there: it is turned to whoever looks, who takes it for the whole
    std::vector<Vertex> vertices;
    std::vector<uint16_t> indices;

    static const std::vector<Solid>& all(Detail detail = Detail::Plain);
    static int indexOf(std::string_view name);  // −1 when there is none
};

}  // namespace Runtime
