/*
 * Keeps the display of a run up to date: coins, level and experience, waves, boss health, the
 * active skill and messages about abilities. Init subscribes to the registered services, while
 * ReInit takes the context of a run and clears what is on show. It has to come before the game
 * starts, since OnNewGameStart uses the context unchecked. Many changes arrive by signal;
 * onLateFrame polls the wave, the message and the boss bar periodically, and looks at the hero
 * every frame.
 */
#include "gui/battle/BattleUI.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "battle/Hero.h"
#include "battle/hero/ActiveSkill.h"
#include "battle/levels/WaveSpawner.h"
#include "common/GraphicsHelper.h"
#include "data/Items.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "data/SceneData.h"
#include "data/UserProfile.h"
#include "features/advertising/AdvertisingBehaviour.h"
#include "features/advertising/Interstitial.h"
#include "features/economy/FortuneWheelRewardService.h"
#include "game/run/AdventureLevelUpController.h"
#include "game/run/GameContext.h"
#include "game/run/LocalLevelRunner.h"
#include "game/run/PickupResolver.h"
#include "game/run/SceneLoader.h"
#include "gui/Shortcuts.h"
#include "gui/battle/BossHpBar.h"
#include "gui/battle/SceneMenu.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Numbers.h"
#include "runtime/base/Text.h"
#include "runtime/base/Time.h"
#include "runtime/drawing/Camera.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/World.h"
#include "runtime/sound/Audio.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Canvas.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/Localisation.h"
#include "runtime/widgets/WidgetTweens.h"
#include "scene/GameMaster.h"
#include "scene/animation/HeroEffectController.h"
#include "services/GameRegister.h"
#include "windows/AppMenu.h"

