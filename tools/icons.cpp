// Draws the pictures that a table lists: icons TABLE SHAPES FOLDER. A row composes shapes in colours; the shapes are
// written as outlines in a file of their own. Light falls from the upper left on all of them.

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include <algorithm>
#include <atomic>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <map>
#include <sstream>
#include <stdexcept>
#include <string>
#include <thread>
#include <utility>
#include <vector>

#include "runtime/base/Style.h"
#include "runtime/drawing/Png.h"

namespace {

using Runtime::Color;
using Runtime::PI;
using Runtime::Vector2;
namespace Style = Runtime::Style;

// A dark blue for the shadow; the line around a shape is half of it and half the layer's own
// colour, darkened.
constexpr Color INK{0.10f, 0.10f, 0.20f, 1};

float dot(Vector2 a, Vector2 b) { return a.x * b.x + a.y * b.y; }
// Rises smoothly from 0 at low to 1 at high. With low above high it falls instead: step(1.1, 0, x)
// is 1 at 0 and 0 from 1.1 on. The two must differ, or it divides by zero.
float step(float low, float high, float value) {
    const float t = std::clamp((value - low) / (high - low), 0.0f, 1.0f);
    return t * t * (3 - 2 * t);
}

// An area inside closed outlines, or a stroke along open ones.
struct Piece {
    // In the shape's own units, y downward. The last point of an area is joined to its first
    // without being repeated.
    std::vector<std::vector<Vector2>> outlines;
    float grown = 0;  // strokes: half their width; areas: how far the corners are rounded outward
    bool stroke = false;
    bool cut = false;  // takes away from what stands before it

    // Signed: negative inside, 0 on the edge, positive outside. Squared lengths are compared on
    // the way, and a single root is taken at the end.
    float distance(Vector2 p) const {
        float nearest = 1e9f;
        bool within = false;
        for (const auto& outline : outlines)
            for (size_t i = 0; i + (stroke ? 1 : 0) < outline.size(); ++i) {
                const Vector2 a = outline[i], b = outline[(i + 1) % outline.size()];
                const Vector2 along = b - a, from = p - a;
                // The nearest point of the segment, held between its ends. The tiny minimum keeps
                // a segment of no length, as at the end of an oval, from dividing by zero.
                const float at = std::clamp(dot(from, along) / std::max(dot(along, along), 1e-9f), 0.0f, 1.0f);
                const Vector2 off = from - along * at;
                nearest = std::min(nearest, dot(off, off));
                // Counts the edges to the right of the point; an odd number means inside. Outlines
                // count together, so one within another makes a hole, as in the letter O. A level
                // edge fails the first test, so along.y is never 0 in the division.
                if ((a.y > p.y) != (b.y > p.y) && p.x < a.x + along.x * (p.y - a.y) / along.y) within = !within;
            }
        // A stroke has no inside of its own, just its width: with wide=6, grown is 3, and a point
        // 2 units off the line gets 2 - 3 = -1, which is inside.
        return (within && !stroke ? -1.0f : 1.0f) * std::sqrt(nearest) - grown;
    }
};

struct Part {
    std::string color;  // main, light, pale, dark, deep: from the layer's colour; or a name of the palette
    // In units of the shape, like its points. With 0 the part stays flat.
    float bevel = 4;    // how wide its rounded edge is
    std::vector<Piece> pieces;

