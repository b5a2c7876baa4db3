/*
 * Keeps one snapshot of the current run in a store, so that a run cut short can be resumed or,
 * after a death, still be counted. Run events and an updater write the run's SceneData into the
 * record; RestoreScene builds a fresh SceneData from it. Two fields carry the state: updater is
 * set while a run is being followed, and stageCompleted chooses between a whole new snapshot and a
 * patch of the old one. OnAppInit has to come first, since it fetches the store that the other
 * methods use. A record with no hit points marks a lost run, which CompleteLostRun finishes.
 */
#include "features/run/SavePointService.h"

#include <algorithm>
#include <tuple>
#include <utility>

#include "battle/Hero.h"
#include "battle/hero/ActiveSkill.h"
#include "common/MobileLogger.h"
#include "data/Run.h"
#include "data/SceneData.h"
#include "data/UserProfile.h"
#include "features/dao/ChapterRunDao.h"
#include "features/dao/SavePointDao.h"
#include "features/economy/BankMessage.h"
#include "features/economy/EnergyAccount.h"
#include "features/economy/FortuneWheelRewardService.h"
#include "features/run/UserProgressController.h"
#include "game/run/AdventureAbilitiesController.h"
#include "game/run/AdventureLevelUpController.h"
#include "game/run/GameContext.h"
#include "game/run/PickupMaker.h"
#include "game/run/RunEvents.h"
#include "game/run/SceneLoader.h"
#include "protocol/Profile.h"
#include "runtime/system/App.h"
#include "runtime/widgets/Localisation.h"
#include "scene/makers/SceneObjectMaker.h"
#include "services/GameRegister.h"
#include "windows/MessageBox.h"
#include "windows/UIManager.h"

