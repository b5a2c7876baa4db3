#pragma once

#include <string>
#include <string_view>

#include "runtime/base/Signal.h"
#include "windows/TweenableWindow.h"

namespace Korvath::GUI::Common {

// Premium isn't sold in this version: who asks for its window is counted, and no window opens.
class PremiumSubscriptionsPopup : public TweenableWindow<> {
public:
    static constexpr const char* PREMIUM_SUBSCRIPTION_POPUP = "PremiumSubscriptionsPopup";
    static constexpr const char *STATE = "State", *SOURCE = "Source", *SHOW_STATE = "Show";
    static constexpr const char *ON_START_SOURCE = "OnStart", *AFTER_TUTORIAL_SOURCE = "AfterTutorial",
                                *BANK_MENU_CLICK_SOURCE = "BankMenuClick",
                                *SUBS_INFORMER_CLICK_SOURCE = "SubsInformerlick",
                                *SUGGEST_CLICK_SOURCE = "SuggestClick", *MAP_MENU_CLICK_SOURCE = "MapMenuClick",
                                *AFTER_WELCOME_POPUP_SOURCE = "AfterWelcomePopup";
    static constexpr const char* SHOW_POPUP_LAST_TIME = "ShowPopupLastTime";
    static constexpr Runtime::Color YELLOW_COLOR{254 / 255.0f, 234 / 255.0f, 94 / 255.0f, 1};

    // Marks what matters in a text about premium: it stands between "{0}" and "{1}".
    static std::string Highlight(std::string_view text);

    // Nothing to prepare, nothing that opens by itself.
    void Init() {}
    void InitByNotify() {}
    void ShowOnStartIfNecessary() {}
    void doShow(std::string_view) {}

    void ShowByClickInMapMenu() { Count(MAP_MENU_CLICK_SOURCE); }
    void ShowByClickInBankMenu() { Count(BANK_MENU_CLICK_SOURCE); }
    void ShowByClickInSubsInformer() { Count(SUBS_INFORMER_CLICK_SOURCE); }
    void ShowByClickInSuggest(Runtime::Action<> callback);
    void ShowAfterWelcomePopup(Runtime::Action<> callback);
    void ShowAfterTutorialIfNecessary();
    void RunHeldCallback();  // for who doesn't wait for the window
    void Hide();             // runs it too, if there was a window to close

    void OpenTermsOfUse();
    void OpenPrivacyPolicy();

    void describe(Runtime::Fields& fields) override;

private:
    static void Count(const char* source);

    Runtime::Action<> onHide;
};

}  // namespace Korvath::GUI::Common
