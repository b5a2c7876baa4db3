#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string_view>

#include "runtime/base/Vectors.h"

// The one look of the game: dusk blue surfaces, warm light, honey for what can be pressed. Widgets, screens, solids
// and the icon generator all take their colours and sizes from here.
namespace Runtime::Style {

constexpr Color rgb(uint32_t hex, float alpha = 1) {
    return {static_cast<float>(hex >> 16 & 255) / 255, static_cast<float>(hex >> 8 & 255) / 255,
            static_cast<float>(hex & 255) / 255, alpha};
}
constexpr Color lighter(Color color, float by) { return mix(color, {1, 1, 1, color.a}, by); }
constexpr Color darker(Color color, float by) { return mix(color, {0.08f, 0.07f, 0.16f, color.a}, by); }

// Colours by role.
constexpr Color BACKGROUND_TOP = rgb(0x2C3557);  // behind everything: a gradient from here …
constexpr Color BACKGROUND_BOTTOM = rgb(0x171B30);
constexpr Color VEIL = rgb(0x0D1020, 0.62f);  // dims what stands behind a window
constexpr Color PANEL = rgb(0x353F66);
constexpr Color PANEL_BORDER = rgb(0x5A679A);
constexpr Color INSET = rgb(0x232A47);    // lists, fields and empty cells sunk into a panel
constexpr Color PRIMARY = rgb(0xF4B942);  // the one thing to press
constexpr Color SECONDARY = rgb(0x5B8DEF);
constexpr Color POSITIVE = rgb(0x5CBF7A);
constexpr Color NEGATIVE = rgb(0xE4626A);
constexpr Color DISABLED = rgb(0x6B7391);
constexpr Color TEXT = rgb(0xF5F1E8);
constexpr Color TEXT_MUTED = rgb(0xAEB6D4);
constexpr Color TEXT_DARK = rgb(0x3A2A14);  // on PRIMARY and other light surfaces
constexpr Color INK = rgb(0x120F24);        // around letters on pictures, and around figures
constexpr Color SHADOW = rgb(0x080A18, 0.45f);

// Type sizes in units of the 1080 × 1920 canvas.
constexpr float TITLE = 64, HEADING = 48, BODY = 36, SMALL = 28;

// Corner radii, border widths and the soft shadow below a surface.
constexpr float PANEL_RADIUS = 36, BUTTON_RADIUS = 28, CELL_RADIUS = 22, BORDER = 3;
constexpr float SHADOW_BLUR = 28, SHADOW_DROP = 10;

struct Named {
    std::string_view name;
    Color color;
};

// Colours that tables and scenes name: things, then rarities, then roles.
constexpr std::array PALETTE{
    Named{"white", rgb(0xF7F4EC)},
    Named{"bone", rgb(0xE9DABB)},
    Named{"grey", rgb(0x8F97AE)},
    Named{"steel", rgb(0xA9BACD)},
    Named{"silver", rgb(0xCBD3E0)},
    Named{"night", rgb(0x3B4468)},
    Named{"black", rgb(0x20243A)},
    Named{"red", rgb(0xDF5560)},
    Named{"orange", rgb(0xF08A3E)},
    Named{"gold", rgb(0xF2B63C)},
    Named{"yellow", rgb(0xF9D65C)},
    Named{"green", rgb(0x68B96B)},
    Named{"teal", rgb(0x3FADA0)},
    Named{"sky", rgb(0x6FBDEB)},
    Named{"blue", rgb(0x4F7FDB)},
    Named{"violet", rgb(0x9069D8)},
    Named{"pink", rgb(0xEC87B5)},
    Named{"leather", rgb(0xA8704A)},
    Named{"bronze", rgb(0xC98A55)},
    Named{"wood", rgb(0x96684A)},
    Named{"skin", rgb(0xEDBE98)},
    Named{"grass", rgb(0x8DB573)},
    Named{"sand", rgb(0xD9C49A)},
    Named{"stone", rgb(0x9C9DAE)},
    Named{"common", rgb(0x8793AD)},
    Named{"great", rgb(0x58B16C)},
    Named{"rare", rgb(0x4B8FE2)},
    Named{"epic", rgb(0x9E63DB)},
    Named{"ancient", rgb(0xE2793F)},
    Named{"legendary", rgb(0xF0B531)},
    Named{"panel", PANEL},
    Named{"inset", INSET},
    Named{"primary", PRIMARY},
    Named{"secondary", SECONDARY},
    Named{"positive", POSITIVE},
    Named{"negative", NEGATIVE},
    Named{"disabled", DISABLED},
    Named{"text", TEXT},
    Named{"textMuted", TEXT_MUTED},
    Named{"textDark", TEXT_DARK},
    Named{"veil", VEIL},
};

// The roles above, as scene files name them.
constexpr std::array ROLES{
    Named{"veil", VEIL},         Named{"panel", PANEL},          Named{"panelBorder", PANEL_BORDER},
    Named{"inset", INSET},       Named{"primary", PRIMARY},      Named{"secondary", SECONDARY},
    Named{"positive", POSITIVE}, Named{"negative", NEGATIVE},    Named{"disabled", DISABLED},
    Named{"text", TEXT},         Named{"textMuted", TEXT_MUTED}, Named{"textDark", TEXT_DARK},
    Named{"shadow", SHADOW},     Named{"clear", rgb(0, 0)},
};

// A name of the palette or of a role, "#RRGGBB" or "#RRGGBBAA"; nothing for any other text.
constexpr std::optional<Color> find(std::string_view text) {
    for (const Named& each : PALETTE)
        if (each.name == text) return each.color;
    for (const Named& each : ROLES)
        if (each.name == text) return each.color;
    if ((text.size() != 7 && text.size() != 9) || text[0] != '#') return std::nullopt;
    uint32_t number = 0;
    for (const char digit : text.substr(1)) {
        const char lower = static_cast<char>(digit | 0x20);
        const int value = digit >= '0' && digit <= '9'   ? digit - '0'
                          : lower >= 'a' && lower <= 'f' ? lower - 'a' + 10
                                                         : -1;
        if (value < 0) return std::nullopt;
        number = number << 4 | static_cast<uint32_t>(value);
    }
    return text.size() == 7 ? rgb(number) : rgb(number >> 8, static_cast<float>(number & 255) / 255);
}

// A finished surface that images wear by name; their colour tints it.
struct Look {
    std::string_view name;
    Color upper, lower;
    float radius = 0;
    float border = 0;
    Color borderColor{0, 0, 0, 0};
    float shadow = 0, shadowDrop = 0;
    Color shadowColor = SHADOW;
};

// What can be pressed stands on a lip of its own colour.
constexpr Look raised(std::string_view name, Color color) {
    return {name, lighter(color, 0.16f), darker(color, 0.08f), BUTTON_RADIUS, BORDER, lighter(color, 0.45f), 3,
            8,    darker(color, 0.45f)};
}
constexpr std::array LOOKS{
    Look{"window", lighter(PANEL, 0.05f), darker(PANEL, 0.28f), PANEL_RADIUS, BORDER, PANEL_BORDER, SHADOW_BLUR,
         SHADOW_DROP},
    Look{"card", lighter(PANEL, 0.10f), PANEL, CELL_RADIUS, 2, lighter(PANEL, 0.26f), 8, 4, SHADOW},
    Look{"inset", darker(INSET, 0.12f), INSET, CELL_RADIUS, 2, darker(INSET, 0.35f)},
    Look{"bar", PANEL, darker(PANEL, 0.25f), 0, 0, {}, SHADOW_BLUR, 0},  // along an edge of the screen
    Look{"track", darker(INSET, 0.2f), INSET, 100, 2, darker(INSET, 0.4f)},
    Look{"fill", rgb(0xFFFFFF), rgb(0xC9CBDD), 100},  // of a track; tinted
    Look{"pill", {0.03f, 0.04f, 0.1f, 0.5f}, {0.03f, 0.04f, 0.1f, 0.5f}, 100},
    Look{"toast", rgb(0x1D233D, 0.95f), rgb(0x151A30, 0.95f), 34, 2, rgb(0x4A5684), 14, 5},
    Look{"veil", VEIL, VEIL},
    Look{"night", BACKGROUND_TOP, BACKGROUND_BOTTOM},
    Look{"bubble", lighter(NEGATIVE, 0.12f), darker(NEGATIVE, 0.12f), 100, 3, rgb(0xFFFFFF), 6, 3},
    raised("primary", PRIMARY),
    raised("secondary", SECONDARY),
    raised("positive", POSITIVE),
    raised("negative", NEGATIVE),
    raised("video", rgb(0x8D68D6)),
    raised("disabled", DISABLED),
};

constexpr const Look* look(std::string_view name) {
    for (const Look& each : LOOKS)
        if (each.name == name) return &each;
    return nullptr;
}

}  // namespace Runtime::Style
