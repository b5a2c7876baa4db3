#pragma once

#include <chrono>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "runtime/drawing/FlatPainter.h"
#include "runtime/drawing/Gl.h"
#include "runtime/drawing/SceneList.h"
#include "runtime/drawing/ShadowPainter.h"
#include "runtime/drawing/SolidPainter.h"
#include "runtime/drawing/Sunlight.h"

namespace Runtime {

class Camera;
class CanvasPainter;

// Shows what the cameras see.
class ScenePainter {
public:
    explicit ScenePainter(CanvasPainter& letters);
    ~ScenePainter();

    void look();                       // at the scene as it is now
    bool rests() const;                // what was drawn last may be shown again
    static bool calm();                // nothing moves fast for any camera
    void draw(int width, int height);  // again only what has changed
    void drawPictures();               // only what widgets show of the scene, as they hide the rest

    // How much the machine is spared: first edges get rough, then the scene is drawn smaller and stretched. Words stay
    // sharp.
    static constexpr int MOST_EASE = 3;
    void setEase(int ease) { this->ease = static_cast<size_t>(ease); }

    // How long a scene in which nothing moves fast may be shown as it was.
    void setPatience(std::chrono::milliseconds patience) { this->patience = patience; }

private:
    using Clock = std::chrono::steady_clock;

    // What decides about the picture besides the scene itself.
    struct Eye {
        Matrix4 view;
        Box2 part;
        uint32_t layers;
        bool clears;
        Color background;
        std::string picture;
        Vector2 size;

        friend bool operator==(const Eye&, const Eye&) = default;
    };
    struct Targets {
        std::unique_ptr<Gl::Target> smooth, plain;
    };

    void dropUnusedSmoothing();
    void prepare(Targets& targets, int width, int height) const;
    bool keeps(int width, int height) const;
    void noteDrawn();
    size_t things() const { return list.solids.size() + list.spots.size(); }
    void drawScene();
    void drawCamera(const Camera& camera, Vector2 size, const Sunlight& sun);
    void drawPicture(const Camera& camera, const Sunlight& sun);
    Sunlight castShadows(const Camera& camera);
    void clear(Color top, Color bottom);
    void drawBackground(Color top, Color bottom);  // at the far end, if there is a depth test
    void show(int width, int height);
    void showPicture(const Gl::Target& picture, bool stretched);
    void drawWords(int width, int height);

    SceneList list, before;
    std::vector<Eye> eyes;
    Sunlight light;
    SolidPainter solids;
    FlatPainter flats;
    ShadowPainter shadows{solids, list};
    Gl::Program backgroundLook, showLook;
    Gl::Cover cover;
    Gl::Target corners{Gl::Target::Kind::Color, 128, 128};  // dark ones
    Targets screen;                                         // before it is shown in the window
    std::map<std::string, Targets> live;
    size_t ease = 0;
    int stillLooks = 0;               // it has looked the same for so long
    bool settled = false;             // what was drawn last shows it as it has stayed since
    std::optional<size_t> easeShown;  // with which `screen` shows it, if it does
    std::chrono::milliseconds patience{0};
    Clock::time_point drawnAt;
    size_t thingsDrawn = 0;
};

}  // namespace Runtime
