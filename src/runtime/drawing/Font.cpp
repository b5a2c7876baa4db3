#include "runtime/drawing/Font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include <algorithm>
#include <array>
#include <cstring>
#include <filesystem>
#include <unordered_map>

#include "runtime/base/Console.h"
#include "runtime/drawing/Canvas2D.h"

namespace Runtime {
namespace {

constexpr const char* FOLDERS[] = {"/usr/share/fonts/truetype/dejavu", "/usr/share/fonts/dejavu",
                                   "/usr/share/fonts/dejavu-sans-fonts", "/usr/share/fonts/TTF"};
constexpr const char* FILES[] = {"DejaVuSans.ttf", "DejaVuSans-Bold.ttf"};
constexpr float GUESSED_ADVANCE = 0.6f;  // of every letter on a machine without the font
constexpr int ATLAS_SIZE = 2048;

class Face {
public:
    Face(FT_Library library, const char* file) {
        advances.fill(-1);
        for (const char* folder : FOLDERS) {
            const std::filesystem::path path = std::filesystem::path(folder) / file;
            if (std::filesystem::exists(path) && FT_New_Face(library, path.c_str(), 0, &face) == 0) break;
            face = nullptr;
        }
        if (!face)
            Console::error(std::string("The font ") + file +
                           " is missing, so texts can't be shown: install the package fonts-dejavu-core.");
    }

    float advance(char32_t character) {
        if (!face) return GUESSED_ADVANCE;
        if (character >= advances.size()) return read(character);
        float& known = advances[character];
        if (known < 0) known = read(character);
        return known;
    }

    float kerning(char32_t left, char32_t right) const {
        if (!face || !FT_HAS_KERNING(face)) return 0;
        FT_Vector between{};
        FT_Get_Kerning(face, FT_Get_Char_Index(face, left), FT_Get_Char_Index(face, right), FT_KERNING_UNSCALED,
                       &between);
        return static_cast<float>(between.x) / static_cast<float>(face->units_per_EM);
    }

    const FT_Bitmap* draw(char32_t character, int pixels, int quarter) {
        if (!face || FT_Set_Pixel_Sizes(face, 0, static_cast<FT_UInt>(pixels))) return nullptr;
        if (FT_Load_Char(face, character, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT)) return nullptr;
        FT_Outline_Translate(&face->glyph->outline, quarter * 16, 0);
        return FT_Render_Glyph(face->glyph, FT_RENDER_MODE_NORMAL) ? nullptr : &face->glyph->bitmap;
    }
    Vector2 corner() const {
        const FT_GlyphSlot slot = face->glyph;
        return {static_cast<float>(slot->bitmap_left),
                static_cast<float>(slot->bitmap_top) - static_cast<float>(slot->bitmap.rows)};
    }

private:
    float read(char32_t character) const {
        if (FT_Load_Char(face, character, FT_LOAD_NO_SCALE)) return GUESSED_ADVANCE;
        return static_cast<float>(face->glyph->advance.x) / static_cast<float>(face->units_per_EM);
    }

    FT_Face face = nullptr;
    std::array<float, 1280> advances;  // up to the end of Cyrillic
};

// Letters are put side by side in rows as high as their highest one.
class Atlas {
public:
    GlyphAtlas pixels;
    int restarts = 0;

    const Font::Drawn& find(Face& face, char32_t character, bool bold, int size, int quarter) {
        const uint64_t key = static_cast<uint64_t>(character) << 32 | static_cast<uint64_t>(size) << 3 |
                             static_cast<uint64_t>(quarter) << 1 | bold;
        const auto known = letters.find(key);
        return known != letters.end() ? known->second : letters[key] = add(face, character, size, quarter);
    }

private:
    Font::Drawn add(Face& face, char32_t character, int size, int quarter) {
        const FT_Bitmap* bitmap = face.draw(character, size, quarter);
        if (!bitmap || !bitmap->rows || !bitmap->width) return {};
        const int width = static_cast<int>(bitmap->width), height = static_cast<int>(bitmap->rows);
        if (width >= ATLAS_SIZE || height >= ATLAS_SIZE) return {};
        reserve(width + 1, height + 1);
        for (int row = 0; row < height; ++row)
            std::memcpy(&pixels.coverage[static_cast<size_t>((top + row) * ATLAS_SIZE + left)],
                        bitmap->buffer + row * bitmap->pitch, static_cast<size_t>(width));
        ++pixels.version;
        constexpr float SIDE = ATLAS_SIZE;
        const auto w = static_cast<float>(width), h = static_cast<float>(height);
        const Font::Drawn drawn{
            {static_cast<float>(left) / SIDE, 1 - static_cast<float>(top + height) / SIDE, w / SIDE, h / SIDE},
            face.corner(),
            {w, h}};
        left += width + 1;
        return drawn;
    }

    void reserve(int width, int height) {
        if (pixels.coverage.empty()) {
            pixels.width = pixels.height = ATLAS_SIZE;
            pixels.coverage.resize(static_cast<size_t>(ATLAS_SIZE) * ATLAS_SIZE);
        }
        if (left + width > ATLAS_SIZE) {
            left = 1;
            top += tallest;
            tallest = 0;
        }
        if (top + height > ATLAS_SIZE) {
            std::fill(pixels.coverage.begin(), pixels.coverage.end(), uint8_t{0});
            letters.clear();
            left = top = 1;
            tallest = 0;
            ++restarts;
        }
        tallest = std::max(tallest, height);
    }

    std::unordered_map<uint64_t, Font::Drawn> letters;
    int left = 1, top = 1, tallest = 0;
};

struct Fonts {
    Fonts() : faces{Face(library, FILES[0]), Face(library, FILES[1])} {}
    ~Fonts() { FT_Done_FreeType(library); }

    static FT_Library start() {
        FT_Library library = nullptr;
        FT_Init_FreeType(&library);
        return library;
    }

    FT_Library library = start();
    std::array<Face, 2> faces;
    Atlas atlas;
};

Fonts& fonts() {
    static Fonts all;
    return all;
}

}  // namespace

const GlyphAtlas& glyphAtlas() { return fonts().atlas.pixels; }

namespace Font {

float advance(char32_t character, bool bold) { return fonts().faces[bold].advance(character); }

float kerning(char32_t left, char32_t right, bool bold) { return fonts().faces[bold].kerning(left, right); }

const Drawn& drawn(char32_t character, bool bold, int pixels, int quarter) {
    return fonts().atlas.find(fonts().faces[bold], character, bold, pixels, quarter);
}

int restarts() { return fonts().atlas.restarts; }

}  // namespace Font
}  // namespace Runtime
