/*
 * Copies skill definitions and gives them a text form.
 */
#include "battle/skills/SkillDef.h"

#include "runtime/base/Text.h"

namespace Drund::Skills {

// The shared original stays as it is; the copy still points to the same missileDef.
SkillDef SkillDef::Clone() const {
    SkillDef copy = *this;
    copy.repeatable = false;
    copy.weaponFeatureDef = nullptr;
    return copy;
}

std::string SkillDef::ToString() const { return Runtime::format("WeaponDef ({0}: {1}, dmg: {2}", id, name, damage); }

}  // namespace Drund::Skills

namespace Korvath::Model::Skills::Heroic::Active {

std::string ActiveSkillDef::ToString() const { return Runtime::format("ActiveSkillDef ({0})", id); }

}  // namespace Korvath::Model::Skills::Heroic::Active
