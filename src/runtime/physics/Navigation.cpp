/*
 * Bakes a flat navigation mesh with Recast, answers questions about it with Detour and moves
 * walkers over it. Ground holds the mesh in force; a change of obstacles just marks it stale, and
 * the next call of mesh() bakes it anew. Each baked mesh has its own number, by which walkers
 * notice that their remembered places and corridors are out of date. In a frame walkAll() lets the
 * walkers walk, then pushes them apart, then notes where they stand, and this order matters to who
 * gives way.
 */
#include "runtime/physics/Navigation.h"

#include <DetourNavMesh.h>
#include <DetourNavMeshBuilder.h>
#include <DetourNavMeshQuery.h>
#include <Recast.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <memory>

#include "runtime/base/Console.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Time.h"
#include "runtime/physics/Collider.h"
#include "runtime/physics/Floor.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/scene/World.h"

namespace Runtime {
namespace {

constexpr float CELL = 0.1f;
constexpr float CELL_HEIGHT = 0.05f;
// The heights that the mesh is built from. Outlines are laid on the floor, well between the two.
constexpr float BOTTOM = FLOOR - 1, TOP = FLOOR + 3;
constexpr float NEAR = 0.5f;     // how far from the mesh the ends of a path may lie
constexpr float ANYWHERE = 100;  // … and from how far a walker is pulled to it
// The limit for a corridor and for the corners of a path. A longer search comes back cut short, as
// a path that is not complete.
constexpr int MOST_POLYGONS = 256;

using Outline = std::vector<Vector3>;

// Corners on the ground, turned box or rounded shape alike.
Outline outline(const Prism& solid) {
    Outline corners;
    if (solid.half.x > 0 || solid.half.y > 0) {
        const Vector3 x{solid.side.x * solid.half.x, 0, solid.side.y * solid.half.x};
        const Vector3 z{-solid.side.y * solid.half.y, 0, solid.side.x * solid.half.y};
        // The order goes around the rectangle, as the triangle fan and the marking of convex areas
        // need it.
        for (const Vector3 corner : {x + z, x - z, -x - z, -x + z}) corners.push_back(solid.center + corner);
    } else {
        constexpr int SIDES = 8;
        for (int i = 0; i < SIDES; ++i) {
            const float angle = 2 * PI * static_cast<float>(i) / SIDES;
            // The corners lie on the circle, so the outline is slightly smaller than the shape.
            corners.push_back(solid.center + Vector3{std::cos(angle), 0, std::sin(angle)} * solid.radius);
        }
    }
    // Height is ignored from here on: a block that hangs high above the floor still blocks the
    // ground below it.
    for (Vector3& corner : corners) corner.y = FLOOR;
    return corners;
}

template <class T, void (*Free)(T*)>
struct Freed {
    void operator()(T* value) const { Free(value); }
};
template <class T, void (*Free)(T*)>
using Owned = std::unique_ptr<T, Freed<T, Free>>;

// The query points to the ground mesh. It is declared after it and so is destroyed before it.
struct Mesh {
    Owned<dtNavMesh, dtFreeNavMesh> ground;
    Owned<dtNavMeshQuery, dtFreeNavMeshQuery> query;
    uint32_t number = 0;
};

using Corridor = std::vector<dtPolyRef>;

struct Spot {
    // 0 is Detour's reference to no polygon.
    dtPolyRef polygon = 0;
    Vector3 point;
};

using Field = Owned<rcHeightfield, rcFreeHeightField>;
using OpenField = Owned<rcCompactHeightfield, rcFreeCompactHeightfield>;
using Polygons = Owned<rcPolyMesh, rcFreePolyMesh>;

// This and what follows is null where nobody could walk.
Field fieldOf(rcContext& quiet, const std::vector<Outline>& grounds) {
    // x and z grow from nothing to hold the grounds, while the heights are fixed. Blocks do not
    // widen the field.
    std::array<float, 3> low{INFINITY, BOTTOM, INFINITY}, high{-INFINITY, TOP, -INFINITY};
    for (const Outline& ground : grounds)
        for (const Vector3 corner : ground) {
            low = {std::min(low[0], corner.x), low[1], std::min(low[2], corner.z)};
            high = {std::max(high[0], corner.x), high[1], std::max(high[2], corner.z)};
        }
    // Rounded up, so that the edge is covered: a width of 12.34 takes 124 cells.
    const auto cells = [&](size_t axis) { return static_cast<int>(std::ceil((high[axis] - low[axis]) / CELL)); };
    Field field(rcAllocHeightfield());
    if (!rcCreateHeightfield(&quiet, *field, cells(0), cells(2), low.data(), high.data(), CELL, CELL_HEIGHT))
        return nullptr;
    // Cuts an outline into a fan of triangles from its first corner: 2 for a box, 6 for a round
    // shape. Recast reads three floats from the address of x, so x, y and z must lie side by side.
    for (const Outline& ground : grounds)
        for (size_t i = 2; i < ground.size(); ++i)
            if (!rcRasterizeTriangle(&quiet, &ground[0].x, &ground[i - 1].x, &ground[i].x, RC_WALKABLE_AREA, *field, 1))
                return nullptr;
    return field;
}

Polygons polygonsOf(const std::vector<Outline>& grounds, const std::vector<Outline>& blocks) {
    rcContext quiet(false);
    const Field field = fieldOf(quiet, grounds);
    const OpenField open(rcAllocCompactHeightfield());
    // Both limits are in cells of height: 10 * 0.05 = 0.5 of headroom and 4 * 0.05 = 0.2 of climb.
    // They must agree with walkableHeight and walkableClimb in bake().
    if (!field || !rcBuildCompactHeightfield(&quiet, 10, 4, *field, *open)) return nullptr;
    // Must come before the erosion below, which then keeps the border around blocks as well as
    // along the outer edge.
    for (const Outline& block : blocks)
        rcMarkConvexPolyArea(&quiet, &block[0].x, static_cast<int>(block.size()), BOTTOM, TOP, RC_NULL_AREA, *open);
    const int border = static_cast<int>(std::lround(Navigation::BORDER / CELL));
    const Owned<rcContourSet, rcFreeContourSet> contours(rcAllocContourSet());
    Polygons polygons(rcAllocPolyMesh());
    // Each step uses the result of the one before, and the first failure ends the chain. Regions
    // of fewer than 8 cells that stand alone are dropped, and those under 20 are merged with a
    // neighbour where possible. Nothing left to walk on also counts as failure.
    if (!rcErodeWalkableArea(&quiet, border, *open) || !rcBuildDistanceField(&quiet, *open) ||
        !rcBuildRegions(&quiet, *open, 0, 8, 20) || !rcBuildContours(&quiet, *open, 1.3f, 0, *contours) ||
        !rcBuildPolyMesh(&quiet, *contours, DT_VERTS_PER_POLYGON, *polygons) || polygons->npolys == 0)
        return nullptr;
    // Detour's filter passes a polygon only if it has one of the wanted flags; with 0 none would
    // be found.
    std::fill_n(polygons->flags, polygons->npolys, static_cast<unsigned short>(1));
    return polygons;
}

std::optional<Mesh> bake(const std::vector<Outline>& grounds, const std::vector<Outline>& blocks) {
    const Polygons polygons = polygonsOf(grounds, blocks);
    if (!polygons) return std::nullopt;
    dtNavMeshCreateParams made{};
    made.verts = polygons->verts;
    made.vertCount = polygons->nverts;
    made.polys = polygons->polys;
    made.polyAreas = polygons->areas;
    made.polyFlags = polygons->flags;
    made.polyCount = polygons->npolys;
    made.nvp = polygons->nvp;
    made.walkableHeight = 0.5f;
    made.walkableRadius = Navigation::BORDER;
    made.walkableClimb = 0.2f;
    std::copy_n(polygons->bmin, 3, made.bmin);
    std::copy_n(polygons->bmax, 3, made.bmax);
    made.cs = CELL;
    made.ch = CELL_HEIGHT;
    // The tree makes the search for polygons near a point quick.
    made.buildBvTree = true;
    unsigned char* data = nullptr;
    int size = 0;
    if (!dtCreateNavMeshData(&made, &data, &size)) return std::nullopt;

    Mesh mesh{Owned<dtNavMesh, dtFreeNavMesh>(dtAllocNavMesh()),
              Owned<dtNavMeshQuery, dtFreeNavMeshQuery>(dtAllocNavMeshQuery())};
    // With this flag the mesh takes over the data once init succeeds. When it fails they are still
    // ours to free.
    if (dtStatusFailed(mesh.ground->init(data, size, DT_TILE_FREE_DATA))) {
        dtFree(data);
        return std::nullopt;
    }
    // 2048 is the number of nodes a search may use; beyond that it gives a partial path. The plain
    // pointer stays right when the Mesh is moved, since only ownership moves and not the dtNavMesh
    // itself.
    if (dtStatusFailed(mesh.query->init(mesh.ground.get(), 2048))) return std::nullopt;
    return mesh;
}

// The mesh in force, renewed when the surface's obstacles have changed.
class Ground {
public:
    static Ground& instance() {
        static Ground ground;
        return ground;
    }

