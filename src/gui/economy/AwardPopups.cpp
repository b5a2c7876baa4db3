/*
 * Shows awards in popups, from plain cells to an animated list and the level-up screen with its
 * video offer. The base class fills a fixed set of cells, while RewardingPopup takes cells from a
 * pool, builds them at once and animates them when MustWait lets it open. Its Show, OnShow and
 * Hide hand on the close callback and the flags for the closing tweens. LevelUpPopup runs through
 * the same path and adds a choice between buttons and a tap. It notes the credits before a repeat
 * request, so that a lost answer can be recognised at the next press.
 */
#include "gui/economy/AwardPopups.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "common/ObjectPool.h"
#include "common/Wait.h"
#include "data/UserProfile.h"
#include "features/advertising/AdvertisingBehaviour.h"
#include "features/advertising/Videos.h"
#include "features/controllers/ProfileRenewal.h"
#include "features/economy/ProductReceivingService.h"
#include "gui/Shortcuts.h"
#include "gui/battle/SceneMenu.h"
#include "gui/economy/CommonRewardCell.h"
#include "gui/economy/IconsHelper.h"
#include "gui/menu/MainMenu.h"
#include "gui/menu/TopMenu.h"
#include "platform/Placement.h"
#include "platform/StatisticEventsUtils.h"
#include "protocol/Awards.h"
#include "protocol/Rewards.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Text.h"
#include "runtime/sound/Audio.h"
#include "runtime/widgets/Localisation.h"
#include "runtime/widgets/ScrollArea.h"
#include "runtime/widgets/WidgetTweens.h"
#include "services/GameRegister.h"
#include "windows/AppMenu.h"
#include "windows/Asking.h"
#include "windows/WindowTweenHelper.h"

