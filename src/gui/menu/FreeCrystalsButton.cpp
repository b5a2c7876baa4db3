/*
 * Runs the exchange of a rewarded video for crystals, from the click to the popup with the awards.
 * OnClick starts the video, its success calls onSuccesAdsWatch, and that asks SpendMoneyController
 * for the crystals. The button keeps no state of its own between these steps; whether it stays
 * visible is decided outside, through SetVisible.
 */
#include "gui/menu/FreeCrystalsButton.h"

#include "features/advertising/AdvertisingBehaviour.h"
#include "features/economy/SpendMoneyController.h"
#include "gui/Shortcuts.h"
#include "gui/economy/AwardPopups.h"
#include "gui/economy/IconsHelper.h"
#include "gui/menu/MainMenu.h"
#include "gui/menu/MapMenu.h"
#include "platform/Placement.h"
#include "platform/StatisticEventsUtils.h"
#include "protocol/Shop.h"
#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/sound/Audio.h"
#include "runtime/widgets/Graphic.h"
#include "services/GameRegister.h"
#include "windows/AppMenu.h"

namespace Korvath::GUI::Main {

void FreeCrystalsButton::describe(Runtime::Fields& fields) {
    fields.ref("Icon", Icon);
    fields.call("OnClick", &FreeCrystalsButton::OnClick);
}

void FreeCrystalsButton::SetVisible(bool value) {
    Icon->setPictureAndSize(Utils::IconsHelper::GetFreeCrystallsIcon());
    // The parent is switched, so whatever surrounds the button comes and goes with it.
    object().parent()->setActive(value);
}

void FreeCrystalsButton::OnClick() {
    Runtime::Audio::play("Click");
    GameRegister::Get<AppMenu>()->advertising()->ShowRewardedVideo(
        Advertising::Placement::CREDIT, {this, &FreeCrystalsButton::onSuccesAdsWatch}, {}, true);
}

void FreeCrystalsButton::onSuccesAdsWatch() {
    GameRegister::Get<Network::Controllers::SpendMoneyController>()->BuyTenCreditsByAds(
        [](const auto& response, const auto&) {
            // The callback captures nothing of the button. The map menu sets the button up anew
            // first, since the video just used may change whether another is offered.
            menu().mapMenu->InitFreeCrystalsButton();
            GameRegister::Get<AppMenu>()->rewardingPopup()->Show(response->awards, "Rewards", true, {}, true);
            Korvath::Utils::StatisticEventsUtils::TrySendEarnVirtualCurrencyEvent(response->awards);
        },
        {});
}

}  // namespace Korvath::GUI::Main

template struct Runtime::Registered<Korvath::GUI::Main::FreeCrystalsButton>;