    // Bakes at once instead of at the first question, so that a complaint about missing ground
    // comes here. Each build may complain once more.
    void build(SceneObject& object) {
        surface = object;
        stale = true;
        complained = false;
        mesh();
    }
    // Obstacles and walkers stay listed; they leave by their own onDisabled().
    void clear() {
        surface = nullptr;
        current.reset();
    }
    void renew() { stale = true; }

    // Null without a surface, or when its shapes leave no ground. The pointer holds until a later
    // call bakes anew or drops the mesh, so ask again instead of keeping it.
    Mesh* mesh() {
        if (!surface)
            current.reset();
        else if (stale)
            current = make();
        // Also after a failed bake, or each question would try it again.
        stale = false;
        return current ? &*current : nullptr;
    }

    std::vector<Obstacle*> obstacles;
    std::vector<Walker*> walkers;
    // Left at its defaults, it lets through what polygonsOf() has flagged.
    dtQueryFilter everywhere;

private:
    std::optional<Mesh> make() {
        std::vector<Outline> grounds, blocks;
        // Shapes are read at the time of baking. Moving or switching one does not mark the mesh
        // stale; build() and obstacles that come or go do.
        for (const Collider* shape : surface->allBelow<Collider>()) {
            if (!shape->enabled()) continue;
            if (shape->walking == Walking::Ground)
                grounds.push_back(outline(shape->solid()));
            else if (shape->walking == Walking::Blocks || (shape->walking == Walking::Usual && !shape->trigger))
                blocks.push_back(outline(shape->solid()));
        }
        // Obstacles count wherever they are in the scene, not just below the surface.
        for (const Obstacle* obstacle : obstacles) {
            blocks.push_back(outline(boxSolid(obstacle->object(), obstacle->center, obstacle->size)));
        }
        auto made = grounds.empty() ? std::nullopt : bake(grounds, blocks);
        // Counted from 1 and not reused, so a walker's memory of an older mesh cannot match a
        // newer one.
        if (made) made->number = ++meshes;
        // The exchange is reached only after a failure, so a good bake does not use up the one
        // message.
        if (!made && !std::exchange(complained, true))
            Console::error(
                surface->name() +
                (grounds.empty() ? ": no shape below it is marked as \"ground\"" : ": its shapes leave no ground") +
                ", so nobody can walk there.");
        return made;
    }

