/*
 * Makes a creature fade out and back in by two different rules that share one switch. Fade sets
 * the owner's hidden flag and, where he has a view, changes obstacle avoidance, health bar and
 * materials with it. One skill calls it when a random countdown runs out, the other when its owner
 * starts or stops using a skill, both from Update. Halt shows the owner again only when he is dead
 * or inactive, so otherwise he stays as he was.
 */
#include "battle/AiCreature.h"
#include "battle/skills/PeriodicSkill.h"
#include "data/Enums.h"
#include "runtime/base/Random.h"
#include "runtime/scene/SceneObject.h"
#include "scene/AiCreatureBehaviour.h"
#include "scene/visuals/CreatureEffects.h"

namespace Korvath::Model::Skills {

using Game::Scene::Effects::CreatureEffectType;
using Game::Scene::Effects::CreatureMaterialByEffect;

// Lets its owner fade from sight and from the hero's aim.
class FadingSkill : public PeriodicSkill {
public:
    FadingSkill(const SkillDef& def, Creature& owner) : PeriodicSkill(def, owner) { RequireAiView(); }

protected:
    // Both flags are set before the view is looked for, so faded and owner.hidden agree even
    // without one. Fading in makes no sound, which lets Halt call this with false on an owner who
    // is already visible.
    void Fade(bool on) {
        faded = on;
        if (on) PlaySound(SoundKey::Attack);
        owner.hidden = on;
        AiView* view = OwnerAiView();
        if (!view) return;
        view->SetObstacleAvoidance(!on);
        view->EnableHealthBar(!on);
        for (auto* material : view->object().allBelow<CreatureMaterialByEffect>(true))
            material->ToggleMaterial(on ? CreatureEffectType::Incorporeal : CreatureEffectType::None);
    }

    bool faded = false;
};

// Solid and incorporeal by turns.
class PeriodicIncorporealSkill : public FadingSkill {
public:
    static const CustomParams<PeriodicIncorporealSkill> PARAMS;

    PeriodicIncorporealSkill(const SkillDef& def, Creature& owner) : FadingSkill(def, owner) {
        PARAMS.Read(def.customParams, *this);
        // Read has to come first, since it fills the two limits. With 2 and 5 the first fade comes
        // after 2 to 5 units of dTime; the defaults of 1 and 1 give a steady beat.
        timeToToggle = Runtime::Random::range(minTime, maxTime);
    }

    void Update(float dTime) override {
        FadingSkill::Update(dTime);
        timeToToggle -= dTime;
        // What the step overshoots is dropped: 0.1 left and a step of 0.3 toggle once and a new
        // time is drawn, so even a long frame cannot toggle twice.
        if (timeToToggle > 0) return;
        Fade(!faded);
        timeToToggle = Runtime::Random::range(minTime, maxTime);
    }

    void Halt() override {
        FadingSkill::Halt();
        if (owner.hp.value < 1) Fade(false);
    }

private:
    float minTime = 1;
    float maxTime = 1;
    float timeToToggle;
};

const CustomParams<PeriodicIncorporealSkill> PeriodicIncorporealSkill::PARAMS{
    {"minTime", &PeriodicIncorporealSkill::minTime}, {"maxTime", &PeriodicIncorporealSkill::maxTime}};

// Invisible whenever it isn't attacking.
class InvisibilityPassiveSkill : public FadingSkill {
public:
    static const CustomParams<InvisibilityPassiveSkill> PARAMS;

    InvisibilityPassiveSkill(const SkillDef& def, Creature& owner) : FadingSkill(def, owner) {
        PARAMS.Read(def.customParams, *this);
    }

    void Update(float dTime) override {
        FadingSkill::Update(dTime);
        const AiView* view = OwnerAiView();
        // Asked on each update, while Toggle acts only on a change. Without a view or its creature
        // the last state stays.
        if (view && view->aiCreature) Toggle(!view->aiCreature->IsCurrentSkillActive());
    }

    void Halt() override {
        FadingSkill::Halt();
        if (!owner.active) Toggle(false);
    }

private:
    void Toggle(bool on) {
        // The effect below needs the object's position. Without a behaviour nothing changes, faded
        // included, so a later Update tries again.
        if (on == faded || !owner.behaviour) return;
        Fade(on);
        // Played on vanishing as well as on coming back.
        PlayEffect(effectOnSpawn, owner.behaviour->object().position());
    }

    std::string effectOnSpawn;
};

const CustomParams<InvisibilityPassiveSkill> InvisibilityPassiveSkill::PARAMS{
    {"effectOnSpawn", &InvisibilityPassiveSkill::effectOnSpawn}};

}  // namespace Korvath::Model::Skills

template struct Korvath::Model::NamedClass<Korvath::Model::Skills::PeriodicIncorporealSkill>;
template struct Korvath::Model::NamedClass<Korvath::Model::Skills::InvisibilityPassiveSkill>;
