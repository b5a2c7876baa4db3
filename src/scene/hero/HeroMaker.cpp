/*
 * Builds the hero's agent from the saved record, ties it to his scene object and dresses that
 * object, then takes it apart again between stages. InitPlayer does the first in a fixed order:
 * agent, view, controllers, abilities, saved state, equipment, and last the entry into the game.
 * ResetPlayerObject writes hp, charge and the last chance back into sceneData, from where
 * ApplySavedState reads them for the next hero. It also removes the parts InitPlayer adds, since
 * the object itself stays.
 */
#include "scene/hero/HeroMaker.h"

#include "battle/Hero.h"
#include "battle/KorvathGame.h"
#include "battle/effects/Effects.h"
#include "battle/hero/AbilityResolver.h"
#include "battle/hero/ActiveSkill.h"
#include "battle/hero/IHeroSkill.h"
#include "battle/hero/IWeaponFeature.h"
#include "battle/skills/WeaponSkill.h"
#include "common/MobileLogger.h"
#include "data/HeroParams.h"
#include "data/HeroParamsLoader.h"
#include "data/Items.h"
#include "data/Progress.h"
#include "data/SceneData.h"
#include "data/UserProfile.h"
#include "game/config/ConfigRepository.h"
#include "runtime/base/Error.h"
#include "runtime/physics/Navigation.h"
#include "runtime/scene/SceneObject.h"
#include "scene/HeroBehaviour.h"
#include "scene/Navigation.h"
#include "scene/animation/HeroAnimationController.h"
#include "scene/animation/HeroWeaponKeeper.h"
#include "scene/animation/MissileTrailKeeper.h"
#include "scene/controls/EnemyScanner.h"
#include "scene/controls/GuiControls.h"
#include "scene/controls/KeyboardControls.h"
#include "scene/hero/KorvathMeshCombiner.h"
#include "scene/makers/PartOf.h"
#include "services/DebugUtils.h"
#include "services/GameRegister.h"