    // Order matters: a cut takes from the pieces before it, while one that follows is laid on
    // whole. Joining takes the smaller distance, cutting the larger of the one so far and the
    // cut's own, negated.
    float distance(Vector2 p) const {
        float all = 1e9f;
        for (const Piece& piece : pieces)
            all = piece.cut ? std::max(all, -piece.distance(p)) : std::min(all, piece.distance(p));
        return all;
    }
};
using Shape = std::vector<Part>;

// Through all points, round everywhere but at those that are marked as corners.
std::vector<Vector2> spline(const std::vector<Vector2>& points, const std::vector<bool>& corner, bool closed) {
    constexpr int STEPS = 7;
    const int count = static_cast<int>(points.size());
    // A closed line goes round at its ends. An open one repeats its end point in place of the
    // missing neighbour.
    const auto at = [&](int i) {
        return points[static_cast<size_t>(closed ? (i + count) % count : std::clamp(i, 0, count - 1))];
    };
    const auto sharp = [&](int i) { return corner[static_cast<size_t>((i + count) % count)]; };
    std::vector<Vector2> line;
    for (int i = 0; i < (closed ? count : count - 1); ++i) {
        const Vector2 a = at(i), b = at(i + 1);
        // Directions at both ends of the segment. At a smooth point it is half the way between its
        // two neighbours, the same for both segments that meet there, so they join without a kink.
        // At a corner it is half the segment itself, which lets each side come in on its own.
        const Vector2 leave = sharp(i) ? (b - a) * 0.5f : (b - at(i - 1)) * 0.5f;
        const Vector2 arrive = sharp(i + 1) ? (b - a) * 0.5f : (at(i + 2) - a) * 0.5f;
        for (int k = 0; k < STEPS; ++k) {
            // Stops at 6/7: the end of a segment is the first point of the next one. Four closed
            // points give 28. An open line has no next segment at its end, so its last point is
            // added below.
            const float t = static_cast<float>(k) / STEPS, t2 = t * t, t3 = t2 * t;
            line.push_back(a * (2 * t3 - 3 * t2 + 1) + leave * (t3 - 2 * t2 + t) + b * (3 * t2 - 2 * t3) +
                           arrive * (t3 - t2));
        }
    }
    if (!closed) line.push_back(points.back());
    return line;
}

// Angles are in degrees, from the top clockwise: 0 is above the middle, 90 to its right. A step is
// about 9 degrees, so a full oval has 41 points, the last upon the first. That closes it when it
// is drawn as a stroke.
std::vector<Vector2> oval(Vector2 middle, Vector2 radius, float from = 0, float to = 360) {
    const int steps = std::max(3, static_cast<int>(std::abs(to - from) / 9));
    std::vector<Vector2> line;
    for (int i = 0; i <= steps; ++i) {
        const float turn = (from + (to - from) * static_cast<float>(i) / static_cast<float>(steps)) * Runtime::RADIANS;
        line.push_back({middle.x + std::sin(turn) * radius.x, middle.y - std::cos(turn) * radius.y});
    }
    return line;
}

// One piece as written: "kind x,y x,y … key=number".
//   poly, curve: areas; "!" behind a point of a curve makes a corner     line, thread: strokes, straight or round
//   box middle size     oval middle radii     arc middle radii from= to=  (a stroke)     star middle outer,inner n=
//   round=, wide=: how far corners are rounded, how wide a stroke is     around=n: n times about 0,0
//   twin: once more, mirrored     "-" before the kind takes away
std::vector<Piece> readPieces(const std::string& text) {
    std::istringstream words(text);
    std::string kind, word;
    words >> kind;
    Piece piece;
    // An empty piece gets past this, as reading just behind a string's end gives 0, and is refused
    // below as an unknown kind.
    if (kind[0] == '-') {
        piece.cut = true;
        kind.erase(0, 1);
    }
    std::vector<Vector2> points;
    std::vector<bool> corners;
    std::map<std::string, float> keys;
    while (words >> word) {
        if (const size_t comma = word.find(','); comma != std::string::npos) {
            // std::stof stops at the first character that is no part of a number: of "3,4!" it
            // reads 3 and then 4, and the mark is looked up apart.
            points.push_back({std::stof(word), std::stof(word.substr(comma + 1))});
            corners.push_back(word.back() == '!');
        } else if (const size_t equals = word.find('='); equals != std::string::npos) {
            keys[word.substr(0, equals)] = std::stof(word.substr(equals + 1));
        } else {
            // A bare word such as twin is a key that is merely present.
            keys[word] = 1;
        }
    }
    // Called before points[1] is used, so a piece that is written too short ends in a message with
    // its text.
    const auto need = [&](size_t count) {
        if (points.size() < count) throw std::runtime_error("\"" + text + "\" needs more points");
    };
    const auto key = [&](const char* name, float otherwise) {
        const auto found = keys.find(name);
        return found == keys.end() ? otherwise : found->second;
    };
    piece.stroke = kind == "line" || kind == "thread" || kind == "arc";
    // A stroke keeps half its width: wide=10 becomes 5, and without the key it is 3. An area isn't
    // grown unless round= says so.
    piece.grown = piece.stroke ? key("wide", 6) / 2 : key("round", 0);
    if (kind == "poly" || kind == "line") {
        need(2);
        piece.outlines = {points};
    } else if (kind == "curve" || kind == "thread") {
        need(2);
        piece.outlines = {spline(points, corners, kind == "curve")};
    } else if (kind == "box") {
        need(2);
        // The second point is the whole size. The box shrinks by the rounding that distance adds
        // again: 40,20 with round=4 has halves of 16 and 6, and comes out 40 by 20 with round
        // corners. The other areas do grow beyond their points.
        const Vector2 half = points[1] / 2 - Vector2{piece.grown, piece.grown}, m = points[0];
        piece.outlines = {{{m.x - half.x, m.y - half.y},
                           {m.x + half.x, m.y - half.y},
                           {m.x + half.x, m.y + half.y},
                           {m.x - half.x, m.y + half.y}}};
    } else if (kind == "oval") {
        need(2);
        piece.outlines = {oval(points[0], points[1])};
    } else if (kind == "arc") {
        need(2);
        piece.outlines = {oval(points[0], points[1], key("from", 0), key("to", 360))};
    } else if (kind == "star") {
        need(2);
        // Twice as many points as rays, outer and inner radius in turn, the first straight up.
        // With n=5 they stand 36 degrees apart.
        const int rays = static_cast<int>(key("n", 5));
        std::vector<Vector2> line;
        for (int i = 0; i < rays * 2; ++i) {
            const float turn = PI * static_cast<float>(i) / static_cast<float>(rays);
            line.push_back(points[0] + Vector2{std::sin(turn), -std::cos(turn)} * (i % 2 ? points[1].y : points[1].x));
        }
        piece.outlines = {line};
    } else {
        throw std::runtime_error("there is no kind of piece \"" + kind + "\"");
    }

    std::vector<Piece> all{piece};
    // The piece as written is the first of them: around=4 adds three, turned by 90, 180 and 270
    // degrees. Turning the first outline is enough, since each kind above makes exactly one.
    const int times = static_cast<int>(key("around", 1));
    for (int i = 1; i < times; ++i) {
        const float turn = 2 * PI * static_cast<float>(i) / static_cast<float>(times);
        all.push_back(piece);
        for (Vector2& p : all.back().outlines[0])
            p = {p.x * std::cos(turn) - p.y * std::sin(turn), p.x * std::sin(turn) + p.y * std::cos(turn)};
    }
    // Mirrors left and right, and just the piece as written, not its turned copies. The reversed
    // order of points does no harm, as inside is told by counting edges.
    if (keys.contains("twin")) {
        all.push_back(piece);
        for (Vector2& p : all.back().outlines[0]) p.x = -p.x;
    }
    return all;
}

// The file: a shape's name stands alone on a line, its parts below it, from back to front, each indented:
// "colour bevel piece; piece; …".
std::map<std::string, Shape> readShapes(const std::string& path) {
    std::map<std::string, Shape> shapes;
    std::ifstream file(path);
    std::string line;
    Shape* current = nullptr;
    // Comments and empty lines are counted as well, so that the number in a message is the one an
    // editor shows.
    for (int number = 1; std::getline(file, line); ++number) {
        if (line.empty() || line[0] == '#') continue;
        if (line[0] != ' ') {
            // The address stays good while further shapes are added, as a std::map doesn't move
            // its entries. A name that comes again carries on the same shape.
            current = &shapes[line];
            continue;
        }
        try {
            std::istringstream words(line);
            Part part;
            words >> part.color >> part.bevel;
            std::string piece;
            // The stream stands behind the bevel here, so what is left of the line is the pieces.
            // One that is written with around or twin adds several.
            while (std::getline(words, piece, ';'))
                for (Piece& each : readPieces(piece)) part.pieces.push_back(std::move(each));
            current->push_back(std::move(part));
        } catch (const std::exception& error) {
            throw std::runtime_error(path + ", line " + std::to_string(number) + ": " + error.what());
        }
    }
    return shapes;
}

// Letters as areas, centred, some 80 units high.
class Letters {
public:
    Letters() {
        if (FT_Init_FreeType(&library) != 0 || FT_New_Face(library, KORVATH_LATO_BLACK, 0, &face) != 0)
            throw std::runtime_error("the font " KORVATH_LATO_BLACK " can't be read");
        // FreeType counts in 64ths of a point, and at 72 dots per inch a point is one unit: the em
        // is 110 units. The 0 takes the width from the height.
        FT_Set_Char_Size(face, 0, 110 * 64, 72, 72);
    }
    // This frees the face too, which belongs to the library. A copy would free both a second time,
    // hence no copies.
    ~Letters() { FT_Done_FreeType(library); }
    Letters(const Letters&) = delete;
    Letters& operator=(const Letters&) = delete;

