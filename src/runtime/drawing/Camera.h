#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "runtime/base/Vectors.h"
#include "runtime/scene/Component.h"

namespace Runtime {

struct Ray {
    Vector3 origin;
    Vector3 direction;  // of length 1
};

// Looks along its object's forward axis. Screen points are pixels from the lower left, with the depth as z.
// All of it works headless.
class Camera : public Component {
public:
    // The first active, enabled camera on an object tagged "MainCamera", or none.
    static Camera* main();

    // The active, enabled ones in the order in which they draw, until the next call.
    static const std::vector<Camera*>& all();
    void announce() const;  // tells the components on its object that it is about to look

    bool orthographic = true;
    float orthographicSize = 9.6f;  // half the height of the view
    float fieldOfView = 40;         // vertical, when not orthographic
    float nearPlane = 0.1f, farPlane = 100;
    float depth = 0;               // lower ones draw first
    uint32_t layers = ~0u;         // bits of the layers that it shows
    bool clears = true;            // fills its view with the background first
    Color background{0, 0, 0, 0};  // without alpha: the soft gradient of the style
    Box2 view{0, 0, 1, 1};         // the part of the screen it fills
    std::string picture;           // draws into this live picture instead of the screen
    bool calm = false;             // nothing moves fast: a machine without a card draws it less often

    Vector3 toScreen(Vector3 world) const;
    Vector3 toWorld(Vector3 screen) const;
    Ray ray(Vector2 pixel) const;
    // Of the view at a depth: lower left, upper left, upper right, lower right.
    std::array<Vector3, 4> corners(float depth) const;
    Matrix4 viewMatrix() const;
    Matrix4 projectionMatrix() const;
    Vector2 pixels() const;  // the size of what it draws into

    void describe(Fields& fields) override;
    void onEnabled() override;
    void onDisabled() override;

private:
    Vector2 corner() const;  // the lower left pixel of its view
};

}  // namespace Runtime
