#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "runtime/base/Vectors.h"
#include "runtime/drawing/Renderer.h"

namespace Korvath::Scene {

// Many meshes that never move, as one. The object stands in the middle of the arena's back edge; the arena reaches
// from there towards the camera.
class Scenery : public Runtime::Renderer {
public:
    float width = 10, depth = 20;

    Runtime::Bounds bounds() const override;
    void draw(Runtime::DrawList& list) const override;
    void describe(Runtime::Fields& fields) override;

protected:
    virtual void build() const = 0;
    // It wears the renderer's materials where these are given, else its own.
    void put(std::string_view mesh, const Runtime::Matrix4& place) const;

private:
    struct Piece {
        std::string_view solid;
        Runtime::Matrix4 place;
        const Runtime::Material* material;
    };
    mutable std::vector<Piece> pieces;
    mutable std::optional<Runtime::Vector2> builtFor;
};

// At the back and on both sides: blocks of two units, a pillar every four.
class Walls : public Scenery {
public:
    void describe(Runtime::Fields& fields) override;

private:
    void build() const override;

    bool gate = false;  // the middle block of the back wall leaves its place to a door
};

// Something of the place on each pillar.
class PillarTops : public Scenery {
public:
    void describe(Runtime::Fields& fields) override;

private:
    void build() const override;

    std::string mesh;
};

// Flat things that lie about on the floor, in nobody's way.
class Litter : public Scenery {
public:
    Litter();
    void describe(Runtime::Fields& fields) override;

private:
    void build() const override;

    std::string mesh;
    int count = 40;
};

// The place goes on behind its walls: groups of what grows or stands there, quieter than what lies within.
class Outside : public Scenery {
public:
    Outside();
    void describe(Runtime::Fields& fields) override;

private:
    void build() const override;

    std::vector<std::string> meshes;
};

// The soft darkness at the foot of the walls.
class WallShade : public Scenery {
public:
    void draw(Runtime::DrawList& list) const override;

private:
    void build() const override {}
};

}  // namespace Korvath::Scene
