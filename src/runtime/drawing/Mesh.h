#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "runtime/base/Vectors.h"

namespace Runtime {

class Fields;

// One simple solid of a mesh: "box", "ball", "capsule", "cylinder", "cone", "dome", "cup", "ring", "gem", "spike",
// "wedge", "pebble", "plane". All fill a cube of size 1 around their middle before `scale`.
struct MeshPart {
    std::string solid = "box";
    Vector3 at{};
    Vector3 turn{};
    Vector3 scale{1, 1, 1};
    std::string bone{};     // skinned meshes: the bone that it follows
    int material = 0;       // which of the renderer's materials it wears
    bool mirrored = false;  // once more on the other side; "Right…" follows "Left…" then, and the other way round

    Matrix4 place() const;
    MeshPart otherSide() const;
    void describe(Fields& fields);
};

// The box around a unit cube that was placed somewhere.
Bounds boundsOf(const Matrix4& place);

// A shape made of solids, from a file of the Meshes folder; the name of a solid alone is a mesh of that one.
struct Mesh {
    std::string name;
    std::vector<MeshPart> parts;
    std::vector<std::string> materials;  // worn when a renderer names none

    Bounds bounds() const;
    void describe(Fields& fields);

    // An unknown name gives a visible placeholder and one console line.
    static const Mesh& find(std::string_view name);
};

}  // namespace Runtime
