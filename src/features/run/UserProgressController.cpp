/*
 * Works out what a run brings: experience, levels with their awards, coins, finds and the next
 * chapter go into the profile in memory, and a record of the run is built and stored before the
 * server is contacted. ChapterRunCompleted drives this, and its steps depend on each other: the
 * level rises before the record is made, and the profile is changed before it is stored. An
 * aborted run takes a shorter path through AbortChapterRun, with a record that lists no gains. The
 * remaining queries tell whether a revival, talents or equipment are open to the player.
 */
#include "features/run/UserProgressController.h"

#include <algorithm>

#include "data/Items.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "data/SceneData.h"
#include "data/UserProfile.h"
#include "features/controllers/CheckInController.h"
#include "features/dao/ChapterRunDao.h"
#include "features/dao/UserProfileDao.h"
#include "features/economy/ProductReceivingService.h"
#include "features/equipment/Finds.h"
#include "features/rewards/StageRewardController.h"
#include "features/run/Boosters.h"
#include "features/run/SavePointService.h"
#include "platform/StatisticEventsUtils.h"
#include "protocol/Awards.h"
#include "protocol/ChapterRuns.h"
#include "protocol/Items.h"
#include "protocol/Profile.h"
#include "protocol/Session.h"
#include "runtime/base/Console.h"
#include "runtime/base/Numbers.h"
#include "runtime/sound/Audio.h"
#include "runtime/widgets/Localisation.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"
#include "windows/MessageColor.h"
#include "windows/PopupMessage.h"

