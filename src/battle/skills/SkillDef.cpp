#include "battle/skills/SkillDef.h"

namespace Drund::Skills {

SkillDef SkillDef::Clone() const {
    SkillDef copy = *this;
    copy.repeatable = false;
    copy.weaponFeatureDef = nullptr;
    return copy;
}

}  // namespace Drund::Skills
