#include "battle/damage/DamageNotifier.h"

#include <algorithm>
#include <cmath>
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

constexpr float Jitter = 0.5f;

}  // namespace

void DamageNotifier::Init(SceneObject* parent, ::Korvath::Utils::ObjectPool* containers) {
    notifierParent = parent;
    pool = containers;
    objects.clear();
    Measure();
    resized = Runtime::Screen::resized().connect([this] { Measure(); });
}

void DamageNotifier::Measure() {
    const int width = Runtime::Screen::width(), height = Runtime::Screen::height();
    middle = {static_cast<float>(width / 2), static_cast<float>(height / 2), 0};
    notifierShift = middle - Runtime::Vector3{0, static_cast<float>(height / 10), 0};
    notifierParentScale = notifierParent ? 1 / notifierParent->localScale().x : 1;
}

void DamageNotifier::Show(const SceneObject& source, const std::string& value, const MessageColor& color,
                          float height) {
    if (notifierParent) Show(notifierParent.get(), value, color, FindRoom(source), height);
}

// Where several hits land together, each number can be read, and so can what is left of the hero.
Runtime::Vector3 DamageNotifier::FindRoom(const SceneObject& source) {
    constexpr int OTHERS = 9;
    const auto* container = TakeContainer(notifierParent.get());
    const auto& hero = GameRegister::Get<Game::GameContext>()->playerObject;
    const auto* health = hero ? hero->below<Runtime::Text>() : nullptr;
    const auto roomAt = [&](Runtime::Vector3 place) {
        const float room = container ? container->RoomAt(place) : USUAL_HEIGHT;
        if (!health) return room;
        return std::min(room, DamageContainerBehaviour::Gap(place, OnOverlay(health->object().position(), middle)));
    };
    Runtime::Vector3 best = GetNotifierScreenPos(source.position());
    float room = roomAt(best);
    // Chance is asked once, whatever is shown: the same seed gives the same run in every window.
    for (int i = 0; i < OTHERS && room < USUAL_HEIGHT; ++i) {
        const float angle = static_cast<float>(i) * 2 * std::numbers::pi_v<float> / OTHERS;
        const Runtime::Vector3 aside = Runtime::Vector3{std::cos(angle), 0, std::sin(angle)} * Jitter;
        const Runtime::Vector3 place = OnOverlay(source.position() + aside, notifierShift);
        const float found = roomAt(place);
        if (found <= room) continue;
        best = place;
        room = found;
    }
    return best;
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
    objects.erase(container.OrigParent());
    if (pool) pool->ReturnObject(&container.object());
}

}  // namespace Korvath::Damage
