/*
 * Skills of monsters that bring more monsters. Summoner holds what they share: looking up kinds by
 * id, picking points, and making one monster with its effect. LimitedSummoner ties this to runs:
 * CanStart asks whether there is room, and Halt counts again and calls Spawn, which its subclasses
 * fill in along with how many they want and who counts as kin. SummonOnCorpseSkill does not wait
 * for runs: it works from Update and collects corpses into a batch that is raised after a delay.
 */
#include <algorithm>
#include <unordered_set>

#include "battle/AiCreature.h"
#include "battle/CreatureDef.h"
#include "battle/KorvathGame.h"
#include "battle/skills/PeriodicSkill.h"
#include "common/RandomUtils.h"
#include "data/Enums.h"
#include "game/config/ConfigRepository.h"
#include "game/run/GameContext.h"
#include "runtime/base/Guard.h"
#include "runtime/base/Random.h"
#include "runtime/physics/Navigation.h"
#include "scene/AiCreatureBehaviour.h"
#include "scene/makers/SceneObjectMaker.h"
#include "services/GameRegister.h"

namespace Korvath::Model::Skills {

using Agents::CreatureDef;
namespace RandomUtils = Quorvane::Utils::RandomUtils;

// What all have in common that bring new monsters into a stage.
class Summoner : public PeriodicSkill {
public:
    static const CustomParams<Summoner> PARAMS;

    // RequireAiCreature throws for any other owner, so summoner is the same object as owner, seen
    // as a monster.
    Summoner(const SkillDef& def, Creature& owner) : PeriodicSkill(def, owner), summoner(RequireAiCreature()) {
        PARAMS.Read(def.customParams, *this);
    }

protected:
    using Kinds = std::vector<const CreatureDef*>;

    // Null after a console error for an unknown id.
    static const CreatureDef* KindOf(int32_t id) {
        return GameRegister::Get<Game::Config::ConfigRepository>()->GetCreatureDef(id);
    }
    // Unknown ids are dropped, so the result can be shorter than ids, or empty. An id named twice
    // stays in twice.
    static Kinds KindsOf(const std::vector<int32_t>& ids) {
        Kinds kinds;
        for (const int32_t id : ids)
            if (const CreatureDef* kind = KindOf(id)) kinds.push_back(kind);
        return kinds;
    }

    // A point in the flat ring around center; its height is 0, whatever center has.
    static DVector3 PointAround(const DVector3& center, float nearest, float farthest) {
        const auto [x, z, none] = RandomUtils::GetRandomPointBetweenTwoCircles(nearest, farthest);
        return {center.x + x, 0, center.z + z};
    }

    // One that can't be made is left out; the others come.
    void Summon(const CreatureDef& kind, const DVector3& point) const {
        Runtime::guarded([&] {
            Stage().maker->CreateMonster(kind, point.x, point.z);
            // Skipped when CreateMonster throws, so a failed summon shows no effect.
            PlayEffect(effectOnSpawn, point);
        });
    }

    AiCreature& summoner;

private:
    std::string effectOnSpawn;
};

const CustomParams<Summoner> Summoner::PARAMS{{"effectOnSpawn", &Summoner::effectOnSpawn}};

// Summons at the end of a run, unless too many of the same kinds live.
class LimitedSummoner : public Summoner {
public:
    static const CustomParams<LimitedSummoner> PARAMS;

    LimitedSummoner(const SkillDef& def, Creature& owner, int32_t usualLimit)
        : Summoner(def, owner), limit(usualLimit) {
        PARAMS.Read(def.customParams, *this);
    }

    // A run that would bring nobody is not begun, and so costs no cooldown.
    bool CanStart() const override { return PeriodicSkill::CanStart() && SpawnCount() > 0; }

    void Start() override {
        PeriodicSkill::Start();
        PlaySound(SoundKey::AttackStart);
    }

