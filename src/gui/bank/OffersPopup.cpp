/*
 * Keeps the list of current offers, shows them in a popup and counts down to their end on the
 * map's button. A notification replaces the list and the end time, but the cells are built only
 * when the popup is shown or an offer is removed. The timer component calls UpdateTimers between
 * notifications, so button and popup show the same time.
 */
#include "gui/bank/OffersPopup.h"

#include <algorithm>

#include "common/ObjectPool.h"
#include "common/TimeUtils.h"
#include "data/Products.h"
#include "data/ServerTimeSynchronization.h"
#include "gui/Shortcuts.h"
#include "gui/bank/BankMenu.h"
#include "gui/menu/MainMenu.h"
#include "gui/menu/MapMenu.h"
#include "protocol/Shop.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Time.h"
#include "runtime/widgets/Localisation.h"
#include "runtime/widgets/ScrollArea.h"
#include "services/GameRegister.h"
#include "windows/WindowTweenHelper.h"

namespace Korvath::GUI::Offers {

void OffersPopup::describe(Runtime::Fields& fields) {
    TweenableWindow::describe(fields);
    fields.ref("offersContainer", offersContainer);
    fields.ref("pool", pool);
    fields.ref("labelFirstText", labelFirstText);
    fields.ref("labelSecondText", labelSecondText);
    fields.call("Hide", &OffersPopup::Hide);
}

void OffersPopup::InitByNotify(const SpecialOffers& notification) {
    offersResources = ActiveOffers(notification);
    menu().mapMenu->SetVisibleOfferButton(!offersResources.empty());
    // Without offers the old end time and the countdown stay as they were; only the button is
    // gone.
    if (offersResources.empty()) return;
    const bool byVideo = std::ranges::any_of(
        offersResources, [](const auto& offer) { return offer->priceString.find(ADVERTISING) != Text::npos; });
    // Has to run before expireTime is overwritten. If the popup was shown for an end time of 1000,
    // another notification with 1000 brings no red label, but one with 2000 does, provided that an
    // offer is paid by video.
    menu().mapMenu->SetVisibleRedLabelOnOfferButton(byVideo && (!wasShown || notification->expireTime != expireTime));
    expireTime = notification->expireTime;
    UpdateTimers();
}

void OffersPopup::UpdateTimers() {
    const int64_t now = GameRegister::Get<Model::ServerTimeSynchronization>()->GetCurrentServerTime();
    // Never negative, so an end time in the past gives 0 and closes the popup below.
    const int64_t left = std::max<int64_t>(expireTime - now, 0);
    if (left < 1) {
        menu().mapMenu->SetVisibleOfferButton(false);
        Hide();
    }
    const std::string time = ::Korvath::Utils::TimeUtils::LongStringTime(left, true, true, true, left < 60);
    menu().mapMenu->InitOfferButton(time);
    labelSecondText->setText(time);
}

void OffersPopup::Init() {
    // The cells of the last call go back first, or the offers would pile up with each Init.
    pool->ReturnAll();
    for (const auto& offer : offersResources) {
        Runtime::SceneObject& cell = *pool->GetObject();
        cell.get<Offer>()->Init(offer, {menu().bankMenu.get(), &Bank::BankMenu::OnCellClick});
        cell.setParent(offersContainer.get(), Runtime::Keep::Local);
    }
    labelFirstText->setText(Runtime::Localisation::translate("OfferLabelTitle"));
}

void OffersPopup::Show() {
    Init();
    object().setActive(true);
    object().get<Runtime::ScrollArea>()->setVertical(1);
    Utils::WindowTweenHelper::ReOpen(*this);
    menu().mapMenu->SetVisibleRedLabelOnOfferButton(false);
    wasShown = true;
}

void OffersPopup::Hide() { Utils::WindowTweenHelper::Hide(*this); }

void OffersPopup::RemoveOffer(std::string_view paymentKey) {
    // The list is changed before Init, which builds the cells from it.
    RemoveByKey(offersResources, paymentKey);
    Init();
    menu().mapMenu->SetVisibleOfferButton(!offersResources.empty());
}

void OfferPopupTimer::onFrame() {
    refreshIntervalCounter -= Runtime::Time::delta();
    if (refreshIntervalCounter > 0) return;
    // Starts again from the full minute, so what the last frame ran over is dropped: a counter of
    // -0.02 becomes 60, not 59.98.
    refreshIntervalCounter = REFRESH_INTERVAL;
    menu().offersPopup->UpdateTimers();
}

}  // namespace Korvath::GUI::Offers

template struct Runtime::Registered<Korvath::GUI::Offers::OffersPopup>;
template struct Runtime::Registered<Korvath::GUI::Offers::OfferPopupTimer>;
