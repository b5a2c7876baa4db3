/*
 * Three skills that move their owner by placing it rather than by walking, each driven by the time
 * stamps of WeaponSkill. PerformAttack reads nextAttackIndex, already raised for the stamp that
 * fired, to tell which step is due. The first skill moves at its first stamp, the second only in
 * Halt, and the third between a hiding and an appearing stamp. The third also borrows a tile from
 * the level runner's shared list and must give it back.
 */
#include "battle/Creature.h"
#include "battle/skills/OwnerMoves.h"
#include "battle/skills/TargetedWeaponSkill.h"
#include "common/GraphicsHelper.h"
#include "data/Enums.h"
#include "game/run/GameContext.h"
#include "game/run/LocalLevelRunner.h"
#include "runtime/base/Random.h"
#include "runtime/physics/Navigation.h"
#include "runtime/scene/SceneObject.h"
#include "scene/AiCreatureBehaviour.h"

namespace Korvath::Model::Skills {

namespace GraphicsHelper = Quorvane::Utils::GraphicsHelper;

// Appears beside its target at the first time stamp, and strikes at all others.
class BlinkAndHitSkill : public TargetedWeaponSkill {
public:
    static const CustomParams<BlinkAndHitSkill> PARAMS;

    BlinkAndHitSkill(const SkillDef& def, Creature& owner) : TargetedWeaponSkill(def, owner) {
        PARAMS.Read(def.customParams, *this);
    }

    // Goes past WeaponSkill::CanStart, which demands a target within range: this skill closes the
    // distance itself.
    bool CanStart() const override { return PeriodicSkill::CanStart(); }

    void Start() override {
        OwnerMoves::WalkerOf(owner);
        TargetedWeaponSkill::Start();
    }

    void PerformAttack() override {
        TargetedWeaponSkill::PerformAttack();
        if (!OwnerAiView()) return;
        // The first stamp arrives here as 1. A very short run attacks from Start with the index
        // still at 0, and that blinks too.
        if (nextAttackIndex <= 1) return Blink();
        PlaySound(SoundKey::Attack);
        // Measured anew at each stamp, so a target that has moved farther than minDistance since
        // the blink isn't hit.
        HitTargetWithin(minDistance, damage);
    }

private:
    // The bounds handed to PlaceNearTarget; the outer one equals the default minDistance of the
    // strikes that follow.
    static constexpr float Nearest = 1.4f, Farthest = 2;

    void Blink() {
        if (!owner.target || !owner.target->behaviour) return;
        OwnerMoves::PlaceNearTarget(owner, Nearest, Farthest);
        OwnerMoves::FaceTarget(owner);
        // Comes after the placing, so that the effect takes the position read then and not the one
        // the owner left.
        PlayEffect(effectName, owner.behaviour->object().localPosition());
    }

    float minDistance = 2;
    int32_t damage = 100;
    std::string effectName;
};

const CustomParams<BlinkAndHitSkill> BlinkAndHitSkill::PARAMS{TargetedWeaponSkill::PARAMS,
                                                              {{"minDistance", &BlinkAndHitSkill::minDistance},
                                                               {"damage", &BlinkAndHitSkill::damage},
                                                               {"effectName", &BlinkAndHitSkill::effectName}}};

// Is somewhere else when its run ends, however that comes.
class RandomTeleportSkill : public TargetedWeaponSkill {
public:
    static const CustomParams<RandomTeleportSkill> PARAMS;

    RandomTeleportSkill(const SkillDef& def, Creature& owner) : TargetedWeaponSkill(def, owner) {
        PARAMS.Read(def.customParams, *this);
    }

    // Attacks only show the effect; the move itself waits for Halt.
    void PerformAttack() override {
        TargetedWeaponSkill::PerformAttack();
        PlayEffectOnOwner(effectName);
    }

    void Halt() override {
        TargetedWeaponSkill::Halt();
        // An owner without a behaviour isn't in the scene, so there is nothing to move.
        if (!owner.behaviour) return;
        PlaySound(SoundKey::Attack);
        // With no free tile the owner stays where it is.
        if (const auto tile = RandomFreeTile()) OwnerMoves::Place(owner, *tile);
    }

private:
    std::string effectName;
};

const CustomParams<RandomTeleportSkill> RandomTeleportSkill::PARAMS{TargetedWeaponSkill::PARAMS,
                                                                    {{"effectName", &RandomTeleportSkill::effectName}}};

// Sinks into the ground and comes up elsewhere.
class HideSkill : public Drund::Skills::WeaponSkill {
public:
    static const CustomParams<HideSkill> PARAMS;

    HideSkill(const SkillDef& def, Creature& owner) : WeaponSkill(def, owner) { PARAMS.Read(def.customParams, *this); }

    // Neither a target nor its distance matters for hiding, so the range check of WeaponSkill is
    // left out.
    bool CanStart() const override { return PeriodicSkill::CanStart(); }
    DVector3 GetTargetPosition() const override { return TargetOrOwnPosition(); }

    void Start() override {
        // Must come before WeaponSkill::Start: a very short run attacks from there, and Hide uses
        // the walker without a check.
        walker = OwnerMoves::WalkerOf(owner);
        WeaponSkill::Start();
        OwnerMoves::Show(owner, OwnerMoves::Stage::Running);
    }

