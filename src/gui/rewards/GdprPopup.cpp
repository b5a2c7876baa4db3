/*
 * Asks for consent to ad tracking, passes the choice to the social SDK and reports both the
 * showing and the decision as profile events. Accept and Decline meet in Decide, which ends in
 * Hide, and Hide runs the callback given to Show. Show therefore has to come before any of them.
 */
#include "gui/rewards/GdprPopup.h"

#include "common/MobileLogger.h"
#include "gui/Shortcuts.h"
#include "gui/menu/MainMenu.h"
#include "gui/menu/SettingsMenu.h"
#include "platform/ProfileEventService.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Text.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/system/Sdk.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"

namespace Korvath::GUI::Common {

using Services::ProfileEventService;
using Settings::GameSettings;

void GdprPopup::describe(Runtime::Fields& fields) {
    fields.ref("links", links);
    fields.call("Accept", &GdprPopup::Accept);
    fields.call("Decline", &GdprPopup::Decline);
    fields.call("OpenTermsOfUse", &GdprPopup::OpenTermsOfUse);
    fields.call("OpenPrivacyPolicy", &GdprPopup::OpenPrivacyPolicy);
}

void GdprPopup::Show(Runtime::Action<> onHide) {
    onHideActtion = std::move(onHide);
    // The links are offered only if the settings menu says there is a publisher's site.
    links->setActive(Main::SettingsMenu::HasPublisherSite());
    object().setActive(true);
    GameRegister::Get<ProfileEventService>()->FireProfileEventAsync(ProfileEventService::SHOW_GDPR,
                                                                    {{"ver", GameSettings::PROTOCOL_VERSION}});
}

void GdprPopup::Decide(bool tracking) {
    // The SDK's result is logged and reported but does not steer the flow: the popup closes
    // whether or not the setting was accepted.
    const bool result = Runtime::SocialSdk::current().setTracking(tracking);
    Quorvane::Logging::MobileLogger::log(
        Runtime::format("GdprPopup {0}, try set AdvertiserTrackingEnabled = {1}, result: {2}",
                        tracking ? "Accept" : "Decline", tracking ? "true" : "false", result),
        true);
    GameRegister::Get<ProfileEventService>()->FireProfileEventAsync(
        ProfileEventService::GDPR_USER_DECISION,
        {{"setAdsTrackingResult", result}, {"ver", GameSettings::PROTOCOL_VERSION}});
    Hide();
}

void GdprPopup::Hide() {
    // The callback runs while the popup is still active; the object is switched off only after it
    // returns.
    onHideActtion();
    object().setActive(false);
}

void GdprPopup::OpenTermsOfUse() { menu().settingsMenu->OpenTermsOfUse(); }
void GdprPopup::OpenPrivacyPolicy() { menu().settingsMenu->OpenPrivacyPolicy(); }

}  // namespace Korvath::GUI::Common

template struct Runtime::Registered<Korvath::GUI::Common::GdprPopup>;
