#include "battle/damage/DamageNotifier.h"

#include "battle/damage/DamageContainerBehaviour.h"
#include "runtime/base/Random.h"
#include "runtime/drawing/Camera.h"
#include "runtime/drawing/Screen.h"
#include "runtime/scene/SceneObject.h"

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
    notifierShift = {static_cast<float>(width / 2), static_cast<float>(height / 2 - height / 10), 0};
    notifierParentScale = notifierParent ? 1 / notifierParent->localScale().x : 1;
}

void DamageNotifier::Show(const SceneObject& source, const std::string& value, const MessageColor& color,
                          float height) {
    if (notifierParent) Show(notifierParent.get(), value, color, FindRoom(source.position()), height);
}

// Where several hits land together, each number can be read.
Runtime::Vector3 DamageNotifier::FindRoom(Runtime::Vector3 worldPosition) {
    constexpr int TRIES = 10;
    const auto* container = TakeContainer(notifierParent.get());
    Runtime::Vector3 best = GetNotifierScreenPos(worldPosition);
    if (!container) return best;
    float room = container->RoomAt(best);
    for (int i = 1; i < TRIES && room < USUAL_HEIGHT; ++i) {
        const Runtime::Vector3 place = GetNotifierScreenPos(worldPosition);
        const float found = container->RoomAt(place);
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
    const auto* camera = Runtime::Camera::main();
    if (!camera) return {};
    worldPosition.x += Runtime::Random::range(-Jitter, Jitter);
    worldPosition.z += Runtime::Random::range(-Jitter, Jitter);
    return (camera->toScreen(worldPosition) - notifierShift) * notifierParentScale;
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
