/*
 * Shows what a run brought, completes the run and hands the earnings to the caller when the screen
 * closes. Show fills the texts and the loot, collects earnedThings, builds the growth of the
 * experience bars and then calls ChapterRunCompleted. While bonus coins are offered, a tap on the
 * screen does nothing; ReceiveBonusCoins ends the offer and adds to earnedThings. levelGrows and
 * levelWaits are shared with MustLevelWait, so that Leave can first let a new level's window
 * through and close the screen on a later tap. Close passes the chapter and the earnings on,
 * whereas Drop calls nobody.
 */
#include "gui/battle/VictoryMenu.h"

#include <algorithm>
#include <utility>

#include "common/GraphicsHelper.h"
#include "data/Items.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "data/SceneData.h"
#include "data/UserProfile.h"
#include "features/run/UserProgressController.h"
#include "gui/Shortcuts.h"
#include "gui/battle/BonusCoins.h"
#include "gui/battle/ExperienceGrowth.h"
#include "gui/battle/Podium.h"
#include "gui/economy/ResourceCell.h"
#include "gui/economy/SupplyCells.h"
#include "gui/menu/MainMenu.h"
#include "gui/menu/MapMenu.h"
#include "protocol/Awards.h"
#include "protocol/Items.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Numbers.h"
#include "runtime/base/Text.h"
#include "runtime/scene/Resources.h"
#include "runtime/sound/Audio.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Localisation.h"
#include "runtime/widgets/ScrollArea.h"
#include "runtime/widgets/WidgetTweens.h"
#include "services/GameRegister.h"
#include "windows/CashPrice.h"
#include "windows/WindowTweenHelper.h"

