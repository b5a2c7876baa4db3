/*
 * Checks the resolved records of weapons, creatures, pets, heroes and amulets against each other,
 * the templates and the sounds. The fixture fills the repository and turns console messages above
 * plain information into failures. Most rules meet in checkSkill, which looks at parameters,
 * missile, timing and sounds, and which checkMissile calls again for skills that a missile sets
 * off at its end. checkCreature runs it over a creature's skills and then compares ranges with the
 * measures of its body. Such measures are read from a temporary copy of the template, so they must
 * be read before the copy is destroyed.
 */
#include <cmath>
#include <map>

#include "../../data/DesignCheck.h"
#include "battle/CreatureDef.h"
#include "battle/CustomParams.h"
#include "battle/skills/SkillDef.h"
#include "data/Cfg.h"
#include "data/Items.h"
#include "data/Progress.h"
#include "game/config/ConfigRepository.h"
#include "game/config/JsonConfigResolver.h"
#include "runtime/base/Console.h"
#include "runtime/physics/Collider.h"
#include "runtime/physics/Navigation.h"
#include "runtime/scene/Resources.h"
#include "runtime/scene/Scene.h"
#include "runtime/scene/SceneObject.h"
#include "scene/animation/NeutralAnimationController.h"
#include "scene/hazards/DamageZones.h"
#include "scene/makers/CreatureMaker.h"
#include "scene/visuals/CollisionHandlers.h"

using namespace Korvath::Game::Config;
using Drund::Skills::SkillDef;
using Korvath::Model::Agents::CreatureDef;
using Korvath::Model::Agents::CreatureTag;
using Korvath::Model::Common::AttackType;
using Korvath::Model::Skills::MissileDef;
using Runtime::format;

// The shipped weapons, creatures and amulets: what the records name exists, and they keep to the rules that the battle
// relies on.
namespace {

constexpr std::string_view SKILLS = "Korvath.Model.Skills.";
constexpr float LATEST_STAMP = 0.6f;  // of a run, since hard stages shorten the run and not its stamps
constexpr float HERO_RADIUS = 0.1f;   // by which attacks reach farther
constexpr float ELBOW_ROOM = 0.4f;    // that he leaves between himself and a walker's edge
constexpr float NEAREST = 1.5f;       // beside him comes up who was hidden

class DesignedRecords : public DesignData {
protected:
    DesignedRecords() {
        JsonConfigResolver::ProcessAll(repository);
        // The fixture is built anew for each test, so a complaint from resolving the records fails
        // all tests here, though their bodies still run.
        for (const auto& entry : Runtime::Console::entries())
            if (entry.kind != Runtime::Console::Kind::Info) ADD_FAILURE() << entry.message;
    }

    void expectTemplate(const std::string& path) {
        expect(Runtime::Resources::objectTemplate(path), "there is no template " + path);
    }
    // Takes the common base of whatever carries sounds, so skills, creatures and amulet skills
    // share this check.
    void expectSounds(const Korvath::Model::Common::ISoundGroup& group) {
        for (const auto& [key, sound] : group.sounds) expect(sounds.contains(sound), "there is no sound " + sound);
    }
    void checkParams(const std::string& className, const Runtime::Value& params);
    void checkMissile(const SkillDef& skill);
    void checkSkill(const SkillDef& skill);
    void checkTiming(const SkillDef& skill);
    void checkHeard(const SkillDef& skill);
    void checkStrikeIsHeard(const std::string& zone);
    void checkCreature(const CreatureDef& creature);
    void checkBlasts(const CreatureDef& creature);
    void checkShields(const CreatureDef& creature);
    void checkMinion(int32_t id);

    // Reports an unknown id and returns null, so callers only have to stop. The repository keeps
    // ownership.
    const SkillDef* weapon(int32_t id) {
        const auto* found = repository.GetSkills().get(id);
        expect(found, format("there is no weapon {0}", id));
        return found ? found->get() : nullptr;
    }

