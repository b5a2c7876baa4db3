/*
 * Picks places for damage zones and lays a number of them at each attack. Starting a run works out
 * how many zones it will have and, if one must hit the target, which; the attacks then count that
 * number down. Tiles used in a run are remembered so that its zones spread out. A zone that
 * triggers can call back into the skill to throw missiles in random directions from where it lies.
 */
#include "battle/AiCreature.h"
#include "battle/skills/MissileWeaponSkill.h"
#include "common/RandomUtils.h"
#include "data/Enums.h"
#include "game/run/GameContext.h"
#include "game/run/LocalLevelRunner.h"
#include "runtime/base/Random.h"
#include "runtime/scene/SceneObject.h"
#include "scene/hazards/IDamageZone.h"
#include "scene/missiles/MissileBehaviour.h"

namespace Korvath::Model::Skills {

using Runtime::Vector3;

// Lays zones on free tiles, on the target or at its owner's mouth. Delayed ones may throw missiles when they strike.
class DamageZoneSkill : public MissileWeaponSkill {
public:
    static const CustomParams<DamageZoneSkill> PARAMS;

    DamageZoneSkill(const SkillDef& def, Creature& owner) : MissileWeaponSkill(def, owner) {
        PARAMS.Read(def.customParams, *this);
    }

    // Skips the target checks of the classes between, since zones on free tiles need no target,
    // but a prefab is a must.
    bool CanStart() const override { return PeriodicSkill::CanStart() && !prefabName.empty(); }

    DVector3 GetTargetPosition() const override { return aimDir ? owner.pos + *aimDir : TargetOrOwnPosition(); }

    void Start() override {
        occupiedTiles.clear();
        const bool atOnce = totalTime < SHORTEST_RUN;  // one attack, whatever its time stamps
        zonesCount = atOnce ? count : count * static_cast<int32_t>(attackTimeStamps.size());
        // The countdown is compared with this index. With 3 zones at each of 2 time stamps,
        // zonesCount runs from 6 to 1, and an index of 4 puts the third zone on the target.
        if (oneOnTarget) zoneOnTargetIndex = Runtime::Random::whole(1, zonesCount);
        MissileWeaponSkill::Start();
    }

    void PerformAttack() override {
        // MissileWeaponSkill's own attack is passed over on purpose: here the missiles come from
        // the zones.
        TargetedWeaponSkill::PerformAttack();
        if (OwnerIsBusy()) return;
        // A locked direction gives a single zone, outside the countdown and without the start
        // sound.
        if (lockedShotDir) return MakeZone(owner.pos + *lockedShotDir);
        for (int32_t i = 0; i < count; ++i) {
            if (const auto place = NextPlace()) MakeZone(*place);
            // Counts down even if no place was found; otherwise the index of the zone on the
            // target would slip.
            --zonesCount;
        }
        PlaySound(SoundKey::AttackStart);
    }

private:
    static constexpr float SqrMinTargetDistance = 1.44f;
    static constexpr float TileJitter = 0.5f;
    static constexpr float ProjectileHeight = 1;
    static constexpr int32_t Draws = 30;

    // With another skill.
    bool OwnerIsBusy() const {
        const auto* monster = dynamic_cast<const AiCreature*>(&owner);
        return monster && monster->currentSkill != this && monster->IsCurrentSkillActive();
    }

    std::optional<DVector3> NextPlace() {
        // If the target is gone by now, this zone is left out and not moved to a tile.
        if (oneOnTarget && zonesCount == zoneOnTargetIndex)
            return owner.target ? std::optional(owner.target->pos) : std::nullopt;
        if (!fromBarrelPoint) return NextTile();
        const DVector3 barrel = owner.GetBarrelPoint();
        return DVector3(barrel.x, 0, barrel.z);
    }

    // None if all that are drawn lie on the target.
    std::optional<DVector3> NextTile() {
        const auto& tiles = Stage().levelRunner->FreeTiles();
        for (int32_t draw = 0; draw < Draws && !tiles.empty(); ++draw) {
            const Vector3 tile = Quorvane::Utils::RandomUtils::GetRandomExcluding(tiles, occupiedTiles);
            // A tile within 1.2 of the target uses up a draw but isn't marked as occupied, so it
            // can serve later once the target has moved.
            if (notOnTarget && IsOnTarget(tile)) continue;
            // Stored before the jitter, because the exclusion compares with the tiles as they are
            // in the list.
            occupiedTiles.push_back(tile);
            return tile + Runtime::Random::inBall() * TileJitter;
        }
        return {};
    }

    bool IsOnTarget(Vector3 tile) const {
        return owner.target && owner.target->pos.SqrDistance(tile) < SqrMinTargetDistance;
    }

    void MakeZone(const DVector3& position) {
        DamageZone* zone = LayZone(prefabName, position, SoundKey::ZoneHit);
        if (!zone) return;
        // A delayed zone gets the attack sound in place of the hit sound it was laid with.
        if (zone->IsDelayed()) zone->SetSound(Common::SoundGroupEx::GetSound(&def, SoundKey::Attack));
        if (projectilesOnTrigger > 0)
            zone->SetTriggerCallback([skill = Runtime::Ref<DamageZoneSkill>(this)](DamageZone& triggered) {
                if (skill) skill->FireProjectiles(triggered.Transform().position());
            });
    }

    void FireProjectiles(Vector3 from) {
        for (int32_t i = 0; i < projectilesOnTrigger; ++i) {
            const auto [x, z] = Runtime::Random::inDisc();
            DVector3 dir(x, 0, z);
            dir.SafeNormalize();
            // The missile is made first and then moved to the zone, at a fixed height: a zone at
            // (5, 0, 2) sends it off from (5, 1, 2).
            if (MissileView* view = CreateMissile(dir, false)) view->object().setPosition(from.withY(ProjectileHeight));
        }
    }

    std::string prefabName;
    int32_t count = 1;  // at each time stamp
    bool oneOnTarget = false;
    bool notOnTarget = false;
    bool fromBarrelPoint = false;
    int32_t projectilesOnTrigger = 0;
    std::vector<Vector3> occupiedTiles;
    int32_t zonesCount = 0;  // left in this run
    int32_t zoneOnTargetIndex = 1;
};

const CustomParams<DamageZoneSkill> DamageZoneSkill::PARAMS{
    MissileWeaponSkill::PARAMS,
    {{"prefabName", &DamageZoneSkill::prefabName},
     {"count", &DamageZoneSkill::count},
     {"oneOnTarget", &DamageZoneSkill::oneOnTarget},
     {"notOnTarget", &DamageZoneSkill::notOnTarget},
     {"fromBarrelPoint", &DamageZoneSkill::fromBarrelPoint},
     {"projectilesOnTrigger", &DamageZoneSkill::projectilesOnTrigger}}};

}  // namespace Korvath::Model::Skills

template struct Korvath::Model::NamedClass<Korvath::Model::Skills::DamageZoneSkill>;
