#pragma once

#include <string>
#include <vector>

#include "battle/damage/DamageNotifier.h"
#include "common/ObjectPool.h"
#include "runtime/base/Names.h"
#include "runtime/base/Vectors.h"
#include "runtime/scene/Component.h"

namespace Korvath::Damage {

// The numbers that rise and fade at one parent. It goes back to its pool when none has come for a while.
class DamageContainerBehaviour : public Runtime::Component {
public:
    static constexpr int32_t FramesWithoutNumbers = 240;

    void Init(Runtime::SceneObject& parent, DamageNotifier& notifier);
    void Show(const std::string& value, const GUI::Popup::MessageColor& color, Runtime::Vector3 localPosition,
              float height = DamageNotifier::USUAL_HEIGHT);
    // The first half of Show: StartTween then takes it to its place. False if there is no text for it.
    bool Write(const std::string& value, const GUI::Popup::MessageColor& color, float height);
    void StartTween(Runtime::Vector3 offset);
    void KillTween();
    void Hide();
    void HideAll();
    Runtime::Box2 BoxAt(Runtime::Vector3 localPosition) const;  // what the last number would take there
    std::vector<Runtime::Box2> TakenBoxes() const;              // by others that can still be read
    void ResetReturnToPoolCounter() { returnToPoolFrameCounter = FramesWithoutNumbers; }
    Runtime::SceneObject* OrigParent() const { return origParent.get(); }

    void onEnabled() override { damagePool = object().get<::Korvath::Utils::ObjectPool>(); }
    void onFrame() override;

private:
    Runtime::Vector3 InsideWindow(Runtime::Vector3 localPosition) const;

    Runtime::Ref<::Korvath::Utils::ObjectPool> damagePool;
    DamageNotifier* damageNotifier = nullptr;
    int32_t returnToPoolFrameCounter = 0;
    Runtime::Ref<Runtime::Text> damage;  // the last one
    Runtime::Ref<Runtime::SceneObject> origParent;
    Runtime::Vector3 origPos;
};

}  // namespace Korvath::Damage
