/*
 * Shows, hides and moves the texts of the battle, and holds the measures that their layout rests
 * on. Positions come in as world points or as local ones under a parent; screen pixels are turned
 * into overlay units with measures taken at Init and again when the screen is resized.
 */
#pragma once

#include <string>
#include <vector>

#include "runtime/base/Names.h"
#include "runtime/base/Ordered.h"
#include "runtime/base/Ref.h"
#include "runtime/base/Signal.h"
#include "runtime/base/Vectors.h"
#include "windows/MessageColor.h"

namespace Korvath::Utils {
class ObjectPool;
}

namespace Korvath::Damage {

class DamageContainerBehaviour;

// Puts numbers and words of the battle on the overlay, over whom they concern. Without an overlay or pool it does
// nothing.
class DamageNotifier {
public:
    using MessageColor = GUI::Popup::MessageColor;
    using SceneObject = Runtime::SceneObject;

    void Init(SceneObject* notifierParent, ::Korvath::Utils::ObjectPool* pool);

    // Also the distance that FindRoom's alternatives keep from the lower edge, in overlay units.
    static constexpr float USUAL_HEIGHT = 50;

    void Show(const SceneObject& source, const std::string& value, const MessageColor& color = MessageColor::White,
              float height = USUAL_HEIGHT);
    void Show(SceneObject* parent, const std::string& value, const MessageColor& color, Runtime::Vector3 localPosition,
              float height = USUAL_HEIGHT);
    void Hide(SceneObject* parent);
    void HideAll();
    void ChangeParent(SceneObject& oldParent, SceneObject& newParent);

    Runtime::Vector3 GetNotifierScreenPos(Runtime::Vector3 worldPosition) const;  // never twice the same
    // Null if there is no pool, no parent or no usable object from the pool.
    DamageContainerBehaviour* TakeContainer(SceneObject* parent);
    void ReturnContainer(DamageContainerBehaviour& container);
    float HalfWidth() const { return middle.x * notifierParentScale; }  // of the overlay

private:
    void Measure();
    Runtime::Vector3 FindRoom(const SceneObject& source, Runtime::Vector3 place,
                              const DamageContainerBehaviour& container) const;
    bool IsSeen(Runtime::Vector3 place) const;
    std::vector<Runtime::Box2> HeroAndHealth() const;
    Runtime::Box2 WithRoomBelow(Runtime::Vector3 place, Runtime::Vector3 half) const;
    Runtime::Vector3 OnOverlay(Runtime::Vector3 worldPosition, Runtime::Vector3 shift) const;
    DamageContainerBehaviour* ContainerOf(const SceneObject* parent) const;

    Runtime::Ref<::Korvath::Utils::ObjectPool> pool;
    // Filed by the parent it was taken for, at most one container for each.
    Runtime::OrderedMap<const SceneObject*, Runtime::Ref<DamageContainerBehaviour>> objects;
    Runtime::Ref<SceneObject> notifierParent;
    Runtime::Vector3 middle;  // of the screen
    // The middle, lowered by a tenth of the screen height.
    Runtime::Vector3 notifierShift;
    // Overlay units per pixel, the inverse of the parent's x scale.
    float notifierParentScale = 1;
    Runtime::Subscription resized;
};

}  // namespace Korvath::Damage