    // Puts the outlines of the whole text into one piece, which makes the inner ones holes.
    // Letters follow each other by their advance alone, without kerning.
    Shape shape(const std::string& text) {
        Piece piece;
        Vector2 pen;
        for (const char letter : text) {
            // Without hinting the outlines aren't bent to a pixel grid, which would mean nothing
            // here as they are scaled later.
            FT_Load_Char(face, static_cast<FT_ULong>(letter), FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP);
            State state{&piece.outlines, pen, {}};
            FT_Outline_Funcs functions{move, line, curve, cubic, 0, 0};
            FT_Outline_Decompose(&face->glyph->outline, &functions, &state);
            pen.x += static_cast<float>(face->glyph->advance.x) / 64;
        }
        // Centred by the points themselves, not by the advances: the space beside the letters
        // would push the text off the middle.
        Vector2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
        for (const auto& outline : piece.outlines)
            for (const Vector2 p : outline) {
                low = {std::min(low.x, p.x), std::min(low.y, p.y)};
                high = {std::max(high.x, p.x), std::max(high.y, p.y)};
            }
        for (auto& outline : piece.outlines)
            for (Vector2& p : outline) p = p - (low + high) / 2;
        // Makes the letters bolder by 1.5 units all round, and rounds their outer corners.
        piece.grown = 1.5f;
        return {{"main", 5, {piece}}};
    }

private:
    // What the callbacks share through FreeType's user pointer. FreeType tells a curve's control
    // point and its end, but not its start, so last keeps that.
    struct State {
        std::vector<std::vector<Vector2>>* outlines;
        Vector2 pen, last;
    };
    static Vector2 point(const FT_Vector* v, const State& state) {
        // From 64ths to units, moved to the pen, and turned over: FreeType counts y upward, a
        // picture downward.
        return {state.pen.x + static_cast<float>(v->x) / 64, state.pen.y - static_cast<float>(v->y) / 64};
    }
    static int move(const FT_Vector* to, void* user) {
        // Opens a new outline, to which the calls that follow add. Each of these callbacks returns
        // 0, since anything else would end the decomposition.
        auto& state = *static_cast<State*>(user);
        state.outlines->push_back({state.last = point(to, state)});
        return 0;
    }
    static int line(const FT_Vector* to, void* user) {
        auto& state = *static_cast<State*>(user);
        state.outlines->back().push_back(state.last = point(to, state));
        return 0;
    }
    static int curve(const FT_Vector* control, const FT_Vector* to, void* user) {
        auto& state = *static_cast<State*>(user);
        // A quadratic curve as four straight bits. Its start is in the outline already, and t = 1
        // adds the end itself.
        const Vector2 a = state.last, b = point(control, state), c = point(to, state);
        for (const float t : {0.25f, 0.5f, 0.75f, 1.0f})
            state.outlines->back().push_back(a * ((1 - t) * (1 - t)) + b * (2 * t * (1 - t)) + c * (t * t));
        state.last = c;
        return 0;
    }
    // Goes straight to the end and leaves out both control points. TrueType outlines have
    // quadratic curves alone.
    static int cubic(const FT_Vector*, const FT_Vector*, const FT_Vector* to, void* user) { return line(to, user); }

