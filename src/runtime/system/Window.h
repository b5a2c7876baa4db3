#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>
#include <vector>

#include "runtime/base/Vectors.h"

namespace Runtime {

struct Snapshot {
    int width = 0, height = 0;
    std::vector<uint8_t> pixels;  // red, green, blue and alpha a byte each, upper row first

    Color at(Vector2 point) const;  // from the lower left
};

// The one window, with everything that draws into it. While it stands, the world's drawing phase shows the scene.
//   Window window;
//   while (!app.quitting()) { window.pump(); app.frame(delta); window.present(); }
class Window {
public:
    // Without a size: the largest 9:16 window that fits the monitor. No display raises an Error whose message is for
    // the player.
    explicit Window(int width = 0, int height = 0);
    ~Window();
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    static Window* current();  // none in a headless run
    // For who started the game without a terminal. Does nothing without a display; else it waits until it is closed.
    static void showFailure(const std::string& message);

    int width() const;
    int height() const;

    // Keys and pointers go to Input, closing to Application::quit, another size to Screen. Hiding, losing the focus and
    // whatever the desktop lays over all windows go to the components' onAppPaused.
    void pump();
    static void leave();  // as if the player had gone, until he presses something

    void drawScene();   // what the world's drawing phase calls
    void drawSplash();  // the start-up picture, until the first scene stands
    void present();     // shows what was drawn, at the rate that Quality asks for

    // What the window shows, or would show in a headless run; needs no display. In a file it becomes a PNG.
    static Snapshot photograph();
    static void photograph(const std::filesystem::path& file);

private:
    struct Hidden {};
    Window(Hidden, int width, int height);

    struct Inside;
    std::unique_ptr<Inside> inside;
};

}  // namespace Runtime
