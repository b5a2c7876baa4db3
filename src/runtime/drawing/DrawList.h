#pragma once

#include <span>
#include <string_view>

#include "runtime/base/Vectors.h"

namespace Runtime {

class Picture;
struct Material;

// What a camera is about to show. Renderers put their solids, sprites and strips in; order doesn't matter, what is
// seen through is sorted from back to front.
class DrawList {
public:
    virtual ~DrawList() = default;

    bool outlines = true;  // around what is put in next, if the renderer that is asked has one

    // `solid`: see MeshPart. The matrix takes the unit solid to the world.
    virtual void solid(std::string_view solid, const Matrix4& place, const Material& material, bool shadow = true) = 0;
    // A flat thing that faces the camera; without a picture a soft round spot. `glowing` adds its light.
    struct Sprite {
        Vector3 at;
        float size = 1;
        float turn = 0;  // degrees
        Color color;
        const Picture* picture = nullptr;
        bool glowing = false;
        float ahead = 0;  // what is nearer to the eye by less than this doesn't hide it

        friend bool operator==(const Sprite&, const Sprite&) = default;
    };
    virtual void sprite(const Sprite& sprite) = 0;
    // A picture that lies as its object does: width × height around the middle, facing back along z.
    virtual void card(const Matrix4& place, Vector2 size, const Picture& picture, Color tint) = 0;
    // A soft-edged ribbon through world points that faces the camera.
    virtual void strip(std::span<const Vector3> points, float width, Color from, Color to, bool glowing = false) = 0;
    // A line of text around a world point that faces the camera; its letters are `size` high.
    virtual void text(Vector3 at, float size, std::string_view text, Color color) = 0;
    // One that lies on the floor, below whatever stands there.
    virtual void floorText(Vector3, float, std::string_view, Color) {}
};

}  // namespace Runtime