    FT_Library library = nullptr;
    FT_Face face = nullptr;
};

// What isn't composed of outlines.
enum class Form { Shape, Plate, Glow, Rays };
// These names are looked up before the shapes, so a shape that bears one of them wouldn't be
// drawn.
const std::map<std::string, Form> FORMS{{"plate", Form::Plate}, {"glow", Form::Glow}, {"rays", Form::Rays}};

struct Layer {
    Form form;
    // Points into the Table that read the layer, which has to live until the icon is drawn.
    const Shape* shape;
    Color color;
    Vector2 at;  // hundredths of the width from the middle
    // The scale is a factor; the angle is in degrees, clockwise, and has no effect on plates and
    // light.
    float scale = 1, angle = 0;
};
struct Icon {
    std::string folder, name;
    int width, height;
    std::vector<Layer> layers;
};

// The five shades go before the palette, so a palette colour of the same name can't be reached.
// Any other unknown name ends the reading with a message.
Color colorOf(const std::string& name, Color main) {
    if (name == "main") return main;
    if (name == "light") return Style::lighter(main, 0.28f);
    if (name == "pale") return Style::lighter(main, 0.6f);
    if (name == "dark") return Style::darker(main, 0.3f);
    if (name == "deep") return Style::darker(main, 0.62f);
    const auto found = Style::find(name);
    if (!found) throw std::runtime_error("there is no colour \"" + name + "\"");
    return *found;
}

// Premultiplied, upper row first.
class Canvas {
public:
    Canvas(int width, int height)
        : width(width),
          height(height),
          pixels(static_cast<size_t>(width) * static_cast<size_t>(height), Color{0, 0, 0, 0}) {}

