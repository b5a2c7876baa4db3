/*
 * Measures letters and draws them into one shared atlas, with a second face in each weight for
 * characters the first lacks. Measures come from unscaled font units, while pictures are rendered
 * on first request for an exact pen and then found by key. Everything hangs on one set of fonts
 * made at first use. Asking for a letter may restart the atlas, which forgets all earlier places,
 * so restarts() has to be watched while a picture is put together.
 */
#include "runtime/drawing/Font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H
#include <harfbuzz/hb.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <memory>
#include <string>
#include <unordered_map>

#include "runtime/base/Console.h"
#include "runtime/drawing/Canvas2D.h"

namespace Runtime {
namespace {

constexpr float GUESSED_ADVANCE = 0.6f;                 // of every letter on a machine without the fonts
constexpr int ATLAS_SIZE = 2048, HIGHEST_ATLAS = 8192;  // every card takes that

// Lato runs small: its letters are drawn larger than their nominal size.
struct FaceFile {
    const char* file;
    const char* package;
    float scale;
};
constexpr FaceFile PLAIN{KORVATH_LATO_SEMIBOLD, "fonts-lato", 1.1f}, BOLD{KORVATH_LATO_BLACK, "fonts-lato", 1.1f};
constexpr FaceFile PLAIN_REST{KORVATH_DEJAVUSANS, "fonts-dejavu-core", 1},
    BOLD_REST{KORVATH_DEJAVUSANS_BOLD, "fonts-dejavu-core", 1};

// One deleter for all four HarfBuzz kinds: the pointer's type picks the overload.
struct Release {
    void operator()(hb_blob_t* file) const { hb_blob_destroy(file); }
    void operator()(hb_face_t* tables) const { hb_face_destroy(tables); }
    void operator()(hb_font_t* shaper) const { hb_font_destroy(shaper); }
    void operator()(hb_buffer_t* letters) const { hb_buffer_destroy(letters); }
};
template <class T>
using Owned = std::unique_ptr<T, Release>;

// One font file opened twice: FreeType gives outlines and measures, HarfBuzz the pairs that
// FreeType doesn't see. Without the file `face` stays null, and each method has an answer for
// that.
class Face {
public:
    Face(FT_Library library, const FaceFile& source) : scale(source.scale) {
        if (FT_New_Face(library, source.file, 0, &face) == 0) {
            // HarfBuzz counts references: the font keeps the tables and these keep the file, so
            // both local owners may let go here. A new font measures in font units, as FreeType
            // does unscaled, so the results of both can be mixed.
            const Owned<hb_blob_t> file(hb_blob_create_from_file(source.file));
            const Owned<hb_face_t> tables(hb_face_create(file.get(), 0));
            shaper.reset(hb_font_create(tables.get()));
            return;
        }
        face = nullptr;
        Console::error(std::string("The font ") + source.file +
                       " is missing, so texts look wrong: install the package " + source.package + ".");
    }

    // Index 0 is the font's sign for a missing character.
    bool has(char32_t character) const { return face && FT_Get_Char_Index(face, character) != 0; }

    float advance(char32_t character) const {
        // Unscaled loading needs no size set before and skips hinting, so the result is the same
        // at any letter size.
        if (!face || FT_Load_Char(face, character, FT_LOAD_NO_SCALE)) return GUESSED_ADVANCE;
        return inSizes(face->glyph->advance.x);
    }

    float kerning(char32_t left, char32_t right) const {
        if (!face) return 0;
        FT_Vector between{};
        FT_Get_Kerning(face, FT_Get_Char_Index(face, left), FT_Get_Char_Index(face, right), FT_KERNING_UNSCALED,
                       &between);
        // Zero may mean no kerning or no older table at all, so only then is the pair shaped.
        return inSizes(between.x ? between.x : shapedKerning(left, right));
    }

