#pragma once

#include <vector>

#include "battle/skills/SkillDef.h"
#include "runtime/scene/Component.h"

namespace Korvath::Game::Scene::Effects {

struct EffectObjectByType {
    CreatureEffectType type{};
    Runtime::Ref<Runtime::SceneObject> gameObject;

    void describe(Runtime::Fields& fields);
};

// What skills switch on and off on a creature's body.
class CreatureEffects : public Runtime::Component {
public:
    std::vector<EffectObjectByType> effectsByType;

    void ToggleEffect(CreatureEffectType type, bool active);

    void describe(Runtime::Fields& fields) override;
};

}  // namespace Korvath::Game::Scene::Effects
