/*
 * Supplies meshes by name from one shared map, which fills on demand and is emptied by the OnClear
 * hook. Mesh::find looks there first and otherwise lets make build the entry: from the name of a
 * solid, from an asset under "Meshes/", or as a pink gem after an error. An asset's mirrored parts
 * are expanded while it is built, so later readers find both sides in the list.
 */
#include "runtime/drawing/Mesh.h"

#include <map>

#include "runtime/base/Console.h"
#include "runtime/drawing/Solids.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/Resources.h"
#include "runtime/scene/World.h"

namespace Runtime {
namespace {

std::map<std::string, Mesh, std::less<>>& meshes() {
    static std::map<std::string, Mesh, std::less<>> all;
    return all;
}
const OnClear forgetMeshes([] { meshes().clear(); });

Mesh make(const std::string& name) {
    if (Solid::indexOf(name) >= 0) return {.name = name, .parts = {{.solid = name}}, .materials = {"stone"}};
    if (auto read = Resources::asset<Mesh>("Meshes/" + name)) {
        read->name = name;
        // The count is taken before the list grows. A copy keeps its mirrored flag, so a loop up
        // to the live size would mirror the copies again without end.
        for (size_t i = 0, count = read->parts.size(); i < count; ++i)
            if (read->parts[i].mirrored) read->parts.push_back(read->parts[i].otherSide());
        for (MeshPart& part : read->parts)
            if (Solid::indexOf(part.solid) < 0) {
                Console::error("Meshes/" + name + ": there is no solid \"" + part.solid + "\".");
                part.solid = "box";
            }
        return *std::move(read);
    }
    Console::error("There is no mesh \"" + name + "\".");
    return {.name = name, .parts = {{.solid = "gem"}}, .materials = {"pink"}};
}

}  // namespace

Bounds boundsOf(const Matrix4& place) {
    Vector3 half;
    // Each world axis sums the absolute shares of the cube's three edges. A unit cube turned by 45
    // degrees about z reaches (0.707 + 0.707) / 2 = 0.707 along x, which makes the box 1.414 wide.
    for (int row = 0; row < 3; ++row)
        for (size_t column = 0; column < 3; ++column)
            half[row] += std::abs(place.m[column][static_cast<size_t>(row)]) / 2;
    return {{place.m[3][0], place.m[3][1], place.m[3][2]}, half * 2};
}

Matrix4 MeshPart::place() const { return Matrix4::place(at, Rotation::euler(turn), scale); }

MeshPart MeshPart::otherSide() const {
    MeshPart other = *this;
    other.at.x = -at.x;
    // Mirroring x keeps turns about x and reverses those about y and z.
    other.turn = {turn.x, -turn.y, -turn.z};
    // Both tests read this part's bone and not the copy's, or the second would turn "RightArm"
    // back into "LeftArm".
    if (bone.starts_with("Left")) other.bone = "Right" + bone.substr(4);
    if (bone.starts_with("Right")) other.bone = "Left" + bone.substr(5);
    return other;
}

void MeshPart::describe(Fields& fields) {
    fields.value("solid", solid);
    fields.value("at", at);
    fields.value("turn", turn);
    fields.value("scale", scale);
    fields.value("bone", bone);
    fields.value("material", material);
    fields.value("mirrored", mirrored);
}

Bounds Mesh::bounds() const {
    if (parts.empty()) return {};
    // Starting from the first part keeps the origin out of the box when no part reaches it.
    Bounds all = boundsOf(parts[0].place());
    for (const MeshPart& part : parts) all = all.including(boundsOf(part.place()));
    return all;
}

void Mesh::describe(Fields& fields) {
    fields.value("materials", materials);
    fields.record("parts", parts);
}

const Mesh& Mesh::find(std::string_view name) {
    const auto found = meshes().find(name);
    if (found != meshes().end()) return found->second;
    // Adding to a std::map moves no other entry, so references given out earlier last until the
    // map is cleared.
    return meshes()[std::string(name)] = make(std::string(name));
}

}  // namespace Runtime
