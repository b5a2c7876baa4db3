/*
 * Works out what the sectors of a run's fortune wheel are worth at this moment and hands the won
 * one to the hero. GetWheelRewards writes the result into each sector's `value`, and ProduceReward
 * later reads that same field, so a sector has to pass through the first before it reaches the
 * second. The values depend on the hero's level and health, the chapter of the run and the
 * abilities controller, all reached through pointers fetched in the constructor.
 */
#include "features/economy/FortuneWheelRewardService.h"

#include "battle/Hero.h"
#include "common/Wait.h"
#include "data/Enums.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "data/SceneData.h"
#include "data/UserProfile.h"
#include "game/run/AdventureAbilitiesController.h"
#include "game/run/AdventureLevelUpController.h"
#include "game/run/GameContext.h"
#include "game/run/PickupMaker.h"
#include "runtime/base/Numbers.h"
#include "runtime/scene/SceneObject.h"
#include "scene/HeroBehaviour.h"
#include "scene/makers/SceneObjectMaker.h"
#include "services/GameRegister.h"

namespace Korvath::Services {

using Model::Abilities::AbilityType;

namespace {

constexpr float COLLECT_DELAY = 0.5f;  // the coins are seen before they fly to the hero

}  // namespace

FortuneWheelRewardService::FortuneWheelRewardService()
    : abilitiesController(GameRegister::Get<Game::Player::AdventureAbilitiesController>()),
      levelUpController(GameRegister::Get<Game::Player::AdventureLevelUpController>()),
      resManager(GameRegister::Get<Resources::ResourceManager>()),
      gameContext(GameRegister::Get<Game::GameContext>()),
      profile(GameRegister::Get<Model::UserProfile>()) {}

std::vector<Shared<FortuneWheelRewardService::Sector>> FortuneWheelRewardService::GetWheelRewards(
    FortuneWheelType wheelType) const {
    auto sectors = resManager->GetFortuneWheelResourcesByType(wheelType);
    // For coins and credits `value` is both the base and the result. Valuing the same sector twice
    // would add the chapter's step twice, so this relies on getting fresh copies.
    for (const auto& sector : sectors) sector->value = ValueOf(*sector);
    return sectors;
}

int32_t FortuneWheelRewardService::ValueOf(const Sector& sector) const {
    const auto relative = static_cast<float>(sector.relativeValue);
    switch (sector.rewardType) {
        case FortuneWheelReward::ExpCoins:
            // A percentage of the level's experience: 200 with a relative value of 50 gives 100.
            return Runtime::toInt(static_cast<float>(ExperienceOfLevel()) * relative / 100);
        case FortuneWheelReward::Coins:
        case FortuneWheelReward::Credits:
            return ValueInChapter(sector, RunChapter());
        case FortuneWheelReward::Ability:
            // The ability is drawn here and kept as a number, so ProduceReward gives the very one
            // that the sector stood for.
            return static_cast<int32_t>(abilitiesController->GetRandomAbilityByNpc(sector.extraParam));
        case FortuneWheelReward::Heal:
            // A percentage of the hero's full health, not of what he has lost: 600 at a relative
            // value of 30 gives 180.
            return Runtime::toInt(
                Runtime::roundEven(static_cast<float>(gameContext->playerHero->hp.maxValue) * 0.01f * relative));
    }
    return sector.value;
}

// The first chapter gets the bare value. With a value of 100 and a step of 20, chapter 3 gives
// 140.
int32_t FortuneWheelRewardService::ValueInChapter(const Sector& sector, int32_t chapter) {
    return sector.value + sector.valueChapterStep * (chapter - 1);
}

// The highest level leads nowhere and has none of its own.
int32_t FortuneWheelRewardService::ExperienceOfLevel() const {
    const int32_t level = levelUpController->CurrentLvl();
    return resManager->GetAdventureExperience(levelUpController->IsMaxLvl() ? level - 1 : level);
}

// The chapter comes from the scene that the profile's run is in, so there must be scene data when
// a wheel with coins or credits is valued.
int32_t FortuneWheelRewardService::RunChapter() const {
    return resManager->GetSceneById(profile->GetSceneData()->sceneId).chapterNumber;
}

// The hero must exist, whatever the sector. Coins and credits have no branch: they change nothing
// here and raise no signal.
void FortuneWheelRewardService::ProduceReward(const Sector& sector) {
    auto& hero = *gameContext->playerHero->HeroBehaviour();
    if (sector.rewardType == FortuneWheelReward::Heal) {
        hero.Heal(sector.value);
        OnAbility.raise(AbilityType::Heal);
    } else if (sector.rewardType == FortuneWheelReward::Ability) {
        const auto ability = static_cast<AbilityType>(sector.value);
        abilitiesController->OnAbilitySelected(ability, true);
        OnAbility.raise(ability);
    } else if (sector.rewardType == FortuneWheelReward::ExpCoins) {
        // Experience is dropped as coins where the hero stands and reaches him only when they are
        // collected.
        gameContext->maker->pickupMaker()->CreateCoins(hero.object().position(), sector.value,
                                                       Game::Scene::PickupMaker::MaxCoins);
        // The context is captured by itself, so the callback doesn't touch this service. The run
        // may have ended during the delay, hence the check for the maker.
        Utils::Wait::ForSeconds(COLLECT_DELAY, [context = gameContext] {
            if (context->maker) context->maker->pickupMaker()->CollectAll();
        });
    }
}

}  // namespace Korvath::Services