    // Hands the pixels to `take`; a letter without any leaves it uncalled.
    template <class Take>
    void draw(char32_t character, Font::Pen pen, FT_Stroker stroker, Take take) const {
        // FreeType takes sizes in 64ths, and without a resolution a point is a pixel: 36 pixels at
        // scale 1.1 give 39.6, which is 2534.
        const auto size = static_cast<FT_F26Dot6>(std::lround(static_cast<float>(pen.pixels) * scale * 64));
        if (!face || FT_Set_Char_Size(face, size, 0, 0, 0)) return;
        if (FT_Load_Char(face, character, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT)) return;
        // Outlines are in 64ths of a pixel too: quarter 3 moves by 48, or 0.75 pixels. This must
        // come before rendering, since a finished bitmap moves by whole pixels only.
        FT_Outline_Translate(&face->glyph->outline, pen.quarter * 16, 0);
        FT_Glyph glyph = nullptr;
        if (FT_Get_Glyph(face->glyph, &glyph)) return;
        if (pen.edge > 0) {
            // The radius is again in 64ths: edge 2 is 32, half a pixel on every side. Only the
            // outer border is kept, and filled it becomes the fatter letter.
            FT_Stroker_Set(stroker, pen.edge * 16, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
            FT_Glyph_StrokeBorder(&glyph, stroker, false, true);
        }
        // Success replaces the outline by its bitmap and frees it; failure leaves it as it was.
        // Either way one glyph remains to be released below.
        if (FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true) == 0) {
            const auto* drawn = reinterpret_cast<FT_BitmapGlyph>(glyph);
            // `top` counts upwards from the baseline to the highest row: with top 20 and 25 rows
            // the lower edge lies at -5.
            if (drawn->bitmap.rows && drawn->bitmap.width)
                take(drawn->bitmap, Vector2{static_cast<float>(drawn->left),
                                            static_cast<float>(drawn->top) - static_cast<float>(drawn->bitmap.rows)});
        }
        FT_Done_Glyph(glyph);
    }

private:
    // FreeType reads only the older table of pairs, which lacks many and is missing in newer editions of Lato. Where
    // there are both, the older one agrees with those editions.
    FT_Pos shapedKerning(char32_t left, char32_t right) const {
        // Without this, a pair such as "fi" could come back as a single glyph.
        constexpr hb_feature_t APART{HB_TAG('l', 'i', 'g', 'a'), 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END};
        const hb_codepoint_t letters[]{left, right};
        const Owned<hb_buffer_t> pair(hb_buffer_create());
        hb_buffer_add_codepoints(pair.get(), letters, 2, 0, 2);
        hb_buffer_set_direction(pair.get(), HB_DIRECTION_LTR);
        hb_shape(shaper.get(), pair.get(), &APART, 1);

        // Letters are drawn one by one: where one would change or lie on the other, both keep their places.
        unsigned count = 0;
        const hb_glyph_info_t* glyphs = hb_buffer_get_glyph_infos(pair.get(), &count);
        if (count != 2 || glyphs[0].codepoint != FT_Get_Char_Index(face, left) ||
            glyphs[1].codepoint != FT_Get_Char_Index(face, right))
            return 0;
        // Kerning shows as a changed advance of the left letter: 1100 shaped against 1180 alone
        // gives -80.
        const hb_position_t advance = hb_buffer_get_glyph_positions(pair.get(), nullptr)->x_advance;
        return advance ? advance - hb_font_get_glyph_h_advance(shaper.get(), glyphs[0].codepoint) : 0;
    }

    // From font units to shares of the letter size: 600 of 1000 units at scale 1.1 give 0.66.
    // Needs a loaded face.
    float inSizes(FT_Pos units) const {
        return scale * static_cast<float>(units) / static_cast<float>(face->units_per_EM);
    }

    // Not released here: it is closed together with the library.
    FT_Face face = nullptr;
    Owned<hb_font_t> shaper;
    float scale;
};

// One weight of the typeface: a face, and another for the letters that it lacks.
class Weight {
public:
    Weight(FT_Library library, const FaceFile& first, const FaceFile& rest)
        : first(library, first), rest(library, rest) {
        // Below zero means not measured yet.
        advances.fill(-1);
    }

    // A character that neither face has stays with the first, which then shows its own sign for
    // missing ones.
    const Face& faceOf(char32_t character) const { return first.has(character) || !rest.has(character) ? first : rest; }

    float advance(char32_t character) {
        if (character >= advances.size()) return faceOf(character).advance(character);
        float& known = advances[character];
        if (known < 0) known = faceOf(character).advance(character);
        return known;
    }

    float kerning(char32_t left, char32_t right) {
        // Both characters make up the key. A new entry starts at 0 and stays so when the two
        // letters come from different faces, whose tables know nothing of each other.
        const auto [known, added] = kernings.try_emplace(uint64_t{left} << 32 | right);
        if (added && &faceOf(left) == &faceOf(right)) known->second = faceOf(left).kerning(left, right);
        return known->second;
    }

private:
    Face first, rest;
    std::array<float, 1280> advances;  // up to the end of Cyrillic
    std::unordered_map<uint64_t, float> kernings;
};

// Letters are put side by side in rows as high as their highest one.
class Atlas {
public:
    GlyphAtlas pixels;
    int restarts = 0;

    // The reference holds until the atlas begins anew; further letters alone don't move it.
    const Font::Drawn& find(const Weight& weight, char32_t character, Font::Pen pen, FT_Stroker stroker) {
        // Bit 0 is the weight, then 2 bits for the quarter, 8 for the edge and 21 for the size,
        // with the character above. An edge of 256 or more would run into the size.
        const uint64_t key = static_cast<uint64_t>(character) << 32 | static_cast<uint64_t>(pen.pixels) << 11 |
                             static_cast<uint64_t>(pen.edge) << 3 | static_cast<uint64_t>(pen.quarter) << 1 | pen.bold;
        const auto known = letters.find(key);
        if (known != letters.end()) return known->second;
        Font::Drawn made{};
        weight.faceOf(character).draw(character, pen, stroker,
                                      [&](const FT_Bitmap& bitmap, Vector2 corner) { made = add(bitmap, corner); });
        // Stored only after drawing, because add() may clear the map. Empty results are kept too,
        // so a space isn't rendered again.
        return letters[key] = made;
    }

