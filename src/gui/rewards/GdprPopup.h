/*
 * Declares a consent popup whose two answers share one path and differ only in the flag they pass
 * on.
 */
#pragma once

#include "runtime/base/Signal.h"
#include "runtime/scene/Component.h"

namespace Korvath::GUI::Common {

// Asks a new player whether advertisers may recognise him.
class GdprPopup : public Runtime::Component {
public:
    void Show(Runtime::Action<> onHideActtion);
    void Accept() { Decide(true); }
    void Decline() { Decide(false); }
    void OpenTermsOfUse();
    void OpenPrivacyPolicy();
    void Hide();

    void describe(Runtime::Fields& fields) override;

private:
    void Decide(bool tracking);

    Runtime::Ref<Runtime::SceneObject> links;
    // Set by Show and run by Hide, which does not clear it.
    Runtime::Action<> onHideActtion;
};

}  // namespace Korvath::GUI::Common
