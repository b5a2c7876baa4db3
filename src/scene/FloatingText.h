/*
 * Declares a helper that binds the damage notifier to one scene object; its methods pass texts on
 * and change nothing in the helper itself.
 */
#pragma once

#include <cstdint>

#include "runtime/base/Names.h"
#include "runtime/base/Ref.h"

namespace Korvath::Damage {
class DamageNotifier;
}
namespace Korvath::Model::Damage {
struct DamageInstance;
}

namespace Korvath::Game::Behaviours::Helpers {

// Numbers and words over one creature.
class FloatingText {
public:
    explicit FloatingText(Runtime::SceneObject& object);

    void ShowDamageNumber(const Model::Damage::DamageInstance& instance) const;
    void ShowHealNumber(int32_t value) const;
    void ShowMiss() const;
    void ShowHeadstrike() const;
    void ShowNoAbilityTarget() const;

private:
    // Looked up once in the constructor, and not owned.
    Korvath::Damage::DamageNotifier* notifier;
    Runtime::Ref<Runtime::SceneObject> object;
};

}  // namespace Korvath::Game::Behaviours::Helpers
