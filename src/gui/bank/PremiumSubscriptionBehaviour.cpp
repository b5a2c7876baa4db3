/*
 * Fills the bank's premium block: Init shows it only while premium is offered and not yet active,
 * then leads the button to the subscriptions popup and writes the highlighted description. The
 * info item just puts a given text into its label. Both work on widgets named in describe, so
 * these have to be bound before Init runs.
 */
#include "gui/bank/PremiumSubscriptionBehaviour.h"

#include "gui/Shortcuts.h"
#include "gui/bank/PremiumSuggest.h"
#include "gui/menu/MainMenu.h"
#include "gui/offers/PremiumSubscriptionsPopup.h"
#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/Localisation.h"

namespace Korvath::GUI::Bank {

void PremiumSubscriptionBehaviour::describe(Runtime::Fields& fields) {
    fields.ref("Description", Description);
    fields.ref("Button", Button);
}

void PremiumSubscriptionBehaviour::Init() {
    const Premium::Status premium = Premium::GetStatus();
    object().setActive(premium.offered && !premium.active);
    // A hidden block gets neither handler nor text, so Init has to run again when the status
    // changes.
    if (!object().activeSelf()) return;
    Button->setHandler([] { menu().premiumSubscriptionsPopup->ShowByClickInBankMenu(); });
    Description->setText(
        Common::PremiumSubscriptionsPopup::Highlight(Runtime::Localisation::translate("PremiumSubsPopupDesc1")));
}

void PremiumSectionInfoItem::describe(Runtime::Fields& fields) { fields.ref("descriptionText", descriptionText); }

void PremiumSectionInfoItem::Init(int32_t, std::string_view text) { descriptionText->setText(std::string(text)); }

}  // namespace Korvath::GUI::Bank

template struct Runtime::Registered<Korvath::GUI::Bank::PremiumSubscriptionBehaviour>;
template struct Runtime::Registered<Korvath::GUI::Bank::PremiumSectionInfoItem>;
