/*
 * Shows or hides a button that, when tapped, has the rating service open its reward prompt.
 */
#include "gui/menu/RateAppRewardButton.h"

#include "gui/menu/RateApplicationService.h"
#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/sound/Audio.h"
#include "services/GameRegister.h"

namespace Korvath::GUI::Main {

using Services::RateApplicationService;

void RateAppRewardButton::describe(Runtime::Fields& fields) { fields.call("OnClick", &RateAppRewardButton::OnClick); }

void RateAppRewardButton::SetVisible(bool value) {
    // The parent is switched, not this object, so whatever else lies under it comes and goes with
    // the button.
    object().parent()->setActive(value && RateApplicationService::HasStorePage());
}

void RateAppRewardButton::OnClick() {
    Runtime::Audio::play("Click");
    GameRegister::Get<RateApplicationService>()->ShowRateAppRewardPopup();
}

}  // namespace Korvath::GUI::Main

template struct Runtime::Registered<Korvath::GUI::Main::RateAppRewardButton>;
