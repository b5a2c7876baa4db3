#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "runtime/drawing/DrawList.h"

namespace Runtime {

class Renderer;

// Keeps what the renderers of a frame put in, ready for the card. Each camera then picks its layers.
class SceneList final : public DrawList {
public:
    using Bytes4 = std::array<uint8_t, 4>;

    // As the card reads it: the first three rows of the matrix, then how far the edges are rounded off on each axis.
    struct SolidInstance {
        std::array<float, 12> rows;
        Vector3 round;
        Bytes4 color;
        Bytes4 surface;  // shine, rim, glow; of a floor its ground, of all else its opacity
        friend bool operator==(const SolidInstance&, const SolidInstance&) = default;
    };
    struct PlacedSolid {
        SolidInstance instance;
        Vector3 center;
        float ahead;      // see Renderer
        float radius;     // to its corners
        float thickness;  // the middle one of its sides: so large are its curves
        int solid;
        int layer;
        bool shadow, clear, ground, outlined;  // clear: seen through
        friend bool operator==(const PlacedSolid&, const PlacedSolid&) = default;
    };

    // What faces the camera is kept as it was said until a camera asks.
    struct Spot {
        Sprite sprite;
        int layer;
        friend bool operator==(const Spot&, const Spot&) = default;
    };
    struct Ribbon {
        std::vector<Vector3> points;
        float width;
        Color from, to;
        bool glowing;
        int layer;
        friend bool operator==(const Ribbon&, const Ribbon&) = default;
    };
    struct Card {
        Matrix4 place;
        Vector2 size;
        const Picture* picture;
        Color tint;
        int layer;
        friend bool operator==(const Card&, const Card&) = default;
    };
    struct Words {
        Vector3 at;
        float size;
        std::string text;
        Color color;
        int layer;
        bool onFloor = false;
        friend bool operator==(const Words&, const Words&) = default;
    };

    // Asks every active renderer of the scene.
    void gather();
    bool shows(const SceneList& other) const;  // the same

    void solid(std::string_view solid, const Matrix4& place, const Material& material, bool shadow) override;
    void sprite(const Sprite& sprite) override;
    void card(const Matrix4& place, Vector2 size, const Picture& picture, Color tint) override;
    void strip(std::span<const Vector3> points, float width, Color from, Color to, bool glowing) override;
    void text(Vector3 at, float size, std::string_view text, Color color) override;
    void floorText(Vector3 at, float size, std::string_view text, Color color) override;

    std::vector<PlacedSolid> solids;
    std::vector<Spot> spots;
    std::vector<Ribbon> ribbons;
    std::vector<Card> cards;
    std::vector<Words> words;

private:
    const Renderer* asked = nullptr;  // the one that is putting its things in
    int layer = 0;
};

SceneList::Bytes4 toBytes(Color color);

}  // namespace Runtime