namespace Korvath::GUI::Scene {

using Network::Controllers::UserProgressController;
using Resources::SceneResource;
using Runtime::Localisation::translate;
namespace GraphicsHelper = Quorvane::Utils::GraphicsHelper;

namespace {

constexpr float EXP_BAR_WIDTH = 662;
constexpr float EXP_BAR_TIME = 0.8f;
// A run's coins can be a fraction, so an amount this small or smaller counts as none and gets no
// cell.
constexpr float NO_COINS = 0.00001f;
constexpr Runtime::Color CLOSE_BTN_COLOR{0.7f, 0.7f, 0.7f, 1};

// How many players haven't come that far, in per cent.
int32_t BeatenShare(const SceneResource& scene, int32_t progress) {
    const int32_t ofChapter = scene.finishRatio - scene.prevChapterFinishRatio;
    // Multiplying before dividing keeps the integer quotient from dropping to 0 below the last
    // stage. With 20 before the chapter, 30 after it and 50 stages, stage 25 gives 20 + 25 * 10 /
    // 50 = 25. scene.stages must not be 0, and the clamp holds the result within 0 to 100.
    return std::clamp(scene.prevChapterFinishRatio + progress * ofChapter / scene.stages, 0, 100);
}

Runtime::Vector2 BarSize(const Runtime::Image& bar, float share) {
    // The width follows the share and the height stays: a share of 0.5 gives a width of 331.
    return {share * EXP_BAR_WIDTH, bar.rectangle().sizeDelta().y};
}

template <class Cell>
Cell& AddCell(const Runtime::Template& cell, Runtime::SceneObject& panel) {
    return *copy(cell, {.parent = &panel}).get<Cell>();
}

}  // namespace

void VictoryMenu::describe(Runtime::Fields& fields) {
    TweenableWindow::describe(fields);
    fields.ref("level", level);
    fields.ref("chapterText", chapterText);
    fields.ref("YouBeatText", YouBeatText);
    fields.ref("userLevel", userLevel);
    fields.ref("expProgress", expProgress);
    fields.ref("expProgressBooster", expProgressBooster);
    fields.ref("lootPanel", lootPanel);
    fields.ref("newRecord", newRecord);
    fields.ref("tapToClose", tapToClose);
    fields.ref("closeBtn", closeBtn);
    fields.ref("bonusCoins", bonusCoins);
    fields.ref("podium", podium);
    fields.value("coinCell", coinCell);
    fields.value("itemCell", itemCell);
    fields.value("scrollCell", scrollCell);
    fields.value("supplyCell", supplyCell);
    fields.call("Leave", &VictoryMenu::Leave);
}

void VictoryMenu::Show(CloseCallback callback) {
    closeCallback = std::move(callback);
    hasBonusCoins = false;
    const auto& profile = player();
    const Model::SceneData& run = *profile.GetSceneData();
    const SceneResource& scene = resources().GetSceneById(run.sceneId);
    // The result of bonusCoins->Show tells whether there is an offer, and with it which way of
    // closing is open.
    ShowBonusOffer(
        bonusCoins->Show(Runtime::toInt(run.coins), scene.chapterNumber, {this, &VictoryMenu::ReceiveBonusCoins}));
    ShowProgress(run, scene);
    InitLootPanel(run);
    earnedThings = Earned(run, scene);

    auto& progress = *GameRegister::Get<UserProgressController>();
    // The bars start from the level and experience read here, ahead of ChapterRunCompleted. The
    // series is built now but played in the callback given to ReOpen.
    Runtime::Series growth = GetExpBarsAnimation(profile.GetLevel(), profile.GetExperience(), earnedThings.exp,
                                                 Runtime::toInt(progress.GetExpFromRun()));
    Utils::WindowTweenHelper::ReOpen(*this, {this, [growth]() mutable { growth.play(); }}, "NewLevel");
    newChapterUnlocked = progress.ChapterRunCompleted(run.stageProgress);
    if (newChapterUnlocked) menu().mapMenu->SelectChapter(newChapterUnlocked->chapterNumber);
}

// As long as more is offered only its own button closes the screen.
void VictoryMenu::ShowBonusOffer(bool offered) {
    hasBonusCoinsOffer = offered;
    tapToClose->setActive(!offered);
    closeBtn->object().setActive(offered);
    if (!offered) return;
    auto& caption = *closeBtn->object().get<Runtime::Graphic>();
    caption.setAlpha(0);
    Runtime::colorTo(caption, CLOSE_BTN_COLOR, 0.2f).play();
}

void VictoryMenu::ReceiveBonusCoins(int32_t coins) {
    bonusCoins->Hide();
    ShowBonusOffer(false);
    hasBonusCoins = coins > 0;
    // Zero coins still end the offer, so a tap closes the screen again, but there is nothing to
    // add or celebrate.
    if (coins == 0) return;
    // Close hands on the total: 120 coins from the run and a bonus of 60 give 180, here and in the
    // cell.
    earnedThings.coins += coins;
    if (coinsCell) {
        Runtime::SceneObject& cell = coinsCell->object();
        Runtime::killTweens(cell);
        Runtime::punchScale(cell, Runtime::Vector3::ONE * 0.15f, 0.15f, {.vibrato = 5, .elasticity = 0.5f}).play();
        coinsCell->SetCoinsCount(earnedThings.coins);
    }
    Runtime::Audio::play("CoinsFinal");
}

void VictoryMenu::onPointerClick(Runtime::Pointer&) {
    if (!hasBonusCoinsOffer) Leave();
}

// While a new level's window waits the first tap leads there.
void VictoryMenu::Leave() {
    if (!std::exchange(levelWaits, false)) return Close();
    // With levelGrows cleared, MustLevelWait answers false when next asked, so the level's window
    // may come. This tap closes nothing; the next one reaches Close.
    levelGrows = false;
}

void VictoryMenu::ShowProgress(const Model::SceneData& run, const SceneResource& scene) {
    const auto& profile = player();
    const int32_t progress = run.stageProgress;
    level->setText(std::to_string(progress));
    chapterText->setText(translate("Chapter", scene.chapterNumber));
    YouBeatText->setText(translate(
        "YouBeat", "<size=100>" + Utils::WithPercentSign(std::to_string(BeatenShare(scene, progress))) + "</size>"));
    // A record needs more stages than before in the current chapter: with 12 reached, 12 again is
    // none and 13 is one. Replaying another chapter sets no record, but finishing all its stages
    // still counts for the podium.
    const bool isRecord = profile.GetChapterProgress() < progress && scene.chapterNumber == profile.GetCurrentChapter();
    newRecord->setActive(isRecord);
    podium->Show(run.hero, isRecord || progress >= scene.stages);
}

void VictoryMenu::InitLootPanel(const Model::SceneData& run) {
    object().get<Runtime::ScrollArea>()->setVertical(1);
    for (Runtime::SceneObject* old : lootPanel->children()) old->destroy();
    if (run.coins > NO_COINS) {
        coinsCell = AddCell<Inventory::CoinResource>(*coinCell, *lootPanel);
        coinsCell->SetCoinsCount(Runtime::toInt(run.coins));
    }
    for (const auto& item : run.items) AddItem(static_cast<Korvath::Common::CurrencyType>(item.currency), item.level);
    for (const auto& [type, count] : run.GetBonusSummary())
        AddCell<Inventory::SupplyCell>(*supplyCell, *lootPanel).Init(type, count);
    for (const auto& [type, count] : run.GetScrollSummary())
        AddCell<Inventory::ScrollCell>(*scrollCell, *lootPanel).SetCurrencyResource(type, count);
}

// What only the other hero wears isn't in this one's backpack: his face tells whose it is.
void VictoryMenu::AddItem(Korvath::Common::CurrencyType type, int32_t itemLevel) {
    auto& cell = AddCell<ResourceCell>(*itemCell, *lootPanel);
    cell.SetCurrencyResource(type, itemLevel);
    const int32_t wearer = cell.GetItemResource()->heroId;
    // No face is shown if the wearer is the current hero or if no hero is found under that id.
    const auto* other = wearer == player().GetCurrentHeroId() ? nullptr : resources().GetHeroResource(wearer);
    if (other) cell.ShowWearer(*other);
}

VictoryMenu::EarnedThings VictoryMenu::Earned(const Model::SceneData& run, const SceneResource& scene) const {
    const auto& progress = *GameRegister::Get<UserProgressController>();
    EarnedThings earned{.coins = Runtime::toInt(run.coins),
                        .scrolls = run.GetScrollSummary(),
                        .exp = progress.GetEarnedExperience(),
                        .wasTutorial = run.isTutorialRun,
                        .stageProgress = run.stageProgress,
                        .stages = scene.stages};
    const auto awards = progress.GetAwardByExp(earned.exp);
    const auto credits = std::ranges::find(awards, Generated::Korvath::Common::AwardKindEnum::CREDITS,
                                           [](const auto& award) { return award->awardKind; });
    if (credits != awards.end()) earned.credits = (*credits)->count;
    for (const auto& drop : run.items) {
        auto item = makeShared<Generated::Korvath::Model::EquipmentItem>();
        item->currency = static_cast<Korvath::Common::CurrencyType>(drop.currency);
        item->level = drop.level;
        earned.drop.push_back(item);
    }
    return earned;
}

void VictoryMenu::SetExpBars(float share) {
    for (const auto& bar : {expProgress, expProgressBooster}) {
        // A resize still running would go on changing the width set below.
        Runtime::killTweens(bar->object());
        bar->rectangle().setSizeDelta(BarSize(*bar, share));
    }
}

Runtime::Series VictoryMenu::GetExpBarsAnimation(int32_t lvl, int32_t experience, int32_t earned, int32_t fromRun) {
    const ExperienceTable table{[&](int32_t of) { return resources().GetExperience(of); },
                                resources().GetMaxProfileLvl()};
    userLevel->setText(std::to_string(lvl));
    SetExpBars(ShareOfLevel(lvl, experience));

    Runtime::Series growth;
    levelGrows = false;
    // What exceeds the run's own experience is passed as the boosted part: 150 earned with 100
    // from the run leaves 50. If less was earned than the run's figure, it is 0 instead of a
    // negative amount.
    for (const ExperienceStep& step : GrowExperience(table, lvl, experience, fromRun, std::max(earned - fromRun, 0))) {
        const auto fill = [&](Runtime::Image& bar) {
            return Runtime::resizeTo(bar.rectangle(), BarSize(bar, step.share), EXP_BAR_TIME, true);
        };
        growth.append(fill(*expProgressBooster));
        // A boosted step leaves the plain bar where it is, so the booster bar runs ahead of it by
        // the extra experience.
        if (!step.boosted) growth.join(fill(*expProgress));
        if (step.newLevel == 0) continue;
        // Set while the series is built, so MustLevelWait can hold the level's window before the
        // bars have moved; the last call in the series clears it.
        levelGrows = true;
        // This runs after the method has returned, so newLevel is captured by value. Both bars
        // then start over for the new level.
        growth.call([this, newLevel = step.newLevel] {
            GraphicsHelper::SetTextPunch(userLevel, std::to_string(newLevel));
            SetExpBars(ShareOfLevel(newLevel, 0));
        });
    }
    growth.call([this] { levelGrows = false; });
    return growth;
}

void VictoryMenu::Close() {
    // A second close finds closeCallback empty and does nothing, and neither does one during the
    // window's animation.
    if (IsAnimating() || !closeCallback) return;
    podium->Hide();
    Utils::WindowTweenHelper::Hide(*this, {}, "");
    // Emptied before the call, so that a new callback set by a Show from inside it isn't lost.
    std::exchange(closeCallback, {})(newChapterUnlocked, earnedThings);
}

void VictoryMenu::Drop() {
    closeCallback = {};
    podium->Hide();
    object().setActive(false);
}

}  // namespace Korvath::GUI::Scene

template struct Runtime::Registered<Korvath::GUI::Scene::VictoryMenu>;
