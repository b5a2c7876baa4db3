/*
 * Turns picked-up coins into levels of the run and levels into ability choices. A pickup makes
 * UpdateExp compare the run's total experience with what the levels so far account for; the
 * difference fills the bar and may raise several levels at once. Each of them heals the hero and
 * adds a choice to the count kept in the scene data. The progress signal carries an action that
 * asks for the choice, OnNewAbilitySelected pays it off, and CheckAbilitiesToPick asks for the
 * next.
 */
#include "game/run/AdventureLevelUpController.h"

#include <algorithm>

#include "battle/Hero.h"
#include "data/HeroParams.h"
#include "data/ResourceManager.h"
#include "data/SceneData.h"
#include "data/UserProfile.h"
#include "game/run/AdventureAbilitiesController.h"
#include "game/run/GameContext.h"
#include "game/run/PickupBehaviour.h"
#include "game/run/PickupResolver.h"
#include "game/run/SceneLoader.h"
#include "runtime/scene/SceneObject.h"
#include "scene/HeroBehaviour.h"
#include "services/GameRegister.h"

namespace Korvath::Game::Player {

AdventureLevelUpController::AdventureLevelUpController()
    : resManager(GameRegister::Get<Resources::ResourceManager>()),
      gameContext(GameRegister::Get<GameContext>()),
      profile(GameRegister::Get<Model::UserProfile>()) {}

void AdventureLevelUpController::Init() {
    GameRegister::Get<Korvath::Scene::SceneLoader>()->OnGameStarted.add([this](bool) { OnNewGameStart(); });
    gameContext->OnReinitialized.add([this] { OnGameContextReinitialized(); });
}

void AdventureLevelUpController::OnNewGameStart() {
    adventureExp = 0;
    adventureLvl = 1;
    OnLevelChanged.raise(adventureLvl, false);
    OnExpProgress.raise(0, false, false, {});
}

// Every stage has a resolver of its own, which takes this handler with it.
void AdventureLevelUpController::OnGameContextReinitialized() {
    gameContext->pickupResolver->OnPickedUp.add([this](Behaviours::PickupType type) { UpdateExp(type); });
}

// The hero's own limit holds while there is a hero with parameters, so the result can change
// during a run.
int32_t AdventureLevelUpController::MaxLevel() const {
    const auto* hero = gameContext->playerHero;
    return hero && hero->heroParams ? hero->heroParams->maxLevel : DefaultMaxLevel;
}

// A requirement of 0 also marks the end: the experience table has no further step from this level.
bool AdventureLevelUpController::IsMaxLvl() const {
    return adventureLvl >= MaxLevel() || resManager->GetAdventureExperience(adventureLvl) == 0;
}

int32_t AdventureLevelUpController::TotalExperience() const {
    return static_cast<int32_t>(profile->GetSceneData()->experience);
}

// They lie in the run, which is saved with them.
int32_t& AdventureLevelUpController::ChoicesOwed() const { return profile->GetSceneData()->choicesOwed; }

bool AdventureLevelUpController::IsChoiceDue() const { return ChoicesOwed() > 0; }

void AdventureLevelUpController::UpdateExp(Behaviours::PickupType type) {
    if (type != Behaviours::PickupType::Coin || IsMaxLvl()) return;
    int32_t expected = adventureExp;
    // The gain is derived, not passed in. With requirements 10 and 20 and 5 gathered on level 3,
    // 10 + 20 + 5 = 35 is accounted for, so a total of 40 means a gain of 5. The coin's worth must
    // therefore be in the total before this handler runs.
    for (int32_t lvl = 1; lvl < adventureLvl; ++lvl) expected += resManager->GetAdventureExperience(lvl);
    int32_t gain = TotalExperience() - expected;
    if (gain == 0) return;
    int32_t requirement = resManager->GetAdventureExperience(adventureLvl);
    // Each round fills the bar or finishes a level. With 8 gathered, a gain of 25 and requirements
    // 10 and 25, the sum 33 ends level 1, and the 23 left over fill level 2 to 0.92. What is left
    // on reaching the highest level is dropped.
    while (gain > 0 && !IsMaxLvl()) {
        const int32_t sum = adventureExp + gain;
        if (sum < requirement) {
            OnExpProgress.raise(static_cast<float>(sum) / static_cast<float>(requirement), false, true, {});
            adventureExp = sum;
            break;
        }
        adventureExp = 0;
        IncreaseLevel();
        gain = sum - requirement;
        requirement = resManager->GetAdventureExperience(adventureLvl);
        // A level without a positive requirement can't be filled, and the division above needs
        // one.
        if (requirement < 1) break;
    }
    OnExpCounted.raise();
}

void AdventureLevelUpController::IncreaseLevel() {
    ++adventureLvl;
    // The level is captured by value, as adventureLvl may have moved on when the action runs. The
    // action does nothing while no choice is owed, so it takes effect only after the count below
    // has gone up.
    OnExpProgress.raise(1, true, true, [this, lvl = adventureLvl] { GiveNewAbility(lvl); });
    OnLevelChanged.raise(adventureLvl, IsMaxLvl());
    ++ChoicesOwed();
    auto* view =
        gameContext->playerObject ? gameContext->playerObject->get<::Client::Engine::HeroBehaviour>() : nullptr;
    if (view && view->GetHero()) view->Heal(view->GetHero()->heroParams->GetLevelUpHeal());
}

void AdventureLevelUpController::GiveNewAbility(int32_t lvl) {
    if (!IsChoiceDue()) return;
    // With nothing left to offer the picks are void, or the window would be asked for ever.
    if (!GameRegister::Get<AdventureAbilitiesController>()->IsAnyCommonAbilityLeft()) ChoicesOwed() = 0;
    // Raised even if the picks have just been voided, so listeners must cope with an empty offer.
    OnChoiceDue.raise(lvl, instantSpin);
}

void AdventureLevelUpController::OnNewAbilitySelected(AbilityType ability) {
    // Nothing stops the count at zero, so this belongs to exactly one owed choice.
    --ChoicesOwed();
    OnAbilityChosen.raise(ability);
}

void AdventureLevelUpController::CheckAbilitiesToPick() {
    // One choice is asked for at a time: with three owed, each closing leads to the next until
    // none is left, and only then does the instant spin end.
    if (IsChoiceDue())
        GiveNewAbility(-1);
    else
        instantSpin = false;
}

void AdventureLevelUpController::ResumeFromSavePoint() {
    adventureLvl = 1;
    adventureExp = std::max(0, TotalExperience());
    float progress = 0;
    // Spends the total level by level. With 45 saved and requirements 10, 20 and 30, it leaves 35,
    // then 15, and stops on level 3 with the bar at 0.5. On the highest level the surplus is kept,
    // and the bar is capped at 1.
    for (int32_t requirement = resManager->GetAdventureExperience(1); requirement >= 1;
         requirement = resManager->GetAdventureExperience(adventureLvl)) {
        if (adventureExp < requirement || IsMaxLvl()) {
            progress = std::min(1.0f, static_cast<float>(adventureExp) / static_cast<float>(requirement));
            break;
        }
        adventureExp -= requirement;
        ++adventureLvl;
    }
    OnLevelChanged.raise(adventureLvl, false);
    OnExpProgress.raise(progress, false, true, {});
    OnExpCounted.raise();
}

// The level stays the same, but it may no longer be the highest, which listeners have to learn.
void AdventureLevelUpController::OnMaxLevelIncreased() { OnLevelChanged.raise(adventureLvl, IsMaxLvl()); }

void AdventureLevelUpController::SetMaxLevel() {
    adventureLvl = MaxLevel();
    OnLevelChanged.raise(adventureLvl, true);
}

// Adds all choices at once but asks for one; the others follow through CheckAbilitiesToPick. The
// −1 says that no level stands behind them.
void AdventureLevelUpController::GiveAbilities(int32_t count) {
    ChoicesOwed() += count;
    GiveNewAbility(-1);
}

void AdventureLevelUpController::GiveAbilitiesForCinematic(int32_t count) {
    // Returns before instantSpin is set, which would otherwise carry over to a later, ordinary
    // choice.
    if (count <= 0) return;
    instantSpin = true;
    OnCinematicChoices.raise();
    GiveAbilities(count);
}

}  // namespace Korvath::Game::Player
