/*
 * Shows a row of milestone cards and lets the player take the reward of the selected one, plainly
 * or with a bonus for a video. Show rebuilds the row from the controller's state, and from then on
 * the scroll view's selection drives the description, the buttons and the reward cells through
 * OnSelectionChange. Taking goes through doTakeReward, which asks the controller and then checks
 * whether the reward is still available. If it is gone, OnTaken moves on to the next card; if not,
 * the selection is drawn again. The index in chapterCells must match the scroll view's index
 * throughout.
 */
#include "gui/rewards/ChapterRewardWindow.h"

#include <algorithm>

#include "common/CommonCell.h"
#include "common/ObjectPool.h"
#include "data/DesignText.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "features/advertising/AdvertisingBehaviour.h"
#include "features/advertising/Videos.h"
#include "features/controllers/ProfileRenewal.h"
#include "features/economy/BankMessage.h"
#include "features/rewards/StageRewardController.h"
#include "gui/Shortcuts.h"
#include "gui/bank/BankMenu.h"
#include "gui/economy/IconsHelper.h"
#include "gui/menu/BottomMenu.h"
#include "gui/menu/MainMenu.h"
#include "gui/rewards/ChapterCell.h"
#include "platform/Placement.h"
#include "platform/StatisticEventsUtils.h"
#include "protocol/Awards.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Text.h"
#include "runtime/widgets/Localisation.h"
#include "runtime/widgets/SnappingView.h"
#include "services/GameRegister.h"
#include "windows/AppMenu.h"
#include "windows/Asking.h"
#include "windows/WindowTweenHelper.h"

