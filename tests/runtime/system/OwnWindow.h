#pragma once

#include <SDL.h>
#include <gtest/gtest.h>

#include <optional>

#include "runtime/system/App.h"

namespace Runtime {

// The software renderer leaves memory behind in modules that it has unloaded; no suppression can name them.
inline bool windowOpened = false;

// The player's own window, on a display that nobody sees.
class OwnWindow : public testing::Test {
protected:
    OwnWindow() {
        windowOpened = true;
        SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
        app.emplace(Options{.assets = KORVATH_ASSETS, .width = 180, .height = 320, .scene = ""});
    }
    ~OwnWindow() override {
        app.reset();
        SDL_ResetHint(SDL_HINT_VIDEODRIVER);
    }

    static void hide() { SDL_HideWindow(SDL_GL_GetCurrentWindow()); }
    static void show() { SDL_ShowWindow(SDL_GL_GetCurrentWindow()); }

    std::optional<App> app;
};

}  // namespace Runtime