    // Distances are in pixels from here on.
    void draw(const Layer& layer) {
        const auto side = static_cast<float>(std::min(width, height));
        // Pixels to a unit: a shape of 100 units spans the shorter side at scale 1. In a picture
        // of 128 by 128 that is 1.28.
        const float unit = side / 100 * layer.scale;
        // Goes by the picture, not by the layer's scale, so small and large layers get the same
        // line. 128 pixels give about 2.2; the limits keep it visible in tiny pictures and slender
        // in large ones.
        const float outline = std::clamp(side * 0.017f, 1.2f, 4.5f);
        const float turn = -layer.angle * Runtime::RADIANS;
        // Both offsets are hundredths of the width, so 10,10 is a true diagonal in an oblong
        // picture too.
        const Vector2 middle{static_cast<float>(width) * (0.5f + layer.at.x / 100),
                             static_cast<float>(height) / 2 + static_cast<float>(width) * layer.at.y / 100};
        // The way back from a pixel to the shape: move, turn by the negative angle, divide by the
        // unit. A distance found there has to be multiplied by the unit again.
        const auto toShape = [&](float x, float y) {
            const Vector2 p = Vector2{x, y} - middle;
            return Vector2{p.x * std::cos(turn) - p.y * std::sin(turn), p.x * std::sin(turn) + p.y * std::cos(turn)} /
                   unit;
        };
        std::vector<std::vector<float>> far;
        // Four outlines is how far exact distances are needed, since the shadow ends at 3.2.
        for (const Part& part : *layer.shape) far.push_back(measure(part, toShape, unit, outline * 4));

        // The nearest of all parts, so that shadow and line run round the shape as a whole and not
        // between its parts.
        std::vector<float> whole = far[0];
        for (const auto& part : far)
            for (size_t i = 0; i < whole.size(); ++i) whole[i] = std::min(whole[i], part[i]);
        const Color ink = mix(Style::darker(layer.color, 0.75f), INK, 0.5f);
        // The shadow falls straight down: a pixel looks this many rows up, 2 of them in a picture
        // of 128.
        const auto drop = static_cast<int>(outline * 1.2f);
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x) {
                const float above = whole[index(x, std::max(0, y - drop))];
                cover(x, y, INK, 0.3f * step(outline * 3.2f, -outline, above));
                // The line reaches outward from the edge and is softened over one pixel: with an
                // outline of 2, it covers fully at 1.5 pixels, half at 2 and not at all from 2.5.
                // Its inner side lies under the parts that are drawn next.
                cover(x, y, ink, std::clamp(outline + 0.5f - whole[index(x, y)], 0.0f, 1.0f));
            }
        // From back to front, each over those before it.
        for (size_t i = 0; i < far.size(); ++i)
            shade((*layer.shape)[i], colorOf((*layer.shape)[i].color, layer.color), far[i], unit);
    }

