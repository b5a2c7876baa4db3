#pragma once

#include <map>
#include <memory>
#include <string_view>
#include <vector>

#include "runtime/drawing/Gl.h"
#include "runtime/drawing/Picture.h"
#include "runtime/drawing/Shading.h"

namespace Runtime {

class Camera;
class SceneList;
class SolidPainter;
struct Sunlight;

// Finds out what lies in the shadow, and does for effects on cameras what they ask for.
class ShadowPainter final : public Shading::Card {
public:
    ShadowPainter(SolidPainter& solids, const SceneList& list);

    // For what this camera is about to see. An effect on it may bring shadows and a sun of its own. Where time is short
    // they are worked out at a part of their size.
    void cast(const Camera& camera, Sunlight& sun, int part);

private:
    struct Asked {
        std::weak_ptr<Shading::Sheet> sheet;
        std::unique_ptr<Gl::Target> target;
    };

    bool takeAnnounced(Sunlight& sun);
    void drawCasters(const Gl::Target& to, const Matrix4& view, uint32_t layers);
    // `reach`: as a share of the whole picture
    void soften(const Gl::Target& from, const Gl::Target& to, float reach, float fade, const Picture* mask = nullptr);
    Gl::Target& targetOf(const std::shared_ptr<Shading::Sheet>& sheet, int part = 1);
    void clearOut();
    void pass(const std::shared_ptr<Shading::Sheet>& from, const std::shared_ptr<Shading::Sheet>& to,
              const Shading::Material& material, int number) override;
    void drawSolids(const std::shared_ptr<Shading::Sheet>& to, const Matrix4& view, uint32_t layers,
                    std::string_view shader) override;

    SolidPainter& solids;
    const SceneList& list;
    Gl::Program softenLook;
    Gl::Cover cover;
    Picture white{"white", 1, 1, {255, 255, 255, 255}};
    std::unique_ptr<Gl::Target> sharp, half, soft;   // as drawn, and softened at half the size
    std::map<const Shading::Sheet*, Asked> sheets;   // drawn into on request
    std::vector<std::unique_ptr<Gl::Target>> spare;  // their sheets are gone; the next ones are made each frame
    int part = 1;
    Gl::Target::Kind kind = Gl::Target::Kind::Shadow;  // of what is drawn on request
};

}  // namespace Runtime
