/*
 * Carries out four amulet attacks as sets of timers. Execute sets the counters and picks a place
 * or target, then Update counts down and releases shards, meteors, ghosts or shots until none are
 * left. Damage goes out directly, through an area pattern, or with zones and missiles that carry
 * their own effect. Constructors read the custom parameters first, because what they build next
 * may depend on them. Burn and poison keep the strength the hero had at that moment, while
 * GetDamage is worked out anew at each call.
 */
#include "battle/hero/AmuletSkills.h"

#include <algorithm>

#include "battle/AiCreature.h"
#include "battle/Hero.h"
#include "battle/KorvathGame.h"
#include "battle/Missile.h"
#include "battle/ObjectLocator.h"
#include "battle/damage/DamageController.h"
#include "battle/damage/DamagePatterns.h"
#include "battle/effects/TemporalEffects.h"
#include "battle/missiles/MissileComponents.h"
#include "common/EngineUtils.h"
#include "common/GraphicsHelper.h"
#include "common/RandomUtils.h"
#include "data/HeroParams.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "game/run/GameContext.h"
#include "game/run/LocalLevelRunner.h"
#include "runtime/base/Numbers.h"
#include "runtime/base/Random.h"
#include "runtime/scene/SceneObject.h"
#include "scene/HeroBehaviour.h"
#include "scene/Vfx.h"
#include "scene/hazards/DamageZones.h"
#include "scene/makers/SceneObjectMaker.h"
#include "scene/missiles/MissileBehaviour.h"
#include "scene/missiles/MissileMovement.h"
#include "services/GameRegister.h"

