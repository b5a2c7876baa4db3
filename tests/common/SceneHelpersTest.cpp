/*
 * Exercises helpers that act on scene objects: setters for transforms and widgets, a search for
 * free floor tiles, a follower, the shift into a screen's safe area and the stitching of meshes
 * onto a skeleton. The fixture supplies an object that tests dress with the components they need,
 * and then they read the result back from the scene. Helpers that work over time show their effect
 * only after the probe has run some frames or seconds.
 */
#include "PlayTest.h"
#include "common/EngineUtils.h"
#include "common/GraphicsHelper.h"
#include "common/MeshStitcher.h"
#include "common/ObjectFollower.h"
#include "common/SafeAreaPosition.h"
#include "runtime/drawing/MeshCombiner.h"
#include "runtime/drawing/SkinnedMesh.h"
#include "runtime/physics/Collider.h"
#include "runtime/scene/Scene.h"
#include "runtime/widgets/Canvas.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/Rectangle.h"

namespace {

using namespace Quorvane::Utils;
using Runtime::SceneObject;
using Runtime::Vector2;
using Runtime::Vector3;

class SceneHelpers : public PlayTest {
protected:
    // The base class is constructed before this member, so its set-up is complete when the object
    // is created. The fixture keeps a reference, not ownership.
    SceneObject& object = Runtime::Scene::create("object");

