#include "gui/battle/GameOverMenu.h"

#include <utility>

#include "common/Actions.h"
#include "common/LocalizationHelper.h"
#include "data/ResourceManager.h"
#include "gui/framework/SupplyHelper.h"
#include "gui/framework/WindowTweenHelper.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Text.h"
#include "runtime/base/Time.h"
#include "runtime/sound/Audio.h"
#include "runtime/widgets/Button.h"
#include "services/GameRegister.h"

namespace Korvath::GUI::Scene {

using Quorvane::Common::Actions::DelayedCall;
using Utils::WindowTweenType;

static const Runtime::Registered<Runtime::Component(), GameOverMenu> registered;

constexpr int32_t MOST_ATTEMPTS = 3;

void GameOverMenu::describe(Runtime::Fields& fields) {
    TweenableWindow::describe(fields);
    fields.ref("buyIcon", buyIcon);
    fields.ref("timerText", timerText);
    fields.ref("price", price);
    fields.ref("attempts", attempts);
    fields.ref("buyBtn", buyBtn);
    fields.call("OnRevivalByLifeBtnClick", &GameOverMenu::OnRevivalByLifeBtnClick);
    fields.call("Decline", &GameOverMenu::Decline);
}

void GameOverMenu::Show(Runtime::Action<> close, Runtime::Action<> byWastedLife, Runtime::Action<>) {
    Utils::WindowTweenHelper::ReOpen(*this, WindowTweenType::ScaleBounce);
    closeCallback = std::move(close);
    onRevivedByWastedLife = std::move(byWastedLife);
    open = true;

    const std::string icon = Utils::SupplyHelper::GetIconKey(Korvath::Common::BonusType::LIFE);
    buyIcon->setPicture(GameRegister::Get<Resources::ResourceManager>()->GetSprite(icon));
    price->setText("1");
    buyBtn->setInteractable(true);
    ShowCounter(SECONDS);
    attempts->setText(Runtime::replaceAll(Korvath::Utils::LocalizationHelper::Localize("Attempts"), "{count}",
                                          std::to_string(MOST_ATTEMPTS - revivalAttemptNumber)));
    Runtime::Audio::play("WindowOpen");
}

void GameOverMenu::ShowCounter(int32_t seconds) {
    counter = seconds;
    timerText->setText(std::to_string(counter));
}

void GameOverMenu::onFrame() {
    if (!open) return;
    oneSecInterval -= Runtime::Time::delta();
    if (oneSecInterval > 0) return;
    oneSecInterval = 1;
    ShowCounter(counter - 1);
    if (counter <= 0) Decline();
}

// False once there is an answer.
bool GameOverMenu::Close() {
    if (!std::exchange(open, false)) return false;
    buyBtn->setInteractable(false);
    Utils::WindowTweenHelper::Hide(*this, WindowTweenType::ScaleBounce);
    Runtime::Audio::play("WindowClose");
    return true;
}

void GameOverMenu::Decline() {
    if (Close()) DelayedCall(std::exchange(closeCallback, {}));
}

void GameOverMenu::OnRevivalByLifeBtnClick() {
    if (!Close()) return;
    ++revivalAttemptNumber;
    Runtime::Audio::play("WindowRevive");
    DelayedCall(std::exchange(onRevivedByWastedLife, {}));
}

void GameOverMenu::Drop() {
    open = false;
    object().setActive(false);
}

}  // namespace Korvath::GUI::Scene
