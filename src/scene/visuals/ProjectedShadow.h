#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>

#include "runtime/base/Enum.h"
#include "runtime/base/Names.h"
#include "runtime/base/Vectors.h"
#include "runtime/drawing/Shading.h"
#include "runtime/scene/Component.h"

// Stands on a camera and gives its view a cheap soft shadow: what casts it is drawn once a frame from the sun into a
// small picture, which all surfaces then read together with the sun's direction and colour.
class ProjectedShadow : public Runtime::Component, public Runtime::Shading::BeforeView {
public:
    enum class Dimension : int32_t { x256 = 256, x512 = 512, x1024 = 1024, x2048 = 2048 };

    Runtime::Ref<Runtime::Light> SunLight;
    Dimension TextureSize = Dimension::x512;
    uint32_t CastShadowLayers = 0;  // a bit for each layer
    const Runtime::Picture* ShadowFadeTexture = nullptr;
    float ShadowDistance = 25;     // the far end of the covered part of the view …
    float NearPlaneOffset = 0.9f;  // … and the near end, as a share of it
    float ShadowOpacity = 1;
    bool SoftShadow = false;
    float BlurSize = 1;
    bool TintShadow = false;
    Runtime::Color ShadowColor;
    bool ShowDebug = false;   // kept for the tools that read it
    float Tolerance = 1e-5f;  // squared; the sun's camera stays for less

    void Init();
    void TakeSizeOfPreset();  // of the player's graphics
    bool DirectLightOnly() const { return _directLightOnly; }
    void SetDirectLightOnly(bool only);

    void describe(Runtime::Fields& fields) override;
    void onCreated() override;
    void onEnabled() override;
    void onDisabled() override;
    void onBeforeView() override;

private:
    using Sheet = std::shared_ptr<Runtime::Shading::Sheet>;

    Sheet AllocateTexture() const;
    Runtime::Vector3 FindFrustrumCenter();
    void UpdateFocus();
    void UpdateDirectLightShaderData();
    void drawShadow();

    bool _directLightOnly = false;
    std::optional<Runtime::Shading::Material> _shadowEdgeFadeMaterial;
    float _focusRadius = 0;
    Runtime::Ref<Runtime::Camera> _viewCamera, _shadowCamera;
    Runtime::Ref<Runtime::SceneObject> _sunTransform;
    Sheet _shadowTexture;
    Runtime::Matrix4 _shadowProjection, _shadowMatrix;
};

constexpr auto enumRows(ProjectedShadow::Dimension) {
    using Dimension = ProjectedShadow::Dimension;
    return std::to_array<Runtime::EnumRow<Dimension>>({{Dimension::x256, "x256"},
                                                       {Dimension::x512, "x512"},
                                                       {Dimension::x1024, "x1024"},
                                                       {Dimension::x2048, "x2048"}});
}
