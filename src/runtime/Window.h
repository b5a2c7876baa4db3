#pragma once

#include <filesystem>
#include <memory>

namespace Runtime {

// The one window, with everything that draws into it. While it stands, the world's drawing phase shows the scene.
//   Window window;
//   while (!app.quitting()) { window.pump(); app.frame(delta); window.present(); }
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

    // Keys and pointers go to Input, closing to Application::quit, hiding to the components' onAppPaused.
    void pump();
    void drawScene();   // what the world's drawing phase calls
    void drawSplash();  // the start-up picture, until the first scene stands
    void present();     // shows what was drawn, at the rate that Quality asks for

    // What was drawn last, as a PNG file; between drawing and `present`.
    void screenshot(const std::filesystem::path& file);
    // What a window would show now. Works in a headless run too, and needs no display.
    static void photograph(const std::filesystem::path& file);

private:
    struct Hidden {};
    Window(Hidden, int width, int height);

    struct Inside;
    std::unique_ptr<Inside> inside;
};

}  // namespace Runtime
