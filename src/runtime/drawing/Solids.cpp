/*
 * Builds the vertices and indices of a fixed set of simple solids in four levels of detail and
 * hands them out by index. A table pairs each name with a maker, which writes vertices through
 * `add` and joins them in `triangle`, often by way of helpers for strips, flat faces and turned
 * figures. `triangle` takes the winding from the normals, so a maker must get its normals right
 * but need not care which way round it lists corners. The first call of `Solid::all` makes every
 * level; later calls only read them. The order of the table ties `indexOf` to the lists.
 */
#include "runtime/drawing/Solids.h"

#include <array>
#include <cmath>
#include <functional>

namespace Runtime {
namespace {

using Vertex = Solid::Vertex;
using Detail = Solid::Detail;

// Takes one value per level. The order of the parameters has to match that of `Detail`, whose
// number is the index here.
int pick(Detail detail, int rough, int plain, int fine, int close) {
    const int forms[] = {rough, plain, fine, close};
    return forms[static_cast<size_t>(detail)];
}

// A ball is made of rings around its pole, with a flat face on the first.
struct BallRing {
    // From 0 at the top, +y, to 90 at the equator.
    float fromPole;  // degrees
    int corners;
};
// The angles rise within a form and end at 90, so the last ring is the rim of the half ball.
// `ball` relies on this, and `disc` takes its number of corners from that ring.
const std::vector<BallRing>& ballRings(Detail detail) {
    static const std::vector<BallRing> FORMS[] = {
        {{38, 3}, {90, 8}},
        {{40, 5}, {90, 14}},
        {{28, 6}, {58, 14}, {90, 26}},
        {{10, 6}, {28, 18}, {47, 30}, {67, 42}, {90, 64}},
    };
    return FORMS[static_cast<size_t>(detail)];
}

// Sets `grows` to twice the place, which is growth from the middle: a point 0.5 away moves by 1.
// `makeAll` replaces it for solids that grow along their normals. The index has 16 bits, so a
// solid can have at most 65536 vertices.
uint16_t add(Solid& solid, Vector3 at, Vector3 normal) {
    solid.vertices.push_back({at, normal.normalized(), at * 2});
    return static_cast<uint16_t>(solid.vertices.size() - 1);
}

// Turned so that it is seen from where its normals point.
void triangle(Solid& solid, uint16_t a, uint16_t b, uint16_t c) {
    const auto& v = solid.vertices;
    // The sum of the three normals stands for the outside, so it must not come out as zero or
    // square to the triangle.
    const Vector3 outward = v[a].normal + v[b].normal + v[c].normal;
    const auto place = [&](uint16_t i) {
        // With rounding, several corners share one place and differ only in their normals. A bevel
        // would have no area there and its direction could not be told, so each corner is first
        // moved a little along its normal.
        return solid.rounding == Solid::Rounding::None ? v[i].at : v[i].at + v[i].normal * 0.1f;
    };
    if (dot(cross(place(b) - place(a), place(c) - place(a)), outward) < 0) std::swap(b, c);
    solid.indices.insert(solid.indices.end(), {a, b, c});
}
void quad(Solid& solid, uint16_t a, uint16_t b, uint16_t c, uint16_t d) {
    triangle(solid, a, b, c);
    triangle(solid, a, c, d);
}

// A flat one, of few large triangles: slivers take longer to draw.
void polygon(Solid& solid, std::vector<uint16_t> corners) {
    // Each pass cuts off every second corner and keeps the rest. Eight corners give the triangles
    // 012, 234, 456 and 670, then 024 and 460 from the four that remain. The corners must follow
    // the outline of a convex face; fewer than three give nothing.
    while (corners.size() > 2) {
        std::vector<uint16_t> inner;
        for (size_t i = 0; i < corners.size(); i += 2) {
            inner.push_back(corners[i]);
            if (i + 1 < corners.size()) triangle(solid, corners[i], corners[i + 1], corners[(i + 2) % corners.size()]);
        }
        corners = inner;
    }
}

// Flat faces with vertices of their own.
void face(Solid& solid, std::initializer_list<Vector3> corners, Vector3 middle = {}) {
    // The normal comes from the first three corners, so they must not lie in one line. It is
    // turned away from `middle`, which therefore has to be on the inner side of the face and not
    // in its plane.
    const Vector3* c = corners.begin();
    Vector3 normal = cross(c[1] - c[0], c[2] - c[0]);
    if (dot(normal, c[0] - middle) < 0) normal = -normal;
    std::vector<uint16_t> made;
    for (const Vector3 corner : corners) made.push_back(add(solid, corner, normal));
    polygon(solid, made);
}

// A figure turned about the y axis: each ring is a height and a radius with its normal's slope.
struct Ring {
    float y, radius;
    // Its y part at unit length: −1 faces down, 0 sideways, 1 up.
    float up;             // of the normal
    bool crease = false;  // a sharp edge: the next ring starts here anew
    bool closed = false;  // with a flat face
};
// Joins each ring to the one before it, unless that one was a crease or closed. A sharp edge
// therefore takes two rings at the same height and radius, each with its own normals.
void lathe(Solid& solid, int sides, const std::vector<Ring>& rings) {
    std::vector<uint16_t> last;
    for (const Ring& ring : rings) {
        std::vector<uint16_t> made;
        for (int i = 0; i < sides; ++i) {
            const float turn = 2 * PI * static_cast<float>(i) / static_cast<float>(sides);
            // What `up` leaves of a unit normal for the sideways part. The lower bound keeps
            // rounding errors from giving the root of a negative number.
            const float flat = std::sqrt(std::max(0.0f, 1 - ring.up * ring.up));
            const Vector3 out{std::cos(turn), 0, std::sin(turn)};
            made.push_back(add(solid, out * ring.radius + Vector3::UP * ring.y, out * flat + Vector3::UP * ring.up));
        }
        for (size_t i = 0; i < last.size(); ++i) {
            const size_t next = (i + 1) % last.size();
            // In a ring of radius 0 all corners fall on one point, as at the tip of a cone.
            // Triangles with an edge between two such corners would have no area and are left out.
            if (solid.vertices[last[i]].at != solid.vertices[last[next]].at)
                triangle(solid, last[i], last[next], made[i]);
            if (solid.vertices[made[i]].at != solid.vertices[made[next]].at)
                triangle(solid, made[next], made[i], last[next]);
        }
        if (ring.closed) polygon(solid, made);
        last = ring.crease || ring.closed ? std::vector<uint16_t>{} : made;
    }
}

void box(Solid& solid, Detail) {
    // Must be set before the first triangle, since `triangle` reads it to find the outside of the
    // bevels.
    solid.rounding = Solid::Rounding::Edges;
    // Bits 0, 1 and 2 of a corner's number say whether it is on the positive side of x, y and z.
    uint16_t at[8][3];  // each corner, once for each of its faces
    for (int corner = 0; corner < 8; ++corner)
        for (int axis = 0; axis < 3; ++axis) {
            const Vector3 sign{corner & 1 ? 1.0f : -1.0f, corner & 2 ? 1.0f : -1.0f, corner & 4 ? 1.0f : -1.0f};
            Vector3 normal;
            normal[axis] = sign[axis];
            at[corner][axis] = add(solid, sign * 0.5f, normal);
        }
    for (int axis = 0; axis < 3; ++axis) {
        // For axis 0 these are 2, 4 and 1: the face at −x has the corners 0, 2, 6, 4 and the one
        // at +x has 1, 3, 7, 5.
        const int a = 1 << (axis + 1) % 3, b = 1 << (axis + 2) % 3, side = 1 << axis;
        for (const int start : {0, side})
            quad(solid, at[start][axis], at[start | a][axis], at[start | a | b][axis], at[start | b][axis]);
        // The bevels along this axis, between the two faces beside it.
        const int u = (axis + 1) % 3, v = (axis + 2) % 3;
        // The four edges along this axis start at the corners without its bit. Each quad joins the
        // vertices of one face to those of the other at the same two corners, so it has width only
        // once these are moved along their normals.
        for (const int start : {0, a, b, a | b})
            quad(solid, at[start][u], at[start | side][u], at[start | side][v], at[start][v]);
    }
    // The three vertices of a corner leave a small triangle between the bevels.
    for (const auto& corner : at) triangle(solid, corner[0], corner[1], corner[2]);
}

// The strip between two closed rings with different numbers of corners.
void zip(Solid& solid, const std::vector<uint16_t>& inner, const std::vector<uint16_t>& outer) {
    const size_t a = inner.size(), b = outer.size();
    for (size_t i = 0, k = 0; i < a || k < b;) {
        // Takes the ring whose next edge has its middle earlier in the turn, (2k+1)/2b against
        // (2i+1)/2a, multiplied out to stay in whole numbers. With 3 and 8 corners the first step
        // goes along the outer ring (3 ≤ 8), the second along the inner (9 > 8). When one ring is
        // done, the other supplies the rest.
        const bool alongOuter = k < b && (i == a || (2 * k + 1) * a <= (2 * i + 1) * b);
        triangle(solid, inner[i % a], outer[k % b], alongOuter ? outer[(k + 1) % b] : inner[(i + 1) % a]);
        ++(alongOuter ? k : i);
    }
}

// Half of it, see `faces`.
void ball(Solid& solid, Detail detail) {
    solid.faces = true;
    const std::vector<BallRing>& rings = ballRings(detail);
    // Flat triangles lie within the ball. With their corners a little further out they are right on the whole.
    const float out = 0.5f / std::cos(rings[0].fromPole / 2 * RADIANS);
    std::vector<uint16_t> last;
    for (const BallRing& ring : rings) {
        std::vector<uint16_t> made;
        const float down = ring.fromPole * RADIANS;
        for (int i = 0; i < ring.corners; ++i) {
            const float turn = 2 * PI * static_cast<float>(i) / static_cast<float>(ring.corners);
            const Vector3 normal{std::cos(turn) * std::sin(down), std::cos(down), std::sin(turn) * std::sin(down)};
            // The rim stays at exactly 0.5, so the outline does not grow with the correction. In
            // the rough form, the ring at 38 degrees lies at 0.5 / cos 19° ≈ 0.529.
            made.push_back(add(solid, normal * (ring.fromPole < 90 ? out : 0.5f), normal));
        }
        last.empty() ? polygon(solid, made) : zip(solid, last, made);
        last = made;
    }
}

// Round and flat, with the rim of a ball.
void disc(Solid& solid, Detail detail) {
    // The same number of corners at the same angles as the ball's last ring, so both outlines
    // match at each level.
    const int corners = ballRings(detail).back().corners;
    std::vector<uint16_t> rim;
    for (int i = 0; i < corners; ++i) {
        const float turn = 2 * PI * static_cast<float>(i) / static_cast<float>(corners);
        rim.push_back(add(solid, {std::cos(turn) / 2, 0, std::sin(turn) / 2}, Vector3::UP));
    }
    polygon(solid, rim);
}

// All vertices lie on the two end points of the axis, and only the normals tell them apart. The
// shape appears when they are moved outward by a radius.
void capsule(Solid& solid, Detail detail) {
    solid.rounding = Solid::Rounding::Ends;
    // `steps` must be at least 2. With 1, the test against the lower pole below would also hit the
    // straight side and leave out half of it.
    const int sides = pick(detail, 6, 10, 16, 32), steps = pick(detail, 2, 2, 4, 8);
    std::vector<uint16_t> last;
    for (int step = -steps; step <= steps; ++step)
        for (const float end : step == 0 ? std::vector{-0.5f, 0.5f} : std::vector{step < 0 ? -0.5f : 0.5f}) {
            const float up = PI / 2 * static_cast<float>(step) / static_cast<float>(steps);
            std::vector<uint16_t> made;
            // One more than there are sides: the last vertex repeats the first, so the strips need
            // no wrap-around.
            for (int i = 0; i <= sides; ++i) {
                const float turn = 2 * PI * static_cast<float>(i) / static_cast<float>(sides);
                made.push_back(add(solid, {0, end, 0},
                                   {std::cos(turn) * std::cos(up), std::sin(up), std::sin(turn) * std::cos(up)}));
            }
            for (size_t i = 0; !last.empty() && i < static_cast<size_t>(sides); ++i) {
                // At the poles a ring shrinks to a point. The first test drops the empty triangles
                // next to the lower pole, the second those at the upper one.
                if (step > 1 - steps) triangle(solid, last[i], last[i + 1], made[i]);
                if (step < steps) triangle(solid, made[i + 1], made[i], last[i + 1]);
            }
            last = made;
        }
}

void ring(Solid& solid, Detail detail) {
    // The grid has one extra row and column that repeat the first, so the close form has 49 × 11 =
    // 539 vertices.
    const int around = pick(detail, 10, 14, 26, 48), across = pick(detail, 3, 4, 6, 10);
    constexpr float THICK = 0.1f;
    for (int i = 0; i <= around; ++i)
        for (int k = 0; k <= across; ++k) {
            const float turn = 2 * PI * static_cast<float>(i) / static_cast<float>(around);
            const float roll = 2 * PI * (static_cast<float>(k) + 0.5f) / static_cast<float>(across);
            const Vector3 out{std::cos(turn), 0, std::sin(turn)};
            const Vector3 normal = out * std::cos(roll) + Vector3::UP * std::sin(roll);
            // The middle of the tube runs at radius 0.4, which keeps the whole ring within 0.5.
            add(solid, out * (0.5f - THICK) + normal * THICK, normal);
        }
    // Counts from 0, so the solid must have no vertices before this grid.
    const auto at = [&](int a, int b) { return static_cast<uint16_t>(a * (across + 1) + b); };
    for (int i = 0; i < around; ++i)
        for (int k = 0; k < across; ++k) quad(solid, at(i, k), at(i + 1, k), at(i + 1, k + 1), at(i, k + 1));
}

// A cut stone: a crown above the waist and a long point below.
void gem(Solid& solid, Detail) {
    constexpr int SIDES = 6;
    const auto point = [](int i, float radius, float y, float shift = 0) {
        const float turn = 2 * PI * (static_cast<float>(i) + shift) / SIDES;
        return Vector3{std::cos(turn) * radius, y, std::sin(turn) * radius};
    };
    // Per side one facet of the point, two of the crown and one slice of the flat top. The upper
    // outline is turned by half a side against the waist, so the crown's triangles alternate
    // between standing on the waist and hanging from the top.
    for (int i = 0; i < SIDES; ++i) {
        face(solid, {{0, -0.5f, 0}, point(i, 0.5f, 0.15f), point(i + 1, 0.5f, 0.15f)});
        face(solid, {point(i, 0.5f, 0.15f), point(i + 1, 0.5f, 0.15f), point(i, 0.3f, 0.5f, 0.5f)});
        face(solid, {point(i, 0.3f, 0.5f, 0.5f), point(i + 1, 0.3f, 0.5f, 0.5f), point(i + 1, 0.5f, 0.15f)});
        face(solid, {{0, 0.5f, 0}, point(i, 0.3f, 0.5f, 0.5f), point(i + 1, 0.3f, 0.5f, 0.5f)});
    }
}

// A blade or thorn: four flat sides to a point.
void spike(Solid& solid, Detail) {
    const Vector3 foot[] = {{-0.5f, -0.5f, 0}, {0, -0.5f, -0.5f}, {0.5f, -0.5f, 0}, {0, -0.5f, 0.5f}};
    for (size_t i = 0; i < 4; ++i) face(solid, {foot[i], foot[(i + 1) % 4], {0, 0.5f, 0}});
    face(solid, {foot[0], foot[1], foot[2], foot[3]});
}

// A roof: the ridge runs along x.
void wedge(Solid& solid, Detail) {
    const Vector3 a{-0.5f, -0.5f, -0.5f}, b{0.5f, -0.5f, -0.5f}, c{0.5f, -0.5f, 0.5f}, d{-0.5f, -0.5f, 0.5f};
    const Vector3 left{-0.5f, 0.5f, 0}, right{0.5f, 0.5f, 0};
    face(solid, {a, b, right, left});
    face(solid, {c, d, left, right});
    face(solid, {a, d, left});
    face(solid, {b, c, right});
    face(solid, {a, b, c, d});
}

// Of nearly even triangles.
void wholeBall(Solid& solid, int divisions) {
    constexpr float A = 0.5257311f, B = 0.8506508f;
    constexpr std::array<Vector3, 12> POINTS{{{-A, B, 0},
                                              {A, B, 0},
                                              {-A, -B, 0},
                                              {A, -B, 0},
                                              {0, -A, B},
                                              {0, A, B},
                                              {0, -A, -B},
                                              {0, A, -B},
                                              {B, 0, -A},
                                              {B, 0, A},
                                              {-B, 0, -A},
                                              {-B, 0, A}}};
    constexpr int FACES[20][3] = {{0, 11, 5},  {0, 5, 1},  {0, 1, 7},  {0, 7, 10}, {0, 10, 11}, {1, 5, 9}, {5, 11, 4},
                                  {11, 10, 2}, {10, 7, 6}, {7, 1, 8},  {3, 9, 4},  {3, 4, 2},   {3, 2, 6}, {3, 6, 8},
                                  {3, 8, 9},   {4, 9, 5},  {2, 4, 11}, {6, 2, 10}, {8, 6, 7},   {9, 8, 1}};
    const auto point = [&](Vector3 direction) {
        const Vector3 normal = direction.normalized();
        // Finds a corner that a neighbouring triangle has already made, so that they share it. The
        // limit must stay well below the distance between corners, which about halves with each
        // division.
        for (size_t i = 0; i < solid.vertices.size(); ++i)
            if (distance(solid.vertices[i].normal, normal) < 0.01f) return static_cast<uint16_t>(i);
        return add(solid, normal * 0.5f, normal);
    };
    const std::function<void(Vector3, Vector3, Vector3, int)> divide = [&](Vector3 a, Vector3 b, Vector3 c, int times) {
        if (times == 0) return triangle(solid, point(a), point(b), point(c));
        // Pushed out to the sphere; plain middles would leave the big faces flat.
        const Vector3 ab = (a + b).normalized(), bc = (b + c).normalized(), ca = (c + a).normalized();
        divide(a, ab, ca, times - 1);
        divide(b, bc, ab, times - 1);
        divide(c, ca, bc, times - 1);
        divide(ab, bc, ca, times - 1);
    };
    for (const auto& face : FACES)
        divide(POINTS[static_cast<size_t>(face[0])], POINTS[static_cast<size_t>(face[1])],
               POINTS[static_cast<size_t>(face[2])], divisions);
}

// A stone: a ball with flat sides, a little out of shape.
void pebble(Solid& solid, Detail detail) {
    Solid round;
    wholeBall(round, detail == Detail::Rough ? 0 : 1);
    const auto bent = [](Vector3 p) {
        // The factor depends on the place alone, so triangles that share a corner still meet there
        // after bending. It lies between 0.77 and 1.23, which puts the surface between about 0.33
        // and 0.53 from the middle.
        const float push = 1 + 0.13f * std::sin(p.x * 9 + 1) * std::cos(p.y * 7 + 2) + 0.1f * std::sin(p.z * 11 + 0.5f);
        return p * (push * 0.86f);
    };
    for (size_t i = 0; i < round.indices.size(); i += 3)
        face(solid, {bent(round.vertices[round.indices[i]].at), bent(round.vertices[round.indices[i + 1]].at),
                     bent(round.vertices[round.indices[i + 2]].at)});
}

// Lies at height 0 and faces up only. Growth from the middle widens it but keeps it flat.
void plane(Solid& solid, Detail) {
    constexpr std::array<Vector3, 4> CORNERS{{{-0.5f, 0, -0.5f}, {0.5f, 0, -0.5f}, {0.5f, 0, 0.5f}, {-0.5f, 0, 0.5f}}};
    for (const Vector3 corner : CORNERS) add(solid, corner, Vector3::UP);
    quad(solid, 0, 1, 2, 3);
}

void cylinder(Solid& solid, Detail detail) {
    const int sides = pick(detail, 8, 14, 24, 48);
    // The lower two levels have a hard rim; the others get a bevel of 0.03 at both ends. The
    // comparison relies on the order of `Detail`.
    if (detail <= Detail::Plain)
        return lathe(
            solid, sides,
            {{-0.5f, 0.5f, -1, false, true}, {-0.5f, 0.5f, 0}, {0.5f, 0.5f, 0.1f, true}, {0.5f, 0.5f, 1, false, true}});
    lathe(solid, sides,
          {{-0.5f, 0.47f, -1, false, true},
           {-0.5f, 0.47f, -0.7f},
           {-0.47f, 0.5f, 0},
           {0.47f, 0.5f, 0},
           {0.5f, 0.47f, 0.8f, true},
           {0.5f, 0.47f, 1, false, true}});
}
// The slope of the side is 0.5 / √(1² + 0.5²) ≈ 0.45. Each corner at the tip keeps its own
// sideways normal, so the shading runs up to the point.
void cone(Solid& solid, Detail detail) {
    lathe(solid, pick(detail, 8, 16, 24, 48), {{-0.5f, 0.5f, -1, false, true}, {-0.5f, 0.5f, 0.4f}, {0.5f, 0, 0.45f}});
}
// The radius follows 0.5 · √(1 − h²), with h the height above the foot: at y = 0.3, h is 0.8 and
// the radius 0.3. No ring is closed, so it is open below.
void dome(Solid& solid, Detail detail) {
    if (detail >= Detail::Fine)
        lathe(solid, detail == Detail::Fine ? 24 : 48,
              {{-0.5f, 0.5f, 0},
               {-0.2f, 0.477f, 0.2f},
               {0.05f, 0.417f, 0.48f},
               {0.3f, 0.3f, 0.75f},
               {0.44f, 0.171f, 0.92f},
               {0.5f, 0, 1}});
    else
        lathe(solid, detail == Detail::Rough ? 7 : 14,
              {{-0.5f, 0.5f, 0}, {0.05f, 0.417f, 0.48f}, {0.39f, 0.229f, 0.87f}, {0.5f, 0, 1}});
}
// Widens from 0.34 at the foot to 0.5 at the top, where a flat face closes it: it is not hollow.
void cup(Solid& solid, Detail detail) {
    lathe(
        solid, pick(detail, 8, 14, 24, 48),
        {{-0.5f, 0.34f, -1, false, true}, {-0.5f, 0.34f, -0.7f}, {0.5f, 0.5f, 0, true}, {0.5f, 0.5f, 1, false, true}});
}

// Along normals suits rounded solids and those whose gaps are bridged by bevels. Flat faces with
// vertices of their own would come apart that way, while growth from the middle moves vertices at
// the same place alike. A ring needs its normals: from the middle, its hole would widen instead of
// narrowing.
enum class Growth { AlongNormals, FromTheMiddle };

struct Recipe {
    std::string_view name;
    void (*make)(Solid&, Detail);
    Growth growth = Growth::FromTheMiddle;
};
// The position in this table is the index of a solid at every level. Moving an entry changes the
// result of `indexOf` and the lists of `all` together, but not an index kept elsewhere.
constexpr std::array RECIPES{
    Recipe{"box", box, Growth::AlongNormals},
    Recipe{"ball", ball, Growth::AlongNormals},
    Recipe{"capsule", capsule, Growth::AlongNormals},
    Recipe{"cylinder", cylinder},
    Recipe{"cone", cone},
    Recipe{"dome", dome},
    Recipe{"cup", cup},
    Recipe{"ring", ring, Growth::AlongNormals},
    Recipe{"gem", gem},
    Recipe{"spike", spike},
    Recipe{"wedge", wedge},
    Recipe{"pebble", pebble},
    Recipe{"plane", plane},
    Recipe{"disc", disc},
};

std::vector<Solid> makeAll(Detail detail) {
    std::vector<Solid> made;
    for (const Recipe& recipe : RECIPES) {
        made.push_back({.name = recipe.name, .vertices = {}, .indices = {}});
        // The maker sets `rounding` and `faces` itself where it needs them; otherwise the defaults
        // stay.
        recipe.make(made.back(), detail);
        if (recipe.growth == Growth::AlongNormals)
            for (Vertex& vertex : made.back().vertices) vertex.grows = vertex.normal;
    }
    return made;
}

}  // namespace

// All four levels are made together on the first call, whichever is asked for. The reference stays
// valid until the program ends.
const std::vector<Solid>& Solid::all(Detail detail) {
    static const std::vector<Solid> forms[] = {makeAll(Detail::Rough), makeAll(Detail::Plain), makeAll(Detail::Fine),
                                               makeAll(Detail::Close)};
    return forms[static_cast<size_t>(detail)];
}

// The name must match exactly. Test for −1 before using the result as an index into `all`.
int Solid::indexOf(std::string_view name) {
    for (size_t i = 0; i < RECIPES.size(); ++i)
        if (RECIPES[i].name == name) return static_cast<int>(i);
    return -1;
}

}  // namespace Runtime
