/*
 * Declares the hero's scene component, which builds on the shared creature behaviour and adds a
 * target, a weapon and the hero's own effects. Outside callers start the set-up through
 * ManualInit, while the engine's creation hook only raises a flag. Touches from the scene go on to
 * a private collision check. Most links to other objects are Ref handles; the hero, the weapon and
 * the game master are bare pointers that start out null.
 */
#pragma once

#include "runtime/scene/Routine.h"
#include "scene/CreatureBehaviour.h"

namespace Client::Animation {
// Forward declarations are enough because the class holds these types only through pointers,
// references and Ref. A source file that calls into them needs their full headers.
class HeroAnimationController;
}
namespace Drund::Agents {
class Hero;
}
namespace Drund::Skills {
class WeaponSkill;
}
namespace Korvath::Controls::Scan {
class EnemyScanner;
}
namespace Korvath::Game::Scene::Effects {
class HeroEffects;
class HeroSkillEffects;
}  // namespace Korvath::Game::Scene::Effects

namespace Client::Engine {
namespace Behaviours {
class AiCreatureBehaviour;
}
namespace Core {
class GameMaster;
}

// The hero fights by himself whenever he stands still.
class HeroBehaviour : public CreatureBehaviour {
public:
    static constexpr int32_t MinLastChanceHp = 10, MaxLastChanceHp = 35;

    void InitOnStart() override;
    void SetAgent(Drund::Agent& value) override;
    bool CanUpdate() const override;
    void UpdateState() override;
    void Damage(const DamageInstance& instance) override;
    void Heal(int32_t value) override;
    void OnDamaged(const DamageInstance& instance) override;
    void PlayTakeDamageSound(const DamageInstance& instance) override;
    void OnDisposed() override;
    bool IsWeaponActive() const override;
    void SetObstacleAvoidance(bool enabled) override;
    int32_t RunningSkillId() const override;
    virtual void ReInitHealthBar(int32_t value);  // to the hit points, whatever the value

    bool IsMoving() const;
    bool IsPassiveSkillActive() const;
    void OnKill(Behaviours::AiCreatureBehaviour& killed);
    void UpdateAttackRadius();
    void AnimateCircleWave();
    void HandleSpecialAttackAnimation(uint8_t type);
    // Hands out the bare pointer unchecked, so it is null until hero has been set.
    Drund::Agents::Hero* GetHero() const { return hero; }
    // InitOnStart is virtual, so a derived hero's own set-up runs from here too.
    void ManualInit() { InitOnStart(); }
    void Revive();
    void Clear();  // between stages

    // Fills in no other field, so the links below keep their defaults after creation.
    void onCreated() override { initManually = true; }
    // Passes on whatever was touched, creature or not; sorting it out is left to the check.
    void onTouch(Runtime::SceneObject& other) override { CheckCreatureCollision(other); }

    Runtime::Ref<::Korvath::Controls::Scan::EnemyScanner> enemyScanner;
    bool isMeleeWeapon = false;
    Core::GameMaster* gm = nullptr;
    Runtime::Ref<Behaviours::AiCreatureBehaviour> targetObject;
    Runtime::Ref<::Client::Animation::HeroAnimationController> heroAnimController;
    Drund::Agents::Hero* hero = nullptr;
    Runtime::Ref<::Korvath::Game::Scene::Effects::HeroSkillEffects> skillEffects;
    Runtime::Ref<::Korvath::Game::Scene::Effects::HeroEffects> heroEffects;
    Drund::Skills::WeaponSkill* weapon = nullptr;

private:
    void UpdateTarget();
    void UpdateSkills();
    void UpdatePassiveSkills(float dTime, bool moving);
    void ShowWeapon(bool shown);
    void ShowReach();
    void GiveLastChance();
    Runtime::Routine FallSilent();
    void CheckCreatureCollision(Runtime::SceneObject& other);
    bool IsImmuneAfterHit() const;
    bool IsImmuneAfterWinning() const;
};

}  // namespace Client::Engine
