/*
 * Strengthens a monster's chosen skills, and if so configured its speed, for each creature found
 * dead on the stage. Every update scans the stage's creatures, and a set of ids lets each death
 * count once. The modifiers grow by steps up to a maximum and are not taken back here.
 */
#include <algorithm>
#include <unordered_set>

#include "battle/AiCreature.h"
#include "battle/KorvathGame.h"
#include "battle/skills/PeriodicSkill.h"
#include "game/run/GameContext.h"

namespace Korvath::Model::Skills {

// Grows faster with every creature that dies in the stage.
class AvengerSkill : public PeriodicSkill {
public:
    static const CustomParams<AvengerSkill> PARAMS;

    AvengerSkill(const SkillDef& def, Creature& owner) : PeriodicSkill(def, owner), avenger(RequireAiCreature()) {
        // Read in the body, after the member initializers have run; otherwise the defaults below
        // would overwrite what was read.
        PARAMS.Read(def.customParams, *this);
    }

    void Update(float dTime) override {
        PeriodicSkill::Update(dTime);
        // The dead may stay in the list for many updates, so insert() does the test: it reports
        // true the first time an id is added.
        for (const AiCreature* creature : Stage().currentGame->creatures)
            if (creature->hp.value < 1 && countedCreatures.insert(creature->id).second) Avenge();
    }

private:
    void Avenge() {
        // The running total is handed on, not the step. With the defaults, deaths give 1.5, then
        // 2, then 2 again.
        currentSkillsModifier = std::min(currentSkillsModifier + skillsModifierStep, skillsModifierMax);
        for (const int32_t id : skillsIds)
            for (auto* skill : avenger.GetSkillsById(id)) skill->SetParamModifier(currentSkillsModifier);
        if (speedModifierStep != 0) {
            // The old factor is divided out before the new one goes in, so changes made to the
            // speed elsewhere survive. With a step of 0.25, a speed of 4 becomes 5, then 5 / 1.25
            // * 1.5 = 6.
            owner.speed /= currentSpeedModifier;
            currentSpeedModifier = std::min(currentSpeedModifier + speedModifierStep, speedModifierMax);
            owner.speed *= currentSpeedModifier;
        }
        PlayEffectOnOwner(effectName);
    }

    AiCreature& avenger;
    float skillsModifierStep = 0.5f;
    float speedModifierStep = 0;
    float skillsModifierMax = 2;
    float speedModifierMax = 2;
    std::string effectName;
    std::vector<int32_t> skillsIds;
    std::unordered_set<int32_t> countedCreatures;
    float currentSkillsModifier = 1;
    float currentSpeedModifier = 1;
};

const CustomParams<AvengerSkill> AvengerSkill::PARAMS{{"skillsModifierStep", &AvengerSkill::skillsModifierStep},
                                                      {"speedModifierStep", &AvengerSkill::speedModifierStep},
                                                      {"skillsModifierMax", &AvengerSkill::skillsModifierMax},
                                                      {"speedModifierMax", &AvengerSkill::speedModifierMax},
                                                      {"effectName", &AvengerSkill::effectName},
                                                      {"skillsIds", &AvengerSkill::skillsIds, Need::Required}};

}  // namespace Korvath::Model::Skills

template struct Korvath::Model::NamedClass<Korvath::Model::Skills::AvengerSkill>;