    // Goes from 2048 to 4096 to 8192, then refuses. All letters are dropped, but `restarts` stays
    // as it is.
    bool grow() {
        if (pixels.height >= HIGHEST_ATLAS) return false;
        begin(pixels.height * 2);
        return true;
    }

private:
    Font::Drawn add(const FT_Bitmap& bitmap, Vector2 corner) {
        const int width = static_cast<int>(bitmap.width), height = static_cast<int>(bitmap.rows);
        if (width >= ATLAS_SIZE || height >= ATLAS_SIZE) return {};
        // The extra pixel keeps neighbours apart. This call may move `left` and `top`, so they are
        // read only afterwards.
        reserve(width + 1, height + 1);
        // Rows go one by one, as their distance in the bitmap may differ from their width.
        for (int row = 0; row < height; ++row)
            std::memcpy(&pixels.coverage[static_cast<size_t>((top + row) * ATLAS_SIZE + left)],
                        bitmap.buffer + row * bitmap.pitch, static_cast<size_t>(width));
        ++pixels.version;
        const auto w = static_cast<float>(width), h = static_cast<float>(height);
        const Vector2 all{static_cast<float>(pixels.width), static_cast<float>(pixels.height)};
        // Rows are stored from the top, but `part` counts from the bottom: top 1 and height 30 of
        // 2048 give 1 - 31/2048, about 0.985.
        const Font::Drawn drawn{
            {static_cast<float>(left) / all.x, 1 - static_cast<float>(top + height) / all.y, w / all.x, h / all.y},
            corner,
            {w, h}};
        left += width + 1;
        return drawn;
    }

    // The row is changed before the height is tested, since a new row may be the one that no
    // longer fits. At left 2000, a width of 60 starts the next row.
    void reserve(int width, int height) {
        if (pixels.coverage.empty()) begin(ATLAS_SIZE);
        if (left + width > ATLAS_SIZE) {
            left = 1;
            top += tallest;
            tallest = 0;
        }
        if (top + height > pixels.height) {
            begin(pixels.height);
            ++restarts;
        }
        tallest = std::max(tallest, height);
    }

    // Pixels and map are emptied together, because each stored place refers to these pixels.
    void begin(int height) {
        pixels.width = ATLAS_SIZE;
        pixels.height = height;
        pixels.coverage.assign(static_cast<size_t>(ATLAS_SIZE) * static_cast<size_t>(height), 0);
        letters.clear();
        left = top = 1;
        tallest = 0;
    }

    std::unordered_map<uint64_t, Font::Drawn> letters;
    int left = 1, top = 1, tallest = 0;
};

// Members are made in the order they stand: the weights open their faces with the library, so it
// must come first.
struct Fonts {
    Fonts() { FT_Stroker_New(library, &stroker); }
    ~Fonts() {
        FT_Stroker_Done(stroker);
        FT_Done_FreeType(library);
    }

    static FT_Library start() {
        FT_Library library = nullptr;
        FT_Init_FreeType(&library);
        return library;
    }

    FT_Library library = start();
    FT_Stroker stroker = nullptr;
    std::array<Weight, 2> weights{Weight(library, PLAIN, PLAIN_REST), Weight(library, BOLD, BOLD_REST)};
    Atlas atlas;
};

Fonts& fonts() {
    static Fonts all;
    return all;
}

}  // namespace

const GlyphAtlas& glyphAtlas() { return fonts().atlas.pixels; }

namespace Font {

// The flag is the index: 0 plain, 1 bold, in the order of `weights`.
float advance(char32_t character, bool bold) { return fonts().weights[bold].advance(character); }

float kerning(char32_t left, char32_t right, bool bold) { return fonts().weights[bold].kerning(left, right); }

float width(std::u32string_view characters, bool bold) {
    float all = 0;
    for (const char32_t character : characters) all += advance(character, bold);
    return all;
}

const Drawn& drawn(char32_t character, Pen pen) {
    return fonts().atlas.find(fonts().weights[pen.bold], character, pen, fonts().stroker);
}

// Mixes in white until the strongest and weakest channel are 0.47 apart: dark red (0.6, 0, 0) gets
// a share of 0.217 and becomes about (0.69, 0.22, 0.22).
Color readable(Color color) {
    constexpr float FULLEST = 0.47f, BRIGHT = 0.8f, FADING = 0.1f;  // what is bright enough may stay as full as it is
    const auto [least, most] = std::minmax({color.r, color.g, color.b});
    const float light = 0.3f * color.r + 0.59f * color.g + 0.11f * color.b;
    if (most - least <= FULLEST || light >= BRIGHT) return color;
    // The effect fades out towards BRIGHT, so similar colours don't jump apart: at a light of 0.75
    // only half of it applies.
    const float paler = (1 - FULLEST / (most - least)) * std::min(1.0f, (BRIGHT - light) / FADING);
    return mix(color, {1, 1, 1, color.a}, paler);
}

int restarts() { return fonts().atlas.restarts; }
bool makeRoom() { return fonts().atlas.grow(); }

}  // namespace Font
}  // namespace Runtime
