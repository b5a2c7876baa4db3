/*
 * Turns the fields of visible components into calls on a DrawList and into bounds in the world.
 * The base class settles which materials are worn: names come from the renderer or its mesh, and
 * material() looks them up once and keeps the pointers in `found`. The setters for materials and
 * mesh empty that cache, so the next draw looks them up again. Meshes and pictures are placed by
 * the object's matrix, texts by its position alone, and lines by their own world points.
 */
#include "runtime/drawing/Renderer.h"

#include <algorithm>

#include "runtime/base/Factory.h"
#include "runtime/base/Text.h"
#include "runtime/drawing/DrawList.h"
#include "runtime/drawing/Font.h"
#include "runtime/drawing/Material.h"
#include "runtime/drawing/Mesh.h"
#include "runtime/drawing/Picture.h"
#include "runtime/motion/Tween.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/SceneObject.h"

namespace Runtime {
namespace {

constexpr std::string_view DEFAULT_MATERIAL = "stone";

}  // namespace

void Renderer::setMaterials(std::vector<std::string> names) {
    worn = std::move(names);
    found.clear();
}

// Names set here hide the mesh's whole list. The result refers to a member or to the mesh, so copy
// it before changing either.
const std::vector<std::string>& Renderer::materials() const {
    const Mesh* mesh = worn.empty() ? shape() : nullptr;
    return mesh ? mesh->materials : worn;
}

void Renderer::setMaterial(size_t index, std::string name) {
    // The mesh's own names are copied first, or setting one part would take the materials of the
    // others away.
    if (worn.empty()) worn = materials();
    // A gap is filled with the last name: with {"a"} and index 2 the list becomes a, a, and then
    // the new name.
    if (worn.size() <= index) worn.resize(index + 1, worn.empty() ? name : worn.back());
    worn[index] = std::move(name);
    found.clear();
}

// Worn names come first, then the mesh's own for the parts beyond them. With one worn "a" and a
// mesh of x, y, z, `found` holds a, y, z; index 5 gives z and a negative one gives a.
const Material& Renderer::material(int index) const {
    if (found.empty()) {
        for (const std::string& name : materials()) found.push_back(&Material::find(name));
        const Mesh* mesh = shape();
        for (size_t own = found.size(); mesh && own < mesh->materials.size(); ++own)
            found.push_back(&Material::find(mesh->materials[own]));
        // Keeps `found` from staying empty, which the clamp below relies on.
        if (found.empty()) found.push_back(&Material::find(DEFAULT_MATERIAL));
    }
    return *found[std::min(static_cast<size_t>(std::max(index, 0)), found.size() - 1)];
}

void Renderer::describe(Fields& fields) {
    fields.value("materials", worn);
    fields.value("tint", tint);
    fields.value("opacity", opacity);
    fields.value("ahead", ahead);
    fields.value("castsShadow", castsShadow);
    fields.value("outlined", outlined);
}

// The start is read through the getter, and both functions hold the renderer by reference.
Tween tintTo(Renderer& renderer, Color tint, float seconds) {
    return tweenTo(
        renderer, tint, seconds, [&renderer] { return renderer.tint; },
        [&renderer](Color color) { renderer.tint = color; });
}

void MeshRenderer::setMesh(std::string mesh) {
    name = std::move(mesh);
    found.clear();
}

const Mesh* MeshRenderer::shape() const { return &Mesh::find(name); }

// The mesh's box becomes a matrix, with its centre as the place and its size as the scale, so that
// the object's turn and scale act on it too.
Bounds MeshRenderer::bounds() const {
    const Bounds own = Mesh::find(name).bounds();
    return boundsOf(object().toWorld() * Matrix4::place(own.center, {}, own.size));
}

void MeshRenderer::draw(DrawList& list) const {
    const Mesh& mesh = Mesh::find(name);
    for (const MeshPart& part : mesh.parts)
        list.solid(part.solid, object().toWorld() * part.place(), material(part.material), castsShadow);
}

void MeshRenderer::describe(Fields& fields) {
    Renderer::describe(fields);
    fields.value("mesh", name);
}

// A flat square of the longer side, so it holds the picture whichever side that is.
Bounds PictureRenderer::bounds() const {
    return boundsOf(object().toWorld() * Matrix4::place({}, {}, {size, size, 0}));
}

void PictureRenderer::draw(DrawList& list) const {
    const Picture& shown = picture ? *picture : Picture::placeholder();
    const Vector2 pixels{static_cast<float>(shown.width()), static_cast<float>(shown.height())};
    // The longer side becomes `size`: 200 by 100 pixels at size 3 give 3 by 1.5 units.
    const Vector2 units = pixels * (size / std::max(pixels.x, pixels.y));
    // A sprite takes one size instead of a matrix, so just the x scale of the object counts here.
    if (facesCamera)
        list.sprite({.at = object().position(),
                     .size = size * object().worldScale().x,
                     .turn = 0,
                     .color = color,
                     .picture = &shown,
                     .glowing = false});
    else
        list.card(object().toWorld(), units, shown, color);
}

void PictureRenderer::describe(Fields& fields) {
    Renderer::describe(fields);
    fields.value("picture", picture);
    fields.value("size", size);
    fields.value("color", color);
    fields.value("facesCamera", facesCamera);
}

// The text turns with the camera, so its width is taken along both x and z.
Bounds WorldText::bounds() const {
    const float width = size * Font::width(toCharacters(text), true);
    return {object().position(), {width, size, width}};
}

void WorldText::draw(DrawList& list) const { list.text(object().position(), size, text, color); }

void WorldText::describe(Fields& fields) {
    Renderer::describe(fields);
    fields.value("text", text);
    fields.value("size", size);
    fields.value("color", color);
}

// Grows from the first point, with a box as wide as the ribbon around each. Without points it is
// an empty box at the object.
Bounds Line::bounds() const {
    if (points.empty()) return {object().position(), {}};
    Bounds all{points[0], {}};
    for (const Vector3 point : points) all = all.including({point, {width, width, width}});
    return all;
}

void Line::draw(DrawList& list) const {
    constexpr float CORE = 0.4f;  // of its width
    list.strip(points, width, color, endColor, glowing);
    if (core.a == 0) return;
    // The core's alpha is multiplied by that of the ribbon around it: 0.5 over an end with alpha 0
    // gives 0, so both fade out together.
    const auto fading = [&](Color around) { return core.withAlpha(core.a * around.a); };
    list.strip(points, width * CORE, fading(color), fading(endColor));
}

void Line::describe(Fields& fields) {
    Renderer::describe(fields);
    fields.value("points", points);
    fields.value("width", width);
    fields.value("color", color);
    fields.value("endColor", endColor);
    fields.value("glowing", glowing);
    fields.value("core", core);
}

}  // namespace Runtime

// Explicit instantiation emits the members of Registered for these types here, even if nothing
// else uses them.
template struct Runtime::Registered<Runtime::MeshRenderer>;
template struct Runtime::Registered<Runtime::PictureRenderer>;
template struct Runtime::Registered<Runtime::WorldText>;
template struct Runtime::Registered<Runtime::Line>;
