#pragma once

#include <cstdint>
#include <vector>

#include "data/DropLayout.h"
#include "data/Enums.h"
#include "data/HeroStructureEx.h"
#include "protocol/ChapterRuns.h"
#include "protocol/EnumsNames.h"
#include "protocol/ProfileNames.h"

namespace Korvath::Model {

// The run in progress, or the latest one; of the main menu until the first.
struct SceneData {
    static constexpr int16_t MAIN_MENU_SCENE_ID = 1, CHAPTER_FOREST_ID = 2, CHAPTER_LAVA_ID = 3,
                             TUTORIAL_SCENE_ID = 500;

    SceneData() = default;
    explicit SceneData(int16_t sceneId) : sceneId(sceneId) {}

    int16_t sceneId = 0;
    bool isTutorialRun = false;
    HeroStructureEx::Hero hero;  // a copy of its own, taken when the run begins
    float coins = 0;
    float experience = 0;
    std::vector<Abilities::AbilityType> abilities;
    std::vector<Abilities::AbilityType> equipAbilities;
    int32_t choicesOwed = 0;  // for the run's start and for levels; their abilities aren't picked yet
    std::vector<Generated::Korvath::Messages::Structures::ChapterRunScroll> scrolls;
    std::vector<Generated::Korvath::Messages::Structures::ChapterRunDrop> items;
    std::vector<Generated::Korvath::Messages::Structures::ChapterRunBonusDrop> bonuses;
    int32_t stageProgress = 0;  // stages cleared
    int32_t wastedLives = 0;
    int32_t purchasedLives = 0;
    int32_t lastChapterHp = -1;     // carried into the next stage when above 0 …
    int32_t lastChapterCharge = 0;  // … the same
    bool lastChanceUsed = false;
    std::vector<int16_t> passedLevelsId;
    std::vector<int32_t> passedLayouts;  // the last one is where a resumed run goes on
    Resources::Loot::DropLayout dropLayout;
    int32_t startTimePoint = 0;
    float duration = 0;
    float stageStartTime = 0;
    Runtime::OrderedSet<Generated::Korvath::Common::MerchantType> metMerchants;
    std::vector<Shared<Generated::Korvath::Messages::Structures::MerchantStructure>> availableMerchants;
    std::vector<Game::Config::Chapter::StageType> stageTypes;
    int32_t enemiesKilled = 0;
    float damageToEnemies = 0;

    void Reset();
    bool AtMainMenu() const { return sceneId == MAIN_MENU_SCENE_ID; }
    bool AtTutorialScene() const { return sceneId == TUTORIAL_SCENE_ID; }

    void AddScrolls(int32_t stage, ::Korvath::Common::CurrencyType scroll, int32_t count);
    void AddBonuses(int32_t stage, ::Korvath::Common::BonusType bonus, int32_t count);
    void AddItem(int32_t stage, ::Korvath::Common::CurrencyType item, int32_t level);
    Runtime::OrderedMap<::Korvath::Common::CurrencyType, int32_t> GetScrollSummary() const;
    Runtime::OrderedMap<::Korvath::Common::BonusType, int32_t> GetBonusSummary() const;
    void WasteLife() { ++wastedLives; }
    void PurchaseLife() { ++purchasedLives; }

    const Resources::Loot::DropLayout::Drops& GetPredefinedDropForCurStage(bool isStartingLevel) const;
    // The time since the stage began, counted when it is over.
    float RememberStageTime(float nowTime, bool isStart);
};

}  // namespace Korvath::Model
