/*
 * Checks the built-in solids by their geometry and by what SceneList::gather makes of them. The
 * first test walks the raw triangles; the others need a running Probe before they create objects,
 * and then read the gathered list.
 */
#include "runtime/drawing/Solids.h"

#include <gtest/gtest.h>

#include "runtime/drawing/MeshCombiner.h"
#include "runtime/drawing/Renderer.h"
#include "runtime/drawing/SceneList.h"
#include "runtime/scene/Scene.h"
#include "runtime/system/Probe.h"

namespace Runtime {
namespace {

// The faces of a closed body, each as a vector as long as its area is large, add up to nothing.
TEST(Solids, AreClosedWhereverTheyAreSeenFrom) {
    for (const auto detail : {Solid::Detail::Rough, Solid::Detail::Plain, Solid::Detail::Fine, Solid::Detail::Close})
        for (const char* name : {"box", "cylinder", "cone", "cup", "gem", "spike", "wedge", "pebble"}) {
            const Solid& solid = Solid::all(detail)[static_cast<size_t>(Solid::indexOf(name))];
            // Rounded solids are measured swollen by 0.1 along their normals. Vertices that share
            // a place but not a normal part there, so faces that fail to bridge them would leave a
            // gap.
            const auto corner = [&](size_t i) {
                const Solid::Vertex& vertex = solid.vertices[solid.indices[i]];
                return solid.rounding == Solid::Rounding::None ? vertex.at : vertex.at + vertex.normal * 0.1f;
            };
            Vector3 sum;
            // Each cross product points along the face by its winding and is twice its area long,
            // so a missing or reversed triangle leaves a remainder.
            for (size_t i = 0; i < solid.indices.size(); i += 3)
                sum += cross(corner(i + 1) - corner(i), corner(i + 2) - corner(i));
            EXPECT_LT(sum.length(), 0.01f) << name;
        }
}

TEST(Solids, ThatAreMirroredDoNotShowTheirInside) {
    Options options;
    options.scene = "";
    Probe probe(options);
    SceneObject& saw = Scene::create("Saw");
    saw.add<MeshRenderer>().setMesh("Hazards/Saw");
    // A negative scale on one axis reverses the winding of the triangles.
    saw.setLocalScale({-1, 1, 1});
    SceneList list;
    list.gather();
    ASSERT_FALSE(list.solids.empty());
    for (const auto& solid : list.solids) {
        const auto& rows = solid.instance.rows;
        // The rows hold four numbers each, so every fourth one makes a column, which is where an
        // axis ends up. The triple product is the determinant, and it is negative for a mirrored
        // instance.
        const Vector3 x{rows[0], rows[4], rows[8]}, y{rows[1], rows[5], rows[9]}, z{rows[2], rows[6], rows[10]};
        EXPECT_GT(dot(cross(x, y), z), 0);
    }
}

TEST(Solids, KeepWithoutOutlineWhatIsFlatAlsoWhenCombined) {
    Options options;
    options.scene = "";
    Probe probe(options);
    SceneObject &slab = Scene::create("Slab"), &block = Scene::create("Block");
    slab.add<MeshRenderer>().outlined = false;
    block.add<MeshRenderer>();
    auto& baker = Scene::create("Baker").add<MeshCombiner>();
    baker.add({&slab, &block});
    baker.apply();
    SceneList list;
    list.gather();
    // Combining must keep the two apart, since a single solid could carry just one outline
    // setting.
    ASSERT_EQ(list.solids.size(), 2u);
    EXPECT_FALSE(list.solids[0].outlined);
    EXPECT_TRUE(list.solids[1].outlined);
}

}  // namespace
}  // namespace Runtime