namespace Korvath::GUI::Battle {

using Runtime::Image;
using Runtime::SceneObject;
using Runtime::Localisation::translate;
namespace GraphicsHelper = Quorvane::Utils::GraphicsHelper;

namespace {

constexpr float PROGRESS_BAR_HEIGHT = 52;
constexpr float CHARGED_ICON = 1.33f;
constexpr int X = 0;
constexpr float ASIDE = 500;  // where messages come from, and on the other side where they go

// The fill is the width: 0.5 gives half of PROGRESS_BAR_WIDTH, and the height stays.
Runtime::Vector2 BarSize(float value) { return {value * BattleUI::PROGRESS_BAR_WIDTH, PROGRESS_BAR_HEIGHT}; }

// Places the text at its start and ends what still moves it, then returns a tween the caller has
// to play. The object becomes active when the motion starts, not while the delay runs.
Runtime::Tween Slide(SceneObject& text, float from, float to, float delay, Runtime::Ease ease) {
    GraphicsHelper::SetLocalPositionX(text, from);
    Runtime::killTweens(text);
    return Runtime::moveLocalAxis(text, X, to, 0.5f)
        .ease(ease)
        .delay(delay)
        .unscaled()
        .onStart([object = Runtime::Ref(text)] { object->setActive(true); });
}

void SlideIn(SceneObject& text, float delay) { Slide(text, ASIDE, 0, delay, Runtime::Ease::OutElastic).play(); }

void SlideOut(SceneObject& text, float delay) {
    Slide(text, 0, -ASIDE, delay, Runtime::Ease::InElastic)
        .onComplete([object = Runtime::Ref(text)] { object->setActive(false); })
        .play();
}

}  // namespace

void BattleUI::describe(Runtime::Fields& fields) {
    fields.ref("coinsCount", coinsCount);
    fields.ref("level", level);
    fields.ref("wave", wave);
    fields.ref("infoTitle", infoTitle);
    fields.ref("infoDescription", infoDescription);
    fields.ref("infoIcon", infoIcon);
    fields.ref("levelProgressBar", levelProgressBar);
    fields.ref("activeAbilityProgressBar", activeAbilityProgressBar);
    fields.ref("activeAbilityIcon", activeAbilityIcon);
    fields.ref("activeAbilityBtn", activeAbilityBtn);
    fields.ref("charged", charged);
    fields.ref("bossHpBar", bossHpBar);
    fields.call("OnPauseClick", &BattleUI::OnPauseClick);
}

// Handlers are added here, not replaced, so this belongs once to each object; what changes with
// the run goes into ReInit.
void BattleUI::Init() {
    GameRegister::Get<Services::FortuneWheelRewardService>()->OnAbility.add({this, &BattleUI::ShowAbility});
    GameRegister::Get<Korvath::Scene::SceneLoader>()->OnGameStarted.add({this, &BattleUI::OnNewGameStart});
    activeAbilityBtn->addHandler({this, &BattleUI::OnActiveSkillClick});
    auto& levels = *GameRegister::Get<Game::Player::AdventureLevelUpController>();
    levels.OnLevelChanged.add({this, &BattleUI::SetLevel});
    levels.OnExpProgress.add({this, &BattleUI::AddExpProgress});
    levels.OnExpCounted.add({this, &BattleUI::AnimateExpProgress});
    levels.OnAbilityChosen.add({this, &BattleUI::ShowAbility});
}

void BattleUI::ReInit(Game::GameContext& context) {
    bossHpBar->Clear();
    // UpdateParams ignores its argument, so an empty one serves to refresh the coins.
    UpdateParams({});
    gameContext = &context;
    pickedUp = context.pickupResolver->OnPickedUp.connect({this, &BattleUI::UpdateParams});
    HideWave();
    HideInfo();
}

// The level runner comes from the context, so the subscription is made anew for each game.
void BattleUI::OnNewGameStart(bool) { gameContext->levelRunner->onStageLoaded.add({this, &BattleUI::OnStageLoaded}); }

void BattleUI::OnStageLoaded() {
    bossHpBar->UpdateBossHp(*gameContext);
    // Drawn once by hand, since the skill's event tells only of later changes. The argument is
    // ignored.
    UpdateActiveSkillBtn(0);
    if (auto* skill = ActiveSkill()) skill->SetOnChangedEvent({this, &BattleUI::UpdateActiveSkillBtn});
}

void BattleUI::onLateFrame() {
    // onAppPaused asks once; this asks again every frame while the app stays paused, in case the
    // first request was turned down.
    if (Runtime::World::appPaused() && !IsLost()) PauseUnattended();
    LetHeroBeSeen();
    updateTime -= Runtime::Time::delta();
    if (updateTime > 0) return;
    // Set afresh, not added to, so a long frame brings one update and no catching up.
    updateTime = UPDATE_PERIOD;
    UpdateWave();
    UpdateInfo();
    bossHpBar->OnUpdate();
}

// In a tablet's window the arena's corner lies below the active skill's button.
void BattleUI::LetHeroBeSeen() {
    constexpr float ROOM = 0.75f, SEEN_THROUGH = 0.2f, SPEED = 12;
    const auto* camera = Runtime::Camera::main();
    const auto player = gameContext ? gameContext->playerObject : nullptr;
    if (!camera || !player) return;
    const Runtime::Vector3 way = camera->toScreen(player->position()) - activeAbilityBtn->object().position();
    // Both points are compared on the screen, so the width is scaled to match: 200 at a scale of 2
    // gives a reach of 0.75 * 200 * 2 = 300.
    const float reach = ROOM * Runtime::rectangle(*activeAbilityBtn).width() * Runtime::Canvas::screenScale();
    const bool covered = Runtime::Vector2{way.x, way.y}.length() < reach;
    auto& group = *activeAbilityBtn->object().get<Runtime::CanvasGroup>();
    // At 60 frames a second a fifth of the gap closes each frame. The cap lets a frame longer than
    // a twelfth of a second land on the target instead of beyond it.
    const float share = std::min(SPEED * Runtime::Time::delta(), 1.0f);
    group.setAlpha(Runtime::mix(group.alpha(), covered ? SEEN_THROUGH : 1, share));
}

void BattleUI::UpdateParams(Game::Behaviours::PickupType) {
    if (const auto& run = player().GetSceneData()) UpdateCoins(Runtime::toInt(run->coins));
}

void BattleUI::UpdateCoins(int32_t coins) {
    // The exchange remembers the new count and returns the old one, so the text punches only when
    // the number differs.
    if (std::exchange(coinsValue, coins) != coins) GraphicsHelper::SetTextPunch(coinsCount, std::to_string(coins));
}

void BattleUI::SetLevel(int32_t lvl, bool isMax) {
    GraphicsHelper::SetTextPunch(level, translate("Lvl") + " " + (isMax ? "MAX" : std::to_string(lvl)));
}

void BattleUI::SetBar(Image& bar, float value) { bar.rectangle().setSizeDelta(BarSize(value)); }

std::optional<Runtime::Tween> BattleUI::TweenBar(Image& bar, float value, Runtime::Action<> callback) {
    const Runtime::Vector2 target = BarSize(value);
    // Less than one unit away there is no tween, and the callback isn't run: that is left to the
    // caller.
    if (std::abs(bar.rectangle().sizeDelta().x - target.x) < 1) return std::nullopt;
    return Runtime::resizeTo(bar.rectangle(), target, 0.2f, true).onComplete(std::move(callback));
}

void BattleUI::AddExpProgress(float progress, bool isLvlUp, bool tween, Runtime::Action<> callback) {
    // A value to be shown at once overrides the queue: the waiting steps go together with their
    // callbacks, and only its own callback runs.
    if (!isLvlUp && !tween) {
        expSteps.clear();
        if (expStep) expStep->kill();
        expStep.reset();
        SetBar(*levelProgressBar, progress);
        return callback();
    }
    // Coins come by the dozen: the bar goes straight to where the last of them brings it.
    if (!isLvlUp && !expSteps.empty() && !expSteps.back().isLvlUp) expSteps.pop_back();
    // A level-up fills the bar to the end, whatever the progress. Steps of 0.8, a level-up and 0.1
    // move it to 0.8, to 1, back to 0 and up to 0.1.
    expSteps.push_back({isLvlUp ? 1 : progress, isLvlUp, std::move(callback)});
}

void BattleUI::AnimateExpProgress() {
    // One step runs at a time. Calls during a tween return here, and finish takes up the queue
    // when it ends.
    if (expStep || expSteps.empty()) return;
    const ExpStep next = std::move(expSteps.front());
    expSteps.pop_front();
    const auto finish = [this, next] {
        // Cleared first, or the call at the end would be turned away as if the step were still
        // running.
        expStep.reset();
        if (next.isLvlUp) SetBar(*levelProgressBar, 0);
        next.callback();
        AnimateExpProgress();
    };
    expStep = TweenBar(*levelProgressBar, next.progress, {this, finish});
    // The bar already stands there, so the step ends now and its callback isn't lost.
    if (!expStep) return finish();
    expStep->unscaled().play();
}

void BattleUI::HideWave() {
    GraphicsHelper::SetParentActive(wave, false);
    // No visible wave has this number, so the next one shown counts as new and punches.
    lastWaveValue = -1;
}

void BattleUI::UpdateWave() {
    const auto* gameMaster = gameContext ? gameContext->gameMaster : nullptr;
    const auto* waves = gameMaster ? gameMaster->GetWaveSpawner() : nullptr;
    // A single wave needs no counter, and once all have spawned there is nothing left to count.
    if (!waves || gameMaster->IsGameWon() || waves->WavesCount() < 2 || waves->AllWavesSpawned()) return HideWave();
    if (waves->CurWave() == 0) return HideWave();  // those who stood there from the start are none

    std::string text = Runtime::format("{0} {1}/{2}", translate("Wave"), waves->CurWave(), waves->WavesCount());
    const bool isNextTimed = waves->IsWaveTimeLimited() && waves->CurWave() < waves->WavesCount();
    // Rounded up, so 2.1 seconds read as 3 and the countdown goes only when no time is left.
    const float wait = isNextTimed ? std::ceil(waves->SecondsToNextWave()) : 0;
    if (wait > 0)
        text += Runtime::format(" {0}: {1} {2}", translate("WaveCountdown"), Runtime::toInt(wait),
                                translate("SecondsShort"));
    // Within the same wave only the countdown changes, so the text is replaced without a punch.
    if (waves->CurWave() == lastWaveValue) return wave->setText(text);
    if (!wave->object().active()) {
        GraphicsHelper::SetParentActive(wave, true);
        // The fade starts from nothing only when the label was hidden; from one wave to the next
        // it stays visible.
        wave->setAlpha(0);
        Runtime::fadeTo(*wave, 1, 0.5f).play();
    }
    GraphicsHelper::SetTextPunch(wave, text);
    lastWaveValue = waves->CurWave();
}

void BattleUI::ShowInfo(std::string_view title, std::string_view description) {
    infoTitle->setText(title);
    infoDescription->setText(description);
    // Hidden for messages without a picture. ShowAbility turns it on again, and so has to do that
    // after this call.
    infoIcon->object().setActive(false);
    SlideIn(*infoIcon->object().parent(), 0.1f);
    SlideIn(*infoTitle->object().parent(), 0.1f);
    SlideIn(infoDescription->object(), 0.3f);
    infoShowTime = INFO_SHOW_TIME;
}

// The plate with the picture leaves together with the last words on it.
void BattleUI::UpdateInfo() {
    if (infoShowTime <= 0) return;
    // Runs once per UPDATE_PERIOD, so it takes off the whole period and not the time of a frame.
    infoShowTime -= UPDATE_PERIOD;
    if (infoShowTime > 0) return;
    // Stays at or below zero, so the next calls return at the top and the parts slide out once.
    infoShowTime = -1;
    SlideOut(*infoTitle->object().parent(), 0);
    SlideOut(infoDescription->object(), 0.2f);
    SlideOut(*infoIcon->object().parent(), 0.2f);
}

// One that still waits would show itself after all.
void BattleUI::HideInfo() {
    infoShowTime = -1;
    for (SceneObject* part : {infoIcon->object().parent(), infoTitle->object().parent(), &infoDescription->object()}) {
        Runtime::killTweens(*part);
        part->setActive(false);
    }
}

void BattleUI::ShowAbility(Model::Abilities::AbilityType type) {
    // For an unknown ability no message appears, but the hero's effects are told of it all the
    // same.
    if (const auto* ability = resources().GetAbility(static_cast<int32_t>(type))) {
        ShowInfo(translate(ability->nameKey), translate(ability->descriptionKey));
        infoIcon->setPicture(resources().GetSprite(ability->name));
        infoIcon->object().setActive(true);
    }
    const auto player = gameContext ? gameContext->playerObject : nullptr;
    if (auto* effects = player ? player->below<Korvath::Animation::HeroEffectController>() : nullptr)
        effects->OnAbilityTaken(type);
}

Model::Skills::Heroic::Active::ActiveSkill* BattleUI::ActiveSkill() const {
    // Null before the first ReInit, and also for a hero without an active skill; callers have to
    // check.
    const auto* hero = gameContext ? gameContext->playerHero : nullptr;
    return hero ? hero->activeSkill.get() : nullptr;
}

void BattleUI::UpdateActiveSkillBtn(int32_t) {
    const auto* skill = ActiveSkill();
    activeAbilityBtn->object().setActive(skill);
    if (!skill) return;
    const int32_t charge = skill->GetCharge(), required = skill->def.requiredCharge;
    // A charge may come while the bar still fills, so the old tween ends before the new one starts
    // from where it stands.
    Runtime::killTweens(*activeAbilityProgressBar);
    // A charge of 3 out of 4 fills 0.75. The required charge must not be zero.
    Runtime::fillTo(*activeAbilityProgressBar, static_cast<float>(charge) / static_cast<float>(required), 0.2f).play();
    const bool ready = charge >= required;
    activeAbilityBtn->setInteractable(ready);
    charged->setActive(ready);
    activeAbilityIcon->object().setLocalScale(Runtime::Vector3::ONE * (ready ? CHARGED_ICON : 1));
    const std::string& family = resources().GetCurrencyResource(static_cast<int16_t>(skill->def.id)).family;
    // A charged skill takes the picture named after its family with the suffix added.
    activeAbilityIcon->setPicture(resources().GetSprite(family + (ready ? "_CHARGED" : "")));
}

void BattleUI::OnActiveSkillClick() {
    // The charge isn't checked here; UpdateActiveSkillBtn makes the button interactable only when
    // it suffices.
    if (auto* skill = ActiveSkill()) skill->Start();
}

void BattleUI::OnPauseClick() {
    Runtime::Audio::play("Click");
    GameRegister::Get<AppMenu>()->sceneMenu()->Pause();
}

void BattleUI::onAppPaused(bool paused) {
    if (paused) PauseUnattended();
}

// Nothing happens to who has fallen, until he gets another life.
bool BattleUI::IsLost() const {
    const auto* gameMaster = gameContext ? gameContext->gameMaster : nullptr;
    // Without a run or its game master nothing counts as lost.
    return gameMaster && gameMaster->status() == Game::GameStatus::Lose;
}

// Asked until it can be done: the run may still load, or go on after a video.
void BattleUI::PauseUnattended() {
    if (GameRegister::Get<Korvath::Scene::SceneLoader>()->IsLoading()) return;
    const auto& shared = *GameRegister::Get<AppMenu>();
    auto* videos = shared.advertising();
    // The two kinds of video report separately, so both are asked. Pausing waits until neither is
    // showing.
    if (videos && (videos->IsAdsShowInProgress() || videos->GetInterstitial().IsAdsShowInProgress())) return;
    shared.sceneMenu()->Pause();
}

}  // namespace Korvath::GUI::Battle

template struct Runtime::Registered<Korvath::GUI::Battle::BattleUI>;
