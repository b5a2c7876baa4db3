/*
 * Draws the shadows of chosen layers from the sun into one picture and publishes it with its
 * matrix, the sun's direction and its colour as global shader values. Init builds the sun's
 * camera, the fade material and the picture; onBeforeView then aims the camera at a slice of the
 * view, draws, and publishes. The aim has to come before the drawing, because it computes the
 * projection that both the drawing and the published matrix use. onDisabled takes down what Init
 * built, and enabling builds it again.
 */
#include "scene/visuals/ProjectedShadow.h"

#include <cmath>

#include "runtime/base/Factory.h"
#include "runtime/drawing/Camera.h"
#include "runtime/drawing/Light.h"
#include "runtime/drawing/Quality.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/Scene.h"

using namespace Runtime;

namespace {

const int SHADOW_MATRIX = Shading::property("_ProjectedShadowMatrix");
const int SHADOW_COLOR = Shading::property("_ProjectedShadowColor");
const int SHADOW_TEXTURE = Shading::property("_ProjectedShadowTexture");
const int SHADOW_BLUR = Shading::property("_ProjectedShadowBlur");
const int SHADOW_OPACITY = Shading::property("_ProjectedShadowOpacity");
const int SUN_POSITION = Shading::property("_ProjectedShadowSunPosition");
const int SUN_COLOR = Shading::property("_ProjectedShadowSunColor");

constexpr const char* FADE_SHADER = "Hidden/ProjectedShadow";
constexpr const char* CASTER_SHADER = "Hidden/ProjectedShadowReplacementShader";

// From what the sun's camera sees, −1 to 1, to places on the picture, 0 to 1.
const Matrix4 SHADOW_SPACE = Matrix4::place({0.5f, 0.5f, 0.5f}, {}, {0.5f, 0.5f, 0.5f});

}  // namespace

void ProjectedShadow::describe(Fields& fields) {
    fields.optional("SunLight", SunLight);
    fields.value("TextureSize", TextureSize);
    fields.value("CastShadowLayers", CastShadowLayers);
    fields.value("ShadowFadeTexture", ShadowFadeTexture);
    fields.value("ShadowDistance", ShadowDistance);
    fields.value("NearPlaneOffset", NearPlaneOffset);
    fields.value("ShadowOpacity", ShadowOpacity);
    fields.value("SoftShadow", SoftShadow);
    fields.value("BlurSize", BlurSize);
    fields.value("TintShadow", TintShadow);
    fields.value("ShadowColor", ShadowColor);
    fields.value("ShowDebug", ShowDebug);
    fields.value("Tolerance", Tolerance);
}

void ProjectedShadow::onCreated() {
    _viewCamera = object().get<Camera>();
    Init();
}

void ProjectedShadow::onEnabled() {
    if (!_shadowCamera) Init();
}

void ProjectedShadow::onDisabled() {
    // The camera sits on an object of its own, which would stay in the scene if it were not
    // destroyed here.
    if (_shadowCamera) _shadowCamera->object().destroy();
    _shadowEdgeFadeMaterial.reset();
    _shadowTexture.reset();
}

ProjectedShadow::Sheet ProjectedShadow::AllocateTexture() const {
    const int side = static_cast<int>(TextureSize);
    return Shading::makeSheet(side, side);
}

void ProjectedShadow::Init() {
    // Without a light nothing is built; onBeforeView calls again at each view until there is one.
    if (!SunLight) return;
    _sunTransform = &SunLight->object();
    SunLight->setEnabled(false);  // surfaces take its light from the published values
    if (!_shadowEdgeFadeMaterial) {
        _shadowEdgeFadeMaterial.emplace(FADE_SHADER);
        _shadowEdgeFadeMaterial->set(Shading::property("_FadeTex"), ShadowFadeTexture);
    }
    if (_shadowCamera) return;
    SceneObject& holder = Scene::create("_Shadow Camera");
    _shadowCamera = holder.add<Camera>();
    _shadowCamera->setEnabled(false);  // draws on request only
    _shadowCamera->depth = -100;
    _shadowTexture = AllocateTexture();
}

void ProjectedShadow::TakeSizeOfPreset() {
    // Only the number changes here. The picture itself is replaced at the next view, when its
    // width no longer fits.
    TextureSize = static_cast<Dimension>(Quality::current().shadowMapSize);
}

void ProjectedShadow::SetDirectLightOnly(bool only) {
    _directLightOnly = only;
    Shading::setSwitch("USEPOINTLIGHTS", !only);
}

