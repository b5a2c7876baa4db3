/*
 * Gives the sun a softened shadow picture for one camera. First the camera's effects may announce
 * a picture, drawn through pass() and drawSolids() while this painter is the card; if none comes
 * of it, the casters are drawn here and softened twice. Sheets that effects ask for are paired
 * with targets on the card, and targets whose sheets are gone wait among the spare ones for a
 * sheet of the same kind and size.
 */
#include "runtime/drawing/ShadowPainter.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <utility>

#include "runtime/drawing/Camera.h"
#include "runtime/drawing/Quality.h"
#include "runtime/drawing/SceneList.h"
#include "runtime/drawing/Shaders.h"
#include "runtime/drawing/SolidPainter.h"
#include "runtime/drawing/Sunlight.h"
#include "runtime/drawing/Textures.h"

namespace Runtime {
namespace {

// Not 0, as smoothstep() is undefined where both of its edges are equal.
constexpr float NO_FADE = 1e-5f;

const int ANNOUNCED_PICTURE = Shading::property("_ProjectedShadowTexture");

template <class T>
const T* announced(int property) {
    return std::get_if<T>(&Shading::value(property));
}

}  // namespace

ShadowPainter::ShadowPainter(SolidPainter& solids, const SceneList& list)
    : solids(solids), list(list), softenLook("soften", {Shaders::SCREEN_VERTEX}, {Shaders::SOFTEN_LOOK}) {}

void ShadowPainter::cast(const Camera& camera, Sunlight& sun, int part) {
    if (std::exchange(this->part, part) != part) sheets.clear();  // those that are kept have the other size
    // From as far as a fight is seen, bytes do for a processor, and take it half the time.
    kind = Gl::byProcessor() && camera.picture.empty() ? Gl::Target::Kind::Color : Gl::Target::Kind::Shadow;
    // Runs before the effects ask for sheets, so that they find the targets of the last frame's
    // sheets among the spare ones.
    clearOut();
    Shading::set(ANNOUNCED_PICTURE, {});  // the last camera's
    // Set just while effects announce: what they request at other times doesn't reach this
    // painter.
    Shading::setCard(this);
    camera.announce();
    Shading::setCard(nullptr);
    if (takeAnnounced(sun)) return;
    // The limits hold before the division: 2048 at part 2 gives 1024, and 256 at part 2 gives 128.
    const int size = std::clamp(Quality::current().shadowMapSize, 256, 4096) / part;
    // Looking at one of the three is enough, as they are made together.
    if (!sharp || sharp->width() != size) {
        sharp = std::make_unique<Gl::Target>(Gl::Target::Kind::Shadow, size, size);
        for (auto* smaller : {&half, &soft})
            *smaller = std::make_unique<Gl::Target>(Gl::Target::Kind::Shadow, size / 2, size / 2);
    }
    sun.aim(camera, size);
    // No layers means no casters: the target is still cleared, so the sun gets a picture without
    // any shadow instead of an old one.
    drawCasters(*sharp, sun.view, sun.shadows ? camera.layers : 0);
    const float pixel = 1 / static_cast<float>(size);
    // Reaches are shares of the picture. At a size of 1024 the first is one pixel of the sharp
    // target, the second 1.5 / 1024, which is 0.75 of a pixel at half size.
    soften(*sharp, *half, pixel, NO_FADE);
    soften(*half, *soft, 1.5f * pixel, NO_FADE);
    sun.picture = soft->texture();
}

bool ShadowPainter::takeAnnounced(Sunlight& sun) {
    static const int MATRIX = Shading::property("_ProjectedShadowMatrix"),
                     OPACITY = Shading::property("_ProjectedShadowOpacity"),
                     TINT = Shading::property("_ProjectedShadowColor"),
                     TOWARD = Shading::property("_ProjectedShadowSunPosition"),
                     COLOR = Shading::property("_ProjectedShadowSunColor");
    const auto* sheet = announced<std::weak_ptr<Shading::Sheet>>(ANNOUNCED_PICTURE);
    const auto* matrix = announced<Matrix4>(MATRIX);
    // Holds the sheet while its target is looked up. Without a living sheet and a matrix nothing
    // in the sun is touched, and cast() goes on with its own shadows.
    const auto shown = sheet ? sheet->lock() : nullptr;
    if (!shown || !matrix) return false;
    sun.picture = targetOf(shown).texture();
    // One step of a byte is 4 / 255, about 0.016 units of height, so this allows for nearly two.
    if (kind == Gl::Target::Kind::Color) sun.rounding = 0.03f;
    sun.shadow = *matrix;
    // From here on all is optional: what wasn't announced stays as the sun had it.
    if (const auto* opacity = announced<float>(OPACITY)) sun.opacity = *opacity;
    if (const auto* toward = announced<Vector3>(TOWARD)) sun.toward = *toward;
    if (const auto* color = announced<Color>(COLOR)) sun.color = *color;
    if (const auto* tint = announced<Color>(TINT); tint && Shading::isOn("SHADOW_TINT")) sun.tint = *tint;
    return true;
}

void ShadowPainter::drawCasters(const Gl::Target& to, const Matrix4& view, uint32_t layers) {
    to.use();
    // Must come before glClear(), which leaves depth alone while its mask is off.
    glDepthMask(GL_TRUE);
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    glEnable(GL_DEPTH_TEST);
    glDisable(GL_BLEND);
    // A byte tells no height below the ground: what lies there would throw its shadow up on it.
    solids.drawCasters(list, view, layers, to.kind() == Gl::Target::Kind::Color ? 0 : -1e3f);
}

void ShadowPainter::soften(const Gl::Target& from, const Gl::Target& to, float reach, float fade, const Picture* mask) {
    to.use();
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glDisable(GL_BLEND);
    softenLook.use();
    softenLook.set("picture", 0);
    softenLook.set("reach", reach);
    softenLook.set("fade", fade);
    softenLook.set("mask", 1);
    // The white pixel has full alpha, so without a mask the multiplication in the shader changes
    // nothing.
    Gl::bindTexture(1, Textures::of(mask ? *mask : white));
    Gl::bindTexture(0, from.texture());
    cover.draw();
}

// Effects make their sheets anew in each frame, but the card's room for them is used again.
void ShadowPainter::clearOut() {
    constexpr size_t MOST = 6;
    // Looked at before this frame's expired targets join, so the list can be longer than this for
    // a while.
    if (spare.size() > MOST) spare.clear();
    for (auto& [sheet, asked] : sheets)
        if (asked.sheet.expired()) spare.push_back(std::move(asked.target));
    // Moving a target out left null behind, which marks the entries that have to go.
    std::erase_if(sheets, [](const auto& each) { return !each.second.target; });
}

Gl::Target& ShadowPainter::targetOf(const std::shared_ptr<Shading::Sheet>& sheet, int part) {
    Asked& asked = sheets[sheet.get()];
    // The key is a bare address, which a new sheet may get after an old one is gone. Comparing the
    // holder tells them apart, and the old target then becomes a spare one. For a sheet that has
    // its target already, `part` has no effect.
    if (asked.sheet.lock() == sheet) return *asked.target;
    if (asked.target) spare.push_back(std::move(asked.target));
    const int width = sheet->width / part, height = sheet->height / part;
    const auto found = std::find_if(spare.begin(), spare.end(), [&](const auto& target) {
        return target->kind() == kind && target->width() == width && target->height() == height;
    });
    asked.sheet = sheet;
    if (found == spare.end()) {
        asked.target = std::make_unique<Gl::Target>(kind, width, height);
    } else {
        asked.target = std::move(*found);
        spare.erase(found);
    }
    return *asked.target;
}

void ShadowPainter::pass(const std::shared_ptr<Shading::Sheet>& from, const std::shared_ptr<Shading::Sheet>& to,
                         const Shading::Material& material, int number) {
    static const int BLUR = Shading::property("_ProjectedShadowBlur"), FADE = Shading::property("_FadeTex");
    constexpr int LAST = 2;  // writes the finished picture; those before it only soften
    const float pixel = 1 / static_cast<float>(from->width * part);
    if (number == LAST) {
        const auto* mask = std::get_if<const Picture*>(&material.value(FADE));
        // Targets live on the heap, so the first reference stays good while the second lookup
        // changes the map or the spare list.
        return soften(targetOf(from), targetOf(to, part), 0.5f * pixel, 0.04f, mask ? *mask : nullptr);
    }
    // An effect that sets no blur gets a reach of one.
    const auto* blur = std::get_if<float>(&material.value(BLUR));
    soften(targetOf(from), targetOf(to, part), (blur ? *blur : 1) * pixel, NO_FADE);
}

void ShadowPainter::drawSolids(const std::shared_ptr<Shading::Sheet>& to, const Matrix4& view, uint32_t layers,
                               std::string_view) {
    // The shader's name is ignored: casters are drawn with the same look whichever is asked for.
    drawCasters(targetOf(to), view, layers);
}

}  // namespace Runtime
