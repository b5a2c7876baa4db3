/*
 * Wraps a Runtime::Color in a type of its own and offers a fixed palette. The constants are
 * declared in the struct but defined after it, because a class can't have constexpr members of its
 * own type while it is incomplete. Being inline, they can stand in a header that many files
 * include.
 */
#pragma once

#include "runtime/base/Vectors.h"

namespace Korvath::GUI::Popup {

// The colours of toasts and of the numbers over the battle.
struct MessageColor {
    Runtime::Color color;

    const Runtime::Color& GetColor() const { return color; }
    // A copy, which the caller may change without touching the palette.
    Runtime::Color GetColorClone() const { return color; }

    static const MessageColor White, Red, Yellow, Orange, Green, Purple, Blue, Gray, YellowBright;
};

inline constexpr MessageColor MessageColor::White{{1, 1, 1, 1}};
inline constexpr MessageColor MessageColor::Red{{1, 0.23529412f, 0.23921569f, 1}};
inline constexpr MessageColor MessageColor::Yellow{{0.6901961f, 0.6117647f, 0.31764707f, 1}};
inline constexpr MessageColor MessageColor::Orange{{1, 0.54509807f, 0, 1}};
inline constexpr MessageColor MessageColor::Green{{0.3882353f, 0.8509804f, 0.25882354f, 1}};
inline constexpr MessageColor MessageColor::Purple{{0.78f, 0.14509808f, 0.82f, 1}};
inline constexpr MessageColor MessageColor::Blue{{0, 1, 1, 1}};
inline constexpr MessageColor MessageColor::Gray{{0.5f, 0.5f, 0.5f, 1}};
inline constexpr MessageColor MessageColor::YellowBright{{0.8901961f, 0.8117647f, 0.11764707f, 1}};

}  // namespace Korvath::GUI::Popup