namespace Korvath::GUI::Common {

using Generated::Korvath::Common::AwardKindEnum;
using Generated::Korvath::Messages::ErrorEnum;
using Runtime::Vector3;
using Runtime::Localisation::translate;

// One full page of the grid. It decides the speed of the animation and where the list scrolls on.
constexpr size_t CELLS_IN_VIEW = RewardingPopup::ROW_COUNT * RewardingPopup::COLUMN_COUNT;

// Optional because a popup may fill rewardCells itself, as RewardingPopup does from its pool.
void AbstractAwardPopup::describe(Runtime::Fields& fields) {
    TweenableWindow::describe(fields);
    fields.optional("rewardCells", rewardCells);
}

// Gives each entry the first free cell. An entry whose init hides its cell again leaves it free
// for the next one, so unknown awards make no gaps. With 4 cells and 6 entries, the first 4
// entries are tried.
template <class Entries, class Init>
void AbstractAwardPopup::FillCells(const Entries& entries, const Init& init) {
    // The popup is switched on before the cells, because the search below goes by their
    // activeAndEnabled.
    object().setActive(true);
    // Clears what an earlier filling has left, or its cells would count as taken.
    for (const auto& cell : rewardCells) cell->object().setActive(false);
    const size_t count = std::min(rewardCells.size(), entries.size());
    for (size_t i = 0; i < count; ++i) {
        const auto free = std::ranges::find_if(rewardCells, [](const auto& cell) { return !cell->activeAndEnabled(); });
        if (free == rewardCells.end()) return;
        (*free)->object().setActive(true);
        init(**free, entries[i]);  // which hides what nobody knows
    }
}

void AbstractAwardPopup::BuildRewardCells(const Awards& awards) {
    FillCells(awards, [](CommonRewardCell& cell, const auto& award) { cell.Init(*award); });
}

void AbstractAwardPopup::BuildRewardCells(const RewardParams& rewardParams) {
    FillCells(rewardParams, [](CommonRewardCell& cell, const auto& reward) {
        cell.Init(reward.Key, reward.Value, reward.MinRarityChance);
    });
}

void RewardingPopup::describe(Runtime::Fields& fields) {
    AbstractAwardPopup::describe(fields);
    fields.ref("title", title);
    fields.ref("closeText", closeText);
    fields.ref("closeCollider", closeCollider);
    fields.ref("cellsPool", cellsPool);
    fields.ref("cellsContainer", cellsContainer);
    fields.optional("decor", decor);
    fields.optional("viewport", viewport);
    fields.optional("scrollRect", scrollRect);
}

// The flags and the callback are stored here for later: enableCloseCollider for OnShow, the rest
// for Hide.
void RewardingPopup::Show(const Awards& awards, std::string_view titleKey, bool closes, Runtime::Action<> callback,
                          bool showsTweens) {
    enableCloseCollider = closes;
    showTweensOnClosePopup = showsTweens;
    const auto has = [&](AwardKindEnum kind) {
        return std::ranges::any_of(awards, [kind](const auto& award) { return award->awardKind == kind; });
    };
    // Hide asks the top menu for tweens by these two, when the awards themselves are no longer at
    // hand.
    hasCoinsAward = has(AwardKindEnum::COINS);
    hasCreditsAward = has(AwardKindEnum::CREDITS);
    object().setActive(true);
    title->setText(translate(titleKey));
    closeCallBack = std::move(callback);
    // The cells are ready at once, but OnShow waits until MustWait is false. The wait holds a Ref
    // to the popup and tests it first, so it ends if the popup has gone meanwhile.
    BuildCells(awards);
    ::Korvath::Utils::Wait::While([self = Runtime::Ref<RewardingPopup>(this)] { return self && self->MustWait(); },
                                  {this, &RewardingPopup::OnShow});
}

// Cells go back to the pool before the list that names them is cleared. Both frames start at
// height 0 and grow by the row.
void RewardingPopup::BuildCells(const Awards& awards) {
    cellsPool->ReturnAll();
    rewardCells.clear();
    for (const auto& frame : {viewport, decor})
        if (frame) frame->setSizeDelta({frame->sizeDelta().x, 0});
    for (const auto& award : awards) {
        Runtime::SceneObject& cell = *cellsPool->GetObject();
        cell.setParent(cellsContainer.get(), Runtime::Keep::Local);
        rewardCells.emplace_back(cell.get<CommonRewardCell>())->Init(*award);
        // Measured once, on the first cell ever built, and needed by AddRow below.
        if (cellHeight == 0) cellHeight = Runtime::rectangle(cell).height();
        // True for the first cell of a row alone: with 3 columns, say, cells 1, 4 and 7 add a row
        // and the others skip it.
        if (rewardCells.size() % COLUMN_COUNT != 1) continue;
        AddRow(decor);
        AddRow(viewport);
    }
}

// Stops growing at ROW_COUNT rows; further rows have to be scrolled to. With 2 rows of 100, the
// height goes from 0 to 100 to 200, and a third row is refused because 300 is over 200.
void RewardingPopup::AddRow(const Runtime::Ref<Runtime::Rectangle>& frame) const {
    if (!frame) return;
    const float row = cellHeight + CELL_SPACING_Y;
    const auto size = frame->sizeDelta();
    if (size.y + row <= ROW_COUNT * row) frame->setSizeDelta({size.x, size.y + row});
}

// Clears what an earlier showing left, builds the cells' and the closing text's tweens, and plays
// both once the window has opened.
void RewardingPopup::OnShow() {
    // Until the closing text has grown, a tap does nothing; the handler is added at the end of its
    // tween.
    closeCollider->clearHandlers();
    closeText->object().setLocalScale({});
    closeObjectstweenSequence = {};
    cellsTweenSequence.kill();  // who closed the popup early didn't see its end
    cellsTweenSequence = {};
    // Cells appear one after another, so more than one page of them gets the shorter time each, to
    // keep the whole from dragging on.
    const float seconds = rewardCells.size() <= CELLS_IN_VIEW ? ELEMENTS_SHOW_TIME_MAX : ELEMENTS_SHOW_TIME_MIN;
    // Back to the top, from where AppendCells counts its scrolling.
    if (scrollRect) scrollRect->setPosition({1, 1});
    AppendCells(seconds);
    // Without it the closing sequence stays empty, and closing is left to other means, such as the
    // buttons of LevelUpPopup.
    if (enableCloseCollider) {
        closeObjectstweenSequence.append(Runtime::scaleTo(closeText->object(), Vector3::ONE, seconds)
                                             .ease(Runtime::Ease::OutBounce)
                                             .onComplete([this] {
                                                 closeCollider->addHandler({this, &RewardingPopup::Hide});
                                             }));
    }
    // Both sequences start together. The text takes as long as a single cell, so with several
    // awards the popup can be closed while cells are still appearing.
    const auto opened = [this] {
        // A run may have begun meanwhile, and stand still for its first choice.
        closeObjectstweenSequence.unscaled().play();
        cellsTweenSequence.unscaled().play();
    };
    Utils::WindowTweenHelper::ReOpen(*this, {this, opened});
}

// Lets the cells grow in turn and scrolls on after each full page. With 10 cells in view and 30
// awards, pages is 30 / 10 - 1 = 2, so the list goes from 1 to 0.5 after the tenth cell and to 0
// after the twentieth.
void RewardingPopup::AppendCells(float seconds) {
    // The division is between whole numbers, so a last page that isn't full doesn't count. A
    // single full page gives 0, which the test below keeps out of the divisor.
    const float pages = static_cast<float>(rewardCells.size() / CELLS_IN_VIEW) - 1;
    float y = 1;
    for (size_t i = 0; i < rewardCells.size(); ++i) {
        Runtime::SceneObject& cell = rewardCells[i]->object();
        cell.setLocalScale({});
        cellsTweenSequence.append(Runtime::scaleTo(cell, Vector3::ONE, seconds).ease(Runtime::Ease::OutBounce));
        if ((i + 1) % CELLS_IN_VIEW != 0 || !scrollRect) continue;
        // from is where the previous scroll should have ended, y where this one goes. The
        // comparison with from shows whether the player has moved the list.
        const float from = std::exchange(y, pages > 0 ? std::max(0.0f, y - 1 / pages) : 0);
        // Whoever has moved the list looks at what he wants to.
        const auto leaveToPlayer = [area = scrollRect, from] {
            // Checked as the scroll starts, not when it is built. The tolerance of 0.01 allows for
            // small deviations that no finger has caused.
            if (area->held() || std::abs(area->position().y - from) > 0.01f) Runtime::killTweens(*area);
        };
        cellsTweenSequence.append(Runtime::scrollTo(*scrollRect, {0, y}, TWEEN_SCROLL_TIME).onStart(leaveToPlayer));
    }
}

// The fresh sequence matters as much as the kill: OnShow's opened callback plays whatever the
// member holds by then, and an empty one does no harm to buttons set up since.
void RewardingPopup::KillCloseObjectsTweenSequence() {
    closeObjectstweenSequence.kill();
    closeObjectstweenSequence = {};  // it may still be waiting for the popup to open
}

void RewardingPopup::Hide() {
    // Null stands for closing without tweens towards the top menu.
    Utils::WindowTweenHelper::Hide(*this, showTweensOnClosePopup
                                              ? menu().topMenu->GetTweensFromCenter(hasCreditsAward, hasCoinsAward, {})
                                              : nullptr);
    // The member is emptied before the callback runs, so the callback runs once and may itself
    // show the popup again with a new one.
    std::exchange(closeCallBack, {})();
}

void LevelUpPopup::describe(Runtime::Fields& fields) {
    RewardingPopup::describe(fields);
    fields.ref("levelDescription", levelDescription);
    fields.ref("okButton", okButton);
    fields.ref("adsButton", adsButton);
    fields.ref("adsIcon", adsIcon);
    fields.ref("buttonsContainer", buttonsContainer);
    fields.call("OnAdsClick", &LevelUpPopup::OnAdsClick);
    fields.call("Hide", &LevelUpPopup::Hide);
}

// The base class goes first, because it sets the title, which is then replaced by the level, and
// the flag that UpdateAdsButton reads.
void LevelUpPopup::Show(const Awards& awards, std::string_view titleKey, bool closes, Runtime::Action<> callback,
                        bool showTweensOnClosePopup) {
    RewardingPopup::Show(awards, titleKey, closes, std::move(callback), showTweensOnClosePopup);
    // Credits noted for an earlier showing say nothing about this one.
    creditsBefore.reset();
    const int32_t level = player().GetLevel();
    title->setText(std::to_string(level));
    levelDescription->setText(Runtime::format(translate("NewLevel"), level));
    buttonsContainer->setActive(!closes);
    closeText->object().setActive(closes);  // unseen it would still take room
    UpdateAdsButton();
    // The base class has switched the popup on, though it may still have to wait. It is hidden
    // meanwhile, unless an animation is already running on it.
    if (!IsAnimating() && MustWait()) object().setActive(false);  // until it opens
}

// A run's results come first.
bool LevelUpPopup::MustWait() const {
    // Without a scene menu there are no results to wait for, and the base class's rule decides
    // alone.
    const auto* screens = GameRegister::Get<AppMenu>()->sceneMenu();
    return RewardingPopup::MustWait() || (screens && screens->victoryMenu->MustLevelWait());
}

// Where a tap closes the popup the buttons are hidden, so there is nothing to update. Who is
// spared the videos gets the bonus without one, and the OK button gives way to the other.
void LevelUpPopup::UpdateAdsButton() {
    if (enableCloseCollider) return;
    okButton->object().setActive(!Advertising::AreVideosSpared());
    adsIcon->setPictureAndSize(Utils::IconsHelper::GetAdsOrPremiumIcon());
}

// Without a video only a tap is left to close it.
void LevelUpPopup::RefreshButtons(bool closes) {
    // The offer stands if a video is ready or the player is spared videos; closes overrules both.
    const bool offersVideo = !closes && (GameRegister::Get<AppMenu>()->advertising()->IsRewardedVideoAvailable(true) ||
                                         Advertising::AreVideosSpared());
    // Has to be set before UpdateAdsButton, which returns early by it.
    enableCloseCollider = !offersVideo;
    // The waiting sequence was built for the former choice and might add its own close handler
    // later.
    KillCloseObjectsTweenSequence();
    UpdateAdsButton();
    closeCollider->clearHandlers();
    closeText->object().setActive(!offersVideo);
    // OnShow has shrunk the text to nothing and the sequence that would enlarge it is gone, so the
    // size is set directly.
    closeText->object().setLocalScale(Vector3::ONE);
    buttonsContainer->setActive(offersVideo);
    if (!offersVideo) closeCollider->addHandler({this, &RewardingPopup::Hide});
}

static int32_t Credits() { return player().GetCredits(); }

// The first press leads to a video, then to the request for the repeated award, then to
// ShowRepeated. If the request fails, the noted credits remain, and the next press renews the
// profile before it offers another video.
void LevelUpPopup::OnAdsClick() {
    // Shared by the callbacks that capture it, so it lasts for as long as one of them is kept.
    const auto asking = SwitchOff({adsButton, okButton});
    const auto answered = [this, asking](const auto& response) {
        asking->Settle();
        // An answer without awards leaves nothing to show, so the popup just closes.
        if (response->awards == nullptr) return Hide();
        ShowRepeated(response->awards);
    };
    const auto failed = [this](ErrorEnum error) {
        BankMessage::ShowError(error);
        LetGo();
    };
    const auto watched = [this, answered, failed] {
        // Noted before the request goes out, so that an award whose answer got lost shows up as a
        // difference.
        creditsBefore = Credits();
        GameRegister::Get<Bank::ProductReceivingService>()->RepeatLevelUpAwardRequest(levels, {this, answered},
                                                                                      {this, failed});
    };
    const auto watch = [this, watched] {
        GameRegister::Get<AppMenu>()->advertising()->ShowRewardedVideo(
            Advertising::Placement::BONUS_CREDITS, {this, watched}, {this, &LevelUpPopup::LetGo}, true);
    };
    // Nothing noted means that no request has gone out for this showing, so the video can start at
    // once.
    if (!creditsBefore) return watch();
    // Nobody watches a second video for crystals that he has already.
    const auto look = [this, asking, watch](bool renewed) {
        // The noted credits stay, so the next press repeats this check.
        if (!renewed) return LetGo();
        // With 100 noted and 150 now, the award has arrived and the popup closes; with 100 still,
        // a new video is offered. Emptying the note first lets watched set a new one.
        Credits() > *std::exchange(creditsBefore, {}) ? Hide() : watch();
    };
    GameRegister::Get<Network::Controllers::ProfileRenewal>()->Start({this, look}, false);
}

// Whoever is spared the videos has only that one button, and couldn't close the popup while the server is away.
void LevelUpPopup::LetGo() { okButton->object().setActive(true); }

// Both times together.
void LevelUpPopup::ShowRepeated(const Awards& awards) {
    // Reported before the doubling, so the event carries the repeated award alone.
    Korvath::Utils::StatisticEventsUtils::TrySendEarnVirtualCurrencyEvent(awards);
    Awards shown;
    for (const auto& award : awards) {
        // The entries are shared with the response, so each is copied before its count changes: 50
        // is shown as 100, while the original keeps 50.
        shown.push_back(makeShared<Generated::Korvath::Messages::Structures::GenericAwardStructure>(*award));
        shown.back()->count *= 2;
    }
    // Opens anew with closes set, so a second repeat isn't offered and a tap is enough to leave.
    Show(shown, "Rewards", true, {}, showTweensOnClosePopup);
    Runtime::Audio::play("Gems");
}

}  // namespace Korvath::GUI::Common

// Both popups that can stand in a scene are instantiated for registration; the abstract base
// isn't.
template struct Runtime::Registered<Korvath::GUI::Common::RewardingPopup>;
template struct Runtime::Registered<Korvath::GUI::Common::LevelUpPopup>;