    void Halt() override {
        // Counted anew, as monsters may have died or come during the run. This happens before the
        // base call, which may begin the next run at once.
        const int32_t count = MaySpawn() ? SpawnCount() : 0;
        if (count > 0) Spawn(count);
        PeriodicSkill::Halt();
    }

protected:
    virtual int32_t Wanted() const = 0;
    virtual bool IsKin(int32_t id) const = 0;
    virtual bool MaySpawn() const { return owner.active; }
    virtual void Spawn(int32_t count) = 0;

private:
    int32_t SpawnCount() const {
        if (limit < 0) return Wanted();
        // The dead can still be in the list, so hp decides who counts.
        const auto living = std::ranges::count_if(
            Stage().currentGame->creatures, [&](const AiCreature* c) { return c->hp.value > 0 && IsKin(c->def->id); });
        // With a limit of 5, 3 living and 4 wanted, 2 come. More living than the limit gives a
        // number below 0, which both callers take as none.
        return std::min(limit - static_cast<int32_t>(living), Wanted());
    }

    int32_t limit;  // none below 0
};

const CustomParams<LimitedSummoner> LimitedSummoner::PARAMS{Summoner::PARAMS, {{"limit", &LimitedSummoner::limit}}};

// Monsters of some kinds around the summoner, or anywhere.
class SummonSkill : public LimitedSummoner {
public:
    static const CustomParams<SummonSkill> PARAMS;

    // The -1 means no limit, unless the params give one.
    SummonSkill(const SkillDef& def, Creature& owner) : LimitedSummoner(def, owner, -1) {
        PARAMS.Read(def.customParams, *this);
        creatureDefs = KindsOf(creatureIds);
    }

protected:
    // The 0 keeps Spawn from drawing out of an empty list when no id was known.
    int32_t Wanted() const override { return creatureDefs.empty() ? 0 : count; }
    bool IsKin(int32_t id) const override { return std::ranges::find(creatureIds, id) != creatureIds.end(); }
    // A skill used on death may run when its owner is no longer active, and the inherited check
    // would then stop it.
    bool MaySpawn() const override { return owner.active || summoner.IsSkillOnDeath(*this); }

    void Spawn(int32_t spawnCount) override {
        for (int32_t i = 0; i < spawnCount; ++i) {
            const DVector3 point = NextPoint();
            Summon(*RandomUtils::GetRandom(creatureDefs), point);
        }
    }

private:
    static constexpr float Nearest = 0.9f, Farthest = 1.4f, SnapDistance = 3;

    DVector3 NextPoint() const {
        const DVector3& center = triggerAgent ? triggerAgent->pos : owner.pos;
        // Without a free tile a random place falls back to the ring, 0.9 to 1.4 around the trigger
        // agent or, if there is none, the owner.
        const std::optional<DVector3> tile = randomPlace ? RandomFreeTile() : std::nullopt;
        const DVector3 point = tile ? *tile : PointAround(center, Nearest, Farthest);
        const auto onMesh = Runtime::Navigation::nearest(Runtime::Vector3(point), SnapDistance);
        // Moved to the nearest point of the navigation mesh within 3; where there is none, the
        // point is used as it is.
        return onMesh ? *onMesh : point;
    }

    int32_t count = 1;
    bool randomPlace = false;
    std::vector<int32_t> creatureIds;
    Kinds creatureDefs;
};

const CustomParams<SummonSkill> SummonSkill::PARAMS{LimitedSummoner::PARAMS,
                                                    {{"count", &SummonSkill::count},
                                                     {"randomPlace", &SummonSkill::randomPlace},
                                                     {"creatureIds", &SummonSkill::creatureIds, Need::Required}}};

// A leader somewhere, with minions around it.
class SummonPackSkill : public LimitedSummoner {
public:
    static const CustomParams<SummonPackSkill> PARAMS;

    SummonPackSkill(const SkillDef& def, Creature& owner) : LimitedSummoner(def, owner, 1) {
        PARAMS.Read(def.customParams, *this);
        leaderDef = KindOf(leaderId);
        minionDefs = KindsOf(minionIds);
    }

protected:
    // The 1 is the leader. Without a known leader the count never gets above 0, so Spawn can use
    // leaderDef unchecked.
    int32_t Wanted() const override { return leaderDef ? minionCount + 1 : 0; }
    bool IsKin(int32_t id) const override {
        return id == leaderId || std::ranges::find(minionIds, id) != minionIds.end();
    }

