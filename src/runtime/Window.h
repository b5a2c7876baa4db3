#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

#include "runtime/Vectors.h"

namespace Runtime {

// What happened at the window. Pointers: the mouse is −1, fingers count from 0; pixels with origin at the lower left.
struct WindowEvent {
    enum class Kind { PointerDown, PointerMove, PointerUp, Wheel, KeyDown, KeyUp, Paused, Resumed, Closed };
    Kind kind;
    int pointer = -1;
    Vector2 position;  // of a wheel: its turn
    std::string key;   // "Escape", "Space", "W", "Left"
};

// The one window, with everything that draws into it. While it stands, the world's drawing phase shows the scene.
class Window {
public:
    // Without a size: the largest 9:16 window that fits the monitor. No display raises an Error whose message is for
    // the player. The size stays as it is.
    explicit Window(int width = 0, int height = 0);
    ~Window();
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    static Window* current();  // none in a headless run

    int width() const;
    int height() const;
    std::vector<WindowEvent> events();  // since the last call
    void present();                     // shows what was drawn; waits for the monitor if asked to
    void drawSplash();                  // the start-up picture, until the first scene stands

    // What was drawn last, as a PNG file. Call it after a frame and before `present`.
    void screenshot(const std::filesystem::path& file);

private:
    struct Inside;
    std::unique_ptr<Inside> inside;
};

}  // namespace Runtime
