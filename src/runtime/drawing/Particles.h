#pragma once

#include <vector>

#include "runtime/drawing/Renderer.h"

namespace Runtime {

class Painter;

// A burst or stream of soft spots. It ends by itself on game time, with and without a window, and then tells the
// components on its object, once for each play. Below a canvas it is painted among the widgets, in their units.
class Particles : public Renderer {
public:
    float duration = 1;  // of the stream; particles live on for their own time
    bool loop = false;   // until stop()
    bool playsWhenEnabled = false;
    float rate = 20;    // a second
    int burst = 0;      // at once
    float life = 0.8f;  // seconds
    float size = 0.2f;
    float endSize = 0;
    float spread = 2;  // speed in all directions
    float gravity = 0;
    float radius = 0;  // of the ball they start in
    // How much one may differ from the next: sizes and lives as a share of themselves, turns in degrees.
    float sizeSpread = 0, lifeSpread = 0, turnSpread = 0;
    bool staysInWorld = false;  // what was thrown out no longer follows the object
    Color color;
    Color endColor{1, 1, 1, 0};
    Vector3 velocity;  // on top of the spread, in the object's own space
    bool glowing = true;
    const Picture* picture = nullptr;

    void play();
    void stop();  // no new ones; what flies ends its way
    bool playing() const { return running; }

    Bounds bounds() const override;
    void draw(DrawList& list) const override;
    void paint(Painter& painter) const;                 // on a canvas
    static std::vector<const Particles*> onCanvases();  // those that show something there
    void describe(Fields& fields) override;
    void onEnabled() override;
    void onDisabled() override;

private:
    friend void playParticles();
    struct Spot {
        Vector3 at, speed;
        float size, life, turn;
        float age = 0;
    };

    void emit(int count);
    void advance(float delta);

    std::vector<Spot> spots;  // in the object's own space, or in the world
    float time = 0, due = 0;
    bool running = false, streaming = false;
};

}  // namespace Runtime