    // A leader never comes alone, even where there is room for one only.
    void Spawn(int32_t spawnCount) override {
        const DVector3 place = RandomFreeTile().value_or(owner.pos);
        Summon(*leaderDef, place);
        // The spawnCount includes the leader. With a minionCount of 3, a spawnCount of 4 gives 3
        // minions, 2 gives 1, and 1 still gives 1, which goes one over the limit. A minionCount of
        // 0 gives none.
        const int32_t minions = minionDefs.empty() ? 0 : std::min(std::max(spawnCount - 1, 1), minionCount);
        for (int32_t i = 0; i < minions; ++i) {
            const DVector3 point = PointAround(place, Nearest, Farthest);
            Summon(*RandomUtils::GetRandom(minionDefs), point);
        }
    }

private:
    static constexpr float Nearest = 1.5f, Farthest = 2.5f;

    int32_t minionCount = 1;
    int32_t leaderId = 1;
    std::vector<int32_t> minionIds;
    const CreatureDef* leaderDef;
    Kinds minionDefs;
};

const CustomParams<SummonPackSkill> SummonPackSkill::PARAMS{
    LimitedSummoner::PARAMS,
    {{"minionCount", &SummonPackSkill::minionCount},
     {"leaderId", &SummonPackSkill::leaderId},
     {"minionIds", &SummonPackSkill::minionIds, Need::Required}}};

// Raises a monster from every corpse of the stage, but for those of its own kind.
class SummonOnCorpseSkill : public Summoner {
public:
    static const CustomParams<SummonOnCorpseSkill> PARAMS;

    SummonOnCorpseSkill(const SkillDef& def, Creature& owner) : Summoner(def, owner) {
        PARAMS.Read(def.customParams, *this);
        creatureDef = KindOf(creatureId);
    }

    void Update(float dTime) override {
        Summoner::Update(dTime);
        // An inactive owner stops the countdown; a batch already begun is kept but not raised.
        if (!owner.active || !creatureDef) return;
        for (const AiCreature* creature : Stage().currentGame->creatures) {
            // Without the check on the kind, monsters raised here would be raised again whenever
            // they fell.
            if (creature->hp.value > 0 || creature->def->id == creatureId) continue;
            // A corpse can be met on many updates; insert reports true only the first time, so
            // each id counts once.
            if (countedCreatures.insert(creature->id).second) AddCorpse(creature->pos);
        }
        if (needToSpawn.empty()) return;
        timeToSpawn -= dTime;
        // Raised after the loop, so no monster is made while creatures is being walked.
        if (timeToSpawn <= 0) Raise();
    }

private:
    // The first of a batch begins the rite.
    void AddCorpse(const DVector3& position) {
        needToSpawn.push_back(position);
        // The count includes the corpse's own place: 3 gives that and 2 points near it, at the
        // same height.
        for (int32_t i = 1; i < count; ++i) {
            const Runtime::Vector3 away = Runtime::Random::inBall();
            needToSpawn.push_back(position + away.withY(0));
        }
        // While the timer runs, a further corpse joins the batch and is raised with it, without a
        // new delay, animation or sound.
        if (timeToSpawn > 0) return;
        timeToSpawn = spawnTime;
        if (owner.behaviour) owner.behaviour->HandleAttackAnimation(def.animationTypeId);
        PlaySound(SoundKey::AttackStart);
    }

    void Raise() {
        PlaySound(SoundKey::Attack);
        // The exchange empties the list before the first Summon, so later corpses go into a batch
        // of their own.
        for (const DVector3& point : std::exchange(needToSpawn, {})) Summon(*creatureDef, point);
    }

    float spawnTime = 0.5f;
    int32_t count = 1;
    int32_t creatureId = 1;
    const CreatureDef* creatureDef;
    std::unordered_set<int32_t> countedCreatures;
    std::vector<DVector3> needToSpawn;
    float timeToSpawn = 0;
};

const CustomParams<SummonOnCorpseSkill> SummonOnCorpseSkill::PARAMS{Summoner::PARAMS,
                                                                    {{"spawnTime", &SummonOnCorpseSkill::spawnTime},
                                                                     {"count", &SummonOnCorpseSkill::count},
                                                                     {"creatureId", &SummonOnCorpseSkill::creatureId}}};

}  // namespace Korvath::Model::Skills

// Summoner and LimitedSummoner serve as bases only and have no line here.
template struct Korvath::Model::NamedClass<Korvath::Model::Skills::SummonSkill>;
template struct Korvath::Model::NamedClass<Korvath::Model::Skills::SummonPackSkill>;
template struct Korvath::Model::NamedClass<Korvath::Model::Skills::SummonOnCorpseSkill>;
