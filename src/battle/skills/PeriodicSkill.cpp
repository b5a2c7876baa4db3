/*
 * The clock that other skills build on. Start opens a run, Update adds time until totalTime is
 * reached, and Halt either starts the next run or closes this one and sets the cooldown, which
 * UpdateCooldown counts down. Start and Halt are virtual and call each other, so a subclass's
 * override is reached on these inner calls too. The rest are helpers for sounds, zones, effects
 * and checks on the owner.
 */
#include "battle/skills/PeriodicSkill.h"

#include "battle/AiCreature.h"
#include "battle/damage/DamagePatterns.h"
#include "common/RandomUtils.h"
#include "game/run/GameContext.h"
#include "game/run/LocalLevelRunner.h"
#include "game/run/SceneObjects.h"
#include "runtime/base/Console.h"
#include "runtime/scene/SceneObject.h"
#include "scene/AiCreatureBehaviour.h"
#include "scene/Vfx.h"
#include "scene/hazards/IDamageZone.h"
#include "scene/makers/SceneObjectMaker.h"
#include "services/GameRegister.h"

namespace Korvath::Model::Skills {

const CustomParams<PeriodicSkill> PeriodicSkill::PARAMS{};

PeriodicSkill::PeriodicSkill(const SkillDef& def, Creature& owner)
    : def(def), owner(owner), totalTime(def.totalTime), sqrRange(def.range * def.range), range(def.range) {
    // Only a warning: Halt checks the length again and lets such a skill run once.
    if (def.repeatable && totalTime < SHORTEST_RUN)
        Runtime::Console::warning("Skill " + def.name + " can't be repeated without a \"totalTime\".");
}

void PeriodicSkill::Start() {
    curTime = 0;
    active = true;
    // Instant skills end within Start, so an override that calls this must expect active to be
    // false afterwards.
    if (totalTime < SHORTEST_RUN) Halt();
}

void PeriodicSkill::Update(float dTime) {
    if (!active) return;
    curTime += dTime;
    // Time beyond totalTime is dropped on a restart: 1.98 + 0.05 passes a totalTime of 2, and the
    // next run begins at 0, not 0.03.
    if (curTime >= totalTime) Halt();
}

void PeriodicSkill::Halt() {
    // The length check prevents endless recursion, since Start calls Halt for a short run. No
    // cooldown is set while runs follow each other, and a Halt from outside restarts a repeatable
    // skill as well.
    if (def.repeatable && owner.active && totalTime >= SHORTEST_RUN) return Start();
    active = false;
    SetOnCooldown();
}

void PeriodicSkill::UpdateCooldown(float dTime) {
    // May end a little below 0, which HasCooldown takes as over.
    if (HasCooldown()) cooldownTime -= dTime;
}

void PeriodicSkill::SetOnCooldown() { cooldownTime = def.cooldownTime; }

// Both fields change together, so that Range and SqrRange agree: 20 gives 400.
void PeriodicSkill::SetRange(float value) {
    range = value;
    sqrRange = value * value;
}

Game::GameContext& PeriodicSkill::Stage() { return *GameRegister::Get<Game::GameContext>(); }

std::optional<PeriodicSkill::DVector3> PeriodicSkill::RandomFreeTile() {
    const auto& tiles = Stage().levelRunner->FreeTiles();
    if (tiles.empty()) return {};
    return Quorvane::Utils::RandomUtils::GetRandom(tiles);
}

void PeriodicSkill::PlaySound(SoundKey key) const { Common::SoundGroupEx::PlaySound(&def, key, nullptr, &owner); }

PeriodicSkill::DamageZone* PeriodicSkill::LayZone(const std::string& name, const DVector3& position,
                                                  SoundKey sound) const {
    DamageZone* zone = Stage().maker->CreateZone(name, position);
    if (zone) zone->SetSound(Common::SoundGroupEx::GetSound(&def, sound));
    return zone;
}

void PeriodicSkill::Blast(const DVector3& position, int32_t damage, float radius, const std::string& effect) const {
    Damage::DamagePatterns::Area(nullptr, position, damage, radius, Damage::DamageElement::Physical, nullptr, false);
    PlayEffect(effect, position, radius);
}

void PeriodicSkill::PlayEffect(const std::string& name, const DVector3& position, float scale) const {
    if (name.empty()) return;
    // The dead have no view, but what they leave behind still has effects.
    Runtime::SceneObject* parent = owner.behaviour ? owner.behaviour->object().parent()
                                                   : GameRegister::Get<Scene::SceneObjects>()->levelRoot.get();
    Game::Scene::Vfx::PlayFromPool(name, Runtime::Vector3(position), parent, scale);
}

void PeriodicSkill::PlayEffectOnOwner(const std::string& name) const {
    // Unlike PlayEffect this has no fallback: the effect hangs on the owner's own object, and
    // without a view there is none.
    if (name.empty() || !owner.behaviour) return;
    Runtime::SceneObject& object = owner.behaviour->object();
    Game::Scene::Vfx::PlayFromPool(name, object.localPosition(), &object, 0);
}

PeriodicSkill::AiView* PeriodicSkill::OwnerAiView() const { return dynamic_cast<AiView*>(owner.behaviour.get()); }

// Throws for a missing view too, since casting a null pointer gives null; the view must exist
// before a skill that calls this is made.
PeriodicSkill::AiView& PeriodicSkill::RequireAiView() const {
    if (AiView* view = OwnerAiView()) return *view;
    throw Runtime::InvalidCastError("Only a monster in the scene can do this.");
}

PeriodicSkill::AiCreature& PeriodicSkill::RequireAiCreature() const {
    if (auto* creature = dynamic_cast<AiCreature*>(&owner)) return *creature;
    throw Runtime::InvalidCastError("Only a monster can do this.");
}

}  // namespace Korvath::Model::Skills
