#pragma once

#include <optional>
#include <string_view>

#include "runtime/base/Vectors.h"

// Keys and pointers as they are in this frame. Keys bear the names that SDL gives them: "Escape", "Space", "W", "Left".
namespace Runtime::Input {

bool keyHeld(std::string_view key);
bool keyDown(std::string_view key);  // went down this frame
bool back();                         // the back key, which is Escape, went down this frame

bool primaryHeld();  // the mouse button, or the first finger
bool primaryReleased();
Vector2 pointerPosition();                            // of the primary pointer, in pixels, origin at the lower left
std::optional<Vector2> pointerPosition(int pointer);  // the mouse is −1, fingers count from 0 while they touch
bool pointerOverUi(int pointer = -1);

// What happened at the window or was asked for by the probe, in order. It counts from the next frame on.
namespace Feed {
void key(std::string_view key, bool down);
void pointerDown(int pointer, Vector2 position);
void pointerMove(int pointer, Vector2 position);
void pointerUp(int pointer, Vector2 position);
void wheel(Vector2 turn);
void releaseAll();  // the program went to the background
}  // namespace Feed

}  // namespace Runtime::Input
