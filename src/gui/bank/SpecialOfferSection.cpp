/*
 * Builds the section of timed special offers and answers questions about them. Init stores the
 * callback, the active offers and their expiry, and Refresh turns each offer into a pooled cell
 * and fits the section to them. RemoveOffer drops one and rebuilds. Each call of UpdateTimers
 * writes the remaining time and closes the section once none is left.
 */
#include "gui/bank/SpecialOfferSection.h"

#include <algorithm>

#include "common/ObjectPool.h"
#include "common/TimeUtils.h"
#include "data/Products.h"
#include "data/ServerTimeSynchronization.h"
#include "protocol/Shop.h"
#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/Layout.h"
#include "runtime/widgets/Localisation.h"
#include "services/GameRegister.h"
#include "windows/PaymentHelper.h"

namespace Korvath::GUI::Bank {

void SpecialOfferSection::describe(Runtime::Fields& fields) {
    BaseBankSection::describe(fields);
    fields.ref("effectsContainer", effectsContainer);
    fields.ref("timeLeftLabel", timeLeftLabel);
}

void SpecialOfferSection::Init(const Offers::SpecialOffers& notification, const CellCallback& callback) {
    buyCallback = callback;
    offersResources = Offers::ActiveOffers(notification);
    // With no active offer the section closes before the expiry is read, and expireTime keeps its
    // former value.
    if (!HasActiveOffers()) return Close();
    expireTime = notification->expireTime;
    UpdateTimers();
    Refresh();
}

void SpecialOfferSection::Refresh() {
    // LiftEffects has moved the effects out of the cells, so they go back before the list is
    // cleared and the cells are hidden.
    for (const auto& cell : OffersCells) cell->ReturnEffects();
    OffersCells.clear();
    HideCells();
    for (const auto& offer : offersResources) {
        Runtime::SceneObject& cell = *cellsPool->GetObject();
        OffersCells.emplace_back(cell.get<Offers::Offer>())->Init(offer, buyCallback);
        cell.setParent(cellsContainer.get(), Runtime::Keep::Local);
    }
    auto& section = Runtime::rectangle(*this);
    // Three offers make it 3 * 290 + 105 = 975 high.
    section.setSize({SECTION_WIDTH, static_cast<float>(OffersCells.size()) * CELL_HEIGHT + HEADER_HEIGHT});
    Runtime::rebuildNow(section);
    LiftEffects();
}

// In front of all offers, one kind after the other.
void SpecialOfferSection::LiftEffects() {
    if (OffersCells.empty()) return;
    // The first cell sets the number, so every other needs at least as many effects. Cells A and B
    // with two each give A0, B0, A1, B1.
    for (size_t i = 0; i < OffersCells.front()->GetEffects().size(); ++i)
        for (const auto& cell : OffersCells) cell->GetEffects().at(i)->setParent(effectsContainer.get());
    effectsContainer->setChildIndex(static_cast<int>(object().children().size()));
}

int64_t SpecialOfferSection::SecondsLeft() const {
    const int64_t now = GameRegister::Get<Model::ServerTimeSynchronization>()->GetCurrentServerTime();
    return std::max<int64_t>(expireTime - now, 0);
}

void SpecialOfferSection::UpdateTimers() {
    const int64_t left = SecondsLeft();
    // The label is still written after closing, with 0 seconds. The last flag below holds from 59
    // seconds down, not at 60.
    if (left < 1) Close();
    timeLeftLabel->setText(Runtime::Localisation::translate("OfferLabelTitle") + ": " +
                           ::Korvath::Utils::TimeUtils::LongStringTime(left, true, true, true, left < 60));
}

void SpecialOfferSection::RemoveOffer(std::string_view paymentKey) {
    Offers::RemoveByKey(offersResources, paymentKey);
    Refresh();
    // Refresh comes first even for the last offer, so its cell and effects are cleared away before
    // closing.
    if (!HasActiveOffers()) Close();
}

bool SpecialOfferSection::HasScrolls(::Korvath::Common::CurrencyType scroll) const {
    const auto isScroll = [any = Runtime::nameOf(Resources::Payments::PaymentType::RANDOM_SCROLL),
                           one = Runtime::nameOf(scroll)](const auto& reward) {
        return reward.Key == any || reward.Key == one;
    };
    const auto bringsScrolls = [&](const auto& offer) {
        return std::ranges::any_of(Utils::PaymentHelper::ExtractPaymentParams(offer->paymentParams, 1), isScroll);
    };
    // Offers stay in the list after their time, so the clock is asked too.
    return SecondsLeft() > 0 && std::ranges::any_of(offersResources, bringsScrolls);
}

int32_t SpecialOfferSection::GetFreeOffersCount() const {
    return static_cast<int32_t>(std::ranges::count_if(offersResources, [](const auto& offer) {
        return HasPriceByKind(Product(offer), WithdrawKindEnum::ADVERTISING);
    }));
}

}  // namespace Korvath::GUI::Bank

template struct Runtime::Registered<Korvath::GUI::Bank::SpecialOfferSection>;
