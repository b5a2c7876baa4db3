/*
 * Keeps a bar with the level, energy, coins and crystals in step with the profile. Level and
 * energy are refreshed every few frames, but the two counters change only on request, so an earned
 * sum can be held back and then counted up while particles fly to it. For that, ShowBeforeFlight
 * sets the lower numbers first, and the action from GetTweensFromCenter then starts the flights.
 * The energy service supplies the time for the restore timer.
 */
#include "gui/menu/TopMenu.h"

#include <algorithm>
#include <utility>

#include "common/TimeUtils.h"
#include "common/Wait.h"
#include "data/UserProfile.h"
#include "features/economy/RestoreEnergyService.h"
#include "gui/Shortcuts.h"
#include "gui/bank/BankMenu.h"
#include "gui/battle/ExperienceGrowth.h"
#include "gui/menu/EnergyPurchaseBox.h"
#include "gui/menu/MainMenu.h"
#include "runtime/base/Factory.h"
#include "runtime/drawing/Particles.h"
#include "runtime/drawing/Screen.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/sound/Audio.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/WidgetTweens.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"

namespace Korvath::GUI::Main {

using Settings::GameSettings;

namespace {

constexpr int Y = 1;
constexpr float INFORMER_START = -32, INFORMER_END = -132, INFORMER_TIME = 0.5f;

void SetBar(const Runtime::Ref<Runtime::Image>& bar, float share, float full) {
    // Only the width changes. With a full width of 200, a share of 0.5 gives 100, and 1.5 is held
    // at 200, so energy above the maximum doesn't push the bar out of its frame.
    bar->rectangle().setSize({std::clamp(share, 0.0f, 1.0f) * full, bar->rectangle().height()});
}

}  // namespace

void TopMenu::describe(Runtime::Fields& fields) {
    fields.ref("userLevel", userLevel);
    fields.ref("experienceProgressbar", experienceProgressbar);
    fields.ref("currentEnergyText", currentEnergyText);
    fields.ref("restoreTimerText", restoreTimerText);
    fields.ref("energyProgressbar", energyProgressbar);
    fields.ref("energyBtn", energyBtn);
    fields.ref("spendEnergyInformer", spendEnergyInformer);
    fields.ref("body", body);
    fields.ref("coins", coins.text);
    fields.ref("coinsBtn", coinsBtn);
    fields.ref("credits", credits.text);
    fields.ref("creditsBtn", creditsBtn);
    fields.ref("coinsParticles", coinsParticles);
    fields.ref("crystalsParticles", crystalsParticles);
}

void TopMenu::onCreated() {
    profile = &player();
    auto& energy = *GameRegister::Get<Services::RestoreEnergyService>();
    energy.OnRestoreEnergy.add({this, &TopMenu::OnEnergyTime});
    energy.OnChangeEnergy.add({this, &TopMenu::OnEnergyTime});
}

void TopMenu::Init() {
    UpdateAllParameters(true, true);
    energyBtn->setHandler({this, &TopMenu::OnEnergyBtnClick});
    coinsBtn->setHandler({this, &TopMenu::OnCoinsBtnClick});
    creditsBtn->setHandler({this, &TopMenu::OnCreditsBtnClick});
    spendEnergyInformer->object().setActive(false);
    // Comes after the update above, which may just have shown the timer. The next refresh or
    // report from the energy service decides anew.
    restoreTimerText->object().setActive(false);
}

void TopMenu::onFrame() {
    if (++frameCounter < REFRESH_FRAMES) return;
    frameCounter = 0;
    // The counters are left out, because setting them would end a running count and jump to the
    // balance.
    UpdateAllParameters(false, false);
}

void TopMenu::UpdateAllParameters(bool updateCoins, bool updateCredits) {
    if (updateCoins) coins.Set(profile->GetCoins());
    if (updateCredits) credits.Set(profile->GetCredits());
    UpdateUserLevelPanel();
    UpdateEnergyPanel();
    updateRestoreTimerVisibility();
}

void TopMenu::UpdateUserLevelPanel() {
    userLevel->setText(std::to_string(profile->GetLevel()));
    SetBar(experienceProgressbar, Scene::ShareOfLevel(profile->GetLevel(), profile->GetExperience()),
           internalProgressWidth);
}

void TopMenu::UpdateEnergyPanel() {
    const int32_t energy = profile->GetEnergy();
    // The text and the bar are written only when the energy has changed, as this is called again
    // and again.
    if (energy == lastEnergy) return;
    lastEnergy = energy;
    currentEnergyText->setText(std::to_string(energy) + "/" + std::to_string(GameSettings::MAX_ENERGY));
    SetBar(energyProgressbar, static_cast<float>(energy) / static_cast<float>(GameSettings::MAX_ENERGY),
           internalProgressWidth);
}

void TopMenu::updateRestoreTimerVisibility() {
    restoreTimerText->object().setActive(profile->GetEnergy() < GameSettings::MAX_ENERGY);
}

void TopMenu::OnEnergyTime(int64_t seconds) {
    updateRestoreTimerVisibility();
    restoreTimerText->setText(Korvath::Utils::TimeUtils::StringTime(seconds));
}

void TopMenu::ShowSpendEnergyInformer(Runtime::Action<> callback) {
    spendEnergyInformer->object().setActive(true);
    // The last showing left it at the end of its way, so it is put back first.
    spendEnergyInformer->setAnchoredPosition({spendEnergyInformer->anchoredPosition().x, INFORMER_START});
    Runtime::moveAnchoredAxis(*spendEnergyInformer, Y, INFORMER_END, INFORMER_TIME)
        .onComplete([this, callback] {
            spendEnergyInformer->object().setActive(false);
            callback();
        })
        .play();
}

void TopMenu::EnableBtns(bool enable) {
    for (const auto& button : {energyBtn, coinsBtn, creditsBtn}) button->setInteractable(enable);
}

// In a run the bar may be borrowed, but leads nowhere.
void TopMenu::OnBtnClick(const Runtime::Ref<Runtime::Button>& button, Runtime::Action<> then) {
    if (!menu().IsShowed()) return;
    // All three buttons are locked until the punch ends, so a second tap can't lead somewhere else
    // meanwhile.
    EnableBtns(false);
    Runtime::killTweens(button->object());
    Runtime::punchScale(button->object(), Runtime::Vector3::ONE * 0.15f, 0.15f, {.vibrato = 5, .elasticity = 0.5f})
        .onComplete([this, then] {
            // Unlocked before the action, which then finds the buttons as they normally are and
            // may change them itself.
            EnableBtns(true);
            then();
        })
        .play();
    Runtime::Audio::play("Click");
}

void TopMenu::OnEnergyBtnClick() {
    OnBtnClick(energyBtn, [] { menu().energyPurchaseBox->Show(); });
}

void TopMenu::OnCoinsBtnClick() {
    OnBtnClick(coinsBtn, [] {
        menu().GoToScreen(MainMenuScreenIndex::BANK, false);
        menu().bankMenu->ScrollToCoins();
    });
}

void TopMenu::OnCreditsBtnClick() {
    OnBtnClick(creditsBtn, [] {
        menu().GoToScreen(MainMenuScreenIndex::BANK, false);
        menu().bankMenu->ScrollToCrystals();
    });
}

// Runs at each step of a count, so it must leave the tween alone; ending that is up to Set.
void TopMenu::Counter::Write(int32_t value) {
    shown = value;
    text->setText(std::to_string(value));
}

void TopMenu::Counter::Set(int32_t value) {
    Runtime::killTweens(*text);
    Write(value);
}

void TopMenu::ShowBeforeFlight(int32_t earnedCoins, int32_t earnedCredits) {
    const auto show = [](Counter& counter, int32_t balance, int32_t earned) {
        // With a balance of 500 and 100 earned, a counter at 500 goes back to 400, while one at
        // 350 stays there and never jumps up before the flight. Earning more than the balance
        // stops at 0. With nothing earned, the balance is shown at once.
        counter.Set(earned < 1 ? balance : std::max(0, std::min(counter.shown, balance - earned)));
    };
    show(coins, profile->GetCoins(), earnedCoins);
    show(credits, profile->GetCredits(), earnedCredits);
}

void TopMenu::TweenCoinsFromCenter(Runtime::Action<> onFinish, std::function<int32_t()> notBookedYet) {
    // Whoever calls may add a sum that the profile lacks so far. It is asked for at each step, so
    // it can shrink as the booking catches up.
    const auto amount = [this, notBookedYet] { return profile->GetCoins() + (notBookedYet ? notBookedYet() : 0); };
    FlyFromCenter(*coinsParticles, coins, amount, onFinish);
}

void TopMenu::TweenCrystalsFromCenter(Runtime::Action<> onFinish) {
    FlyFromCenter(
        *crystalsParticles, credits, [this] { return profile->GetCredits(); }, onFinish);
}

// The particles live as long as the counter counts: their speed is the whole way.
void TopMenu::FlyFromCenter(Runtime::Particles& particles, Counter& counter, std::function<int32_t()> amount,
                            const Runtime::Action<>& onFinish) {
    Runtime::SceneObject& flight = particles.object();
    flight.setPosition(
        {static_cast<float>(Runtime::Screen::width() / 2), static_cast<float>(Runtime::Screen::height() / 2), 0});
    // Measured after the flight has been moved to the middle of the screen, since the way is taken
    // from there in its own space.
    particles.velocity = flight.toLocal(counter.text->object().position());
    flight.setActive(true);
    particles.play();

    // An older count must end before the start is read, or both would write to the same text.
    Runtime::killTweens(*counter.text);
    // Held in 64 bits, so the difference from the target can't overflow.
    const int64_t from = counter.shown;
    Runtime::tweenValue(*counter.text, 0, 1, TWEEN_DURATION, [&counter, from, amount](float share) {
        // The target is read afresh at each step. From 400 to 500, a share of 0.25 shows 425; if
        // the balance has grown to 600 by the half, that shows 500. The last step lands on the
        // current amount.
        const auto way = static_cast<double>(amount() - from);
        counter.Write(static_cast<int32_t>(static_cast<double>(from) + way * share));
    }).play();
    // Waits on its own clock, not on the tween, so the action still comes if Set ends the count
    // early.
    if (onFinish) ::Korvath::Utils::Wait::ForSeconds(TWEEN_DURATION, onFinish);
}

Runtime::Action<> TopMenu::GetTweensFromCenter(bool hasCreditsAward, bool hasCoinsAward, Runtime::Action<> onFinish) {
    // Built from the end backwards: the coins are wrapped last and so fly first, then the
    // crystals, then comes the caller's action.
    Runtime::Action<> next = std::move(onFinish);
    if (hasCreditsAward)
        next = {this, [this, next] {
                    TweenCrystalsFromCenter(next);
                    Runtime::Audio::play("Gems");
                }};
    if (hasCoinsAward)
        next = {this, [this, next] {
                    TweenCoinsFromCenter(next);
                    Runtime::Audio::play("CoinsFinal");
                }};
    // With neither award the result is null and `onFinish` isn't run, so the caller has to go on
    // by himself.
    return hasCreditsAward || hasCoinsAward ? next : nullptr;
}

}  // namespace Korvath::GUI::Main

template struct Runtime::Registered<Korvath::GUI::Main::TopMenu>;
