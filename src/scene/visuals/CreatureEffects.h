#pragma once

#include <string>
#include <vector>

#include "battle/skills/SkillDef.h"
#include "runtime/base/Names.h"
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

struct MaterialByType {
    CreatureEffectType type{};
    std::string material;

    void describe(Runtime::Fields& fields);
};

// What skills let the whole creature wear; without a material, its own.
class CreatureMaterialByEffect : public Runtime::Component {
public:
    std::vector<MaterialByType> materialByType;
    Runtime::Ref<Runtime::Renderer> renderer;

    void ToggleMaterial(CreatureEffectType type);

    void describe(Runtime::Fields& fields) override;

private:
    std::vector<std::string> ownMaterials;
};

}  // namespace Korvath::Game::Scene::Effects