namespace Korvath::GUI::ChapterReward {

using Network::Controllers::ProfileRenewal, Network::Controllers::StageRewardController;
using Runtime::Localisation::translate;

namespace {

constexpr int MOST_TO_COME = 2;  // milestones beyond those that are reached

StageRewardController& controller() { return *GameRegister::Get<StageRewardController>(); }

// The first that can be taken, else the first to come, or none.
const Resources::StageRewardResource* currentReward() {
    const auto* available = controller().GetAvailableReward();
    return available ? available : controller().GetNextReward();
}

}  // namespace

void ChapterRewardWindow::describe(Runtime::Fields& fields) {
    TweenableWindow::describe(fields);
    fields.ref("chapterCellsPool", chapterCellsPool);
    fields.ref("scrollView", scrollView);
    fields.ref("chaptersContainer", chaptersContainer);
    fields.ref("rewardCells", rewardCells);
    fields.ref("chapterDescription", chapterDescription);
    fields.ref("takeButton", takeButton);
    fields.ref("adsButton", adsButton);
    fields.ref("adsIcon", adsIcon);
    fields.optional("allTaken", allTaken);
    fields.call("Show", &ChapterRewardWindow::Show);
    fields.call("Hide", &ChapterRewardWindow::Hide);
    fields.call("OnTakeClick", &ChapterRewardWindow::OnTakeClick);
    fields.call("OnAdsClick", &ChapterRewardWindow::OnAdsClick);
}

void ChapterRewardWindow::Init() { scrollView->onSelected.add({this, &ChapterRewardWindow::OnSelectionChange}); }

void ChapterRewardWindow::Show() {
    Utils::WindowTweenHelper::ReOpen(*this, {this, [] { menu().SetEnableTabRender(false, false); }});
    // The cards go back to the pool while the list still refers to them; clearing it first would
    // lose track of them.
    for (const auto& card : chapterCells) chapterCellsPool->ReturnObject(&card->object());
    chapterCells.clear();
    const auto* current = currentReward();
    // This comes before the cards are spawned, so the scroll view is already active when
    // SpawnCards sets it up and jumps.
    ShowRewards(current);
    if (current) SpawnCards(*current);
}

// The milestone before the current one, all that can be taken, and a few that are to come.
void ChapterRewardWindow::SpawnCards(const StageRewardResource& current) {
    std::vector<const StageRewardResource*> milestones;
    for (const auto& [id, milestone] : resources().GetStageRewardResources()) milestones.push_back(milestone);
    // The search compares addresses, so current has to be the table's own object and not a copy.
    const auto at = static_cast<size_t>(std::ranges::find(milestones, &current) - milestones.begin());
    int toCome = 0;
    for (size_t i = at > 0 ? at - 1 : 0; i < milestones.size(); ++i) {
        const bool available = controller().IsAvailableReward(*milestones[i]);
        // The current milestone is never counted as one to come, nor are those that can be taken.
        // With at = 3 and milestones 3 and 4 available, the cards are 2, 3, 4, 5 and 6; milestone
        // 7 raises the count to 3 and ends the loop.
        if (i > at && !available && ++toCome > MOST_TO_COME) break;
        SpawnChapterCell(*milestones[i], available);
    }
    scrollView->setUp();
    // The current card is second when a milestone stands before it, and first when it is the very
    // first milestone.
    scrollView->jump(at > 0 ? 1 : 0);
}

void ChapterRewardWindow::SpawnChapterCell(const StageRewardResource& res, bool isAvailableReward) {
    Runtime::SceneObject& card = *chapterCellsPool->GetObject();
    card.setParent(chaptersContainer.get(), Runtime::Keep::Local);
    // Cards are appended in the order they join the container, which lets a selected index be used
    // on chapterCells directly.
    chapterCells.emplace_back(card.get<ChapterCell>())->Init(res, isAvailableReward);
}

void ChapterRewardWindow::ShowRewards(const StageRewardResource* rewardRes) {
    chapterDescription->object().setActive(rewardRes);
    if (allTaken) allTaken->setActive(!rewardRes);
    scrollView->object().setActive(rewardRes);
    takeButton->object().setActive(rewardRes);
    for (const auto& cell : rewardCells) cell->object().setActive(rewardRes);
    // The ads button is settled after the take button has been switched on, because InitAdsButton
    // may switch the take button off again.
    if (rewardRes)
        InitAdsButton(!hasKeyReward(*rewardRes));
    else
        adsButton->object().setActive(false);
}

void ChapterRewardWindow::OnSelectionChange(Runtime::SceneObject*) {
    // The selection has been reported, so the buttons belong to the card in view and may act
    // again.
    nextComes = false;
    const auto index = static_cast<size_t>(scrollView->selectedIndex());
    // A negative index turns into a huge one in the cast, so this check catches it as well as one
    // past the end.
    if (index >= chapterCells.size()) return ShowRewards(nullptr);
    const StageRewardResource& res = chapterCells[index]->GetResource();
    const std::string chapter = translate("Chapter", res.chapter);
    chapterDescription->setText(translate("Reach") + " " + chapter +
                                Runtime::format(", {0} {1}", translate("Stage"), res.stage));
    const bool available = controller().IsAvailableReward(res);
    takeButton->setInteractable(available);
    // Milestones that give a chest key are taken without the video bonus.
    InitAdsButton(available && !hasKeyReward(res));
    selectedResource = &res;
    FillRewards(res);
}

// With the ad-free booster the bonus comes by itself, so there is nothing to choose.
void ChapterRewardWindow::InitAdsButton(bool isAvailable) {
    isAvailable = isAvailable && Advertising::AreVideosOffered();
    adsButton->object().setActive(isAvailable);
    if (!isAvailable)
        takeButton->object().setActive(true);
    else if (Advertising::AreVideosSpared())
        takeButton->object().setActive(false);
    adsIcon->setPictureAndSize(Utils::IconsHelper::GetAdsOrPremiumIcon());
}

bool ChapterRewardWindow::hasKeyReward(const StageRewardResource& rewardRes) {
    using Generated::Korvath::Common::AwardKindEnum;
    return std::ranges::any_of(rewardRes.awards, [](const auto& award) {
        return award->awardKind == AwardKindEnum::GOLD_CHEST_KEY || award->awardKind == AwardKindEnum::EPIC_CHEST_KEY;
    });
}

void ChapterRewardWindow::FillRewards(const StageRewardResource& res) {
    // SetRewardCell takes an inactive cell to be a free one, so all have to be switched off before
    // the new rewards are placed.
    for (const auto& cell : rewardCells) cell->object().setActive(false);
    if (res.energy > 0) SetRewardCell("energyIcon", res.energy);
    if (res.credits > 0) SetRewardCell("crystalIcon", res.credits);
    // Entries are parted by ',' or ';' and read as name:count. "Gold : 3;Rare:1" fills one cell
    // with the icon "gold" and "x3", and another with "rare" and "x1". An entry without a colon is
    // skipped, and a count that can't be parsed is shown as "x0".
    for (const std::string_view bonus : Resources::splitList(res.bonusesStr, ",;")) {
        const size_t colon = bonus.find(':');
        if (colon == bonus.npos) continue;
        SetRewardCell(Runtime::toLower(Runtime::trim(bonus.substr(0, colon))),
                      Runtime::parseWhole<int32_t>(Runtime::trim(bonus.substr(colon + 1))).value_or(0));
    }
}

void ChapterRewardWindow::SetRewardCell(std::string_view iconKey, int32_t count) {
    const auto free = std::ranges::find_if(rewardCells, [](const auto& cell) { return !cell->object().activeSelf(); });
    // Once the cells are used up, further rewards are not shown. Energy and credits are placed
    // first, so it is the later bonuses that drop out.
    if (free == rewardCells.end()) return;
    (*free)->Icon->setPicture(resources().GetSprite(iconKey));
    (*free)->Label->setText(Runtime::format("x{0}", count));
    (*free)->object().setActive(true);
}

void ChapterRewardWindow::OnAdsClick() {
    if (nextComes) return;
    auto& videos = *GameRegister::Get<AppMenu>()->advertising();
    if (!videos.IsRewardedVideoAvailable(true)) return BankMessage::ShowErrorPopup("AdsNotAvailable", true);
    // The reward is asked for in the video's callback, so doTakeReward reads the selection as it
    // is then, not as it was at the click.
    videos.ShowRewardedVideo(Advertising::Placement::BONUS_STAGE_REWARD, {this, [this] { doTakeReward(true); }}, {},
                             true);
}

void ChapterRewardWindow::doTakeReward(bool hasAdsBonus) {
    const auto index = static_cast<size_t>(scrollView->selectedIndex());
    if (index >= chapterCells.size() || !selectedResource || nextComes) return;
    const auto asking = Common::SwitchOff({takeButton, adsButton});
    // The card and its milestone are captured now because the player can scroll on before the
    // answer comes; the result must be applied to what was asked for.
    const auto end = [this, asking, card = chapterCells[index], taken = selectedResource] {
        // Settled before anything else, so that the button states set by OnSelectionChange come
        // last and stand.
        asking->Settle();
        // Success is judged by the controller's state and not by the answer: a reward that is no
        // longer available counts as taken.
        if (!controller().IsAvailableReward(*taken)) return OnTaken(*taken, *card);
        OnSelectionChange({});  // the player may have looked further meanwhile
    };
    // Only the answer may have been lost, now or the last time.
    const auto answered = [this, end](bool ok) {
        // After a failed answer the profile is renewed first, and end runs whatever the renewal
        // reports.
        ok ? end() : GameRegister::Get<ProfileRenewal>()->Start({this, [end](bool) { end(); }});
    };
    controller().TakeReward(*selectedResource, {this, answered}, hasAdsBonus);
}

void ChapterRewardWindow::OnTaken(const StageRewardResource& taken, ChapterCell& card) {
    // Set before the step, because OnSelectionChange clears it; set afterwards, it could stay on
    // and block both buttons if the selection was reported during the step.
    nextComes = true;
    scrollView->step(1);
    card.OnTakenReward(taken);
    // With nothing left to take or to come, the cards and the take button give way to the view for
    // a finished list.
    if (!currentReward()) ShowRewards(nullptr);
    menu().bottomMenu->UpdateNotificationCounters();
    menu().bankMenu->Init();  // it may have brought a key
    ::Korvath::Utils::StatisticEventsUtils::SendRewardAchievementEvent(taken.id);
}

void ChapterRewardWindow::Hide() {
    // A call during an animation or on a closed window is dropped whole, so the tab rendering that
    // Show turned off comes back only with a real close.
    if (!object().active() || IsAnimating()) return;
    menu().SetEnableTabRender(true, false);
    Utils::WindowTweenHelper::Hide(*this);
}

}  // namespace Korvath::GUI::ChapterReward

template struct Runtime::Registered<Korvath::GUI::ChapterReward::ChapterRewardWindow>;
