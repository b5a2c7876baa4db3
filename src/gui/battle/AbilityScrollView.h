#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "data/EnumsNames.h"
#include "runtime/base/Names.h"
#include "runtime/base/Signal.h"
#include "runtime/scene/Component.h"
#include "runtime/sound/Audio.h"

namespace Korvath::GUI::Ability {

class AbilityCell;

// The endless strip of the roulette. It turns on real time, since the stage stands still behind it.
class AbilityScrollView : public Runtime::Component {
public:
    using AbilityType = Model::Abilities::AbilityType;
    static constexpr float MAX_SPIN_TIME = 2.5f;

    void Init(const Runtime::Action<AbilityType>& selectAbility);
    void StartScrolling(int32_t repeatCount, const std::vector<AbilityType>& abilities);
    void EnableInteraction(bool enable);
    void ForceStop();
    void SetOnSpinStop(Runtime::Action<> action) { onSpinStop = std::move(action); }
    bool IsSpinning() const { return spinning; }
    std::string GetAbilitiesStr() const;  // the numbers of the three in view: "12,5,33"

    void describe(Runtime::Fields& fields) override;
    void onFrame() override;
    void onDisabled() override { spinSound.stop(); }

private:
    void OnChanged();
    void Stop();

    Runtime::Ref<Runtime::SnappingView> ScrollView;
    std::vector<Runtime::Ref<AbilityCell>> AbilityCells;
    int32_t spinsLeft = 0;
    Runtime::Audio::Sound spinSound;
    float forceStopTime = 0;
    Runtime::Action<> onSpinStop;
    bool spinning = false;
};

}  // namespace Korvath::GUI::Ability
