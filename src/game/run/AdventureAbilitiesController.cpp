/*
 * Keeps four pools of abilities with the number of picks left in each, draws random offers from
 * them and books what the hero takes. The pools are filled anew when a game starts, from the
 * resources, the current chapter, the hero and his pet. A pick lowers the counts in the pools and,
 * unless it is consumable, is stored in the scene data. Resuming refills the pools and replays the
 * stored picks against them. stagesHistory must be set before common abilities are drawn, as the
 * top tier check reads it.
 */
#include "game/run/AdventureAbilitiesController.h"

#include <algorithm>

#include "battle/Hero.h"
#include "battle/hero/AbilityResolver.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "data/SceneData.h"
#include "data/UserProfile.h"
#include "game/run/AdventureLevelUpController.h"
#include "game/run/GameContext.h"
#include "game/run/SceneLoader.h"
#include "protocol/Profile.h"
#include "runtime/base/Random.h"
#include "scene/GameMaster.h"
#include "scene/HeroBehaviour.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"

namespace Korvath::Game::Player {

namespace {

constexpr size_t STAGES_LOOKED_AT = 3;  // runs that fell short of the best one

bool Names(const std::vector<std::string>& npcs, std::string_view name) {
    return std::ranges::find(npcs, name) != npcs.end();
}

// On the highest level further ones come too late: the run is almost over.
bool IsOfUse(Model::Abilities::AbilityType ability) {
    // Asked at each draw instead of when the pools are filled, because the hero's level rises in
    // between.
    return ability != Model::Abilities::AbilityType::XpBonus ||
           !GameRegister::Get<AdventureLevelUpController>()->IsMaxLvl();
}

}  // namespace

AdventureAbilitiesController::AdventureAbilitiesController()
    : resManager(GameRegister::Get<Resources::ResourceManager>()), profile(GameRegister::Get<Model::UserProfile>()) {}

void AdventureAbilitiesController::Init() {
    // The flag is ignored, so the pools are refilled at each start of a game. A
    // ResumeFromSavePoint that ran before this signal would lose the picks it has withdrawn.
    GameRegister::Get<Korvath::Scene::SceneLoader>()->OnGameStarted.add([this](bool) { ResetAbilities(); });
}

void AdventureAbilitiesController::ResetAbilities() {
    // Emptied first, or abilities that no longer qualify would stay from the run before.
    commonAbilitiesPool = angelAbilitiesPool = trainerAbilitiesPool = topTierAbilitiesPool = {};
    for (const auto& [id, ability] : resManager->GetAbilities()) {
        // An ability with unlockChapter 3 is passed over in chapter 2 and joins from chapter 3 on.
        if (profile->GetCurrentChapter() < ability->unlockChapter || !MeetsPrerequisites(*ability)) continue;
        const AbilityType type = ability->abilityType;
        // An ability that requires an NPC stays out of the common offers and can reach only the
        // pools of the NPCs below. One with a tier other than 0 goes into both the common and the
        // top tier pool.
        if (ability->requiredNPCs.empty()) {
            commonAbilitiesPool.set(type, ability->maxLevel);
            if (ability->tier != 0) topTierAbilitiesPool.set(type, ability->maxLevel);
        }
        if (Names(ability->allowedForNPCs, AngelNpcName)) angelAbilitiesPool.set(type, ability->maxLevel);
        if (Names(ability->allowedForNPCs, TrainerNpcName)) trainerAbilitiesPool.set(type, ability->maxLevel);
    }
}

// An empty heroIds admits every hero. The pet's name is searched for anywhere in the prerequisite
// text, and a negative pet id counts as having no pet.
bool AdventureAbilitiesController::MeetsPrerequisites(const Resources::AbilityResource& ability) const {
    const auto& hero = profile->GetSceneData()->hero;
    if (!ability.heroIds.empty() && std::ranges::find(ability.heroIds, hero->id) == ability.heroIds.end()) return false;
    const bool needsPet = ability.prerequisite.find(PetPrerequisiteName) != std::string::npos;
    return !needsPet || Model::HeroStructureEx::GetPetId(hero) >= 0;
}

// Shuffles all that can be offered and then cuts the list, so each candidate has a chance. Fewer
// than count come back when the pool runs low, and none from an empty one. count must not be
// negative: the cast would make it huge and nothing would be cut.
std::vector<AdventureAbilitiesController::AbilityType> AdventureAbilitiesController::GetRandomAbilities(
    const Pool& pool, int32_t count) {
    std::vector<AbilityType> offered;
    for (const auto& [type, left] : pool)
        if (left > 0 && IsOfUse(type)) offered.push_back(type);
    Runtime::Random::shuffle(offered);
    if (offered.size() > static_cast<size_t>(count)) offered.resize(static_cast<size_t>(count));
    return offered;
}

std::vector<AdventureAbilitiesController::AbilityType> AdventureAbilitiesController::GetRandomCommonAbilities(
    int32_t count) const {
    if (!IsTopTierAbilityAvailable()) return GetRandomAbilities(commonAbilitiesPool, count);
    // For a count of 3, one comes from the top tier and two from the common pool. If the top tier
    // has nothing to offer, all three are common.
    auto offered = GetRandomAbilities(topTierAbilitiesPool, 1);
    const auto others = GetRandomAbilities(commonAbilitiesPool, count - static_cast<int32_t>(offered.size()));
    offered.insert(offered.end(), others.begin(), others.end());
    return offered;
}

bool AdventureAbilitiesController::IsAnyCommonAbilityLeft() const {
    return std::ranges::any_of(commonAbilitiesPool,
                               [](const auto& entry) { return entry.second > 0 && IsOfUse(entry.first); });
}

// Who begins, and who got stuck, is helped along.
bool AdventureAbilitiesController::IsTopTierAbilityAvailable() const {
    const int32_t chapter = profile->GetCurrentChapter();
    // With the boosted start, a player below level 3 in chapter 1 gets top tier offers whatever
    // his history.
    if (Settings::GameSettings::GameStartBoosted && chapter == 1 && profile->GetLevel() < 3) return true;
    const auto& scene = resManager->GetSceneById(profile->GetSceneData()->sceneId);
    // Past chapter 1, the scene being played must belong to the current chapter, so replaying
    // another one brings no help.
    if (chapter != 1 && scene.chapterNumber != chapter) return false;
    // Takes at least four recorded runs, the last three of which all ended below the best
    // progress. With progress 12, a history of 12, 8, 9, 5 qualifies; 8, 9, 5 is too short, and 8,
    // 9, 5, 12 ends on a run that equalled the best.
    return stagesHistory->size() > STAGES_LOOKED_AT &&
           std::all_of(stagesHistory->end() - STAGES_LOOKED_AT, stagesHistory->end(),
                       [&](int32_t stages) { return stages < profile->GetChapterProgress(); });
}

AdventureAbilitiesController::AbilityType AdventureAbilitiesController::GetRandomAngelAbility() const {
    const auto drawn = GetRandomAbilities(angelAbilitiesPool, 1);
    return drawn.empty() ? AbilityType::Heal : drawn.front();
}

AdventureAbilitiesController::AbilityType AdventureAbilitiesController::GetRandomTrainerAbility() const {
    const auto drawn = GetRandomAbilities(trainerAbilitiesPool, 1);
    return drawn.empty() ? AbilityType::DamageBoostMajor : drawn.front();
}

// Names other than the two known ones draw from the common pool, so a result is returned for any
// name.
AdventureAbilitiesController::AbilityType AdventureAbilitiesController::GetRandomAbilityByNpc(
    std::string_view npcName) const {
    if (npcName == AngelNpcName) return GetRandomAngelAbility();
    if (npcName == TrainerNpcName) return GetRandomTrainerAbility();
    const auto drawn = GetRandomCommonAbilities(1);
    return drawn.empty() ? AbilityType::Heal : drawn.front();
}

void AdventureAbilitiesController::Withdraw(Pool& pool, AbilityType ability) {
    // A pool that doesn't hold the ability gives null and is left alone, which lets the caller go
    // through all four.
    if (int32_t* left = pool.get(ability); left && *left != -1) --*left;
}

void AdventureAbilitiesController::OnAbilitySelected(AbilityType ability, bool apply) {
    // One ability can sit in several pools, so each has to count the pick, or another source would
    // go on offering it.
    for (Pool* pool : {&commonAbilitiesPool, &angelAbilitiesPool, &trainerAbilitiesPool, &topTierAbilitiesPool})
        Withdraw(*pool, ability);
    // A replay ends here. Going on would append to the very list that ResumeFromSavePoint is
    // walking through, and would apply the ability a second time.
    if (!apply) return;
    const auto& context = *GameRegister::Get<GameContext>();
    // Picked behind a door, it waits for the next stage's hero, who gets it with all others.
    const auto* figure = context.playerHero ? context.playerHero->HeroBehaviour() : nullptr;
    if (figure && figure->GetHero())
        GameRegister::Get<Model::Agents::AbilityResolver>()->ApplyAbility(*context.playerHero, ability);
    // Consumables have had their effect by now; they are neither stored for a resume nor counted
    // in the hero's stats.
    if (std::ranges::find(ConsumableAbilities, ability) != ConsumableAbilities.end()) return;
    profile->GetSceneData()->abilities.push_back(ability);
    const bool fighting = context.gameMaster && context.gameMaster->status() == GameStatus::Active;
    if (context.playerHero) context.playerHero->stats.OnAbilityAdded(ability, fighting);
}

void AdventureAbilitiesController::ResumeFromSavePoint() {
    // The refill has to come first, since the replay lowers the fresh counts.
    ResetAbilities();
    for (const AbilityType ability : profile->GetSceneData()->abilities) OnAbilitySelected(ability, false);
}

}  // namespace Korvath::Game::Player