    // A surface that fills the picture: rounded, with a light rim and a quiet sheen.
    void drawPlate(const Layer& layer) {
        const Vector2 half = Vector2{static_cast<float>(width), static_cast<float>(height)} * (layer.scale / 2);
        const float side = std::min(half.x, half.y) * 2, radius = std::min(side * 0.16f, 34.0f),
                    rim = side * 0.022f + 1;
        const Vector2 middle{static_cast<float>(width) * (0.5f + layer.at.x / 100),
                             static_cast<float>(height) / 2 + static_cast<float>(width) * layer.at.y / 100};
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x) {
                const Vector2 p = Vector2{static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f} - middle;
                // Measured from the centre of the corner's circle, so just the corners are round.
                // With halves of 50 and a radius of 16, the point 50,0 gives 16,-34: length 16,
                // less the radius, is 0, the edge. The middle gives -34 - 16 = -50.
                const Vector2 out{std::abs(p.x) - half.x + radius, std::abs(p.y) - half.y + radius};
                const float distance = Vector2{std::max(out.x, 0.0f), std::max(out.y, 0.0f)}.length() +
                                       std::min(std::max(out.x, out.y), 0.0f) - radius;
                // 0 at the upper edge and 1 at the lower one, for the colour that darkens
                // downward.
                const float down = p.y / half.y / 2 + 0.5f;
                Color color =
                    mix(Style::lighter(layer.color, 0.1f), Style::darker(layer.color, 0.38f), step(0, 1, down));
                // The sheen is an ellipse around a point somewhat above the middle, and is gone at
                // 1.1.
                const float glow =
                    p.x * p.x / (half.x * half.x) + (p.y + half.y * 0.3f) * (p.y + half.y * 0.3f) / (half.y * half.y);
                color = mix(color, Style::lighter(layer.color, 0.35f), 0.35f * step(1.1f, 0, glow));
                // Within the rim's width of the edge the colour gives way to a lighter one, which
                // turns into the layer's own toward the bottom.
                color = mix(color, mix(Style::lighter(layer.color, 0.45f), layer.color, down),
                            std::clamp(distance + rim + 0.5f, 0.0f, 1.0f));
                cover(x, y, color, std::clamp(0.5f - distance, 0.0f, 1.0f));
            }
    }

    // Light that fades outwards, evenly or in rays, to be tinted and to lie behind what is new.
    void drawLight(const Layer& layer) {
        constexpr float RAYS = 11;
        // Light comes from the middle of the picture, whatever place the layer names.
        const Vector2 half = Vector2{static_cast<float>(width), static_cast<float>(height)} / 2;
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x) {
                const Vector2 p = Vector2{static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f} - half;
                // Full in the middle and gone at half the width times the scale: at 200 pixels and
                // scale 1, nothing is left from 100 on. An even glow squares this below, and so
                // fades sooner than rays do.
                const float faded = 1 - step(0, half.x * layer.scale, p.length());
                // The cosine is positive RAYS times in a full turn, and the step softens the sides
                // of each ray. A whole number is needed for them to stand evenly all round.
                const float ray = step(-0.25f, 0.25f, std::cos(std::atan2(p.x, p.y) * RAYS));
                cover(x, y, layer.color, faded * (layer.form == Form::Rays ? ray : faded));
            }
    }

    std::vector<uint8_t> bytes() const {
        std::vector<uint8_t> out;
        out.reserve(pixels.size() * 4);
        for (const Color& pixel : pixels) {
            // PNG wants colours that aren't multiplied by their alpha. Where alpha is 0 there is
            // no colour to win back, and dividing would fail.
            const float straight = pixel.a > 0 ? 1 / pixel.a : 0;
            for (const float part : {pixel.r * straight, pixel.g * straight, pixel.b * straight, pixel.a})
                out.push_back(static_cast<uint8_t>(std::clamp(part, 0.0f, 1.0f) * 255 + 0.5f));
        }
        return out;
    }