    ConfigRepository repository;
};

// Compares the whole name after the prefix, inner parts included: "JumpSkill" doesn't match
// "JumpAndShootSkill", and hero skills must be asked for as "Heroic.HeroWeaponSkill".
bool isNamed(const SkillDef& skill, std::string_view name) {
    return skill.skillType == std::string(SKILLS) + std::string(name);
}

// Looks at the keys first and then at what their values point to. A misspelt key would otherwise
// go unnoticed, as would a name that leads to no template or creature.
void DesignedRecords::checkParams(const std::string& className, const Runtime::Value& params) {
    static const std::set<std::string> READ_BY_OTHERS = {"unarmed", "addPierce"};  // the leap, the chapter runner
    for (const std::string& key : Korvath::Model::ParamKeys::Misspelt(className, params))
        expect(READ_BY_OTHERS.contains(key), format("{0} doesn't read \"{1}\"", className, key));

    // The folder in which the value of a key is looked up: "effect" with the value "Spark" must
    // lead to "Prefabs/Effects/Spark". A new parameter that names a template is checked only once
    // it is listed here.
    static const std::map<std::string_view, std::string> FOLDERS = {{"prefabName", "Missiles"},
                                                                    {"damageZoneOnCharge", "Missiles"},
                                                                    {"damageZoneOnAppear", "Missiles"},
                                                                    {"shardsPrefabName", "Missiles"},
                                                                    {"meteorsPrefabName", "Missiles"},
                                                                    {"ghostPrefabName", "Missiles"},
                                                                    {"effect", "Effects"},
                                                                    {"effectName", "Effects"},
                                                                    {"effectOnSpawn", "Effects"},
                                                                    {"effectOnLanding", "Effects"},
                                                                    {"explosionPrefabName", "Effects"},
                                                                    {"sealPrefabName", "Effects"},
                                                                    {"cloudPrefabName", "Effects"}};
    for (const auto& [key, value] : params.toMap()) {
        if (const auto folder = FOLDERS.find(key); folder != FOLDERS.end())
            expectTemplate("Prefabs/" + folder->second + "/" + value.toText());
        // These keys hold a single id and the next two a list of them; both go through the same
        // check of the minion.
        if (key == "creatureId" || key == "leaderId") checkMinion(Cfg::ParseInt(value));
        if (key == "creatureIds" || key == "minionIds")
            for (const auto& id : value.toList()) checkMinion(Cfg::ParseInt(id));
    }
}

// Coins are experience: whoever let the summoner live would grow without end.
void DesignedRecords::checkMinion(int32_t id) {
    const auto* minion = repository.GetCreatures().get(id);
    expect(minion, format("it summons {0}, which isn't there", id));
    if (minion) expect((*minion)->coins == 0, format("it summons {0}, which has coins", (*minion)->templateName));
}

void DesignedRecords::checkMissile(const SkillDef& skill) {
    // These skills can't do without a missile; for others a missing one is fine and ends the check
    // below.
    for (const char* name : {"DamageZoneSkill", "BreathSkill", "RetaliationSkill"})
        expect(!isNamed(skill, name) || skill.missileDef, format("{0} needs a missile", name));
    if (!skill.missileDef) return;
    const MissileDef& missile = *skill.missileDef;
    expectTemplate("Prefabs/Missiles/" + missile.templateName);
    // An empty name means that nothing is left behind when the missile ends.
    if (!missile.templateOnDestroy.empty()) expectTemplate("Prefabs/Missiles/" + missile.templateOnDestroy);
    expect(missile.speed > 0, "its missile has no speed");
    // Goes down the chain of missiles and skills until a skill has no missile or sets off nothing
    // more. A chain that led back to itself would never end.
    for (const auto& next : missile.skillsOnDestroy) checkSkill(*next);
}

void DesignedRecords::checkTiming(const SkillDef& skill) {
    const auto& stamps = skill.attackTimeStamps;
    // Equal neighbours pass, since only a step back breaks the order.
    expect(std::is_sorted(stamps.begin(), stamps.end()), "its time stamps don't ascend");
    // A totalTime of 2 allows a last stamp of up to 1.2. The small addition keeps rounding from
    // failing a stamp right at the limit, and a skill without stamps has nothing to keep to.
    expect(stamps.empty() || stamps.back() <= LATEST_STAMP * skill.totalTime + 0.0001f,
           format("{0}: its last time stamp lies above 0.6 of totalTime", skill.skillType));
}

void DesignedRecords::checkHeard(const SkillDef& skill) {
    using Korvath::Model::Common::SoundKey;
    const bool jumps = isNamed(skill, "JumpSkill") || isNamed(skill, "JumpAndShootSkill");
    // Each row holds the sound, whether its moment can come for this skill, and the word for the
    // message. A damageRadius that isn't a number means that the missile doesn't explode, so the
    // sound is asked for only with a real radius.
    const std::tuple<SoundKey, bool, std::string_view> moments[] = {
        {SoundKey::Exploded, skill.missileDef && !std::isnan(skill.missileDef->damageRadius), "explodes"},
        {SoundKey::HitWall, isNamed(skill, "Heroic.HeroWeaponSkill"), "bounces off walls"},
        {SoundKey::JumpStart, jumps, "jumps"},
        {SoundKey::JumpEnd, jumps, "lands"}};
    for (const auto& [key, happens, doing] : moments)
        expect(!happens || skill.sounds.contains(key), format("{0} {1} in silence", skill.skillType, doing));
}

// Expects `place` to name the record already, since the messages below mostly speak of "it".
void DesignedRecords::checkSkill(const SkillDef& skill) {
    checkParams(skill.skillType, skill.customParams);
    checkMissile(skill);
    checkTiming(skill);
    checkHeard(skill);
    expectSounds(skill);
    if (isNamed(skill, "SummonSkill"))
        expect(Cfg::GetInt(skill.customParams, "limit", -1) > 0, "a summoner needs a limit");
}

void DesignedRecords::checkStrikeIsHeard(const std::string& zone) {
    const auto* source = Runtime::Resources::objectTemplate("Prefabs/Missiles/" + zone);
    // Nothing is said here, because checkParams has already reported the missing template to the
    // only caller.
    if (!source) return;
    Runtime::SceneObject& copy = Runtime::copy(*source);
    const auto* strike = copy.get<Korvath::Game::Behaviours::Obstacles::DelayedDamageZone>();
    // A template without the delayed zone fails as well, because the sound is only looked up once
    // the zone is found.
    expect(strike && sounds.contains(strike->sound), zone + " strikes in silence");
    copy.destroy();
}

// Whoever stands still when it begins is still there when it comes.
void DesignedRecords::checkBlasts(const CreatureDef& creature) {
    for (const auto& skill : creature.skillDefs) {
        if (isNamed(*skill, "SuicideSkill"))
            for (const auto& blast : creature.skillsOnDeath)
                expect(Cfg::GetFloat(blast->customParams, "radius", 1) > skill->range + HERO_RADIUS,
                       "it blows itself up out of reach");
        const std::string zone = Cfg::GetString(skill->customParams, "damageZoneOnAppear", "");
        const auto* source = zone.empty() ? nullptr : Runtime::Resources::objectTemplate("Prefabs/Missiles/" + zone);
        // Covers skills that name no zone as well as names without a template; checkCreature has
        // already had the latter reported through checkSkill.
        if (!source) continue;
        Runtime::SceneObject& copy = Runtime::copy(*source);
        const auto* quake = copy.get<Korvath::Game::Behaviours::Obstacles::DelayedDamageZone>();
        // Zones that strike without delay carry no such component and pass.
        expect(!quake || quake->radius > NEAREST, zone + " never reaches whom it comes up beside");
        copy.destroy();
    }
}

void DesignedRecords::checkShields(const CreatureDef& creature) {
    // Gives the period and the duration of the passive skill with this name, or nothing if the
    // creature lacks it. If it has several, the last one counts.
    const auto timesOf = [&](std::string_view name) {
        std::vector<float> times;
        for (const auto& skill : creature.passiveSkills)
            if (isNamed(*skill, name)) times = {skill->totalTime, Cfg::GetFloat(skill->customParams, "duration", 1)};
        return times;
    };
    const auto shown = timesOf("PeriodicShieldsSkill");
    // Shields shown for 2 out of every 8 seconds need an immunity with the same 8 and 2. Another
    // duration or no immunity at all fails, but an immunity without shields passes.
    expect(shown.empty() || shown == timesOf("PeriodicImmunitySkill"), "it shows shields while hits count in full");
}

void DesignedRecords::checkCreature(const CreatureDef& creature) {
    place = creature.ToString();
    // Pets lie in a folder of their own, so the kind of AI decides which path is built.
    const bool pet = creature.aiType.ends_with("PetGuardian");
    const std::string path = pet ? Korvath::Game::Scene::CreatureMaker::PetTemplatePath + creature.templateName
                                 : Korvath::Game::Scene::CreatureMaker::BuildMonsterTemplatePath(creature);
    expectTemplate(path);
    expectSounds(creature);
    expect(creature.baseHpLevel > 0, "it has no hit points");
    expect(!pet || creature.collisionDamage == 0, "a pet would hurt its hero");
    // All four lists go through the same checks, so a skill on death or on touch is held to the
    // same rules as an attack.
    for (const auto* group :
         {&creature.skillDefs, &creature.skillsOnDeath, &creature.passiveSkills, &creature.collisionSkills})
        for (const auto& skill : *group) {
            checkSkill(*skill);
            for (const char* name : {"JumpSkill", "JumpAndShootSkill", "BlinkAndHitSkill", "HideSkill"})
                expect(!creature.flying || !isNamed(*skill, name), format("{0} needs feet on the ground", name));
        }
    // For attacks a totalTime of 0 isn't refused here, but for passive skills it is the time
    // between two rounds.
    for (const auto& skill : creature.passiveSkills) expect(skill->totalTime > 0, "a passive skill needs its period");
    checkBlasts(creature);
    checkShields(creature);
    // What follows is about the first attack, and front() must not be called on an empty list.
    if (creature.skillDefs.empty()) return;

    const SkillDef& first = *creature.skillDefs.front();
    // The range of a fresh SkillDef stands for one that the record leaves out.
    expect(first.range != SkillDef().range, "its first attack gives no range, by which the hero's rings tell it");
    expect(!isNamed(first, "BlinkAndHitSkill") || first.cooldownOnStart, "it strikes whoever has just come in");
    // The melee skill is tied to an AI that closes in, so its name must end in "Chaser".
    expect(!isNamed(first, "MeleeWeaponSkill") || creature.aiType.ends_with("Chaser"), "it never walks up to anybody");
    const auto* body = Runtime::Resources::objectTemplate(path);
    // A missing body was already reported through expectTemplate, and the measures below matter
    // only for a blow at close range.
    if (!body || !isNamed(first, "MeleeWeaponSkill")) return;
    Runtime::SceneObject& copy = Runtime::copy(*body);
    const auto* shape = copy.get<Runtime::CapsuleCollider>();
    // The range counts from the middle of the body, so it must be longer than the body's own
    // radius.
    expect(shape && first.range > shape->radius, "its blow doesn't reach out of its own body");
    const auto* feet = copy.get<Runtime::Walker>();
    // The walker's radius and the room the hero leaves make up the gap to bridge: with a radius of
    // 0.5 it is 0.9, and as the hero's own 0.1 helps, the range must be above 0.8. A body without
    // a walker is let through.
    expect(!feet || first.range + HERO_RADIUS > feet->radius + ELBOW_ROOM,
           "it would stand beside the hero and not reach him");
    // Frees the copy together with the components that shape and feet point to.
    copy.destroy();
}

}  // namespace

