/*
 * Decides whether premium can be suggested and runs the button that does so. ConditionalActive
 * stores the callback, shows or hides the object and sets the animation clock; onFrame then
 * punches the button at intervals. A click opens the subscriptions popup, and its answer comes
 * back to the callback handed over there.
 */
#include "gui/bank/PremiumSuggest.h"

#include <utility>

#include "features/advertising/Videos.h"
#include "gui/Shortcuts.h"
#include "gui/menu/MainMenu.h"
#include "gui/offers/PremiumSubscriptionsPopup.h"
#include "network/NetworkMonitor.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Time.h"
#include "runtime/motion/Tween.h"
#include "runtime/scene/Fields.h"
#include "runtime/widgets/Button.h"
#include "services/GameRegister.h"

namespace Korvath::GUI::Premium {

// Nothing offers it so far: its popup opens no window.
Status GetStatus() { return {.offered = false, .active = Advertising::AreVideosSpared()}; }

void PremiumSuggest::describe(Runtime::Fields& fields) {
    fields.ref("button", button);
    fields.call("OnClick", &PremiumSuggest::OnClick);
}

void PremiumSuggest::ConditionalActive(Runtime::Action<> callback) {
    onSubscribeActive = std::move(callback);
    const Status premium = GetStatus();
    const bool shown =
        premium.offered && !premium.active && GameRegister::Get<Network::NetworkMonitor>()->IsServerReachable();
    object().setActive(shown);
    // Two of the three seconds count as gone: shown at 100, the clock says 98 and the first punch
    // comes at 101. When hidden, NEVER keeps onFrame still.
    lastAnimationTime = shown ? static_cast<float>(Runtime::Time::realTime()) - 2 : NEVER;  // moves in a second
}

void PremiumSuggest::Hide() { object().setActive(false); }

void PremiumSuggest::onFrame() {
    const auto now = static_cast<float>(Runtime::Time::realTime());
    if (lastAnimationTime == NEVER || now - lastAnimationTime < PUNCH_INTERVAL) return;
    lastAnimationTime = now;
    Runtime::punchScale(button->object(), Runtime::Vector3::ONE * 0.15f, 2, {.vibrato = 2, .elasticity = 1})
        .unscaled()
        .play();
}

void PremiumSuggest::OnClick() {
    const auto hide = [this] {
        // The status is read afresh, so an answer without active premium leaves the button and the
        // stored action as they are.
        if (!GetStatus().active) return;
        onSubscribeActive();
        Hide();
    };
    menu().premiumSubscriptionsPopup->ShowByClickInSuggest({this, hide});
}

void PremiumSuggest::onDestroyed() {
    onSubscribeActive = {};
    lastAnimationTime = NEVER;
}

}  // namespace Korvath::GUI::Premium

template struct Runtime::Registered<Korvath::GUI::Premium::PremiumSuggest>;