private:
    size_t index(int x, int y) const {
        return static_cast<size_t>(y) * static_cast<size_t>(width) + static_cast<size_t>(x);
    }

    // Lays a colour over what is there, on premultiplied values. The alpha of the colour itself
    // isn't used, just the one given. Half of a colour over an opaque pixel leaves it opaque: 0.5
    // + 1 * 0.5.
    void cover(int x, int y, Color color, float alpha) {
        if (alpha <= 0) return;
        Color& pixel = pixels[index(x, y)];
        const float left = 1 - alpha;
        pixel = {color.r * alpha + pixel.r * left, color.g * alpha + pixel.g * left, color.b * alpha + pixel.b * left,
                 alpha + pixel.a * left};
    }

    // Distances from the part's edge. A block that lies wholly inside or outside is asked once.
    template <class ToShape>
    std::vector<float> measure(const Part& part, const ToShape& toShape, float unit, float band) const {
        constexpr int BLOCK = 8;
        std::vector<float> far(pixels.size());
        // No pixel of a block is as far as BLOCK from its middle, and a distance changes by at
        // most one per pixel. Beyond this reach the whole block therefore lies on one side, clear
        // of shadow, line and bevel, where an exact value makes no difference. At 128 pixels and a
        // bevel of 4 it is about 8.7 + 5.1 + 8 = 21.8.
        const float reach = band + part.bevel * unit + BLOCK;
        for (int top = 0; top < height; top += BLOCK)
            for (int left = 0; left < width; left += BLOCK) {
                const float middle = part.distance(toShape(static_cast<float>(left) + BLOCK / 2.0f,
                                                           static_cast<float>(top) + BLOCK / 2.0f)) *
                                     unit;
                for (int y = top; y < std::min(top + BLOCK, height); ++y)
                    for (int x = left; x < std::min(left + BLOCK, width); ++x)
                        far[index(x, y)] =
                            std::abs(middle) > reach
                                ? middle
                                : part.distance(toShape(static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f)) *
                                      unit;
            }
        return far;
    }

    // The edge is rounded like a pebble's: its slope takes the light.
    void shade(const Part& part, Color color, const std::vector<float>& far, float unit) {
        // Points toward the light, up and to the left as y grows downward, and out of the picture.
        constexpr float LIGHT_X = -0.45f, LIGHT_Y = -0.70f, LIGHT_Z = 0.55f;
        const float bevel = std::max(part.bevel * unit, 0.5f);
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x) {
                const float distance = far[index(x, y)];
                const float inside = std::clamp(0.5f - distance, 0.0f, 1.0f);
                if (inside <= 0) continue;
                Color lit = color;
                if (part.bevel > 0) {
                    // 1 at the edge, and 0 from the bevel's depth on: 2 pixels inside a bevel of 5
                    // it is 0.6.
                    const float slope = 1 - std::clamp(-distance / bevel, 0.0f, 1.0f);
                    // At the border the pixel itself takes the place of the missing neighbour, and
                    // the division below goes by the true gap of 1 or 2.
                    const int l = std::max(0, x - 1), r = std::min(width - 1, x + 1);
                    const int u = std::max(0, y - 1), d = std::min(height - 1, y + 1);
                    // How the distance grows across and down, which points straight out of the
                    // part.
                    const Vector2 away = {(far[index(r, y)] - far[index(l, y)]) / static_cast<float>(r - l),
                                          (far[index(x, d)] - far[index(x, u)]) / static_cast<float>(d - u)};
                    const float flat = std::sqrt(1 - slope * slope * 0.98f);
                    // Taking LIGHT_Z off again makes level ground 0, so it keeps its colour. At
                    // the very edge, facing the upper left, this is about 0.81 + 0.08 - 0.55 =
                    // 0.34 and lightens; facing the lower right it is about -1.29, and the
                    // darkening stops at 0.6.
                    const float light = (away.x * LIGHT_X + away.y * LIGHT_Y) * slope + flat * LIGHT_Z - LIGHT_Z;
                    lit = light > 0 ? Style::lighter(color, std::min(0.75f, light * 1.1f))
                                    : Style::darker(color, std::min(0.6f, -light * 0.55f));
                }
                // Besides the bevel, the whole picture darkens downward. It turns at 45 percent of
                // the height, whichever part the pixel belongs to.
                const float down = static_cast<float>(y) / static_cast<float>(height) - 0.45f;
                lit = down > 0 ? Style::darker(lit, down * 0.32f) : Style::lighter(lit, -down * 0.22f);
                cover(x, y, lit, inside);
            }
    }

    int width, height;
    std::vector<Color> pixels;
};

// Empty pieces in between are kept, but none follows a separator at the end. A row whose last cell
// is empty thus has three cells, and is refused.
std::vector<std::string> split(const std::string& text, char separator) {
    std::vector<std::string> pieces;
    std::istringstream stream(text);
    for (std::string piece; std::getline(stream, piece, separator);) pieces.push_back(piece);
    return pieces;
}

// Turns the rows of a table into icons. Their layers point to the shapes kept here, so the table
// has to outlive them; drawing just reads it, which lets many threads share it.
class Table {
public:
    explicit Table(const std::string& shapesPath) : shapes(readShapes(shapesPath)) {}