    static Runtime::BoxCollider& box(Vector3 at, Vector3 size) {
        SceneObject& holder = Runtime::Scene::create("box");
        holder.setPosition(at);
        auto& collider = holder.add<Runtime::BoxCollider>();
        collider.size = size;
        return collider;
    }
};

TEST_F(SceneHelpers, SetSingleCoordinates) {
    GraphicsHelper::SetLocalPosition(object, {1, 2, 3});
    GraphicsHelper::SetLocalPositionY(object, 5);
    EXPECT_EQ(object.localPosition(), (Vector3{1, 5, 3}));
    GraphicsHelper::AddLocalPositionY(object, 5);
    EXPECT_EQ(object.localPosition(), (Vector3{1, 10, 3}));
    GraphicsHelper::SetLocalScale(object, {2, 3, 4});
    GraphicsHelper::AddLocalScale(object, {1, 1, 1});
    EXPECT_EQ(object.localScale(), (Vector3{2, 2, 2}));
    auto& rectangle = Runtime::rectangle(object);
    // The sides come in the order top, bottom, left, right and are stored without a change of
    // sign: offsetMax takes right and top (40, 10), offsetMin takes left and bottom (30, 20).
    GraphicsHelper::SetSideOffsets(rectangle, 10, 20, 30, 40);
    EXPECT_EQ(rectangle.offsetMax(), (Vector2{40, 10}));
    EXPECT_EQ(rectangle.offsetMin(), (Vector2{30, 20}));
}

// A null target is passed over in silence: no crash, and no entry in the console either.
TEST_F(SceneHelpers, PassOverMissingTargets) {
    GraphicsHelper::SetLocalPosition(nullptr, {});
    GraphicsHelper::SetText(nullptr, "text");
    GraphicsHelper::SetSprite(nullptr, nullptr);
    GraphicsHelper::SetEnabled(nullptr, true);
    GraphicsHelper::SetParentActive(nullptr, true);
    GraphicsHelper::SetTextPunch(nullptr, "text");
    EXPECT_TRUE(Runtime::Console::entries().empty());
}

TEST_F(SceneHelpers, FadeFromWhereTheGraphicIs) {
    auto& image = object.add<Runtime::Image>();
    image.setAlpha(0.8f);
    // The call leaves the alpha at 0.8, so the fade starts there without a jump. Once it is over
    // the graphic is disabled and gets its 0.8 back, ready to be shown again as it was.
    GraphicsHelper::TweenAlpha(image, 0, 0.2f, 1, 0, true);
    EXPECT_FLOAT_EQ(image.alpha(), 0.8f);
    probe->run(0.5f);
    EXPECT_LT(image.alpha(), 0.8f);
    probe->run(1);
    EXPECT_FALSE(image.enabled());
    EXPECT_FLOAT_EQ(image.alpha(), 0.8f);
}

TEST_F(SceneHelpers, ChangePunchedTextsAfterTheDelay) {
    auto& text = object.add<Runtime::Text>();
    text.setText("old");
    // With a delay of 0.5 s the old text must still stand after 0.4 s, and the new one after 0.7
    // s.
    GraphicsHelper::SetTextPunch(text, "new", 0.5f);
    probe->run(0.4f);
    EXPECT_EQ(text.text(), "old");
    probe->run(0.3f);
    EXPECT_EQ(text.text(), "new");
}

TEST_F(SceneHelpers, FindFreeTiles) {
    const auto& floor = box({}, {5, 1, 5});
    // A floor of 5 by 5 with tiles of 1 gives 25 centres, from 2 down to -2 on both axes.
    const auto all = EngineUtils::GetFreeTilesOnColliderSurface(floor, {}, 1);
    ASSERT_EQ(all.size(), 25u);
    EXPECT_EQ(all.front(), (Vector3{2, 0, 2}));
    EXPECT_EQ(all.back(), (Vector3{-2, 0, -2}));
    // The floor is among the obstacles but doesn't block its own tiles. The box covers just the
    // tile at (1, 1); the neighbours that it only touches stay free, hence 24.
    const std::vector<const Runtime::BoxCollider*> colliders{&floor, &box({1, 0, 1}, {1, 1, 1})};
    EXPECT_EQ(EngineUtils::GetFreeTilesOnColliderSurface(floor, colliders, 1).size(), 24u);
    EXPECT_EQ(EngineUtils::GetFreeTilesOnColliderSurface(box({}, {4, 1, 4}), {}, 1).size(), 16u);
    // Height doesn't count, so 99 is no obstacle, and the edge at 2.5 still belongs to the floor.
    EXPECT_TRUE(EngineUtils::IsPointInColliderBounds(floor, {2.5f, 99, -2.5f}));
    EXPECT_FALSE(EngineUtils::IsPointInColliderBounds(floor, {2.6f, 0, 0}));
}

TEST_F(SceneHelpers, FollowUntilTheTargetIsGone) {
    SceneObject& target = Runtime::Scene::create("target");
    auto& follower = object.add<Korvath::Common::ObjectFollower>();
    follower.SetTarget(target);
    target.setPosition({1, 2, 3});
    probe->step();
    EXPECT_EQ(object.position(), (Vector3{1, 2, 3}));
    // Losing its target must neither move nor deactivate the follower; it stays where it last was.
    target.destroy();
    probe->step();
    EXPECT_EQ(object.position(), (Vector3{1, 2, 3}));
    EXPECT_TRUE(object.active());
}

TEST_F(SceneHelpers, MoveOutOfTheNotch) {
    // The safe part runs from 100 to 1820, which leaves 100 at either end. A widget within such a
    // margin moves by the whole margin: 50 from the top gives -100, not -50. One in the middle
    // stays.
    const Runtime::Box2 safe{0, 100, 1080, 1720};  // of 1080 × 1920
    for (const auto& [fromTop, moved] : {std::pair{50.0f, -100.0f}, {1000.0f, 0.0f}, {1900.0f, 100.0f}}) {
        SceneObject& widget = Runtime::Scene::create("widget");
        Runtime::rectangle(widget).setAnchoredPosition({0, (1920 - fromTop) / 2});
        const float base = widget.position().y;
        widget.add<SafeAreaPosition>().ApplySafeArea(safe);
        EXPECT_FLOAT_EQ(widget.position().y - base, moved) << fromTop;
    }
}

TEST_F(SceneHelpers, DressASkeleton) {
    MeshStitcher::MeshStitcherData bones;
    bones.root = object;
    for (const char* name : {"Spine", "RightHand"}) {
        SceneObject& bone = Runtime::Scene::create(name);
        bone.setParent(&object);
        bones[name] = bone;
    }
    // The missing mesh costs one line in the log and no more; the others are still composed.
    const auto parts =
        MeshStitcher::ComposeMeshes(bones, {"Stitch/Armour", "Stitch/Nothing"}, "Stitch/{0}/Sword", "", false);
    // An assertion that ends the test, since the lines below index into the parts.
    ASSERT_EQ(parts.size(), 3u);
    EXPECT_EQ(lines("doesn't exist!"), 1);
    EXPECT_EQ(parts[0]->name(), "Chest_skinned");
    EXPECT_EQ(parts[0]->parent(), &object);
    const auto& mesh = *parts[0]->get<Runtime::SkinnedMesh>();
    EXPECT_EQ(mesh.materials(), (std::vector<std::string>{"red", "gold"}));
    ASSERT_EQ(mesh.bones.size(), 2u);
    EXPECT_EQ(mesh.bones[0], bones["Spine"]);
    // A bone that the skeleton lacks leaves an empty place in the list, so the remaining bones
    // keep their positions.
    EXPECT_FALSE(mesh.bones[1]);
    EXPECT_EQ(parts[2]->parent(), bones["RightHand"].get());
    EXPECT_THROW(MeshStitcher::ComposeMeshes(bones, {}, "Stitch/{0}/Sword", "Tail", false), Runtime::KeyNotFoundError);

    bones.partsBaker = object.add<Runtime::MeshCombiner>();
    // Nothing has been baked yet, hence the complaint. This has to come before the rebake, which
    // produces a result and disables the source meshes.
    MeshStitcher::UpdateBounds(*bones.partsBaker);
    EXPECT_EQ(lines("no skinned mesh component found"), 1);
    MeshStitcher::Rebake(*bones.partsBaker, parts);
    EXPECT_FALSE(mesh.enabled());
    ASSERT_TRUE(bones.partsBaker->result());
}

}  // namespace
