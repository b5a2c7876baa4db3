#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "runtime/base/Enum.h"
#include "runtime/base/Vectors.h"

namespace Runtime {

enum class Align { Left, Center, Right };
constexpr auto enumRows(Align) {
    return std::to_array<EnumRow<Align>>({{Align::Left, "Left"}, {Align::Center, "Center"}, {Align::Right, "Right"}});
}

struct TextStyle {
    float size = 36;  // of the letters
    bool bold = false;
    Align across = Align::Center;
    std::optional<float> width;  // lines longer than this are broken
    int mostLines = 0;           // what goes beyond ends in "…"; 0 = all are shown
};

// A text cut into lines. Positions are units from the upper left corner, y downwards.
struct TextLayout {
    struct Letter {
        char32_t character;
        bool bold;
        float size;
        Vector2 pen;  // on the baseline
        std::optional<Color> color;
    };

    std::vector<Letter> letters;
    int lines = 0;
    bool cutsWord = false;  // one was longer than its line
    Vector2 size;
};

TextLayout layOut(std::string_view text, const TextStyle& style);

}  // namespace Runtime