namespace Korvath::Services {

using Model::SceneData;
using Quorvane::Logging::MobileLogger;
using Record = Model::SavePoint;

namespace {

// What the run and its snapshot hold alike. Creating, restoring and comparing walk the same rows.
constexpr auto ALIKE = std::tuple{
    std::pair{&SceneData::sceneId, &Record::sceneId},
    std::pair{&SceneData::isTutorialRun, &Record::isTutorialRun},
    std::pair{&SceneData::startTimePoint, &Record::startTimePoint},
    std::pair{&SceneData::stageProgress, &Record::stageProgress},
    std::pair{&SceneData::passedLevelsId, &Record::passedLevelsId},
    std::pair{&SceneData::passedLayouts, &Record::passedLayouts},
    std::pair{&SceneData::coins, &Record::coins},
    std::pair{&SceneData::experience, &Record::experience},
    std::pair{&SceneData::abilities, &Record::abilities},
    std::pair{&SceneData::scrolls, &Record::scrollLoot},
    std::pair{&SceneData::bonuses, &Record::bonusLoot},
    std::pair{&SceneData::items, &Record::equipmentLoot},
    std::pair{&SceneData::wastedLives, &Record::wastedLives},
    std::pair{&SceneData::purchasedLives, &Record::purchasedLives},
    std::pair{&SceneData::lastChanceUsed, &Record::lastChanceUsed},
    std::pair{&SceneData::metMerchants, &Record::metMerchants},
    std::pair{&SceneData::stageTypes, &Record::stageTypes},
    std::pair{&SceneData::duration, &Record::duration},
    std::pair{&SceneData::choicesOwed, &Record::choicesOwed},
};

// Calls use once per row with both member pointers. A new row is thereby saved and restored, but
// NeedUpdate names its fields by hand and has to be extended separately.
template <class Use>
void EachAlike(const Use& use) {
    std::apply([&](const auto&... rows) { (use(rows.first, rows.second), ...); }, ALIKE);
}

template <class From>
void Require(const From& from) {
    if constexpr (requires { from == nullptr; })
        if (from == nullptr) throw Runtime::NullReferenceError("The save point lacks a list.");
}

// Records keep small elements in slots; the run has them plain.
template <class To, class From>
void Copy(To& to, const From& from) {
    Require(from);
    if constexpr (std::convertible_to<const From&, To>) {
        to = from;
    } else {
        // The list is built aside and moved in at the end, so a throw halfway leaves the target as
        // it was.
        To copied;
        if constexpr (requires { to = Empty{}; }) copied = Empty{};
        for (const auto& element : from) {
            // Plain elements go into the record's list as they are; slots coming back can't be
            // pushed into the run's plain list and are dereferenced first.
            if constexpr (requires { copied.push_back(element); })
                copied.push_back(element);
            else
                copied.push_back(*element);
        }
        to = std::move(copied);
    }
}

// Drops by stage, as the layout gives them and as the record keeps them.
template <class Item, class To>
void CopyDrops(To& to, const Resources::Loot::DropLayout& layout) {
    to = Empty{};
    for (const auto& [stage, drops] : layout.GetDrops<Item>()) {
        typename std::remove_reference_t<decltype(to[stage])> kept = Empty{};
        for (const auto& drop : drops) {
            // Either way the record gets copies, so later changes to the run's drops don't reach
            // the snapshot.
            if constexpr (requires { kept.push_back(drop); })
                kept.push_back(drop->Clone());
            else
                kept.push_back(*drop);
        }
        to[stage] = std::move(kept);
    }
}

// Empty slots are skipped, and a stage holding nothing else gets no entry. Each item is copied, so
// the restored run and the record share none.
template <class Item, class From>
void AddDrops(Resources::Loot::DropLayout& layout, const From& from, bool clear) {
    Require(from);
    Runtime::OrderedMap<int32_t, std::vector<Shared<Item>>> byStage;
    for (const auto& [stage, kept] : from)
        for (const auto& item : kept)
            if (item) byStage[stage].push_back(makeShared<Item>(*item));
    layout.AddDrops(byStage, clear);
}

constexpr int32_t DEAD = 0;  // the hit points of a run that can't go on

}  // namespace

SavePointService& SavePointService::OnAppInit() {
    dao = GameRegister::Get<Dao::SavePointDao>();
    userProfile = GameRegister::Get<Model::UserProfile>();
    auto& run = *GameRegister::Get<Game::RunEvents>();
    run.OnOpeningLoaded.add({this, &SavePointService::Init});
    run.OnStageCompleted.add({this, &SavePointService::OnStageCompleted});
    run.OnStageFinished.add({this, &SavePointService::OnStageFinished});
    // Time stands still behind most windows, and with it the updater.
    const auto update = [this](const auto&...) {
        // A set updater means that a run is being followed; without one, a window opened elsewhere
        // must not touch the record.
        if (updater) UpdateSavePoint();
    };
    GameRegister::Get<GUI::Common::UIManager>()->OnWindowToggle.add(update);
    GameRegister::Get<FortuneWheelRewardService>()->OnAbility.add(update);
    Runtime::Application::onEnd().add({this, &SavePointService::OnProgramEnd});
    return *this;
}

bool SavePointService::IsEmpty() const { return dao->RowCount() == 0; }

// There is at most one record, because CreateSavePoint and OnRevive wipe before they append.
// UpdateSavePoint writes through the pointer returned here.
SavePointService::SavePoint SavePointService::GetSavePoint() const { return IsEmpty() ? SavePoint() : (*dao)[0]; }

SavePointService::SceneData SavePointService::GetSceneData() const {
    return userProfile ? userProfile->GetSceneData() : nullptr;
}

void SavePointService::Init() {
    Persist(true);
    InitUpdater();
}

void SavePointService::Persist(bool createSavePoint) {
    // Passing false keeps an existing record as it stands, which OnRevive needs for the values it
    // has just set.
    if (createSavePoint || IsEmpty()) CreateSavePoint();
    dao->Persist();
    GameRegister::Get<EnergyAccount>()->OnRunSaved();
}

void SavePointService::InitUpdater() {
    Runtime::stop(updater);
    updater = Runtime::start(*GameRegister::Self(), KeepUpdating(this));
}

// Saves first and waits after, and never ends by itself: InitUpdater and StopUpdater have to stop
// it.
Runtime::Routine SavePointService::KeepUpdating(SavePointService* service) {
    while (true) {
        service->UpdateSavePoint();
        co_await Runtime::seconds(updateInterval);
    }
}

// What lies or flies in a won room is the hero's.
void SavePointService::OnProgramEnd() {
    if (!updater) return;
    const auto* maker = GameRegister::Get<Game::GameContext>()->maker;
    // Collecting has to come before the update, or the pickups would be missing from the record.
    // In an unfinished stage they are left, for there the update doesn't save loot.
    if (stageCompleted && maker) maker->pickupMaker()->ConsumeAll();
    UpdateSavePoint();
    StopUpdater();
}

void SavePointService::OnStageCompleted() {
    // From now on UpdateSavePoint takes whole snapshots, so what the hero gathers in the won room
    // is saved too.
    stageCompleted = true;
    Persist(true);
}

void SavePointService::OnStageFinished(bool resumeFromSavePoint) {
    stageCompleted = false;
    if (!resumeFromSavePoint) Persist(true);
}

// A given record, such as the one OnDeath returned, replaces the one marked dead. Only hit points
// and lives are taken from the present; the rest stays as that record has it. OnDeath stopped the
// updater, so it is started again.
void SavePointService::OnRevive(SavePoint savePoint) {
    if (savePoint) {
        dao->Wipe(false);
        dao->Append(savePoint);
    } else {
        savePoint = CreateSavePoint();
    }
    savePoint->currentHp = GetCurrentHp();
    if (const auto& run = GetSceneData()) {
        savePoint->purchasedLives = run->purchasedLives;
        savePoint->wastedLives = run->wastedLives;
    }
    Persist(false);
    InitUpdater();
}

// All that was earned stays on the disk until the results have recorded it.
SavePointService::SavePoint SavePointService::OnDeath() {
    // Fetched before CreateSavePoint wipes the store, so that the caller can hand it to OnRevive.
    SavePoint saved = GetSavePoint();
    // The updater must not run on, or it could rewrite the record marked below.
    StopUpdater();
    const SavePoint lost = CreateSavePoint();
    lost->currentHp = DEAD;
    // The shared rows don't hold these two, so they are written here and put back by
    // CompleteLostRun. The run can't be null, because CreateSavePoint would have thrown.
    lost->enemiesKilled = GetSceneData()->enemiesKilled;
    lost->damageToEnemies = GetSceneData()->damageToEnemies;
    dao->Persist();
    return saved;
}

SavePointService::SavePoint SavePointService::Reset() {
    SavePoint saved = GetSavePoint();
    dao->Wipe(true);
    StopUpdater();
    stageCompleted = false;
    return saved;
}

void SavePointService::StopUpdater() {
    Runtime::stop(updater);
    updater = {};
}

// The program was killed after the run's record was stored and before the save point went.
bool SavePointService::IsRunOver() const {
    const SavePoint saved = GetSavePoint();
    const auto& runs = GameRegister::Get<Dao::ChapterRunDao>()->Body();
    return saved &&
           std::ranges::any_of(runs, [&](const auto& run) { return run && run->timepoint == saved->startTimePoint; });
}

const Resources::SceneResource* SavePointService::CompleteLostRun() {
    // A record whose run is already stored goes first, otherwise its results would be counted
    // twice.
    if (IsRunOver()) Reset();
    const SavePoint saved = GetSavePoint();
    if (!saved || saved->currentHp != DEAD) return nullptr;
    const SceneData lost = RestoreScene();
    if (!lost) return nullptr;
    lost->enemiesKilled = saved->enemiesKilled;
    lost->damageToEnemies = saved->damageToEnemies;
    const SceneData atMenu = GetSceneData();
    // The lost run stands in the profile only for the call below, which is given no more than the
    // stage progress; afterwards the earlier scene data returns.
    userProfile->SetSceneData(lost);
    const auto* unlocked =
        GameRegister::Get<Network::Controllers::UserProgressController>()->ChapterRunCompleted(lost->stageProgress);
    userProfile->SetSceneData(atMenu);
    return unlocked;
}

void SavePointService::ResumeFromSavePoint() {
    const SceneData sceneData = RestoreScene();
    // With nothing to resume the answer comes at once; otherwise it waits for the dialog, and
    // after a yes until the scene has loaded or failed.
    if (!sceneData) return OnResumeDecided.raise(false);
    using Runtime::Localisation::translate;
    auto& box = *GameRegister::Get<GUI::Popup::MessageBox>();
    box.ShowOkCancel(
        translate("Attention"), translate("RestoreSavePoint"),
        [this, sceneData](bool confirmed) {
            if (confirmed)
                OnResumeSuccess(sceneData);
            else
                OnResumeCanceled(sceneData);
        },
        translate("Yes"));
    box.DisableCloseByBackground();
    box.DisableCloseByBackKey();  // a hasty Escape would throw the run away
}

SavePointService::SceneData SavePointService::RestoreScene() {
    const SavePoint saved = GetSavePoint();
    if (!saved) return nullptr;
    try {
        auto run = std::make_shared<Model::SceneData>();
        EachAlike([&](auto ofRun, auto ofSavePoint) { Copy((*run).*ofRun, (*saved).*ofSavePoint); });
        // A record without a hero falls back to the profile's current one. Cloning keeps the run's
        // changes out of both.
        run->hero = saved->hero ? saved->hero->DeepClone() : userProfile->GetCurrentHeroStructure()->DeepClone();
        run->lastChapterHp = saved->currentHp;
        run->lastChapterCharge = saved->currentCharge;
        // The first call clears the layout and the second must not, or the equipment just added
        // would be lost.
        AddDrops<Generated::Korvath::Model::EquipmentItem>(run->dropLayout, saved->generatedEquipmentDrop, true);
        AddDrops<Generated::Korvath::Model::ScrollItem>(run->dropLayout, saved->generatedScrollDrop, false);
        return run;
    } catch (const std::exception& error) {
        // A record that can't be restored would fail again at the next try, so it is thrown away.
        Reset();
        MobileLogger::logError("SavePointService.RestoreScene failed", error, true);
        return nullptr;
    }
}

void SavePointService::OnResumeSuccess(const SceneData& sceneData) {
    userProfile->SetSceneData(sceneData);
    // A failed load ends in Reset, which clears this flag; set after the call, it could stay on
    // with no run.
    stageCompleted = true;  // before the loader can answer that the scene is gone
    GameRegister::Get<Scene::SceneLoader>()->LoadScene(
        sceneData->sceneId, [this](bool success) { OnSceneLoaded(success); }, {.resumeFromSavePoint = true});
}

void SavePointService::OnResumeCanceled(const SceneData& sceneData) {
    Reset();
    // This path never put the run into the profile, so it is handed over directly.
    if (sceneData)
        GameRegister::Get<Network::Controllers::UserProgressController>()->AbortChapterRun(
            *sceneData, userProfile->GetLevel(), userProfile->GetEnergy());
    OnResumeDecided.raise(false);
}

void SavePointService::OnSceneLoaded(bool success) {
    if (!success) {
        // The record goes, so the same scene isn't offered again. Reset leaves the profile's scene
        // data alone, and the log below can still name the scene.
        Reset();
        MobileLogger::logError(Runtime::format("SavePointService.OnSceneLoaded: Failed loading scene {0}",
                                               GetSceneData() ? GetSceneData()->sceneId : 0),
                               true);
        GUI::BankMessage::ShowErrorPopup("ChapterNotLoaded", true);
        return OnResumeDecided.raise(false);
    }
    InitUpdater();
    OnResumeDecided.raise(true);
    GameRegister::Get<Game::Player::AdventureLevelUpController>()->ResumeFromSavePoint();
    GameRegister::Get<Game::Player::AdventureAbilitiesController>()->ResumeFromSavePoint();
}

// Callers have to call Persist on the store afterwards. The old record is wiped only when the new
// one is complete, so a throw while filling it leaves the old one in place.
SavePointService::SavePoint SavePointService::CreateSavePoint() {
    const SceneData run = GetSceneData();
    if (!run) throw Runtime::NullReferenceError("There is no run to save.");
    auto saved = makeShared<Model::SavePoint>();
    EachAlike([&](auto ofRun, auto ofSavePoint) { Copy((*saved).*ofSavePoint, (*run).*ofRun); });
    if (run->hero) saved->hero = run->hero->DeepClone();
    CopyDrops<Generated::Korvath::Model::EquipmentItem>(saved->generatedEquipmentDrop, run->dropLayout);
    CopyDrops<Generated::Korvath::Model::ScrollItem>(saved->generatedScrollDrop, run->dropLayout);
    saved->currentHp = GetCurrentHp();
    saved->currentCharge = GetCurrentCharge();
    dao->Wipe(false);
    dao->Append(saved);
    return saved;
}

// During a stage only the hit points and the abilities count, picked or owed; after a won one everything does.
bool SavePointService::NeedUpdate() const {
    // If hit points, abilities and owed choices match the record, coins rising from 120 to 150
    // change nothing during a stage, but call for an update once it is won. Lists are compared by
    // length, not by content.
    const SceneData run = GetSceneData();
    const SavePoint saved = GetSavePoint();
    if (!run || !saved) return false;
    if (GetCurrentHp() != saved->currentHp || run->abilities.size() != saved->abilities.size() ||
        run->choicesOwed != saved->choicesOwed)
        return true;
    if (!stageCompleted) return false;
    return run->stageProgress != saved->stageProgress || run->lastChapterCharge != saved->currentCharge ||
           run->coins != saved->coins || run->experience != saved->experience ||
           run->scrolls.size() != saved->scrollLoot.size() || run->bonuses.size() != saved->bonusLoot.size() ||
           run->items.size() != saved->equipmentLoot.size() || run->wastedLives != saved->wastedLives ||
           run->purchasedLives != saved->purchasedLives || run->lastChanceUsed != saved->lastChanceUsed ||
           run->metMerchants.size() != saved->metMerchants.size() ||
           run->stageTypes.size() != saved->stageTypes.size() || run->duration != saved->duration;
}

void SavePointService::UpdateSavePoint() {
    if (!NeedUpdate()) return;
    if (stageCompleted) {
        CreateSavePoint();
    } else {
        // The record is patched in place: coins, loot and stage progress stay as they were at the
        // last whole snapshot, so a run resumed from here has none gained in the unfinished stage.
        const SavePoint saved = GetSavePoint();
        saved->currentHp = GetCurrentHp();
        saved->currentCharge = GetCurrentCharge();
        saved->abilities = GetSceneData()->abilities;
        saved->choicesOwed = GetSceneData()->choicesOwed;
    }
    dao->Persist();
}

Drund::Agents::Hero* SavePointService::GetHero() const { return GameRegister::Get<Game::GameContext>()->playerHero; }

int32_t SavePointService::GetCurrentHp() const {
    // The hero in the scene comes first; without one the run's last value counts, which
    // RestoreScene fills from the record.
    if (const auto* hero = GetHero()) return hero->hp.GetValue();
    const SceneData run = GetSceneData();
    return run ? run->lastChapterHp : 0;
}

int32_t SavePointService::GetCurrentCharge() const {
    const auto* hero = GetHero();
    // A hero without an active skill falls through to the run's value as well.
    if (hero && hero->activeSkill) return hero->activeSkill->GetCharge();
    const SceneData run = GetSceneData();
    return run ? run->lastChapterCharge : 0;
}

}  // namespace Korvath::Services
