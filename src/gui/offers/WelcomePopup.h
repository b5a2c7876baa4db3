#pragma once

#include <vector>

#include "runtime/base/Names.h"
#include "runtime/base/Signal.h"
#include "runtime/scene/Component.h"

namespace Korvath::GUI::Common {

// Greets a newcomer, once: what premium is, then the terms to agree to.
class WelcomePopup : public Runtime::Component {
public:
    static constexpr const char* WELCOME_POPUP_IS_SHOWED = "WelcomePopupIsShowed";

    // The callback comes when he has agreed, or at once when there is nothing to show.
    void ShowOnStartIfNecessary(Runtime::Action<> callback);
    void OpenTermsOfUse();
    void OpenPrivacyPolicy();

    void describe(Runtime::Fields& fields) override;

private:
    static bool IsNecessary();
    void ShowPremium();
    void ShowCompliance();
    void Agree();

    Runtime::Ref<Runtime::SceneObject> welcomeContainer, complianceContainer;
    Runtime::Ref<Runtime::Text> titleText, buttonText;
    Runtime::Ref<Runtime::Button> button;
    std::vector<Runtime::Ref<Runtime::Text>> descriptions;
};

}  // namespace Korvath::GUI::Common
