/*
 * Tells the window's size and usable box from the current options, with a portrait size to fall
 * back on, and raises a signal once a new size is stored.
 */
#include "runtime/drawing/Screen.h"

#include "runtime/base/Options.h"

namespace Runtime::Screen {
namespace {

constexpr int WIDTH = 1080;
constexpr int HEIGHT = 1920;

}  // namespace

int width() { return Options::current().width > 0 ? Options::current().width : WIDTH; }

int height() { return Options::current().height > 0 ? Options::current().height : HEIGHT; }

Box2 safeArea() {
    // Insets of 0, 100, 0 and 50 at 1080 by 1920 leave a box at 0, 100 that is 1080 wide and 1770
    // high.
    const auto& [left, bottom, right, top] = Options::current().insets;
    return {static_cast<float>(left), static_cast<float>(bottom), static_cast<float>(width() - left - right),
            static_cast<float>(height() - bottom - top)};
}

void resize(int width, int height) {
    Options::current().width = width;
    Options::current().height = height;
    resized().raiseGuarded();
}

Signal<>& resized() {
    static Signal<> signal;
    return signal;
}

}  // namespace Runtime::Screen
