#pragma once

#include <cstdint>

#include "runtime/base/Vectors.h"

namespace Runtime {

class Camera;

// What a camera sees, as the painters need it.
struct View {
    View(const Camera& camera, Vector2 pixels);

    Matrix4 seen, whole;  // to the camera, and on to the card
    Vector3 eye, right, up, forward;
    Vector2 size;  // in pixels
    bool orthographic;
    uint32_t layers;

    float pixelsPerUnit(Vector3 at) const;
    Vector3 toEye(Vector3 from) const;               // of length 1
    bool shows(Vector3 middle, float radius) const;  // whether a ball there may be on the picture

private:
    float scale;  // pixels per unit, with perspective one unit before the camera
};

}  // namespace Runtime
