/*
 * Places a bouncing arrow, if wanted with a ring, at a target in the scene. Show stores the target
 * and its offsets and starts an endless chain of moves; onLateFrame then follows the target until
 * Hide ends the chain. The flag stopped joins the two: Show works only while it is true, so
 * pointing at something else takes a Hide first.
 */
#include "windows/ArrowPointer.h"

#include "common/ObjectPool.h"
#include "runtime/base/Factory.h"
#include "runtime/motion/Tween.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/Rectangle.h"

namespace Korvath::GUI::Common {

namespace {

constexpr int Y = 1;
constexpr float RING_ROOM = 28;
constexpr float HIGH = 17, RISE = 0.25f, FALL = 0.74f;

}  // namespace

void ArrowPointer::describe(Runtime::Fields& fields) {
    fields.ref("container", container);
    fields.ref("arrow", arrow);
    fields.optional("ring", ring);
}

void ArrowPointer::Show(Runtime::SceneObject& pointedAt, Direction direction, float x, float y, float scale,
                        bool showRing) {
    if (!stopped) return;
    stopped = false;
    target = pointedAt;
    offsetX = x;
    offsetY = y;
    // Hide stops the arrow wherever its bounce has got to, so each showing starts from the origin
    // again.
    arrow->object().setLocalPosition({});
    container->setLocalAngles({0, 0, static_cast<float>(direction)});
    container->setLocalScale(Runtime::Vector3::ONE * scale);
    object().setActive(true);
    Bounce(HIGH, RISE);
    if (!ring) return;
    ring->setActive(showRing);
}

// Beside what it stands for, never across its words, also while its window still grows.
void ArrowPointer::SurroundTarget() {
    const Runtime::Rectangle* shape = Runtime::findRectangle(*target);
    if (!shape) return;
    // Converts the target's size to the ring's units: with world scales of 2 and 0.5 the factor is
    // 4, and a width of 50 becomes 200 plus 28 of room.
    const float scale = target->worldScale().x / ring->worldScale().x;
    Runtime::rectangle(*ring).setSize(shape->size() * scale + Runtime::Vector2{1, 1} * RING_ROOM);
}

// Each finished move starts the opposite one: 17 in 0.25 seconds, -17 in 0.74 seconds, and so on.
void ArrowPointer::Bounce(float height, float seconds) {
    if (stopped) return;
    Runtime::moveLocalAxis(arrow->object(), Y, height, seconds)
        .onComplete([this, height] { Bounce(-height, height > 0 ? FALL : RISE); })
        .play();
}

void ArrowPointer::Hide() {
    // The flag alone would only keep the next move from starting, while the current one ran on.
    Runtime::killTweens(arrow->object());
    object().setActive(false);
    stopped = true;
}

void ArrowPointer::Return() {
    if (auto* copy = object().get<Utils::PooledObject>()) copy->Return();
}

void ArrowPointer::onLateFrame() {
    if (!target) return;
    container->setActive(target->active());
    if (ring && ring->activeSelf()) SurroundTarget();
    container->setPosition(target->position());
    // Added to the local position after the world position is set, so the offset counts in the
    // units of the container's parent.
    container->setLocalPosition(container->localPosition() + Runtime::Vector3{offsetX, offsetY, 0});
}

}  // namespace Korvath::GUI::Common

template struct Runtime::Registered<Korvath::GUI::Common::ArrowPointer>;