namespace Korvath::Model::Skills::Heroic::Active {

using Abilities::AbilityType;
using Common::SoundGroupEx;
using Common::SoundKey;
using Damage::DamageElement;
using Drund::Agents::AiCreature;
using Game::Behaviours::Obstacles::DelayedDamageZone;
using Game::Scene::Vfx;
using Quorvane::Utils::RandomUtils::GetRandom;

namespace {

// Used only when the skill has no radius and has to strike its first target by itself; it lets the
// meteor be seen falling before the hit.
constexpr float FIRST_METEOR_LANDS = 0.7f;
constexpr int DRAWS = 30;  // for a place that fits

// What a run ability of that kind would do; the amulets' effects are as strong.
int32_t DamageLike(AbilityType ability, const Drund::Agents::Hero& hero) {
    const auto* record = GameRegister::Get<Resources::ResourceManager>()->GetAbility(static_cast<int32_t>(ability));
    // Thrown out of the constructors that call this, so no such skill comes into being without its
    // record.
    if (!record)
        throw Runtime::KeyNotFoundError("An amulet needs the record of " + std::string(Runtime::nameOf(ability)) + ".");
    // The record's value is a percentage: 50 with a total damage of 120 gives 60.
    return Runtime::toInt(record->value * 0.01f * static_cast<float>(hero.heroParams->GetTotalDamage()));
}

}  // namespace

const CustomParams<AmuletSkill> AmuletSkill::PARAMS{ActiveSkill::PARAMS, {{"radius", &AmuletSkill::radius}}};

AmuletSkill::AmuletSkill(const ActiveSkillDef& def, Hero& owner)
    : ActiveSkill(def, owner), context(*GameRegister::Get<Game::GameContext>()) {
    // Each level reads its parameters in its own constructor. Its members do not exist yet while
    // the base's constructor runs, and their default values would overwrite anything stored
    // earlier.
    PARAMS.Read(def.customParams, *this);
}

void AmuletSkill::Hit(Creature& target, DamageElement element) const {
    Damage::DamageController::CreatureDamage({.damageType = Damage::DamageType::Melee,
                                              .element = element,
                                              .source = &owner,
                                              .target = &target,
                                              .value = GetDamage()},
                                             true);
}

DelayedDamageZone* AmuletSkill::DropZone(const std::string& name, const DVector3& place) const {
    // The result is null both when no zone was made and when it is of another type, so callers
    // have to test it.
    return dynamic_cast<DelayedDamageZone*>(context.maker->CreateZone(name, place));
}

AmuletSkill::DVector3 AmuletSkill::Near(const DVector3& place, float distance) {
    const Vector3 by = Runtime::Random::inBall() * distance;
    // All three axes move, so the height can change too. Callers that need a fixed height set it
    // afterwards.
    return {place.x + by.x, place.y + by.y, place.z + by.z};
}

AmuletSkill::DVector3 AmuletSkill::RandomTile(const DVector3& otherwise) const {
    const auto tiles = context.levelRunner->GetAllTiles(BORDER);
    // With no tiles to draw from, the caller's own place is returned unchanged, without the
    // scatter.
    return tiles.empty() ? otherwise : Near(GetRandom(tiles), 0.5f);
}

// Stands below AmuletSkill::PARAMS on purpose: statics of one source file are built from top to
// bottom, and this one takes that table in.
const CustomParams<FrozenSealSkill> FrozenSealSkill::PARAMS{
    AmuletSkill::PARAMS,
    {{"damageDelay", &FrozenSealSkill::damageDelay},
     {"freezeDuration", &FrozenSealSkill::freezeDuration},
     {"sealPrefabName", &FrozenSealSkill::sealPrefabName},
     {"explosionPrefabName", &FrozenSealSkill::explosionPrefabName},
     {"shards", &FrozenSealSkill::shards},
     {"shardDamageFactor", &FrozenSealSkill::shardDamageFactor},
     {"shardsRadius", &FrozenSealSkill::shardsRadius},
     {"shardsPrefabName", &FrozenSealSkill::shardsPrefabName}}};

FrozenSealSkill::FrozenSealSkill(const ActiveSkillDef& def, Hero& owner) : AmuletSkill(def, owner) {
    PARAMS.Read(def.customParams, *this);
    // Must follow the reading, or it would get the default duration. It is the pattern for all
    // freezes of this skill: creatures struck by the blast get clones, while the shards are handed
    // this very pointer.
    freeze = std::make_shared<Effects::FreezeEffect>(freezeDuration);
}

void FrozenSealSkill::Execute() {
    if (!owner.target || !owner.behaviour) return;
    timeToDamage = damageDelay;
    // Target and centre are fixed now, because the hero may turn to another target before the
    // delay is over. The blast stays where the target stood, even if it walks away.
    target = owner.target;
    damageCenter = target->pos;
    shardsToSpawn = shards;
    nextShardTime = 0;
    startShardsDrop = false;
    sealObject = Utils::Borrowed(
        Vfx::PlayFromPool(sealPrefabName, Vector3(damageCenter).withY(0.1f), owner.behaviour->object().parent(), 0));
    SoundGroupEx::PlaySoundByName(Vector3(damageCenter), SoundGroupEx::GetSound(&def, SoundKey::AttackStart));
    // Update strikes only when it sees the timer cross zero from above, so a delay of zero would
    // never strike there.
    if (timeToDamage <= 0) DealDamage();
}

void FrozenSealSkill::Update(float dTime) {
    // Once the timer has reached zero this block is not entered again, so each cast deals its
    // damage once.
    if (timeToDamage > 0) {
        timeToDamage -= dTime;
        if (timeToDamage <= 0) DealDamage();
    }
    // Shards wait for the blast. As nextShardTime starts at 0, the first one falls in the same
    // update as the blast.
    if (!startShardsDrop || shardsToSpawn < 1) return;
    nextShardTime -= dTime;
    if (nextShardTime > 0) return;
    --shardsToSpawn;
    // Spreads the shards evenly: with four, one falls every quarter of SEAL_DURATION. The division
    // is sound because shardsToSpawn was at least 1 and came from shards. One update drops one
    // shard at most, however long the frame.
    nextShardTime = SEAL_DURATION / static_cast<float>(shards);
    DropShard();
}

void FrozenSealSkill::DealDamage() {
    if (owner.behaviour)
        Vfx::PlayFromPool(explosionPrefabName, Vector3(damageCenter), owner.behaviour->object().parent(), 0);
    if (radius > 0) {
        for (Creature* struck : Damage::DamagePatterns::Area(&owner, damageCenter, GetDamage(), radius,
                                                             DamageElement::Frost, nullptr, false))
            if (struck->active) struck->effects->AddClone(*freeze);
    } else {
        Hit(*target, DamageElement::Physical);
        if (target->active) target->effects->AddClone(*freeze);
    }
    // Without shards the seal has nothing more to wait for and goes back at once.
    if (shards < 1)
        sealObject.Return();
    else
        startShardsDrop = true;
}

void FrozenSealSkill::DropShard() const {
    // With a radius of 0 each shard lands on the centre itself.
    auto* shard = DropZone(shardsPrefabName, Near(damageCenter, radius));
    if (!shard) return;
    shard->damageFactor = shardDamageFactor;
    shard->element = DamageElement::Frost;
    shard->radius = shardsRadius;
    shard->SetEffectOnDamage(freeze);
}

const CustomParams<MeteorsRainSkill> MeteorsRainSkill::PARAMS{
    AmuletSkill::PARAMS,
    {{"meteors", &MeteorsRainSkill::meteors},
     {"meteorsSpawnDelay", &MeteorsRainSkill::meteorsSpawnDelay},
     {"meteorsSpawnOnEnemyChance", &MeteorsRainSkill::meteorsSpawnOnEnemyChance},
     {"meteorsPrefabName", &MeteorsRainSkill::meteorsPrefabName}}};

MeteorsRainSkill::MeteorsRainSkill(const ActiveSkillDef& def, Hero& owner) : AmuletSkill(def, owner) {
    PARAMS.Read(def.customParams, *this);
    // The bonus and the factor go in here once. Clones made from this effect take over the
    // finished damage of a tick, so later changes to the hero do not reach it.
    burn =
        std::make_shared<Effects::BurnEffect>(DamageLike(AbilityType::FireShots, owner),
                                              owner.heroParams->elementalBonus, owner.heroParams->fireDamageModifier);
}

void MeteorsRainSkill::Execute() {
    if (!owner.target) return;
    // This first meteor does not count towards the number: with meteors at 5, six fall in all.
    DropMeteor(owner.target->pos);
    // With a radius the zone does the damage and this stays null. Without one, Update strikes the
    // target itself once the time has passed.
    firstTarget = radius <= 0 ? owner.target : nullptr;
    timeToStrike = FIRST_METEOR_LANDS;
    meteorsToSpawn = meteors;
    nextMeteorTime = meteorsSpawnDelay;
}

void MeteorsRainSkill::Update(float dTime) {
    if (firstTarget) {
        timeToStrike -= dTime;
        if (timeToStrike <= 0) {
            // Cleared before the strike, so the next update cannot strike again.
            Creature& struck = *std::exchange(firstTarget, nullptr);
            // The target may have died or hidden while the meteor was falling.
            if (struck.active && !struck.hidden) {
                Hit(struck, DamageElement::Fire);
                struck.effects->AddClone(*burn);
            }
        }
    }
    if (meteorsToSpawn < 1) return;
    nextMeteorTime -= dTime;
    if (nextMeteorTime > 0) return;
    nextMeteorTime = meteorsSpawnDelay;
    --meteorsToSpawn;
    DropMeteor(RandomPlace());
}

AmuletSkill::DVector3 MeteorsRainSkill::RandomPlace() const {
    // A chance of 0.3 sends about three meteors in ten at a monster. If none can be seen, the code
    // falls through to a random tile like the others.
    if (Runtime::Random::unit() <= meteorsSpawnOnEnemyChance) {
        std::vector<const AiCreature*> seen;
        for (const AiCreature* monster : context.currentGame->GetCreatures())
            if (monster->active && !monster->hidden) seen.push_back(monster);
        // The scatter grows with the blast, and with a radius of 0 the meteor lands exactly on the
        // monster.
        if (!seen.empty()) return Near(GetRandom(seen)->pos, 0.5f * radius);
    }
    return RandomTile(owner.pos);
}

void MeteorsRainSkill::DropMeteor(const DVector3& place) const {
    auto* meteor = DropZone(meteorsPrefabName, place);
    if (!meteor) return;
    meteor->damageFactor = damageModifier;
    meteor->element = DamageElement::Fire;
    meteor->radius = radius;
    meteor->SetEffectOnDamage(burn);
}

const CustomParams<PoisonGhostSkill> PoisonGhostSkill::PARAMS{AmuletSkill::PARAMS,
                                                              {{"ghosts", &PoisonGhostSkill::ghosts},
                                                               {"ghostsDelay", &PoisonGhostSkill::ghostsDelay},
                                                               {"pierce", &PoisonGhostSkill::pierce},
                                                               {"ghostPrefabName", &PoisonGhostSkill::ghostPrefabName},
                                                               {"ghostsSpeed", &PoisonGhostSkill::ghostsSpeed}}};

PoisonGhostSkill::PoisonGhostSkill(const ActiveSkillDef& def, Hero& owner) : AmuletSkill(def, owner) {
    PARAMS.Read(def.customParams, *this);
    missileDef.templateName = ghostPrefabName;
    missileDef.speed = ghostsSpeed;
    missileDef.ignoresWalls = true;
    missileDef.ignoresBorders = true;
    missileDef.knockback = 0;
    // Walls and borders do not stop a ghost, so this limit is what ends one that hits nothing.
    missileDef.maxLifetime = 5;
    missileDef.moveStartDelay = 0.5f;
    poison.push_back(std::make_shared<Effects::PoisonEffect>(DamageLike(AbilityType::PoisonShots, owner),
                                                             owner.heroParams->elementalBonus,
                                                             owner.heroParams->poisonDamageModifier));
    // Made after the poison has been added, so the placer receives a filled list. All ghosts share
    // this one placer.
    effectPlacer = std::make_shared<Agents::Missiles::EffectPlacer>(owner.actionsOnHit, poison);
}

void PoisonGhostSkill::Execute() {
    if (!owner.target) return;
    ghostsToSpawn = ghosts;
    // Zero lets the first ghost go at the next update. A new cast sets the counter afresh and does
    // not add to ghosts still waiting.
    nextSpawnTime = 0;
}

void PoisonGhostSkill::Update(float dTime) {
    if (ghostsToSpawn < 1) return;
    nextSpawnTime -= dTime;
    if (nextSpawnTime > 0) return;
    // Counted before sending, so a ghost that cannot be made is still used up and the skill comes
    // to an end.
    --ghostsToSpawn;
    nextSpawnTime = ghostsDelay;
    SendGhost();
}

void PoisonGhostSkill::SendGhost() {
    if (!owner.behaviour) return;
    auto* view = context.maker->CreateMissile(missileDef, owner, owner, GetDamage(), true, nullptr);
    if (!view) return;
    const Runtime::SceneObject& figure = owner.behaviour->object();
    // Follows the facing of the first child if there is one, else that of the object itself. It is
    // read for each ghost, so later ones go where the hero faces by then.
    const Vector3 ahead = (figure.children().empty() ? figure : *figure.children().front()).forward().normalized();
    Drund::Agents::Missile& missile = *view->missile;
    missile.element = DamageElement::Poison;
    missile.components.Add(Agents::Missiles::EffectPlacer::Name, effectPlacer);
    if (pierce) missile.components.Add(Agents::Missiles::Pierce::Name, std::make_shared<Agents::Missiles::Pierce>());
    // Starts two units behind the barrel point and so passes it on the way forward.
    view->object().setPosition(Vector3(owner.GetBarrelPoint()) - ahead * 2);
    // The radius serves as the ghost's scale here, not as a reach of damage.
    view->object().setLocalScale({radius, radius, radius});
    missile.direction = ahead;
    // Movement and ReInitMissile come once element, components, place, scale and direction are
    // set, so both work on the finished missile.
    missile.movement = Game::Movement::MissileMovementFactory::MakeMovement(*view);
    view->ReInitMissile();
    Quorvane::Utils::GraphicsHelper::SetLocalPositionY(view->missileTransform, 0);
    SoundGroupEx::PlaySoundByName(&view->object(), SoundGroupEx::GetSound(&def, SoundKey::Attack));
}

const CustomParams<StormCloudSkill> StormCloudSkill::PARAMS{AmuletSkill::PARAMS,
                                                            {{"shots", &StormCloudSkill::shots},
                                                             {"targetsPerShot", &StormCloudSkill::targetsPerShot},
                                                             {"additionalClouds", &StormCloudSkill::additionalClouds},
                                                             {"cloudPrefabName", &StormCloudSkill::cloudPrefabName}}};

StormCloudSkill::StormCloudSkill(const ActiveSkillDef& def, Hero& owner) : AmuletSkill(def, owner) {
    PARAMS.Read(def.customParams, *this);
}

void StormCloudSkill::Execute() {
    if (!owner.target) return;
    clouds.clear();
    shotsLeft = shots;
    // Shots come at the end of equal intervals: with four, the first falls after a quarter of
    // CLOUD_DURATION and the last when it is over.
    nextShotTime = CLOUD_DURATION / static_cast<float>(shots);
    const DVector3 there = owner.target->pos;
    DVector3 first = there;
    const auto* ground = context.levelRunner->WalkSurface();
    // Tries places near the target until one lies within the bounds of the ground. If there is no
    // ground, or all draws miss, the cloud stands right over the target's place.
    for (int draw = 0; ground && draw < DRAWS; ++draw) {
        const DVector3 drawn = Near(there, 2);
        if (!Quorvane::Utils::EngineUtils::IsPointInColliderBounds(*ground, Vector3(drawn))) continue;
        first = drawn;
        break;
    }
    AddCloud(first);
    // These come on top of the first cloud, so a value of 2 makes three, and each of them shoots.
    for (int32_t i = 0; i < additionalClouds; ++i) AddCloud(RandomTile(there));
}

void StormCloudSkill::AddCloud(const DVector3& place) {
    if (!owner.behaviour) return;
    auto* object =
        Vfx::PlayFromPool(cloudPrefabName, Vector3(place).withY(CLOUD_Y_POS), owner.behaviour->object().parent(), 0);
    // The place is kept at height 0 for the search of creatures below, while the visual hangs at
    // CLOUD_Y_POS.
    clouds.push_back({{place.x, 0, place.z}, Utils::Borrowed(object)});
}

void StormCloudSkill::Update(float dTime) {
    if (shotsLeft < 1) return;
    nextShotTime -= dTime;
    if (nextShotTime > 0) return;
    nextShotTime = CLOUD_DURATION / static_cast<float>(shots);
    for (const Cloud& cloud : clouds) Shoot(cloud);
    // The clouds go only after the last volley, as Shoot still needs their objects to draw the
    // bolts.
    if (--shotsLeft == 0) clouds.clear();
}

void StormCloudSkill::Shoot(const Cloud& cloud) const {
    auto below = context.objectLocator->GetCreaturesInRadius(cloud.place, radius, true);
    // Shuffled so that chance decides who is struck when more creatures stand below than a shot
    // may hit.
    Runtime::Random::shuffle(below);
    // A negative number is raised to 0 before the cast, since it would otherwise become a huge
    // unsigned one. Five creatures and three targets give 3.
    const size_t count = std::min(below.size(), static_cast<size_t>(std::max(targetsPerShot, 0)));
    if (count == 0) return;
    SoundGroupEx::PlaySoundByName(Vector3(cloud.place), SoundGroupEx::GetSound(&def, SoundKey::Attack));
    for (size_t i = 0; i < count; ++i) {
        Creature& struck = *below[i];
        // Checked again for each one, as an earlier hit of this volley may have changed things.
        // Whoever is skipped still uses up a place in the count.
        if (!struck.active || struck.hidden) continue;
        Runtime::SceneObject* sky = cloud.object.get();
        // The bolt needs both ends, the cloud's object and the creature's behaviour. The damage
        // below falls even when it cannot be drawn.
        if (sky && struck.behaviour) Vfx::PlayChainVfx("HitShockConnect", {&struck.behaviour->object(), sky});
        Hit(struck, DamageElement::Energy);
    }
}

}  // namespace Korvath::Model::Skills::Heroic::Active

// An explicit instantiation makes the compiler build the template's members for this type, static
// data included, though nothing else in the file uses them. Each of the four skills has its own
// line.
template struct Korvath::Model::NamedClass<Korvath::Model::Skills::Heroic::Active::FrozenSealSkill>;
template struct Korvath::Model::NamedClass<Korvath::Model::Skills::Heroic::Active::MeteorsRainSkill>;
template struct Korvath::Model::NamedClass<Korvath::Model::Skills::Heroic::Active::PoisonGhostSkill>;
template struct Korvath::Model::NamedClass<Korvath::Model::Skills::Heroic::Active::StormCloudSkill>;
