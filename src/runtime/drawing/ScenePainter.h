#pragma once

#include <memory>

namespace Runtime {

class CanvasPainter;

// Shows the scene: shadows first, then what each camera sees.
class ScenePainter {
public:
    explicit ScenePainter(CanvasPainter& letters);
    ~ScenePainter();

    void draw(int width, int height);
    void drawSplash(int width, int height);
    void stopSmoothing();  // edges get rough, and a slow machine keeps up

private:
    struct Inside;
    std::unique_ptr<Inside> inside;
};

}  // namespace Runtime