namespace Korvath::Game::Scene {

using ::Client::Animation::HeroAnimationController;
using ::Client::Animation::HeroWeaponKeeper;
using ::Client::Engine::HeroBehaviour;
using Common::EquipmentType;
using Common::ResourceRarity;
using Controls::Scan::EnemyScanner;
using Drund::Agents::Hero;
using Movement::NavMeshNavigation;

namespace Equipped = Model::HeroStructureEx;

namespace {

constexpr int32_t PLAYER_ID = 1;

// The skill as what its place on the hero needs; none stays none.
template <class T>
std::unique_ptr<T> skillAs(std::unique_ptr<Drund::Skills::CreatureSkill> made) {
    if (!made) return nullptr;
    T* wanted = dynamic_cast<T*>(made.get());
    if (!wanted)
        throw Runtime::InvalidCastError("The hero can't bear a " + Runtime::typeName(typeid(*made)) + " as his " +
                                        Runtime::typeName<T>() + ".");
    // Let go only after the cast has worked; until then made still owns the skill and frees it if
    // the throw comes.
    made.release();
    return std::unique_ptr<T>(wanted);
}

template <class T>
void removePart(Runtime::SceneObject& object) {
    if (T* part = object.get<T>()) object.destroy(*part);
}

void enableWalker(const Runtime::SceneObject& object, bool enabled) {
    if (auto* walker = object.get<Runtime::Walker>()) walker->setEnabled(enabled);
}

}  // namespace

HeroMaker::HeroMaker(Drund::KorvathGame& game)
    : game(game), sceneData(GameRegister::Get<Model::UserProfile>()->GetSceneData()) {}

void HeroMaker::InitPlayer(SceneObject& heroObject, double x, double z) {
    Hero& hero = CreatePlayerAgent();
    // The object keeps its height; only x and z are given.
    heroObject.setPosition({static_cast<float>(x), heroObject.position().y, static_cast<float>(z)});
    hero.Place(x, z);
    auto& view = partOf<HeroBehaviour>(heroObject);
    view.SetAgent(hero);

    // Added afresh for each stage. ResetPlayerObject must have removed the old ones, or the object
    // would bear them twice; the walker stays and is only switched on and off.
    heroObject.add<HeroAnimationController>().Init(heroObject, view);
    heroObject.add<EnemyScanner>();
    hero.navigation = heroObject.add<NavMeshNavigation>();
    enableWalker(heroObject, true);

    const auto& resolver = *GameRegister::Get<Model::Agents::AbilityResolver>();
    resolver.ApplyAbilities(hero, sceneData->abilities);
    resolver.ApplyAbilities(hero, sceneData->equipAbilities);
    // Comes after the abilities, so that the hp and charge carried over are set last and not
    // changed by them.
    ApplySavedState(hero);
    ApplyEquipment(heroObject, sceneData->hero, hero.HeroWeapon(), false);
    view.InitOnStart();
    // Last, so the game gets a hero who is complete.
    game.AddPlayer(PLAYER_ID, hero);
}

Hero& HeroMaker::CreatePlayerAgent() {
    const HeroRecord& record = sceneData->hero;
    const auto& repo = *GameRegister::Get<Config::ConfigRepository>();
    const auto params = GameRegister::Get<Model::Agents::HeroParamsLoader>()->FromHeroStructure(
        record, *GameRegister::Get<Model::UserProfile>());
    // Items change the params before the hero is made from them.
    GameRegister::Get<Model::Agents::ItemPropertyService>()->ApplyToHeroParams(record, *params);

    Hero& hero = game.Make<Hero>(params);
    hero.petParams = GameRegister::Get<Model::Agents::PetParamLoader>()->FromHeroStruct(record);
    hero.SetWeapon(
        skillAs<Drund::Skills::WeaponSkill>(repo.MakeSkillInstance(Equipped::GetWeaponSkillId(record), hero)));

    const auto* weapon = Equipped::GetWeaponResource(record);
    if (weapon && weapon->rarity >= ResourceRarity::EPIC) {
        // Built on the weapon skill set above, so SetWeapon must come first. Weapons below EPIC
        // get no feature.
        auto feature = repo.MakeWeaponFeatureInstance(hero.weapon.get(), hero, weapon->rarity);
        if (feature) feature->Start();
        hero.SetWeaponEffect(std::move(feature));
    }
    const auto* resource = Equipped::GetHeroResource(record);
    if (resource && resource->passiveSkillId > 0) {
        // A passive skill that is no PeriodicSkill makes skillAs throw, and the hero is not
        // finished.
        auto passive = skillAs<Model::Skills::PeriodicSkill>(repo.MakeSkillInstance(resource->passiveSkillId, hero));
        if (passive) hero.passiveSkills.push_back(std::move(passive));
    }
    // Only the amulet brings an active skill here, so ApplySavedState and ResetPlayerObject must
    // reckon with a hero who has none.
    if (const auto* amulet = Equipped::GetEquipmentResource(record, EquipmentType::AMULET))
        hero.SetActiveSkill(repo.MakeActiveSkillInstance(amulet->id, hero));
    if (resource) Model::Common::SoundGroupEx::MergeSounds(hero, resource->sounds);
    return hero;
}

void HeroMaker::ApplySavedState(Hero& hero) {
    // A saved 0 means nothing to carry over: the hero keeps the hp he was made with, while a saved
    // 340 sets him to 340.
    if (sceneData->lastChapterHp > 0) hero.hp.ChangeTo(sceneData->lastChapterHp, true);
    if (sceneData->lastChapterCharge > 0 && hero.activeSkill) hero.activeSkill->SetCharge(sceneData->lastChapterCharge);
    hero.lastChanceUsed = sceneData->lastChanceUsed;
    hero.stats.OnLevelStart(*sceneData);
}

void HeroMaker::ApplyEquipment(SceneObject& object, const HeroRecord& hero, const IHeroSkill* weaponSkill,
                               bool isMenu) {
    const auto* weapon = Equipped::GetWeaponResource(hero);
    // No weapon becomes an empty name, which the other overload takes as the bare hand.
    ApplyEquipment(object, Equipped::GetArmorSetIndex(hero), weapon ? std::string(weapon->family) : "", weaponSkill,
                   isMenu);
}

void HeroMaker::ApplyEquipment(SceneObject& object, int16_t armorSetIndex, const std::string& weaponName,
                               const IHeroSkill* weaponSkill, bool isMenu) {
    if (auto* body = object.get<Baking::KorvathMeshCombiner>()) {
        // A failed bake is logged and reported but goes no further, so the figure still gets its
        // weapon below.
        try {
            body->Prepare();
            body->Bake(armorSetIndex, isMenu);
        } catch (const std::exception& error) {
            Quorvane::Logging::MobileLogger::logError("Failed to combine mesh", error);
            Utils::DebugUtils::reportBug(error, false);
        }
    }
    auto* weapons = object.get<HeroWeaponKeeper>();
    if (weapons && weaponName.empty())
        weapons->Select(0);  // the bare hand
    else if (weapons)
        weapons->Select(weaponName);

    // Without a skill or an attack type the trail and material stay as they were.
    if (!weaponSkill || weaponSkill->AttackTypeName().empty()) return;
    if (auto* trails = object.get<Animation::MissileTrailKeeper>()) trails->SelectTrail(weaponSkill->AttackTypeName());
    if (weapons) weapons->SetWeaponMaterial(weaponSkill->AttackTypeName());
}

void HeroMaker::ResetPlayerObject(SceneObject* heroObject) {
    if (!heroObject) return;
    auto* view = heroObject->get<HeroBehaviour>();
    if (Hero* hero = view ? view->GetHero() : nullptr) {
        for (const auto& skill : hero->passiveSkills) skill->Halt();  // nobody lands in the next stage
        // Read before the effects go and the view is cleared, so neither can alter or lose what is
        // saved.
        sceneData->lastChapterHp = hero->hp.value;
        sceneData->lastChapterCharge = hero->activeSkill ? hero->activeSkill->GetCharge() : 0;
        sceneData->lastChanceUsed = hero->lastChanceUsed;
        hero->effects->RemoveAll();
    }
    if (view) view->Clear();
    enableWalker(*heroObject, false);
    // The controls go as well, though InitPlayer does not add them.
    removePart<::Client::Controls::GuiControls>(*heroObject);
    removePart<::Client::Controls::KeyboardControls>(*heroObject);
    removePart<NavMeshNavigation>(*heroObject);
    removePart<EnemyScanner>(*heroObject);
    removePart<HeroAnimationController>(*heroObject);
}

}  // namespace Korvath::Game::Scene
