#pragma once

#include "../SkillBattle.h"
#include "battle/damage/DamageController.h"

// A hero of 100 damage, one attack a second and no luck, who hits a monster ahead of him that outlives everything.
class HeroBattle : public SkillBattle {
protected:
    HeroBattle() {
        hero.heroParams->baseDamage = 100;
        hero.heroParams->attackSpeed = 1;
        hero.heroParams->critChance = 0;
        foe.hp.Reset(1'000'000);
        hero.target = &foe;
        hero.OnDamage.add([this](const DamageInstance& hit) { hits.push_back(hit); });
    }

    template <class T>
    T& wield(SkillDef def) {
        hero.SetWeapon(
            std::unique_ptr<Drund::Skills::WeaponSkill>(&dynamic_cast<T&>(*make(std::move(def), hero).release())));
        heroView.InitOnStart();
        return dynamic_cast<T&>(*hero.weapon);
    }

    // As a missile or a wide blow does.
    DamageInstance strike(Creature& target) {
        hits.clear();
        Korvath::Model::Damage::DamageController::DamageAfterOnHit({.source = &hero, .target = &target, .value = 100},
                                                                   false);
        return hits.empty() ? DamageInstance() : hits.front();
    }

    AiCreature& foe = addMonster(0, 2);
    std::vector<DamageInstance> hits;  // of the hero
};
