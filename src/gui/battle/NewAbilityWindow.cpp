/*
 * Lets the player pick one ability for each choice that is due, and offers further spins for
 * tokens, credits or videos. The level-up controller's signal leads through OnChoiceDue to Show,
 * GiveNewAbilities starts a spin, and its stop brings the spin buttons back. The flag isSelected
 * ties these together: a pick sets it, which blocks further picks and spins until the next spin
 * clears it. Closing runs the hidden callback, through which the controller checks for the next
 * choice. Init must run before all this, as it fetches the controllers and connects the signals.
 */
#include "gui/battle/NewAbilityWindow.h"

#include <algorithm>
#include <utility>

#include "data/ResourceManager.h"
#include "data/UserProfile.h"
#include "features/advertising/AdvertisingBehaviour.h"
#include "features/advertising/Videos.h"
#include "features/economy/Prices.h"
#include "features/economy/SpendMoneyController.h"
#include "game/run/AdventureAbilitiesController.h"
#include "game/run/AdventureLevelUpController.h"
#include "gui/Shortcuts.h"
#include "gui/bank/PremiumSuggest.h"
#include "gui/bank/SimpleBankMenu.h"
#include "gui/battle/AbilityScrollView.h"
#include "gui/battle/PauseMenu.h"
#include "gui/battle/SceneMenu.h"
#include "gui/economy/IconsHelper.h"
#include "gui/menu/GuiInstructorController.h"
#include "platform/Placement.h"
#include "platform/ProfileEventService.h"
#include "runtime/base/Console.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Text.h"
#include "runtime/sound/Audio.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Localisation.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"
#include "windows/AppMenu.h"
#include "windows/PaymentHelper.h"
#include "windows/WindowTweenHelper.h"

