/*
 * Works out a monster's combat values and runs the groups of skills that it owns. The constructor
 * derives hit points and modifiers from the definition and optional level parameters, and
 * SetSkills passes the attack speed on to weapons. Main skills are selected one at a time through
 * currentSkill, a plain pointer into skills that is valid only while that group stays in place.
 * Passive and collision skills start and update as whole groups, and the skills on death wait for
 * HandleSkillsOnDeath.
 */
#include "battle/AiCreature.h"

#include <algorithm>

#include "battle/CreatureDef.h"
#include "battle/skills/SkillDef.h"
#include "battle/skills/WeaponSkill.h"
#include "game/run/LevelParams.h"
#include "runtime/base/Numbers.h"
#include "scene/ai/BotFsmController.h"
#include "services/DefaultPlayerSettings.h"

namespace Drund::Agents {

// Keeps a pointer to the definition, which must therefore outlive the creature. The combat values
// have to be ready before hp is reset, since maxHp comes from them.
AiCreature::AiCreature(int32_t id, const CreatureDef& def, const ::Korvath::Game::Local::LevelParams* levelParams)
    : Creature(id, def.templateName), def(&def) {
    speed = def.maxSpeed;
    InitCombatParams(levelParams);
    hp.Reset(combatParams.maxHp);
}

AiCreature::~AiCreature() = default;

void AiCreature::InitCombatParams(const ::Korvath::Game::Local::LevelParams* levelParams) {
    using namespace ::Korvath::Settings::DefaultPlayerSettings;
    float levelHp = def->baseHpLevel * MonsterHpPerLevel;
    if (levelParams) {
        levelHp *= levelParams->enemyHpModifier;
        combatParams.damageModifier = levelParams->enemyDamageModifier;
        // Duration is the inverse of attack speed: a modifier of 0.5 makes skills last twice as
        // long. The modifier must not be 0.
        combatParams.skillDurationModifier = 1 / levelParams->enemyAttackSpeedModifier;
        combatParams.missileSpeedModifier = levelParams->missileSpeedModifier;
    }
    // Rounded once, after the level's modifier, so that no fraction is lost on the way.
    combatParams.maxHp = Runtime::toInt(Runtime::roundEven(levelHp));
    combatParams.baseDamage = MonsterDamage;
}

void AiCreature::SetSkills(SkillGroup value) {
    // Cleared first, because replacing the group destroys the skill that it points to.
    currentSkill = nullptr;
    skills = std::move(value);
    UpdateSkillsSpeed();
}

void AiCreature::UpdateSkillsSpeed() {
    // Starts from BaseSpeed each time, so repeated calls don't pile up. Skills that are no weapons
    // are passed over.
    for (const auto& skill : skills)
        if (auto* weapon = dynamic_cast<Skills::WeaponSkill*>(skill.get()))
            weapon->ModifySpeed(weapon->BaseSpeed() * combatParams.GetAttackSpeed(),
                                combatParams.skillDurationModifier);
}

// Halts a running skill before switching, even if the same index is chosen again, and doesn't
// start the new one. An index out of range changes nothing.
void AiCreature::SelectSkill(int32_t index) {
    if (index < 0 || static_cast<size_t>(index) >= skills.size()) return;
    if (IsCurrentSkillActive()) currentSkill->Halt();
    currentSkill = skills[static_cast<size_t>(index)].get();
}

bool AiCreature::IsCurrentSkillActive() const { return currentSkill && currentSkill->IsActive(); }

void AiCreature::StopCurrentSkill() {
    if (!currentSkill) return;
    // The end of a run is what summons, teleports and kills: an idle skill has none.
    if (currentSkill->IsActive())
        currentSkill->Halt();
    else
        currentSkill->SetOnCooldown();
}

// Running skills are halted before the skills on death start, so their endings come first.
void AiCreature::HandleSkillsOnDeath() {
    if (IsCurrentSkillActive()) currentSkill->Halt();
    for (const auto& skill : passiveSkills)
        if (skill->IsActive()) skill->Halt();
    for (const auto& skill : skillsOnDeath) skill->Start();
}

// Covers the main skills only; for passive and collision skills Update advances the cooldown as
// well.
void AiCreature::UpdateSkillsCooldown(float dTime) {
    for (const auto& skill : skills) skill->UpdateCooldown(dTime);
}

void AiCreature::Start(const SkillGroup& group) {
    for (const auto& skill : group) skill->Start();
}

void AiCreature::Update(const SkillGroup& group, float dTime) {
    for (const auto& skill : group) {
        skill->Update(dTime);
        skill->UpdateCooldown(dTime);
    }
}

// Several skills may share an id, so all matches are returned, in the order of the groups
// searched. The pointers stay owned by their groups, and the result is empty if nothing matches.
std::vector<AiCreature::Skill*> AiCreature::GetSkillsById(int32_t id) const {
    std::vector<Skill*> found;
    for (const SkillGroup* group : {&skills, &passiveSkills, &collisionSkills, &skillsOnDeath})
        for (const auto& skill : *group)
            if (skill->Def().id == id) found.push_back(skill.get());
    return found;
}

// Compares addresses, not ids: another skill with the same id doesn't count.
bool AiCreature::IsSkillOnDeath(const Skill& skill) const {
    return std::any_of(skillsOnDeath.begin(), skillsOnDeath.end(),
                       [&skill](const auto& onDeath) { return onDeath.get() == &skill; });
}

// Asks the definition, not the current speed, so a monster that merely stands still is not
// immobile.
bool AiCreature::IsImmobile() const { return def->maxSpeed < 1e-7f; }

}  // namespace Drund::Agents

namespace Korvath::Model::Agents {

// Passes no level parameters, so a level's enemy modifiers don't touch the pet.
PetCreature::PetCreature(int32_t id, const CreatureDef& def, std::shared_ptr<PetParams> petParams)
    : AiCreature(id, def, nullptr), petParams(std::move(petParams)) {}

}  // namespace Korvath::Model::Agents