    std::vector<Icon> read(const std::string& path) {
        std::vector<Icon> icons;
        std::ifstream file(path);
        std::string line;
        bool titled = false;
        for (int number = 1; std::getline(file, line); ++number) {
            if (line.empty() || line[0] == '#') continue;
            // The first line that is neither empty nor a comment holds the titles: exchange gives
            // false for it once, and true from then on.
            if (!std::exchange(titled, true)) continue;
            try {
                icons.push_back(readRow(line));
            } catch (const std::exception& error) {
                throw std::runtime_error(path + ", line " + std::to_string(number) + ": " + error.what());
            }
        }
        return icons;
    }

private:
    Icon readRow(const std::string& line) {
        const auto cells = split(line, '\t');
        if (cells.size() != 4) throw std::runtime_error("a row has four cells");
        // The cells are name, folder, size and layers; the icon wants the folder first.
        Icon icon{cells[1], cells[0], 0, 0, {}};
        const size_t by = cells[2].find('x');
        // std::stoi stops at the x: "256x128" is 256 wide and 128 high, while "64" alone is a
        // square.
        icon.width = std::stoi(cells[2]);
        icon.height = by == std::string::npos ? icon.width : std::stoi(cells[2].substr(by + 1));
        for (const std::string& text : split(cells[3], ';')) icon.layers.push_back(readLayer(text));
        return icon;
    }

    // As written: shape colour x,y scale angle. The last three may be left out from the end, so an
    // angle needs a place and a scale before it.
    Layer readLayer(const std::string& text) {
        std::istringstream words(text);
        std::string shape, color;
        words >> shape >> color;
        const auto form = FORMS.find(shape);
        if (form == FORMS.end() && !shapes.contains(shape)) {
            // A word of one or two characters that names no shape is drawn as text, and kept under
            // that word for later rows. A longer one is taken for a misspelt name.
            if (shape.size() > 2) throw std::runtime_error("there is no shape \"" + shape + "\"");
            shapes[shape] = letters.shape(shape);
        }
        Layer layer{form == FORMS.end() ? Form::Shape : form->second, &shapes[shape], colorOf(color, {}), {}};
        std::string place;
        if (words >> place) {
            layer.at.x = std::stof(place);
            // Without a comma, find gives npos, and adding 1 makes it 0: the whole word is read
            // again, so "5" means 5,5.
            layer.at.y = std::stof(place.substr(place.find(',') + 1));
        }
        float number;
        if (words >> number) layer.scale = number;
        if (words >> number) layer.angle = number;
        return layer;
    }

    // A std::map because layers keep addresses of its entries while readLayer still adds letters.
    std::map<std::string, Shape> shapes;
    Letters letters;
};

void draw(const Icon& icon, const std::filesystem::path& folder) {
    Canvas canvas(icon.width, icon.height);
    // In the order of the table, each over the ones before it. The canvas belongs to this call, so
    // icons can be drawn side by side.
    for (const Layer& layer : icon.layers)
        if (layer.form == Form::Shape)
            canvas.draw(layer);
        else
            layer.form == Form::Plate ? canvas.drawPlate(layer) : canvas.drawLight(layer);
    std::ofstream file(folder / icon.folder / (icon.name + ".png"), std::ios::binary);
    file << Runtime::toPng(icon.width, icon.height, canvas.bytes());
    // A file that couldn't be opened shows here as well as one that couldn't be written, such as
    // on a full disk.
    if (!file.flush()) throw std::runtime_error(icon.name + ".png can't be written");
}

}  // namespace

int main(int count, char** arguments) try {
    if (count != 4) throw std::runtime_error("use: icons TABLE SHAPES FOLDER");
    Table table(arguments[2]);
    // The whole table is read before anything is written, so a mistake in any row leaves the
    // folder as it was.
    const std::vector<Icon> icons = table.read(arguments[1]);
    const std::filesystem::path folder = arguments[3];
    for (const Icon& icon : icons) std::filesystem::create_directories(folder / icon.folder);

    // The workers share this counter, and each takes the next icon when it is done with one. Large
    // pictures thus don't hold up a fixed share of the others.
    std::atomic<size_t> next = 0;
    std::atomic<bool> failed = false;
    std::vector<std::jthread> workers;
    // The number of processors may be told as 0 when it isn't known; one worker is needed even
    // then.
    for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i)
        workers.emplace_back([&] {
            // Caught for each icon: the rest are still drawn, and an exception that left a thread
            // would end the program at once.
            for (size_t at; (at = next++) < icons.size();) try {
                    draw(icons[at], folder);
                } catch (const std::exception& error) {
                    std::cerr << "icons: " << error.what() << '\n';
                    failed = true;
                }
        });
    // Destroying a std::jthread waits for it, so the result is read after the last icon is done.
    workers.clear();
    return failed ? 1 : 0;
} catch (const std::exception& error) {
    std::cerr << "icons: " << error.what() << '\n';
    return 1;
}
