#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "runtime/drawing/Gl.h"
#include "runtime/drawing/SceneList.h"

namespace Runtime {

struct Sunlight;
struct View;

// Draws the solids of a scene into the present target.
class SolidPainter {
public:
    SolidPainter();

    void drawOpaque(const SceneList& list, const View& view, const Sunlight& sun);  // with outlines and floors
    void drawClear(const SceneList& list, const View& view, const Sunlight& sun);   // what is seen through
    // How much is covered and how high what covers it lies, seen along the light. What is below `lowest` covers
    // nothing.
    void drawCasters(const SceneList& list, const Matrix4& view, uint32_t layers, float lowest);

private:
    struct Chosen {
        const SceneList::PlacedSolid* solid;
        size_t form;
        float depth;
        Vector3 toViewer;
        Vector3 ahead;  // moved so far, without a change of its place on the screen
    };
    struct LitLooks {
        explicit LitLooks(const char* projection);
        Gl::Program solid, clear;
    };
    template <class Wanted>
    void choose(const SceneList& list, const View& view, Wanted wanted);
    void drawChosen();
    void drawLit(const Gl::Program& look, const View& view, const Sunlight& sun);
    void drawOutlines(const SceneList& list, const View& view);
    const LitLooks& looksFor(const View& view, const Sunlight& sun) const;
    void drawPatterns() const;

    std::vector<std::unique_ptr<Gl::Shape>> forms;  // of each solid all details
    LitLooks litLooks[3];                           // with perspective, without, and with nothing but the sun
    Gl::Program groundLook, outlineLook, plainLook, shadowLook;
    Gl::Target patterns{Gl::Target::Kind::Color, 1024, 1024};  // of floors
    std::vector<Chosen> chosen;
    std::vector<SceneList::SolidInstance> instances;
};

}  // namespace Runtime
