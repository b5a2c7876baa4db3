/*
 * Turns battle events into texts on the overlay, using pooled containers that are filed by the
 * parent they were taken for. Init has to come first, since until then there is no pool to take
 * from. A number for a world object is projected with some random scatter, then moved aside if it
 * would cover other numbers, the hero or his health; texts for a given parent go straight to that
 * parent's container. A container stays filed and is reused until ReturnContainer gives it back.
 */
#include "battle/damage/DamageNotifier.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

#include "battle/damage/DamageContainerBehaviour.h"
#include "game/run/GameContext.h"
#include "runtime/base/Random.h"
#include "runtime/drawing/Camera.h"
#include "runtime/drawing/Screen.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/widgets/Graphic.h"
#include "services/GameRegister.h"

namespace Korvath::Damage {

namespace {

// In world units: the widest random shift on x and on z, and also the step between the rings in
// FindRoom.
constexpr float Jitter = 0.5f;
constexpr float RISE = 70;  // how far a number gets before it has faded

// To the nearest one; below zero where it is covered.
float roomAround(const Runtime::Box2& box, const std::vector<Runtime::Box2>& others) {
    float room = std::numeric_limits<float>::infinity();
    for (const auto& other : others) {
        const float beside = std::max(box.x - other.x - other.width, other.x - box.x - box.width);
        const float above = std::max(box.y - other.y - other.height, other.y - box.y - box.height);
        // Boxes overlap only if both gaps are negative, so the larger gap counts. Two 10 by 10
        // boxes level with each other give 5 when they start 15 apart on x, and -6 when they start
        // 4 apart.
        room = std::min(room, std::max(beside, above));
    }
    return room;
}

}  // namespace

void DamageNotifier::Init(SceneObject* parent, ::Korvath::Utils::ObjectPool* containers) {
    notifierParent = parent;
    pool = containers;
    objects.clear();
    Measure();
    resized = Runtime::Screen::resized().connect([this] { Measure(); });
}

// On a 1920 by 1080 screen with a parent scale of 2, middle is (960, 540), notifierShift (960,
// 432) and notifierParentScale 0.5. Subtracting the smaller y lifts a number by a tenth of the
// screen height.
void DamageNotifier::Measure() {
    const int width = Runtime::Screen::width(), height = Runtime::Screen::height();
    middle = {static_cast<float>(width / 2), static_cast<float>(height / 2), 0};
    notifierShift = middle - Runtime::Vector3{0, static_cast<float>(height / 10), 0};
    notifierParentScale = notifierParent ? 1 / notifierParent->localScale().x : 1;
}

void DamageNotifier::Show(const SceneObject& source, const std::string& value, const MessageColor& color,
                          float height) {
    if (!notifierParent) return;
    // Chance is asked once, whatever is shown: the same seed gives the same run in every window.
    const Runtime::Vector3 place = GetNotifierScreenPos(source.position());
    // The overlay is itself the key, so all numbers shown this way share one container while it is
    // filed.
    auto* container = TakeContainer(notifierParent.get());
    if (container && container->Write(value, color, height)) container->StartTween(FindRoom(source, place, *container));
}

// Where several hits land together, each number can be read, and both the hero and his health are seen.
Runtime::Vector3 DamageNotifier::FindRoom(const SceneObject& source, Runtime::Vector3 place,
                                          const DamageContainerBehaviour& container) const {
    constexpr int RINGS = 4, PLACES = 9;  // on each, and every ring lies Jitter farther out
    auto taken = container.TakenBoxes();
    for (const auto& part : HeroAndHealth()) taken.push_back(part);
    float room = roomAround(container.BoxAt(place), taken);
    // Ends at the first place that is free; failing that, the least covered one wins. Integer
    // division picks the ring: tries 0 to 8 lie 0.5 from the source, 9 to 17 lie 1 away, and so on
    // up to 2.
    for (int i = 0; i < RINGS * PLACES && room < 0; ++i) {
        const float angle = static_cast<float>(i) * 2 * std::numbers::pi_v<float> / PLACES;
        const float distance = Jitter * static_cast<float>(1 + i / PLACES);
        const Runtime::Vector3 aside = Runtime::Vector3{std::cos(angle), 0, std::sin(angle)} * distance;
        const Runtime::Vector3 other = OnOverlay(source.position() + aside, notifierShift);
        // Only the alternatives are tested; the first place stays if none is better, even outside
        // these limits.
        if (!IsSeen(other)) continue;
        const float found = roomAround(container.BoxAt(other), taken);
        if (found <= room) continue;
        place = other;
        room = found;
    }
    return place;
}

// Whoever is hit at the upper edge has no numbers that rise behind the bars there.
bool DamageNotifier::IsSeen(Runtime::Vector3 place) const {
    constexpr float BARS = 185;
    const float edge = middle.y * notifierParentScale;
    // With edge at 540, y must lie between -490 and 285.
    return place.y > USUAL_HEIGHT - edge && place.y < edge - BARS - RISE;
}

std::vector<Runtime::Box2> DamageNotifier::HeroAndHealth() const {
    constexpr Runtime::Vector3 FIGURE{0, 0, 0.3f}, HALF_FIGURE{0.6f, 0, 0.8f}, HALF_HEALTH{0.5f, 0, 0.2f};
    const auto& hero = GameRegister::Get<Game::GameContext>()->playerObject;
    if (!hero) return {};
    std::vector parts{WithRoomBelow(hero->position() + FIGURE, HALF_FIGURE)};
    if (const auto* health = hero->below<Runtime::Text>())
        parts.push_back(WithRoomBelow(health->object().position(), HALF_HEALTH));
    return parts;
}

// Numbers that begin just below it would rise into it.
Runtime::Box2 DamageNotifier::WithRoomBelow(Runtime::Vector3 place, Runtime::Vector3 half) const {
    const Runtime::Vector3 low = OnOverlay(place - half, middle), high = OnOverlay(place + half, middle);
    // A figure from y 100 to 160 gets a box from 30 to 160.
    return {low.x, low.y - RISE, high.x - low.x, high.y - low.y + RISE};
}

void DamageNotifier::Show(SceneObject* parent, const std::string& value, const MessageColor& color,
                          Runtime::Vector3 localPosition, float height) {
    if (auto* container = TakeContainer(parent)) container->Show(value, color, localPosition, height);
}

void DamageNotifier::Hide(SceneObject* parent) {
    if (auto* container = ContainerOf(parent)) container->Hide();
}

void DamageNotifier::HideAll() {
    for (const auto& [parent, container] : objects)
        if (container) container->HideAll();
}

void DamageNotifier::ChangeParent(SceneObject& oldParent, SceneObject& newParent) {
    auto* container = ContainerOf(&oldParent);
    if (!container || container->object().parent() != &oldParent) return;
    container->KillTween();
    // The entry in objects keeps oldParent as its key; ReturnContainer goes by OrigParent, not by
    // the current parent.
    container->object().setParent(&newParent);
    container->StartTween({});
}

Runtime::Vector3 DamageNotifier::GetNotifierScreenPos(Runtime::Vector3 worldPosition) const {
    worldPosition.x += Runtime::Random::range(-Jitter, Jitter);
    worldPosition.z += Runtime::Random::range(-Jitter, Jitter);
    return OnOverlay(worldPosition, notifierShift);
}

Runtime::Vector3 DamageNotifier::OnOverlay(Runtime::Vector3 worldPosition, Runtime::Vector3 shift) const {
    const auto* camera = Runtime::Camera::main();
    // With the example numbers of Measure, screen point (1160, 700) less notifierShift, times 0.5,
    // gives (100, 134). Without a camera the result is the zero vector.
    return camera ? (camera->toScreen(worldPosition) - shift) * notifierParentScale : Runtime::Vector3();
}

DamageContainerBehaviour* DamageNotifier::ContainerOf(const SceneObject* parent) const {
    const auto* found = objects.get(parent);
    return found ? found->get() : nullptr;
}

DamageContainerBehaviour* DamageNotifier::TakeContainer(SceneObject* parent) {
    if (!pool || !parent) return nullptr;
    if (auto* container = ContainerOf(parent)) return container;
    SceneObject* taken = pool->GetObject();
    auto* container = taken ? taken->get<DamageContainerBehaviour>() : nullptr;
    if (!container) return nullptr;
    container->Init(*parent, *this);
    objects.set(parent, container);
    return container;
}

void DamageNotifier::ReturnContainer(DamageContainerBehaviour& container) {
    // Unfiled before the pool has it back, so a later TakeContainer for this parent can't find an
    // object that is in use elsewhere.
    objects.erase(container.OrigParent());
    if (pool) pool->ReturnObject(&container.object());
}

}  // namespace Korvath::Damage