TEST_F(DesignedRecords, EveryWeaponIsHeldByItsHero) {
    each("Weapons", data->WeaponResources, [&](Korvath::Resources::Items::Currency::WeaponResource& item, int) {
        // Only ids that are multiples of ten are looked up: 120 is checked, 121 isn't.
        if (item.id % 10 != 0) return;
        const SkillDef* skill = weapon(item.id);
        if (!skill) return;
        // Heroes are numbered from 1 and stored from 0, so hero 1 is at index 0, and heroId must
        // lie between 1 and their number.
        const auto& hero = data->Heroes[static_cast<size_t>(item.heroId - 1)];
        const bool ranged = hero.attackType == AttackType::Range;
        // The way the hero attacks decides which of the two hero skills his weapon must have.
        expect(isNamed(*skill, ranged ? "Heroic.HeroWeaponSkill" : "Heroic.HeroMeleeSkill"), "another hero's weapon");
        const auto* feature = skill->weaponFeatureDef.get();
        expect(feature, "it has no feature for its epic items");
        if (!feature) return;
        expectTerm(feature->descriptionKey);
        checkParams(feature->controllClass, feature->customParams);
        expect(!feature->values.empty(), "its feature has no values");
        expect(ranged || !feature->controllClass.ends_with("PierceFeature"), "a blade pierces nobody");
    });
    // This second pass takes in skills that belong to no weapon item too, such as bare hands and
    // leaps, and sets `place` itself.
    for (const auto& [id, skill] : repository.GetSkills()) {
        place = format("{0} ({1})", skill->name, id);
        checkSkill(*skill);
        const bool melee = isNamed(*skill, "Heroic.HeroMeleeSkill");
        if (!melee && !isNamed(*skill, "Heroic.HeroWeaponSkill")) continue;
        // With a totalTime of 1 and no cooldown, one attack takes one second, so a speed factor of
        // 2 means two attacks a second.
        expect(skill->totalTime == 1 && skill->cooldownTime == 0, "its speed must be attacks a second");
        // Only the presence of the angle is asked for, not its size.
        expect(!melee || skill->customParams.get("cleaveAngle"),
               "only a cleave tells the hero's listeners of its hits");
    }
}

