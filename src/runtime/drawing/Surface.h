#pragma once

#include "runtime/base/Vectors.h"

namespace Runtime {

class Fields;

// The surface that an image without a picture shows: flat, or a rounded panel.
struct Surface {
    float radius = 0;
    float border = 0;
    Color borderColor;
    Color lower{1, 1, 1, 1};  // times the image's colour at the lower edge: a gradient
    float shadow = 0;         // reach of the soft shadow
    float shadowDrop = 0;
    Color shadowColor{0, 0, 0, 0.4f};

    void describe(Fields& fields);
};

}  // namespace Runtime