void ProjectedShadow::onBeforeView() {
    // The view in which Init has to run gets no new shadow; drawing begins with the next one.
    if (!_sunTransform || !_shadowCamera) return Init();
    UpdateFocus();
    UpdateDirectLightShaderData();
    if (_shadowTexture->width != static_cast<int>(TextureSize)) _shadowTexture = AllocateTexture();
    Shading::set(SHADOW_OPACITY, ShadowOpacity);
    drawShadow();
    Shading::setSwitch("SHADOW_TINT", TintShadow);
    if (TintShadow) Shading::set(SHADOW_COLOR, ShadowColor);
    // Published weakly, so the shader values do not keep a picture alive that was replaced or
    // given up in onDisabled.
    Shading::set(SHADOW_TEXTURE, std::weak_ptr(_shadowTexture));
    Shading::set(SHADOW_MATRIX, _shadowMatrix);
}

void ProjectedShadow::drawShadow() {
    Shading::Material& fade = *_shadowEdgeFadeMaterial;
    Sheet drawn = AllocateTexture();
    Shading::drawSolids(drawn, _shadowProjection * _shadowCamera->viewMatrix(), CastShadowLayers, CASTER_SHADER);
    if (SoftShadow) {
        fade.set(SHADOW_BLUR, BlurSize);
        // The passes take turns: each reads the last picture and writes a fresh one, as a pass
        // cannot well read what it is writing. The pass after the loop runs with or without them
        // and fills the picture that is published.
        for (const int number : {0, 1}) {
            const Sheet softer = AllocateTexture();
            Shading::pass(drawn, softer, fade, number);
            drawn = softer;
        }
    }
    Shading::pass(drawn, _shadowTexture, fade, 2);
}

void ProjectedShadow::UpdateFocus() {
    const Vector3 center = FindFrustrumCenter();
    // Valid only after FindFrustrumCenter, which sets it as a side effect.
    const float radius = _focusRadius;
    SceneObject& eye = _shadowCamera->object();
    const Vector3 place = center - _sunTransform->forward() * (radius * 2);
    // The default of 1e-5 is a squared length, so moves under about 0.003 are ignored. A turning
    // sun moves the place too, and so passes the same test.
    if ((place - eye.position()).lengthSquared() >= Tolerance) {
        eye.setPosition(place);
        eye.setForward(center - place);
    }
    _shadowCamera->orthographicSize = radius * 2;
    _shadowCamera->nearPlane = 0;
    _shadowCamera->farPlane = radius * 6;
    // The eye stands two radii before the center and sees six deep: with radius 10, the center
    // lies at 20 of 60, which leaves room for casters in front of the slice.
    _shadowProjection = Matrix4::orthographic(radius, radius, 0, radius * 6);
    _shadowMatrix = SHADOW_SPACE * _shadowProjection * _shadowCamera->viewMatrix();
}

Vector3 ProjectedShadow::FindFrustrumCenter() {
    // Lower left, upper left, upper right, lower right.
    const std::array<Vector3, 4> near = _viewCamera->corners(ShadowDistance * NearPlaneOffset);
    const std::array<Vector3, 4> far = _viewCamera->corners(ShadowDistance);
    Vector3 center;
    for (size_t i = 0; i < near.size(); ++i) center += (near[i] + far[i]) / 8;
    // Half the diagonal from the near upper left corner to the far lower right one.
    _focusRadius = distance(near[1], far[3]) / 2;

    // By whole pixels of the picture, or the shadow shimmers as the view moves.
    const float perUnit = static_cast<float>(TextureSize) / (2 * _focusRadius);
    const Vector3 angles = _sunTransform->angles();
    const Rotation light = Rotation::euler(angles.x, angles.y, 0);
    // In the sun's own axes, x and y run along the picture. With 512 pixels and radius 16 there
    // are 16 pixels to a unit, so 3.3 becomes 52.8, is cut to 52 and comes back as 3.25. Depth
    // needs no rounding, as it does not shift the pixels.
    const Vector3 lit = light.inverse() * center * perUnit;
    return light * (Vector3{std::floor(lit.x), std::floor(lit.y), lit.z} / perUnit);
}

void ProjectedShadow::UpdateDirectLightShaderData() {
    if (!SunLight) return;
    // Repeated at each view, so that a light switched on since Init does not light the surfaces
    // twice.
    SunLight->setEnabled(false);
    const Color color = SunLight->color;
    const float strength = SunLight->intensity;
    // Negated, so it points from the surfaces towards the sun.
    Shading::set(SUN_POSITION, -_sunTransform->forward());
    Shading::set(SUN_COLOR, Color{color.r * strength, color.g * strength, color.b * strength, 1});
}

template struct Runtime::Registered<ProjectedShadow>;
