#pragma once

namespace Runtime {

// What the graphics presets set. The frame rate, the vertical sync, the shadows and their size take effect; the rest is
// kept for whoever asks.
struct Quality {
    enum class Filtering { Off, On, Forced };
    enum class Shadows { Off, Hard, HardAndSoft };
    enum class Shadowmask { Shadowmask, DistanceShadowmask };
    enum class Projection { CloseFit, StableFit };
    enum class Resolution { Low, Medium, High, VeryHigh };

    int targetFrameRate = 60;
    int pixelLights = 1;
    int masterTextureLimit = 0;
    Filtering anisotropicFiltering = Filtering::On;
    int antiAliasing = 0;
    bool softParticles = false;
    bool realtimeReflectionProbes = false;
    bool billboardsFaceCameraPosition = false;
    float fixedDpiFactor = 1;
    bool mipmapStreaming = false;
    Shadowmask shadowmask = Shadowmask::Shadowmask;
    Shadows shadows = Shadows::Hard;
    Resolution shadowResolution = Resolution::Low;
    int shadowMapSize = 1024;  // pixels on a side
    Projection shadowProjection = Projection::StableFit;
    float shadowDistance = 20;
    float shadowNearPlaneOffset = 3;
    int shadowCascades = 0;
    int skinWeights = 2;
    int verticalSync = 1;  // frames of the monitor for one of ours; 0 = don't wait
    float lodBias = 0.7f;
    int maximumLod = 0;
    int particleRaycastBudget = 64;
    int uploadTimeSlice = 2;
    int uploadBufferSize = 16;
    bool uploadBufferPersistent = true;

    static Quality& current();
};

}  // namespace Runtime
