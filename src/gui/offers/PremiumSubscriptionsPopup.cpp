/*
 * Turns requests for the premium window into profile events that name where each request came
 * from. The suggestion and welcome paths also hand over a callback, which waits in onHide until
 * RunHeldCallback runs it or Hide passes it on to the window tween. There is one slot for it, so a
 * newer callback replaces an older one that has not run.
 */
#include "gui/offers/PremiumSubscriptionsPopup.h"

#include <utility>

#include "data/ServerTimeSynchronization.h"
#include "gui/Shortcuts.h"
#include "gui/menu/MainMenu.h"
#include "gui/menu/SettingsMenu.h"
#include "network/NetworkMonitor.h"
#include "platform/ProfileEventService.h"
#include "protocol/Handshake.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Text.h"
#include "runtime/system/Preferences.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"
#include "windows/RarityHelper.h"
#include "windows/WindowTweenHelper.h"

namespace Korvath::GUI::Common {

using Settings::GameSettings;

void PremiumSubscriptionsPopup::describe(Runtime::Fields& fields) {
    TweenableWindow::describe(fields);
    fields.call("Hide", &PremiumSubscriptionsPopup::Hide);
    fields.call("OpenTermsOfUse", &PremiumSubscriptionsPopup::OpenTermsOfUse);
    fields.call("OpenPrivacyPolicy", &PremiumSubscriptionsPopup::OpenPrivacyPolicy);
}

// Colours a bold pair of tags round a '|' and splits there, which leaves the opening markup in
// marks[0] and the closing markup in marks[1]. A text such as "{0}gift{1}" then has "gift" between
// the two. This relies on '|' parting the coloured string into at least two pieces.
std::string PremiumSubscriptionsPopup::Highlight(std::string_view text) {
    const std::string marked = Utils::RarityHelper::Colored("<b>|</b>", YELLOW_COLOR);
    const auto marks = Runtime::split(marked, '|');
    return Runtime::format(text, marks[0], marks[1]);
}

void PremiumSubscriptionsPopup::Count(const char* source) {
    GameRegister::Get<Services::ProfileEventService>()->FireProfileEventAsync(PREMIUM_SUBSCRIPTION_POPUP,
                                                                              {{STATE, SHOW_STATE}, {SOURCE, source}});
}

void PremiumSubscriptionsPopup::ShowByClickInSuggest(Runtime::Action<> callback) {
    onHide = std::move(callback);
    Count(SUGGEST_CLICK_SOURCE);
}

void PremiumSubscriptionsPopup::ShowAfterWelcomePopup(Runtime::Action<> callback) {
    onHide = std::move(callback);
    Count(AFTER_WELCOME_POPUP_SOURCE);
}

void PremiumSubscriptionsPopup::ShowAfterTutorialIfNecessary() {
    if (!menu().IsShowed() || !GameSettings::EarlySubscriptionOffer ||
        !GameRegister::Get<Network::NetworkMonitor>()->IsServerReachable())
        return;
    const int64_t now = GameRegister::Get<Model::ServerTimeSynchronization>()->GetCurrentServerTime();
    const auto& handshake = GameSettings::LastSessionHandshake;
    // Without a handshake the age comes out as 0, so only a threshold of 0 or less would let it
    // pass.
    const int64_t registered = handshake ? handshake->registrationDate : now;
    // A stored time other than 0 is enough by itself; the age since registration matters only
    // while nothing is stored.
    if (Runtime::Preferences::whole(SHOW_POPUP_LAST_TIME) != 0 ||
        now - registered >= GameSettings::TimeOfDayFirstShowPremiumInSec)
        Count(AFTER_TUTORIAL_SOURCE);
}

// The slot is emptied before the call, so a callback stored while this one runs is kept.
void PremiumSubscriptionsPopup::RunHeldCallback() { std::exchange(onHide, {})(); }

void PremiumSubscriptionsPopup::Hide() { Utils::WindowTweenHelper::Hide(*this, std::exchange(onHide, {})); }

void PremiumSubscriptionsPopup::OpenTermsOfUse() { menu().settingsMenu->OpenTermsOfUse(); }
void PremiumSubscriptionsPopup::OpenPrivacyPolicy() { menu().settingsMenu->OpenPrivacyPolicy(); }

}  // namespace Korvath::GUI::Common

template struct Runtime::Registered<Korvath::GUI::Common::PremiumSubscriptionsPopup>;
