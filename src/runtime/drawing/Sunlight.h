#pragma once

#include "runtime/base/Vectors.h"

namespace Runtime {

class Camera;

// The light of a frame and where its shadows fall.
struct Sunlight {
    Vector3 toward{0.45f, 0.8f, -0.4f};
    Color color{1, 0.9f, 0.74f, 1};
    Vector3 fillToward{0, 1, 0};
    Color fill{0, 0, 0, 0};
    bool shadows = true;
    Matrix4 shadow;  // from the world to the shadow's picture, 0 to 1
    Matrix4 view;    // the same, as the card draws it
    unsigned picture = 0;
    float rounding = 0;  // of the heights that it tells
    float opacity = 1;
    Color tint{0, 0, 0, 0};

    static Sunlight ofScene();
    // Lets the shadow's picture, so many pixels on a side, hold what the camera sees.
    void aim(const Camera& camera, int size);
    friend bool operator==(const Sunlight&, const Sunlight&) = default;
};

}  // namespace Runtime