TEST_F(DesignedRecords, HeroesLeapAndFightBareHanded) {
    each("Heroes", data->Heroes, [&](Korvath::Resources::HeroResource& hero, int) {
        const SkillDef* unarmed = weapon(hero.unarmedWeaponId);
        // The lookup comes first, so an unknown id fails here without being read.
        expect(unarmed && Cfg::GetBool(unarmed->customParams, "unarmed"), "its unarmedWeaponId is no unarmed weapon");
        // 0 means that the hero has no leap, which is allowed.
        if (hero.passiveSkillId == 0) return;
        const SkillDef* leap = weapon(hero.passiveSkillId);
        if (!leap) return;
        expect(leap->totalTime > 0.5f, "he would strike in mid-air");
        // Goes through the melee weapons of all heroes, not just his own. The longest one sets the
        // measure: if it reaches 1.5, the leap must reach farther than 3.5.
        for (const auto& [id, skill] : repository.GetSkills())
            expect(!isNamed(*skill, "Heroic.HeroMeleeSkill") || leap->range > skill->range + 2,
                   "he would never charge");
    });
}

TEST_F(DesignedRecords, EveryAmuletHasItsSkill) {
    each("Amulets", data->AmuletResources, [&](Korvath::Resources::Items::Currency::AmuletResource& item, int) {
        // Amulet skills are kept apart from the weapons, under the id of the item. Unlike weapons,
        // items are checked whatever their last digit.
        const auto* skill = repository.GetActiveSkills().get(item.id);
        expect(skill, format("there is no amulet skill {0}", item.id));
        if (!skill) return;
        checkParams((*skill)->skillType, (*skill)->customParams);
        expectSounds(**skill);
        expect((*skill)->requiredCharge > 0, "it needs no charge");
        // checkParams has made sure that these templates exist; here they must also be heard when
        // they strike.
        for (const auto& [key, value] : (*skill)->customParams.toMap())
            if (key == "meteorsPrefabName" || key == "shardsPrefabName") checkStrikeIsHeard(value.toText());
    });
}

