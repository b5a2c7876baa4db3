#pragma once

#include "protocol/EnumsNames.h"
#include "runtime/base/Names.h"

namespace Drund::Agents {
class Creature;
class Hero;
}  // namespace Drund::Agents
namespace Drund::Skills {
class CreatureSkill;
struct SkillDef;
}  // namespace Drund::Skills
namespace Korvath::Model::Skills::Heroic::Active {
class ActiveSkill;
struct ActiveSkillDef;
}  // namespace Korvath::Model::Skills::Heroic::Active
namespace Korvath::Model::Skills::Heroic::Features {
class IWeaponFeature;
struct WeaponFeatureDef;
}  // namespace Korvath::Model::Skills::Heroic::Features
namespace com::quorvane::ai::state {
class BotFsmController;
}

// How classes are constructed that definitions name. One line behind each class makes it known, see CustomParams.h.
namespace Drund::Skills {
using SkillByName = CreatureSkill(const SkillDef&, Agents::Creature&);
}
namespace Korvath::Model::Skills::Heroic::Active {
using ActiveSkillByName = ActiveSkill(const ActiveSkillDef&, Drund::Agents::Hero&);
}
namespace Korvath::Model::Skills::Heroic::Features {
using FeatureByName = IWeaponFeature(const WeaponFeatureDef&, Drund::Skills::CreatureSkill&, Drund::Agents::Creature&,
                                     Korvath::Common::ResourceRarity);
}
namespace com::quorvane::ai::state {
using FsmByName = BotFsmController(const Runtime::Value& aiParams);
}
