/*
 * Lays a zone under its owner at intervals, provided the owner is active and has moved since the
 * last one. The timer and the last position together decide when the next zone is due.
 */
#include "battle/Creature.h"
#include "battle/skills/PeriodicSkill.h"
#include "data/Enums.h"

namespace Korvath::Model::Skills {

// Leaves a trail of zones where its owner walks.
class BurningStepSkill : public PeriodicSkill {
public:
    static const CustomParams<BurningStepSkill> PARAMS;

    BurningStepSkill(const SkillDef& def, Creature& owner) : PeriodicSkill(def, owner) {
        PARAMS.Read(def.customParams, *this);
        // Must follow the read, or a configured delay would not apply to the first zone.
        timeToZone = spawnDelay;
    }

    void Update(float dTime) override {
        PeriodicSkill::Update(dTime);
        if (!owner.active) return;
        timeToZone -= dTime;
        // The timer runs on while the owner stands still, so after a long rest the first step lays
        // a zone at once.
        if (timeToZone > 0 || owner.pos.Equals(lastZonePos)) return;
        // Time overrun is dropped, so an update lays one zone at most: with a delay of 0.5 and
        // updates of 0.2, zones come 0.6 apart.
        timeToZone = spawnDelay;
        lastZonePos = owner.pos;
        LayZone(prefabName, owner.pos, SoundKey::Attack);
    }

private:
    std::string prefabName;
    float spawnDelay = 0.5f;
    float timeToZone;
    DVector3 lastZonePos;
};

const CustomParams<BurningStepSkill> BurningStepSkill::PARAMS{{"prefabName", &BurningStepSkill::prefabName},
                                                              {"spawnDelay", &BurningStepSkill::spawnDelay}};

}  // namespace Korvath::Model::Skills

template struct Korvath::Model::NamedClass<Korvath::Model::Skills::BurningStepSkill>;