namespace Korvath::Network::Controllers {

using Generated::Korvath::Model::EquipmentItem;
using ::Korvath::Common::BonusType;
using ::Korvath::Common::CurrencyType;
using Model::SceneData;
namespace Events = Utils::StatisticEventsUtils;

UserProgressController::UserProgressController()
    : profile(GameRegister::Get<Model::UserProfile>()),
      resourceManager(GameRegister::Get<Resources::ResourceManager>()),
      userProfileDao(GameRegister::Get<Dao::UserProfileDao>()) {}

// Methods that need a run go through here, so calling them without one raises an error instead of
// reading through null.
const SceneData& UserProgressController::Run() const {
    if (const auto& run = profile->GetSceneData()) return *run;
    throw Runtime::NullReferenceError("There is no run.");
}

// Half of the full experience is granted for playing at all, the other half in proportion to the
// stages passed. With expBonus and OneGameExp adding up to 100 and 5 of 10 stages passed, base is
// 50 and the result 50 + 0.5 * 50 = 75.
float UserProgressController::GetExpFromRun() const {
    const SceneData& run = Run();
    const auto& scene = resourceManager->GetSceneById(run.sceneId);
    const float ratio = static_cast<float>(run.stageProgress) / static_cast<float>(scene.stages);
    const float base = static_cast<float>(scene.expBonus + Settings::GameSettings::OneGameExp) * 0.5f;
    return base + ratio * base;
}

float UserProgressController::ApplyExpBooster(float exp) {
    using ::Korvath::Common::Boosters::IVictoryExpBooster;
    // Boosters are chained: each one gets the result of the one before, so their order counts when
    // some add and others multiply. Without boosters the value stays as it is.
    for (const auto* booster :
         GameRegister::Get<Services::Boosters::BoosterService>()->CollectBoosters<IVictoryExpBooster>())
        exp = booster->IncreaseExperience(exp);
    return exp;
}

int32_t UserProgressController::GetEarnedExperience() const {
    const float exp = GetExpFromRun();
    const float boosted = ApplyExpBooster(exp);
    const SceneData& run = Run();
    const auto stages = static_cast<float>(resourceManager->GetSceneById(run.sceneId).stages);
    Runtime::Console::info("Earned experience: {0} (after booster: {1}), complited %: {2}, stageProgress: {3}",
                           Runtime::toInt(exp), boosted, static_cast<float>(run.stageProgress) / stages,
                           run.stageProgress);
    // Rounding to a whole number waits until the boosters have run, so that they work on the
    // fraction too.
    return Runtime::toInt(boosted);
}

// Only calculates and leaves the profile alone, so it also serves to preview awards. The sum is
// formed in 64 bits and then limited to 32, so a huge addExp can't wrap around to a negative
// number.
UserProgressController::EarnedThingsByExp UserProgressController::GetEarnedThingsByExp(int32_t addExp) const {
    EarnedThingsByExp earned{.level = profile->GetLevel(),
                             .experience = Runtime::saturated(int64_t{profile->GetExperience()} + addExp),
                             .passedLevels = {},
                             .awards = {}};
    // A level's row tells the experience needed to leave it. At level 3 with 230 points, and rows
    // asking 100 and then 120, the loop reaches level 5 with 10 left and passedLevels {4, 5}. It
    // also ends when a level has no row.
    while (const auto* row = resourceManager->GetExpResource(earned.level)) {
        if (row->experience < 1 || earned.experience < row->experience) break;  // the highest level asks for none
        // The level is raised before it is stored, so the list holds the levels reached, not those
        // left behind.
        earned.passedLevels.push_back(++earned.level);
        earned.experience -= row->experience;
        earned.awards.insert(earned.awards.end(), row->awards.begin(), row->awards.end());
    }
    return earned;
}

void UserProgressController::InitExpAndLevel(int32_t addExp, bool sendEarnVirtualCurrencyEventByExp,
                                             bool showDoubleAwardBtnInPopup, bool showTweensOnClosePopup) {
    const EarnedThingsByExp earned = GetEarnedThingsByExp(addExp);
    // Stored ahead of the level check, because experience within the level changes even when no
    // new level is reached.
    profile->SetExperience(earned.experience);
    if (profile->GetLevel() >= earned.level) return;
    // The new level is set before awards are handed over and OnLevelUp is raised, so listeners
    // that read the profile find it there.
    profile->SetLevel(earned.level);
    for (const auto& award : earned.awards) GameRegister::Get<GUI::Bank::ProductReceivingService>()->AddAward(*award);
    // A popup that offers the double award button must not close by a tap, hence the negation.
    // Listeners get a reference to the local result, which is gone once this method returns; they
    // have to copy what they keep.
    onLevelUp(earned, !showDoubleAwardBtnInPopup, showTweensOnClosePopup);
    const int32_t hero = profile->GetCurrentHeroId();
    const auto steps = static_cast<int32_t>(earned.passedLevels.size());
    Events::SendLevelUpEvent(hero, earned.level, steps);
    Events::SendLevelUpMultiplesOfFiveEvent(hero, earned.level, steps);
    if (sendEarnVirtualCurrencyEventByExp) Events::TrySendEarnVirtualCurrencyEvent(earned.awards);
}

void UserProgressController::onLevelUp(const EarnedThingsByExp& earned, bool closesByTap, bool showTweensOnClosePopup) {
    Runtime::Audio::play("NewLevel");
    // With nothing to hand out, a plain message is enough and OnLevelUp isn't raised.
    if (earned.awards.empty())
        return GameRegister::Get<GUI::Popup::PopupMessage>()->Show(Runtime::Localisation::translate("LevelUp"),
                                                                   GUI::Popup::MessageColor::Green);
    OnLevelUp.raise(earned, closesByTap, showTweensOnClosePopup);
}

// A program that is killed on the way loses nothing: the run's record is stored first, then the profile, and the save
// point goes last.
const Resources::SceneResource* UserProgressController::ChapterRunCompleted(int32_t chapterLevelProgress) {
    const SceneData& run = Run();
    // Taken before anything is changed, since the same number goes to the profile and into the
    // record.
    const int32_t earnedExp = GetEarnedExperience();
    InitExpAndLevel(earnedExp, false, false, false);
    profile->AddCoins(Runtime::toInt(run.coins));
    // Made after InitExpAndLevel, so the record carries the level that the player has now, not the
    // one the run began with.
    const Shared<ChapterRun> record = CompletedRecord(run, earnedExp);
    AddEarnedItems(*record);
    // Has to come before the storing step, or the unlocked chapter would be missing from the
    // stored profile.
    const auto* unlocked = AdvanceChapter(run, chapterLevelProgress);
    validateMerchantsInProfile(run);
    PersistRunAndSyncWithServer(record, true);
    const auto& played = resourceManager->GetSceneById(run.sceneId);
    // Compares with the stages of the chapter played, not with the profile's progress, so winning
    // a replay raises the signal too, although AdvanceChapter returned null.
    if (chapterLevelProgress >= played.stages) OnChapterWon.raise(played.chapterNumber);
    return unlocked;
}

// Works from the record rather than the run, so the profile gets what the record reports. A bonus
// or scroll that occurs three times is listed three times and adds one each time.
void UserProgressController::AddEarnedItems(const ChapterRun& run) {
    for (const auto& find : Rewards::FindsOf(run)) profile->AddBackpack(find);
    for (const auto& bonus : run.bonuses) profile->AddBonus(static_cast<BonusType>(bonus->bonusType), 1);
    for (const auto& scroll : run.scrolls) profile->AddScroll(static_cast<CurrencyType>(scroll->currency), 1);
}

// A replay of an earlier chapter moves nothing.
const Resources::SceneResource* UserProgressController::AdvanceChapter(const SceneData& sceneData,
                                                                       int32_t chapterLevelProgress) {
    const auto* chapter = resourceManager->GetChapterSceneByNumber(profile->GetCurrentChapter());
    const auto& played = resourceManager->GetSceneById(sceneData.sceneId);
    if (!chapter || chapter->chapterNumber != played.chapterNumber) return nullptr;
    const auto& milestones = *GameRegister::Get<StageRewardController>();
    // A snapshot from before the progress changes. Only rewards that weren't available then are
    // reported below, which keeps earlier milestones from being sent again after later runs.
    const auto before = milestones.GetAvailableRewards();
    profile->IncreaseChapterProgress(chapterLevelProgress);
    for (const auto* reached : milestones.GetAvailableRewards())
        if (std::ranges::find(before, reached) == before.end()) Events::SendUnlockAchievementEvent(reached->id);
    if (profile->GetChapterProgress() < chapter->stages) return nullptr;
    const auto* next = resourceManager->GetChapterSceneByNumber(profile->GetCurrentChapter() + 1);
    // After the last chapter there is nothing to move to: the current chapter and its progress
    // stay as they are.
    if (!next) return nullptr;
    profile->SetCurrentChapter(next->chapterNumber);
    // Progress counts within the current chapter, so it starts over together with the new number.
    profile->SetChapterProgress(0);
    return next;
}

// What every record tells, also that of an aborted run.
Shared<UserProgressController::ChapterRun> UserProgressController::RecordOf(const SceneData& sceneData, int32_t level,
                                                                            int32_t energy) const {
    // Level and energy are passed in because the caller of AbortChapterRun may supply values other
    // than the profile's present ones. The lists stay empty for an aborted run; CompletedRecord
    // fills them.
    auto record = makeShared<ChapterRun>();
    record->chapter = static_cast<int16_t>(resourceManager->GetSceneById(sceneData.sceneId).chapterNumber);
    record->timepoint = sceneData.startTimePoint;
    record->duration = Runtime::toInt(sceneData.duration);
    record->energy = energy;
    record->level = level;
    record->stages = Empty{};
    record->coins = Empty{};
    record->drops = Empty{};
    record->scrolls = Empty{};
    record->bonuses = Empty{};
    record->wastedLives = sceneData.wastedLives;
    record->metMerchants = sceneData.metMerchants;
    return record;
}

Shared<UserProgressController::ChapterRun> UserProgressController::CompletedRecord(const SceneData& sceneData,
                                                                                   int32_t earnedExp) const {
    auto record = RecordOf(sceneData, profile->GetLevel(), profile->GetEnergy());
    record->expDelta = earnedExp;
    record->stages = sceneData.passedLevelsId;
    // One number as long as it fits.
    constexpr int32_t MOST = std::numeric_limits<int16_t>::max();
    int32_t coins = Runtime::toInt(sceneData.coins);
    // The record holds coins as 16-bit numbers, so a larger sum is split into parts that add up to
    // it: 70000 becomes 32767, 32767 and 4466. A sum of 0 still gives one entry.
    for (; coins > MOST; coins -= MOST) record->coins.push_back(static_cast<int16_t>(MOST));
    record->coins.push_back(static_cast<int16_t>(coins));
    record->drops.assign(sceneData.items.begin(), sceneData.items.end());
    record->scrolls.assign(sceneData.scrolls.begin(), sceneData.scrolls.end());
    record->bonuses.assign(sceneData.bonuses.begin(), sceneData.bonuses.end());
    record->enemiesKilled = sceneData.enemiesKilled;
    // Halves go to the even neighbour, so 2.5 becomes 2, and the total is kept in 64 bits.
    record->damageToEnemies = Runtime::toInt<int64_t>(Runtime::roundEven(sceneData.damageToEnemies));
    // A run without hero data is recorded under hero 1, and its equipment is left unset.
    record->heroId = sceneData.hero ? sceneData.hero->id : 1;
    // A deep copy, so that changing the hero's equipment later doesn't alter the record.
    if (sceneData.hero) record->equipment = EquipmentItem::DeepClone(sceneData.hero->equipment);
    return record;
}

void UserProgressController::PersistRunAndSyncWithServer(const Shared<ChapterRun>& run, bool completed) {
    auto& runs = *GameRegister::Get<Dao::ChapterRunDao>();
    runs.Append(run);
    runs.Persist();
    userProfileDao->Persist();
    GameRegister::Get<Services::SavePointService>()->Reset();
    auto& checkIn = *GameRegister::Get<CheckInController>();
    // An aborted run is synced without a callback: OnRunSynced isn't raised for it and the stage
    // histories stay as they were.
    if (!completed) {
        checkIn.BackgroundSyncProgress();
        return;
    }
    // The callback holds this, so the controller must outlive the request.
    checkIn.BackgroundSyncProgress([this](const Shared<CheckInController::CheckInResponse>& response) {
        OnRunSynced.raise();
        RememberStages(*response);
    });
}

void UserProgressController::RememberStages(const Generated::Korvath::Messages::Server::CheckInResponse& response) {
    CurrentChapterStagesHistory = response.currentChapterStagesHistory;
    ChaptersRepeatStat = response.chaptersRepeatStat;
}

void UserProgressController::ChapterRunAborted() { AbortChapterRun(Run(), profile->GetLevel(), profile->GetEnergy()); }

// Experience, coins and finds are not credited here. The profile is stored all the same, since
// merchants met on the way may be removed from it.
void UserProgressController::AbortChapterRun(const SceneData& sceneData, int32_t level, int32_t energy) {
    const auto record = RecordOf(sceneData, level, energy);
    validateMerchantsInProfile(sceneData);
    PersistRunAndSyncWithServer(record, false);
}

void UserProgressController::validateMerchantsInProfile(const SceneData& sceneData) {
    for (const auto type : sceneData.metMerchants) {
        // Looked up anew for each type, because RemoveMerchant changes the list and would leave an
        // older iterator dangling.
        const auto& merchants = profile->GetMerchants();
        const auto met = std::ranges::find_if(
            merchants, [type](const auto& merchant) { return merchant && merchant->type == type; });
        // The temporary Shared keeps the merchant alive during the removal; a reference into the
        // list could die with the erased entry.
        if (met != merchants.end()) profile->RemoveMerchant(Shared(*met));
    }
}

// Needs both a run that hasn't used up its limit and at least one life in the profile.
bool UserProgressController::IsAvailableRevivalByWastedLife() const {
    return Run().wastedLives < MAX_WASTED_LIVES && profile->GetBonusCount(BonusType::LIFE) >= 1;
}

bool UserProgressController::IsAvailableRevivalByPurchasedLife() const {
    return Run().purchasedLives < MAX_PURCHASED_LIVES;
}

void UserProgressController::OnRevived() {
    profile->AddBonus(BonusType::LIFE, -1);
    auto& run = *profile->GetSceneData();
    run.WasteLife();
    run.PurchaseLife();
    userProfileDao->Persist();
    GameRegister::Get<CheckInController>()->OnProfileSynced.raise(false, false);
}

bool UserProgressController::HasTalentsUnlocked() const {
    if (profile->GetTalentUpgrade() > 0) return true;
    const auto* first = resourceManager->GetTalentLevelResource(1);
    // Depends on the coins owned now, so the answer can turn back to false when they are spent on
    // something else before the first upgrade.
    return first && profile->GetCoins() >= first->price;
}

bool UserProgressController::HasEquipmentUnlocked() const {
    return profile->InventoryHasBeenUnlocked() || HasObtainedAnyOf(InitialEquipTypes);
}

// An empty list gives false here, but true in HasObtainedAllOf.
bool UserProgressController::HasObtainedAnyOf(std::span<const EquipmentType> types) const {
    return std::ranges::any_of(types, [this](EquipmentType type) { return HasObtainedEquipOfType(type); });
}

bool UserProgressController::HasObtainedAllOf(std::span<const EquipmentType> types) const {
    return std::ranges::all_of(types, [this](EquipmentType type) { return HasObtainedEquipOfType(type); });
}

// Worn items are checked first, then the backpack, where empty entries are skipped. An item's type
// isn't stored with it but comes from the resource of its currency.
bool UserProgressController::HasObtainedEquipOfType(EquipmentType type) const {
    return IsEquippedByAnyHero(type) || std::ranges::any_of(profile->GetBackpack(), [&](const auto& item) {
               return item && resourceManager->GetCurrencyResource(item->currency).inventoryType == type;
           });
}

bool UserProgressController::IsEquippedByAnyHero(EquipmentType type) const {
    return std::ranges::any_of(profile->GetHeroes(), [type](const auto& hero) {
        const auto wears = [&](EquipmentType slot) {
            return bool(Model::HeroStructureEx::GetEquipmentItem(hero, slot));
        };
        // Rings have two slots: asking for RING also accepts one worn in RING2, while asking for
        // RING2 looks at that slot alone.
        return wears(type) || (type == EquipmentType::RING && wears(EquipmentType::RING2));
    });
}

}  // namespace Korvath::Network::Controllers
