/*
 * Turns a moving flag that is passed in again and again into single start and stop calls, by
 * comparing it with the last one.
 */
#include "battle/hero/PassiveHeroSkill.h"

#include "battle/Hero.h"

namespace Korvath::Model::Skills::Heroic {

PassiveHeroSkill::PassiveHeroSkill(const SkillDef& def, Creature& owner)
    : PeriodicSkill(def, owner), hero(dynamic_cast<Drund::Agents::Hero&>(owner)) {}

void PassiveHeroSkill::UpdateMoving(bool moving) {
    if (moving && !isMoving) OnStartMoving();
    if (!moving && isMoving) OnStopMoving();
    isMoving = moving;
}

}  // namespace Korvath::Model::Skills::Heroic
