#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "data/HeroStructureEx.h"
#include "data/ProgressNames.h"
#include "protocol/AwardsNames.h"
#include "protocol/ChapterRunsNames.h"
#include "protocol/Enums.h"
#include "protocol/SessionNames.h"
#include "protocol/Values.h"
#include "runtime/base/Signal.h"

namespace Korvath::Dao {
class UserProfileDao;
}
namespace Korvath::Model {
struct SceneData;
class UserProfile;
}  // namespace Korvath::Model
namespace Korvath::Resources {
class ResourceManager;
}

namespace Korvath::Network::Controllers {

// Turns a run that is over into what the player has earned, and tells the server.
class UserProgressController {
public:
    using Award = Generated::Korvath::Messages::Structures::GenericAwardStructure;
    using ChapterRun = Generated::Korvath::Messages::Structures::ChapterRun;
    using EquipmentType = ::Korvath::Common::EquipmentType;
    static constexpr int32_t MAX_WASTED_LIVES = 1, MAX_PURCHASED_LIVES = 3;
    static constexpr EquipmentType InitialEquipTypes[] = {EquipmentType::ARMOR, EquipmentType::RING,
                                                          EquipmentType::PET};

    struct EarnedThingsByExp {
        int32_t level = 0;
        int32_t experience = 0;  // left over within the level
        std::vector<int32_t> passedLevels;
        std::vector<Shared<Award>> awards;
    };

    UserProgressController();

    // Of a won or lost run. Gives the chapter that it unlocked, or none.
    const Resources::SceneResource* ChapterRunCompleted(int32_t chapterLevelProgress);
    void ChapterRunAborted();
    void AbortChapterRun(const Model::SceneData& sceneData, int32_t level, int32_t energy);

    int32_t GetEarnedExperience() const;
    float GetExpFromRun() const;
    EarnedThingsByExp GetEarnedThingsByExp(int32_t addExp) const;
    std::vector<Shared<Award>> GetAwardByExp(int32_t addExp) const { return GetEarnedThingsByExp(addExp).awards; }
    // The caller stores the profile.
    void InitExpAndLevel(int32_t addExp, bool sendEarnVirtualCurrencyEventByExp, bool showDoubleAwardBtnInPopup,
                         bool showTweensOnClosePopup);

    bool IsAvailableRevivalByWastedLife() const;
    bool IsAvailableRevivalByPurchasedLife() const;
    void OnRevivedByWastedLife() { OnRevived(); }
    void OnRevivedByPurchasedLife() { OnRevived(); }

    bool HasTalentsUnlocked() const;
    bool HasEquipmentUnlocked() const;
    bool HasObtainedAnyOf(std::span<const EquipmentType> types) const;
    bool HasObtainedAllOf(std::span<const EquipmentType> types) const;
    bool HasObtainedEquipOfType(EquipmentType type) const;
    bool IsEquippedByAnyHero(EquipmentType type) const;

    // From the last check-in; missing until the first.
    void RememberStages(const Generated::Korvath::Messages::Server::CheckInResponse& response);
    List<int32_t> CurrentChapterStagesHistory;
    Map<int32_t, int32_t> ChaptersRepeatStat;

    // With awards. Whether a tap closes what shows them, and whether they fly to their counters then.
    Runtime::Signal<const EarnedThingsByExp&, bool, bool> OnLevelUp;
    Runtime::Signal<int32_t> OnChapterWon;
    Runtime::Signal<> OnRunSynced;  // the server knows of the new level, and can give its award again

private:
    static float ApplyExpBooster(float exp);
    void AddEarnedItems(const ChapterRun& run);
    const Resources::SceneResource* AdvanceChapter(const Model::SceneData& sceneData, int32_t chapterLevelProgress);
    Shared<ChapterRun> RecordOf(const Model::SceneData& sceneData, int32_t level, int32_t energy) const;
    Shared<ChapterRun> CompletedRecord(const Model::SceneData& sceneData, int32_t earnedExp) const;
    void PersistRunAndSyncWithServer(const Shared<ChapterRun>& run, bool completed);
    void validateMerchantsInProfile(const Model::SceneData& sceneData);
    void onLevelUp(const EarnedThingsByExp& earned, bool closesByTap, bool showTweensOnClosePopup);
    void OnRevived();
    const Model::SceneData& Run() const;

    Model::UserProfile* profile;
    Resources::ResourceManager* resourceManager;
    Dao::UserProfileDao* userProfileDao;
};

}  // namespace Korvath::Network::Controllers
