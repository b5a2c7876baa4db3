#include "gui/menu/TopMenu.h"

#include <algorithm>

#include "common/Actions.h"
#include "common/TimeUtils.h"
#include "data/ResourceManager.h"
#include "data/UserProfile.h"
#include "features/economy/RestoreEnergyService.h"
#include "gui/framework/AppMenu.h"
#include "gui/menu/EnergyPurchaseBox.h"
#include "gui/menu/MainMenu.h"
#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"
#include "runtime/sound/Audio.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/WidgetTweens.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"

namespace Korvath::GUI::Main {

using Settings::GameSettings;

static const Runtime::Registered<Runtime::Component(), TopMenu> registered;

namespace {

constexpr int Y = 1;
constexpr float INFORMER_START = -32, INFORMER_END = -132, INFORMER_TIME = 0.5f;

void SetBar(const Runtime::Ref<Runtime::Image>& bar, float share, float full) {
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
    fields.ref("coins", coins);
    fields.ref("coinsBtn", coinsBtn);
    fields.ref("credits", credits);
    fields.ref("creditsBtn", creditsBtn);
}

void TopMenu::onCreated() {
    profile = GameRegister::Get<Model::UserProfile>();
    auto& energy = *GameRegister::Get<Services::RestoreEnergyService>();
    energy.OnRestoreEnergy.add({this, &TopMenu::OnEnergyTime});
    energy.OnChangeEnergy.add({this, &TopMenu::OnEnergyTime});
}

void TopMenu::Init() {
    UpdateAllParameters(true, true);
    energyBtn->setHandler({this, &TopMenu::OnEnergyBtnClick});
    spendEnergyInformer->object().setActive(false);
    restoreTimerText->object().setActive(false);
}

void TopMenu::onFrame() {
    if (++frameCounter < REFRESH_FRAMES) return;
    frameCounter = 0;
    UpdateAllParameters(false, false);
}

void TopMenu::UpdateAllParameters(bool updateCoins, bool updateCredits) {
    if (updateCoins) coins->setText(std::to_string(profile->GetCoins()));
    if (updateCredits) credits->setText(std::to_string(profile->GetCredits()));
    UpdateUserLevelPanel();
    UpdateEnergyPanel();
    updateRestoreTimerVisibility();
}

void TopMenu::UpdateUserLevelPanel() {
    userLevel->setText(std::to_string(profile->GetLevel()));
    const int32_t need = GameRegister::Get<Resources::ResourceManager>()->GetExperience(profile->GetLevel());
    SetBar(experienceProgressbar, static_cast<float>(profile->GetExperience()) / static_cast<float>(std::max(need, 1)),
           internalProgressWidth);
}

void TopMenu::UpdateEnergyPanel() {
    const int32_t energy = profile->GetEnergy();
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
    spendEnergyInformer->setAnchoredPosition({spendEnergyInformer->anchoredPosition().x, INFORMER_START});
    Runtime::moveAnchoredAxis(*spendEnergyInformer, Y, INFORMER_END, INFORMER_TIME)
        .onComplete([this, callback] {
            spendEnergyInformer->object().setActive(false);
            Quorvane::Common::Actions::DelayedCall(callback);
        })
        .play();
}

void TopMenu::EnableBtns(bool enable) {
    for (const auto& button : {energyBtn, coinsBtn, creditsBtn}) button->setInteractable(enable);
}

void TopMenu::Punch(const Runtime::Ref<Runtime::Button>& button, Runtime::Action<> then) {
    EnableBtns(false);
    Runtime::killTweens(button->object());
    Runtime::punchScale(button->object(), Runtime::Vector3::ONE * 0.15f, 0.15f, {.vibrato = 5, .elasticity = 0.5f})
        .onComplete([this, then] {
            EnableBtns(true);
            Quorvane::Common::Actions::DelayedCall(then);
        })
        .play();
    Runtime::Audio::play("Click");
}

void TopMenu::OnEnergyBtnClick() {
    auto& menu = *GameRegister::Get<AppMenu>()->mainMenu;
    if (menu.IsShowed()) Punch(energyBtn, {this, [&menu] { menu.energyPurchaseBox->Show(); }});
}

}  // namespace Korvath::GUI::Main
