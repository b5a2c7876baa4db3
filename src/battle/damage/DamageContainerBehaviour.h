#pragma once

#include <string>

#include "battle/damage/DamageNotifier.h"
#include "common/ObjectPool.h"
#include "runtime/base/Vectors.h"
#include "runtime/scene/Component.h"

namespace Runtime {
class Text;
}

namespace Korvath::Damage {

// The numbers that rise and fade at one parent. It goes back to its pool when none has come for a while.
class DamageContainerBehaviour : public Runtime::Component {
public:
    static constexpr int32_t FramesWithoutNumbers = 240;

    void Init(Runtime::SceneObject& parent, DamageNotifier& notifier);
    void Show(const std::string& value, const GUI::Popup::MessageColor& color, Runtime::Vector3 localPosition,
              float height = DamageNotifier::USUAL_HEIGHT);
    void StartTween(Runtime::Vector3 offset);
    void KillTween();
    void Hide();
    void HideAll();
    float RoomAt(Runtime::Vector3 localPosition) const;  // to the nearest number
    // Numbers are about twice as wide as high.
    static float Gap(Runtime::Vector3 one, Runtime::Vector3 other);
    void ResetReturnToPoolCounter() { returnToPoolFrameCounter = FramesWithoutNumbers; }
    Runtime::SceneObject* OrigParent() const { return origParent.get(); }

    void onEnabled() override { damagePool = object().get<::Korvath::Utils::ObjectPool>(); }
    void onFrame() override;

private:
    Runtime::Ref<::Korvath::Utils::ObjectPool> damagePool;
    DamageNotifier* damageNotifier = nullptr;
    int32_t returnToPoolFrameCounter = 0;
    Runtime::Ref<Runtime::Text> damage;  // the last one
    Runtime::Ref<Runtime::SceneObject> origParent;
    Runtime::Vector3 origPos;
};

}  // namespace Korvath::Damage