    void PerformAttack() override {
        AiView* view = OwnerAiView();
        if (!view) return;
        // With stamps at 1, 2, 3 and 4 seconds it hides at 1, appears at 2, lays the zone at 3 and
        // is restored at 4. Without a zone name the third stamp restores already.
        if (nextAttackIndex <= 2)
            hidden ? Appear(*view) : Hide(*view);
        else if (nextAttackIndex == 3 && !damageZoneOnAppear.empty())
            LayZoneAt(*view);
        else
            Restore();
    }

    // May come at any step, also while the owner is below ground, so it undoes everything that
    // Hide did. Clearing hidden lets the next run begin with hiding again.
    void Halt() override {
        WeaponSkill::Halt();
        hidden = false;
        Restore();
        ReleaseTile();
    }

private:
    static constexpr float Nearest = 1.5f, Farthest = 2.5f;

    void Hide(AiView& view) {
        hidden = true;
        walker->setEnabled(false);
        owner.hidden = true;
        view.EnableCollider(false);
        // A tile still held from an earlier appearance goes back before another is drawn.
        ReleaseTile();
        // Only the height changes: a hideDepth of 1 puts the object at -1, and without a new place
        // it comes up where it sank.
        GraphicsHelper::SetLocalPositionY(view.object(), -hideDepth);
        view.EnableHealthBar(false);
        PlaySound(SoundKey::Hide);
    }

    void Appear(AiView& view) {
        // This is the skill's own state. owner.hidden stays set, and collider and walker stay off,
        // until Restore runs at a later stamp or in Halt.
        hidden = false;
        OwnerMoves::Show(owner, OwnerMoves::Stage::Ending);
        view.EnableHealthBar(true);
        // The first choice that applies wins: near the target, on it, a random free tile, or
        // straight up. TakeTile is called only in the third case, so the others take nothing from
        // the shared list.
        if (owner.target && nearOnTarget)
            OwnerMoves::PlaceNearTarget(owner, Nearest, Farthest);
        else if (owner.target && appearOnTarget)
            OwnerMoves::Place(owner, owner.target->pos);
        else if (findNewPos && TakeTile())
            OwnerMoves::Place(owner, *occupiedTile);
        else
            GraphicsHelper::SetLocalPositionY(view.object(), 0);
        OwnerMoves::FaceTarget(owner);
        PlaySound(SoundKey::Appear);
    }

    void LayZoneAt(AiView& view) {
        view.HandleAttackAnimation(1);
        LayZone(damageZoneOnAppear, view.object().position(), SoundKey::Attack);
        PlaySound(SoundKey::AttackStart);
    }

    // Runs at a stamp and again in Halt, so each step sets a fixed state and may be repeated.
    void Restore() {
        owner.hidden = false;
        // Halt may come before any Start has fetched the walker.
        if (walker) walker->setEnabled(true);
        AiView* view = OwnerAiView();
        // Without a view the steps on the scene are skipped, but the owner's flag and walker are
        // already back.
        if (!view) return;
        view->EnableCollider(true);
        view->EnableHealthBar(true);
        GraphicsHelper::SetLocalPositionY(view->object(), 0);
    }

    bool TakeTile() {
        // A reference, so that the erasure below takes the tile from the runner's own list and no
        // other draw from it gets the same one.
        auto& tiles = Stage().levelRunner->FreeTiles();
        if (tiles.empty()) return false;
        const auto tile = tiles.begin() + Runtime::Random::whole(0, static_cast<int32_t>(tiles.size()));
        // Copied before the erasure, which invalidates the iterator.
        occupiedTile = *tile;
        tiles.erase(tile);
        return true;
    }

    void ReleaseTile() {
        if (occupiedTile) Stage().levelRunner->FreeTiles().push_back(Runtime::Vector3(*occupiedTile));
        // Emptied so that a second release can't put the same tile into the list twice.
        occupiedTile.reset();
    }

    bool findNewPos = true;
    // Counts only if nearOnTarget is off; both need a target.
    bool appearOnTarget = false;
    bool nearOnTarget = false;
    float hideDepth = 1;
    std::string damageZoneOnAppear;
    bool hidden = false;
    Runtime::Ref<Runtime::Walker> walker;
    // Set only while the tile is missing from the runner's list.
    std::optional<DVector3> occupiedTile;
};

const CustomParams<HideSkill> HideSkill::PARAMS{WeaponSkill::PARAMS,
                                                {{"findNewPos", &HideSkill::findNewPos},
                                                 {"appearOnTarget", &HideSkill::appearOnTarget},
                                                 {"nearOnTarget", &HideSkill::nearOnTarget},
                                                 {"hideDepth", &HideSkill::hideDepth},
                                                 {"damageZoneOnAppear", &HideSkill::damageZoneOnAppear}}};

}  // namespace Korvath::Model::Skills

// These classes are defined in this source file alone, so NamedClass is instantiated for them
// here.
template struct Korvath::Model::NamedClass<Korvath::Model::Skills::BlinkAndHitSkill>;
template struct Korvath::Model::NamedClass<Korvath::Model::Skills::RandomTeleportSkill>;
template struct Korvath::Model::NamedClass<Korvath::Model::Skills::HideSkill>;