    Ref<SceneObject> surface;
    std::optional<Mesh> current;
    bool stale = false;
    bool complained = false;
    uint32_t meshes = 0;  // so far
};

std::optional<Spot> spotNear(const Mesh& mesh, Vector3 point, float within) {
    const std::array<float, 3> reach{within, 10, within};
    Spot spot;
    // Levelled first, so that distances are measured along the ground.
    point.y = FLOOR;
    // Finding nothing in the box is a success for Detour, with polygon 0, so both have to be
    // tested.
    if (dtStatusFailed(mesh.query->findNearestPoly(&point.x, reach.data(), &Ground::instance().everywhere,
                                                   &spot.polygon, &spot.point.x)) ||
        !spot.polygon)
        return std::nullopt;
    spot.point.y = FLOOR;
    // The search box reaches farther at its corners, to about 0.71 for 0.5; this makes the limit
    // round.
    if (distance(spot.point, point) > within) return std::nullopt;
    return spot;
}

std::optional<Spot> spotOfGoal(const Mesh& mesh, Vector3 place) { return spotNear(mesh, place, NEAR); }

// Most walkers stand on the mesh, and looking near them is far quicker than looking everywhere.
std::optional<Spot> spotOfWalker(const Mesh& mesh, Vector3 place) {
    const auto close = spotNear(mesh, place, NEAR);
    return close ? close : spotNear(mesh, place, ANYWHERE);
}

template <class Footing>
std::optional<Spot> remembered(Footing& known, const Mesh& mesh, Vector3 place,
                               std::optional<Spot> (&find)(const Mesh&, Vector3)) {
    // The place must be exactly the same and the mesh too. A failure is not remembered, so it is
    // looked up again next time.
    if (known.mesh != mesh.number || known.place != place) {
        const auto found = find(mesh, place);
        if (!found) return found;
        known = {place, found->point, found->polygon, mesh.number};
    }
    return Spot{known.polygon, known.point};
}

// The polygons from one place to the other, or toward it.
Corridor search(const Mesh& mesh, const Spot& start, const Spot& end) {
    Corridor found(MOST_POLYGONS);
    int length = 0;
    // If the goal cannot be reached, Detour leads to the polygon it found nearest to it.
    mesh.query->findPath(start.polygon, end.polygon, &start.point.x, &end.point.x, &Ground::instance().everywhere,
                         found.data(), &length, MOST_POLYGONS);
    // Empty when the search failed.
    found.resize(static_cast<size_t>(length));
    return found;
}

// Toward a place, along borders where they are in the way. Without a polygon if it passed too many to tell.
Spot slide(const Mesh& mesh, const Spot& start, Vector3 target) {
    Spot end{0, start.point};
    std::array<dtPolyRef, 16> passed;
    int count = 0;
    mesh.query->moveAlongSurface(start.polygon, &start.point.x, &target.x, &Ground::instance().everywhere, &end.point.x,
                                 passed.data(), &count, static_cast<int>(passed.size()));
    end.point.y = FLOOR;
    // A full list may have been cut off, and then its last polygon need not be the one where the
    // move ended.
    const bool allPassed = count > 0 && count < static_cast<int>(passed.size());
    if (allPassed) end.polygon = passed[static_cast<size_t>(count - 1)];
    return end;
}

Navigation::Path straighten(const Mesh& mesh, const Spot& start, const Spot& end, const Corridor& corridor) {
    Navigation::Path result;
    if (corridor.empty()) return result;
    result.complete = corridor.back() == end.polygon;
    Vector3 last = end.point;
    // The corridor stops short, so the path ends at the point of its last polygon that is closest
    // to the goal.
    if (!result.complete) mesh.query->closestPointOnPoly(corridor.back(), &end.point.x, &last.x, nullptr);

    std::array<Vector3, MOST_POLYGONS> corners;
    int count = 0;
    // The corners include both ends, so a straight way has two.
    mesh.query->findStraightPath(&start.point.x, &last.x, corridor.data(), static_cast<int>(corridor.size()),
                                 &corners[0].x, nullptr, nullptr, &count, MOST_POLYGONS);
    result.corners.assign(corners.begin(), corners.begin() + count);
    for (Vector3& corner : result.corners) corner.y = FLOOR;
    return result;
}

}  // namespace

namespace Navigation {

void build(SceneObject& surface) { Ground::instance().build(surface); }
void clear() { Ground::instance().clear(); }

Path path(Vector3 from, Vector3 to) {
    const Mesh* mesh = Ground::instance().mesh();
    const auto start = mesh ? spotNear(*mesh, from, NEAR) : std::nullopt;
    const auto end = start ? spotNear(*mesh, to, NEAR) : std::nullopt;
    // Both ends must lie within NEAR of the mesh, otherwise the path is empty.
    return end ? straighten(*mesh, *start, *end, search(*mesh, *start, *end)) : Path();
}

Cast cast(Vector3 from, Vector3 to) {
    from.y = to.y = FLOOR;
    const Mesh* mesh = Ground::instance().mesh();
    const auto start = mesh ? spotNear(*mesh, from, NEAR) : std::nullopt;
    // Off the mesh there is no way to go at all, so it counts as blocked on the spot.
    if (!start) return {.blocked = true, .end = from, .normal = {}, .distance = 0};

    float part = 0;
    Vector3 normal;
    std::array<dtPolyRef, MOST_POLYGONS> passed;
    int count = 0;
    mesh->query->raycast(start->polygon, &start->point.x, &to.x, &Ground::instance().everywhere, &part, &normal.x,
                         passed.data(), &count, MOST_POLYGONS);
    // Detour reports a huge number when nothing was hit. Otherwise it is the share of the way: 0.4
    // of a ray from x = 0 to x = 10 ends at 4.
    if (part > 1) return {.blocked = false, .end = to, .normal = {}, .distance = distance(start->point, to)};
    const Vector3 end = mix(start->point, to, part);
    return {.blocked = true, .end = end, .normal = normal, .distance = distance(start->point, end)};
}

std::optional<Vector3> nearest(Vector3 point, float within) {
    const Mesh* mesh = Ground::instance().mesh();
    const auto spot = mesh ? spotNear(*mesh, point, within) : std::nullopt;
    return spot ? std::optional(spot->point) : std::nullopt;
}

}  // namespace Navigation

void Obstacle::describe(Fields& fields) {
    fields.value("center", center);
    fields.value("size", size);
}

void Obstacle::onEnabled() {
    Ground::instance().obstacles.push_back(this);
    // Several obstacles that come or go before the next question cost a single bake.
    Ground::instance().renew();
}

void Obstacle::onDisabled() {
    std::erase(Ground::instance().obstacles, this);
    Ground::instance().renew();
}

void Walker::describe(Fields& fields) {
    fields.value("speed", speed);
    fields.value("radius", radius);
    fields.value("avoidance", avoidance);
}

void Walker::onEnabled() { Ground::instance().walkers.push_back(this); }

void Walker::onDisabled() {
    std::erase(Ground::instance().walkers, this);
    // The destination is kept, so he walks on toward it when he is enabled again.
    current = {};
}

bool Walker::onMesh() const { return activeAndEnabled() && Navigation::nearest(object().position(), CELL).has_value(); }

void Walker::move(Vector3 offset) {
    constexpr Vector3 ASIDE{0.001f, 0, 0};
    const Mesh* mesh = activeAndEnabled() ? Ground::instance().mesh() : nullptr;
    const auto start = mesh ? remembered(ground, *mesh, object().position(), spotOfWalker) : std::nullopt;
    if (!start) return;
    // The offset counts from the nearest point of the mesh, which may differ from where the object
    // is.
    Vector3 target = start->point + offset;
    target.y = FLOOR;
    Spot end = slide(*mesh, *start, target);
    // A place on the seam of two polygons may count as outside both, and the way to it ends at some border.
    if (distance(end.point, start->point) > distance(target, start->point) + CLEARANCE) {
        // Ending farther away than the target itself is the sign of such a seam. A target shifted
        // by a thousandth avoids it, and the result is taken only if it comes closer.
        const Spot beside = slide(*mesh, *start, target + ASIDE);
        if (distance(beside.point, target) < distance(end.point, target)) end = beside;
    }
    object().setPosition(end.point);
    // Place and point are alike, so the next lookup is free unless something else moves the
    // object. Without a polygon the old memory stays and no longer fits the new place, which
    // forces a lookup.
    if (end.polygon) ground = {end.point, end.point, end.polygon, mesh->number};
}

void Walker::setDestination(Vector3 point) {
    if (activeAndEnabled()) destination = point;
}

void Walker::resetPath() {
    destination.reset();
    current = {};
}

Navigation::Path Walker::pathTo(Vector3 point) const { return Navigation::path(object().position(), point); }

// Whoever was put off the mesh comes back to it.
void Walker::settle() {
    // Needs a mesh, which walkAll() makes sure of before it calls this or walk().
    const Vector3 place = object().position();
    const auto spot = remembered(ground, *Ground::instance().mesh(), place, spotOfWalker);
    if (spot && distance(spot->point, place) > CLEARANCE) object().setPosition(spot->point);
}

void Walker::walk(float delta) {
    // The velocity he walks with; it stays zero on the early ways out below.
    current = {};
    if (!destination || stopped || speed <= 0) return;
    const Mesh& mesh = *Ground::instance().mesh();
    const auto start = remembered(ground, mesh, object().position(), spotOfWalker);
    const auto end = remembered(goal, mesh, *destination, spotOfGoal);
    // A goal too far from the mesh leaves him standing, but he keeps it.
    if (!start || !end) return;
    // The search is done once for each goal, unless somebody pushes him off his way.
    const auto reached = std::find(corridor.begin(), corridor.end(), start->polygon);
    // The corridor is kept while the mesh is the same, he is still inside it and it ends at the
    // goal's polygon. One that stops short of the goal fails the last test and is searched again
    // each frame.
    if (corridorMesh != mesh.number || reached == corridor.end() || corridor.back() != end->polygon) {
        corridor = search(mesh, *start, *end);
        corridorMesh = mesh.number;
    } else {
        // Drops the polygons behind him: 5, 8, 9, 12 becomes 9, 12 once he stands in 9.
        corridor.erase(corridor.begin(), reached);
    }
    const Navigation::Path way = straighten(mesh, *start, *end, corridor);
    if (way.corners.size() < 2) return;
    float left = speed * delta;
    Vector3 place = way.corners[0];
    // Spends the distance of this frame corner by corner. With 1 to go and a first leg of 0.6, he
    // turns there and goes 0.4 into the next; left drops below zero in the leg he does not finish,
    // which ends the loop.
    for (size_t i = 1; i < way.corners.size() && left > 0; ++i) {
        const Vector3 step = way.corners[i] - place;
        const float length = step.length();
        place = length <= left ? way.corners[i] : place + step * (left / length);
        left -= length;
    }
    // Measured straight from start to end, so it is slower than his speed in a frame that rounds a
    // corner. It needs the positive delta that walkAll() checks.
    current = (place - way.corners[0]) / delta;
    if (current.isZero()) current = {};
    move(place - object().position());
}

// Its share of the way back out of another one: who stands keeps his place, two that move share.
float Walker::yields(const Walker& other) const {
    // The one that moved more recently makes the whole way. If he moved in frame 100 and the other
    // stands since 40, he yields fully and the other not at all.
    if (movedAt != other.movedAt) return movedAt > other.movedAt ? 1 : 0;
    // Another one without avoidance will not step aside, so the whole overlap falls to this one.
    return other.avoidance ? 0.5f : 1;
}

// Two on one spot part to the right and to the left. Who finds a border there takes the other side.
static Vector3 asideFrom(Vector3 spot, float reach, bool right) {
    const Vector3 aside = right ? Vector3::RIGHT : -Vector3::RIGHT;
    return Navigation::cast(spot, spot + aside * reach).blocked ? -aside : aside;
}

Vector3 Walker::apart(const std::vector<Ref<Walker>>& others) const {
    constexpr float HEAD_ON = -0.98f;
    Vector3 push;
    bool older = false;  // than the other one
    for (const Ref<Walker>& other : others) {
        // The list is in the order of enabling, so those after this one are younger. Two on one
        // spot thus get opposite answers and part to different sides.
        if (other.get() == this) older = true;
        if (!other || other.get() == this) continue;
        Vector3 offset = object().position() - other->object().position();
        offset.y = 0;
        const float reach = radius + other->radius, gap = offset.length();
        if (gap >= reach) continue;
        const Vector3 aside = gap > CLEARANCE ? offset / gap : asideFrom(object().position(), reach, older);
        // With radii of 0.5 and a gap of 0.8 the overlap is 0.2, of which he takes 0.1 when both
        // move and both avoid.
        push += aside * ((reach - gap) * yields(*other));
        // One who stands at the destination itself is not to be passed.
        const bool inTheWay = destination && distance(*destination, other->object().position()) > reach;
        // That is within about 11 degrees of straight at the other. The push is a quarter turn
        // from `aside`, which is opposite for the two, so walkers who meet head-on go to different
        // sides.
        if (inTheWay && dot(current.normalized(), aside) < HEAD_ON)
            push += Vector3{aside.z, 0, -aside.x} * (reach - gap);  // without a side to pass he would stop there
    }
    return push;
}

// Neighbours may push it to and fro. Then it makes less and less of its steps, until it stands between them.
void Walker::steady() {
    constexpr float LEAST = 1.0f / 64;  // or it would be long in walking again
    // What he did in this frame, walking and pushes together.
    const Vector3 step = object().position() - began;
    const bool turnsBack = dot(step, lastStep) < 0;
    // Put somewhere else since the last frame, he starts afresh with full steps.
    const bool blinked = distance(began, stoodAt) > radius;
    // Turning back in frame after frame takes the share from 1 to 1/4, 1/16 and 1/64. Going on
    // doubles it, so full steps are back after six frames.
    share = blinked ? 1 : std::clamp(turnsBack ? share / 4 : share * 2, LEAST, 1.0f);
    // The step before it is cut, so the next comparison sees where he wanted to go.
    lastStep = step;
    // Takes back the part that is too much: at a share of 1/4 he returns by three quarters.
    if (share < 1) move(step * (share - 1));
}

void walkAll(float delta) {
    if (delta <= 0) return;
    // Copied in the order of enabling, on which apart() relies.
    const std::vector<Ref<Walker>> walkers(Ground::instance().walkers.begin(), Ground::instance().walkers.end());
    if (!Ground::instance().mesh()) {
        for (const Ref<Walker>& walker : walkers) walker->current = {};
        return;
    }
    // All walk before the first push, because yields() compares the frames in which both moved.
    for (const Ref<Walker>& walker : walkers) {
        walker->settle();
        walker->began = walker->object().position();
        walker->walk(delta);
        // Also true if something else has moved him since the last frame.
        if (!(walker->object().position() == walker->stoodAt)) walker->movedAt = Time::frameNumber();
    }
    // The pushes follow one another and see what earlier ones did: of an overlap of 0.2 the first
    // takes 0.1, and the second then half of the 0.1 that is left.
    for (const Ref<Walker>& walker : walkers) {
        if (!walker->avoidance) continue;
        if (const Vector3 push = walker->apart(walkers); !push.isZero()) walker->move(push);
        walker->steady();
    }
    // Noted after the pushes, so being pushed does not count as moving in the next frame, and who
    // stands keeps his right to stay.
    for (const Ref<Walker>& walker : walkers) walker->stoodAt = walker->object().position();
}

namespace {
// Constructing these constants registers the calls, so nothing else has to start the walkers.
const OnPhase walkers(Phase::Walkers, [] { walkAll(Time::delta()); });
const OnClear clearing([] { Navigation::clear(); });
}  // namespace

}  // namespace Runtime

template struct Runtime::Registered<Runtime::Walker>;
template struct Runtime::Registered<Runtime::Obstacle>;