TEST_F(DesignedRecords, SpheresAndWhoIsMetOnTheWayAreHeard) {
    // The return type must be spelt out as a reference, since plain deduction would drop it and
    // try to return the scene object by value.
    const auto copy = [](const std::string& name) -> auto& {
        return Runtime::copy(*Runtime::Resources::objectTemplate(name));
    };
    for (const char* sphere : {"Energy", "Fire", "Ice", "Poison"}) {
        const auto* ball =
            copy(format("Hero/{0}Sphere", sphere)).get<Korvath::Game::Scene::Effects::AiCreatureCollisionHandler>();
        expect(sounds.contains(ball->soundFx), format("{0} hits in silence", sphere));
    }
    for (const char* name : {"Angel", "Trainer", "Merchant", "FortuneWheel"}) {
        const auto* figure =
            copy(format("Prefabs/Creatures/Npc/{0}", name)).get<Client::Animation::NeutralAnimationController>();
        // Coming and leaving have separate sounds, and both must be known.
        expect(sounds.contains(figure->spawnSound), format("{0} comes in silence", name));
        expect(sounds.contains(figure->disappearSound), format("{0} leaves in silence", name));
    }
}

TEST_F(DesignedRecords, CreaturesKeepToTheRules) {
    // Pets are in the same collection, so this loop checks their bodies too.
    for (const auto& [id, creature] : repository.GetCreatures()) checkCreature(*creature);
    each("Pets", data->PetResources, [&](Korvath::Resources::Items::Currency::PetResource& pet, int) {
        // Only pets whose id is a multiple of ten need a creature with the same id; the others are
        // let through.
        expect(pet.id % 10 != 0 || repository.GetCreatures().contains(pet.id), "this pet has no body");
    });
}
