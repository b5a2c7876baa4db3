#pragma once

#include <unordered_map>
#include <vector>

#include "data/Enums.h"
#include "runtime/base/Names.h"
#include "runtime/scene/Component.h"

namespace Korvath::Animation {

struct AbilityEffect {
    Model::Abilities::AbilityType ability{};
    Runtime::Ref<Runtime::Particles> effect;

    void describe(Runtime::Fields& fields);
};

// What the hero raises around himself: dust as he runs, light as he rises or learns something.
class HeroEffectController : public Runtime::Component {
public:
    static constexpr float DustPeriod = 0.5f;

    void OnRevive();
    void OnAbilityTaken(Model::Abilities::AbilityType ability);

    void describe(Runtime::Fields& fields) override;
    void onStarted() override;
    void onFrame() override;

    Runtime::Ref<Runtime::Particles> dust;
    Runtime::Ref<Runtime::Particles> revive;
    std::vector<AbilityEffect> abilityTakenEffects;

private:
    float dustTime = 0;
    std::unordered_map<Model::Abilities::AbilityType, Runtime::Ref<Runtime::Particles>> abilityEffectsMap;
};

}  // namespace Korvath::Animation