namespace Korvath::GUI::Ability {

using Game::Player::AdventureLevelUpController;
using Network::Controllers::SpendMoneyController;
using Resources::Payments::PaymentType;
using Settings::GameSettings;

constexpr float WAITING_PERIOD = 0.1f;

void NewAbilityWindow::describe(Runtime::Fields& fields) {
    TweenableWindow::describe(fields);
    fields.ref("title", title);
    fields.ref("spinAgainPrice", spinAgainPrice);
    fields.ref("spinAgainIcon", spinAgainIcon);
    fields.ref("spinAgainBtn", spinAgainBtn);
    fields.ref("spinAgainForAdsIcon", spinAgainForAdsIcon);
    fields.ref("spinAgainBtnForAds", spinAgainBtnForAds);
    fields.ref("premiumSuggest", premiumSuggest);
    fields.ref("abilityScrollView", abilityScrollView);
}

void NewAbilityWindow::Init() {
    GamePausingUIWindow::Init();
    abilityScrollView->Init({this, &NewAbilityWindow::OnAbilitySelected});
    abilitiesController = GameRegister::Get<Game::Player::AdventureAbilitiesController>();
    // SpinAgain has two overloads, so a lambda names the one without arguments. That one chooses
    // the currency at the moment of the click.
    spinAgainBtn->addHandler({this, [this] { SpinAgain(); }});
    spinAgainBtnForAds->addHandler({this, &NewAbilityWindow::SpinAgainForAds});
    updateSpinAgainButton();
    levelUpController = GameRegister::Get<AdventureLevelUpController>();
    levelUpController->OnChoiceDue.add({this, &NewAbilityWindow::OnChoiceDue});
    levelUpController->OnCinematicChoices.add({this, &NewAbilityWindow::OnCinematicChoices});
}

// While it is open the next choice waits: who closes it asks again.
void NewAbilityWindow::OnChoiceDue(int32_t lvl, bool instantSpin) {
    // A retry that is already running keeps its own level and instantSpin, so a signal that comes
    // meanwhile is dropped.
    if (object().active() || (waiting && waiting->playing())) return;
    if (GameRegister::Get<AppMenu>()->sceneMenu()->MustChoiceWait()) {
        // Unscaled, so the wait goes on even while game time stands still. It repeats for as long
        // as the scene menu holds the choice back.
        waiting = Runtime::tweenDelay(this, WAITING_PERIOD).unscaled().onComplete([=, this] {
            // Asked again because the choice may have lapsed during the wait.
            if (levelUpController->IsChoiceDue()) OnChoiceDue(lvl, instantSpin);
        });
        waiting->play();
        return;
    }
    Show(lvl, {levelUpController, &AdventureLevelUpController::OnNewAbilitySelected},
         {levelUpController, &AdventureLevelUpController::CheckAbilitiesToPick});
    // Show has started the spin, so it can only be stopped after that call.
    if (instantSpin) ForceStopSpin();
}

void NewAbilityWindow::OnCinematicChoices() {
    if (IsSpinning()) ForceStopSpin();
    SetCinematicMode(true);
}

void NewAbilityWindow::Show(int32_t lvl, Runtime::Action<AbilityType> selected, Runtime::Action<> hidden) {
    // With nothing left to offer, the window stays closed and only the hidden callback runs, so
    // the controller can go on without a pick.
    if (!abilitiesController->IsAnyCommonAbilityLeft()) return hidden();
    onSelected = std::move(selected);
    onHide = std::move(hidden);
    hasDisableAdsBooster = Advertising::AreVideosSpared();
    // Both limits start afresh with each choice; spins unused in the last one don't carry over.
    spinsForAdsPerChoiceLeft = hasDisableAdsBooster ? GameSettings::MaxRepeatAbilitySpinForPremiumPerChoice
                                                    : GameSettings::MaxRepeatAbilitySpinForAdsPerChoice;
    spinsForCreditsPerChoiceLeft = GameSettings::MaxRepeatAbilitySpinForCreditsPerChoice;
    Utils::WindowTweenHelper::ReOpen(*this, {}, "");
    GiveNewAbilities();
    if (lvl > 0) title->setText(Runtime::format(Runtime::Localisation::translate("LevelInCurrentAdventure"), lvl));
    // Without a level, the whole title block goes, so an old number can't stay in view.
    title->object().parent()->setActive(lvl > 0);
    GamePausingUIWindow::Show();
    Utils::WindowTweenHelper::Drop(
        *GameRegister::Get<AppMenu>()->sceneMenu()->pauseMenu);  // it would lie over this one
}

void NewAbilityWindow::GiveNewAbilities() {
    isSelected = false;
    ToggleSpinBtns(false);
    auto abilities = abilitiesController->GetRandomCommonAbilities(BASE_SCROLL_REPEATS);
    // The first one may be there twice. It comes to rest in the middle, so the other one goes to the far side.
    const auto again = std::find(abilities.begin() + 1, abilities.end(), abilities.front());
    // In a list of 9 with the double at index 2, it changes places with the entry at index 4. The
    // search starts at the second entry, so the list must not be empty.
    if (again != abilities.end()) std::iter_swap(again, abilities.begin() + std::ssize(abilities) / 2);
    abilityScrollView->StartScrolling(BASE_SCROLL_REPEATS, abilities);
    abilityScrollView->SetOnSpinStop({this, &NewAbilityWindow::OnSpinStop});
}

void NewAbilityWindow::OnSpinStop() {
    // A pick may come before the scroll has stopped. The buttons it switched off must then stay
    // off.
    if (isSelected) return;
    // The last spin may have used up the tokens, so the price is worked out again before the
    // buttons return.
    updateSpinAgainButton();
    ToggleSpinBtns(true);
}

bool NewAbilityWindow::IsSpinsAvailable() const {
    return GameRegister::Get<Helpers::GuiInstructorController>()->IsTutorialPassed() &&
           (spinsForCreditsPerChoiceLeft != 0 || spinsForAdsPerChoiceLeft != 0);
}

// A token goes before credits.
void NewAbilityWindow::updateSpinAgainButton() {
    // The same test as in SpinAgain. The two have to agree, or the button would show one currency
    // and charge another.
    const bool token = Bank::isEnoughAbilityTokens(player());
    const int32_t price = token ? Bank::GetAbilitySpinCostInTokens() : Bank::GetAbilitySpinCostInCredits();
    const auto kind = token ? PaymentType::ABILITY_TOKEN : PaymentType::CREDITS;
    spinAgainPrice->setText(std::to_string(price));
    Utils::IconsHelper::SetPriceIcon(*spinAgainBtn, *spinAgainIcon,
                                     resources().GetSprite(Utils::PaymentHelper::GetPaymentIconKey(kind)));
}

void NewAbilityWindow::ToggleSpinBtns(bool enable) {
    // The enable flag acts only on this parent. The buttons' own states below follow from what is
    // left of each limit.
    spinAgainBtnForAds->object().parent()->setActive(enable && IsSpinsAvailable());
    // A negative limit would keep this button on, since only 0 hides it. The video button needs a
    // number above 0.
    spinAgainBtn->object().setActive(spinsForCreditsPerChoiceLeft != 0);
    auto* advertising = GameRegister::Get<AppMenu>()->advertising();
    // With videos spared, no video has to be ready, so only the limit counts.
    spinAgainBtnForAds->object().setActive(spinsForAdsPerChoiceLeft > 0 &&
                                           (hasDisableAdsBooster || advertising->IsRewardedVideoAvailable(false)));
    spinAgainForAdsIcon->setPictureAndSize(Utils::IconsHelper::GetAdsOrPremiumIcon());
    // The suggestion gets this same call as its callback, so that the buttons can be worked out
    // again from there.
    if (enable && IsSpinsAvailable())
        premiumSuggest->ConditionalActive({this, [this, enable] { ToggleSpinBtns(enable); }});
    else
        premiumSuggest->Hide();
}

void NewAbilityWindow::SpinAgain() {
    const bool token = Bank::isEnoughAbilityTokens(player());
    SpinAgain(token ? WithdrawKindEnum::ABILITY_TOKEN : WithdrawKindEnum::CREDITS);
}

// Until the answer comes nothing can be picked.
void NewAbilityWindow::AskForSpin(WithdrawKindEnum withdrawKind) {
    // Sent before a new spin replaces the list, so the sample holds the abilities that the player
    // turned down.
    GameRegister::Get<Services::ProfileEventService>()->FireProfileEventAsync(
        ABILITY_CHOICE,
        {{SAMPLE, getSample()}, {CHOICE, REPEAT}, {REPEAT_PRICE, std::string(Runtime::nameOf(withdrawKind))}});
    Runtime::Audio::play("Click");
    ToggleSpinBtns(false);
    abilityScrollView->EnableInteraction(false);
}

void NewAbilityWindow::SpinAgain(WithdrawKindEnum withdrawKind) {
    if (isSelected) return;
    AskForSpin(withdrawKind);
    // In this mode a repeat is neither paid for nor counted: new abilities come at once and their
    // spin is cut short.
    if (cinematicMode) {
        GiveNewAbilities();
        return ForceStopSpin();
    }
    // Tokens and credits share this callback and so one limit: with 2 left, one spin of each kind
    // brings it to 0 and the button goes. The count falls after the new spin has begun, in time
    // for the buttons to be worked out at its stop.
    const auto paid = [this](const auto&, const auto&) {
        GiveNewAbilities();
        --spinsForCreditsPerChoiceLeft;
    };
    // The buttons come back on any error. When credits are short, help is offered as well, and its
    // callback starts over and chooses the currency again.
    const auto refused = [this](ErrorEnum error) {
        OnSpinRefused();
        if (error == ErrorEnum::NOT_ENOUGH_CREDITS)
            Bank::HelpToPay(Bank::GetAbilitySpinCostInCredits(), {this, [this] { SpinAgain(); }});
    };
    auto& purchases = *GameRegister::Get<SpendMoneyController>();
    if (withdrawKind == WithdrawKindEnum::CREDITS)
        purchases.BuyAbilitySpinByCredits({this, paid}, {this, refused});
    else
        purchases.BuyAbilitySpinByToken({this, paid}, {this, refused});
}

void NewAbilityWindow::SpinAgainForAds() {
    if (isSelected) return;
    AskForSpin(WithdrawKindEnum::ADVERTISING);
    // A spin is counted only in OnVideoWatched, so a refused video costs nothing and just gives
    // the buttons back.
    GameRegister::Get<AppMenu>()->advertising()->ShowRewardedVideo(Advertising::Placement::ABILITY_SPIN,
                                                                   {this, &NewAbilityWindow::OnVideoWatched},
                                                                   {this, &NewAbilityWindow::OnSpinRefused}, false);
}

// The server only takes note of it.
void NewAbilityWindow::OnVideoWatched() {
    GiveNewAbilities();
    --spinsForAdsPerChoiceLeft;
    // Both answers only write to the console, so a failure takes back neither the spin nor the
    // count.
    GameRegister::Get<SpendMoneyController>()->BuyAbilitySpinByAds(
        [](const auto&, const auto&) { Runtime::Console::info("BuyAbilitySpinByAds Succes"); },
        [](ErrorEnum) { Runtime::Console::info("BuyAbilitySpinByAds Fail"); }, false, true);
}

void NewAbilityWindow::OnSpinRefused() {
    ToggleSpinBtns(true);
    abilityScrollView->EnableInteraction(true);
}

void NewAbilityWindow::ForceStopSpin() { abilityScrollView->ForceStop(); }

void NewAbilityWindow::Hide(bool instant) {
    GamePausingUIWindow::Hide();
    // Here the window closes with a tween, which is handed the callback. The field is emptied
    // first, so a Show that follows can store its own.
    if (!instant) return Utils::WindowTweenHelper::Hide(*this, std::exchange(onHide, {}), "");
    // Switched off before the callback, because that can lead back to OnChoiceDue, which ignores a
    // choice while the window is active.
    object().setActive(false);
    std::exchange(onHide, {})();
}

std::string NewAbilityWindow::getSample() const { return abilityScrollView->GetAbilitiesStr(); }

bool NewAbilityWindow::IsSpinning() const { return abilityScrollView->IsSpinning(); }

void NewAbilityWindow::OnAbilitySelected(AbilityType type) {
    // The exchange returns the old value: the first pick gets false and goes on, a second one gets
    // true and stops here.
    if (std::exchange(isSelected, true)) return;
    ToggleSpinBtns(false);
    abilityScrollView->EnableInteraction(false);
    abilitiesController->OnAbilitySelected(type, true);
    // Taken out of its field before the call, so it can't run twice for one choice.
    std::exchange(onSelected, {})(type);
    Hide(false);
    // The sample is read after Hide, so the scroll view must still hold its list at this point.
    GameRegister::Get<Services::ProfileEventService>()->FireProfileEventAsync(
        ABILITY_CHOICE, {{SAMPLE, getSample()}, {CHOICE, static_cast<int32_t>(type)}});
}

}  // namespace Korvath::GUI::Ability

template struct Runtime::Registered<Korvath::GUI::Ability::NewAbilityWindow>;
