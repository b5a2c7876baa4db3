/*
 * Holds the current special offers, their cells and the time at which they end. Init has to fill
 * it before the questions about offers and scrolls mean anything. From then on offersResources is
 * what counts, and Refresh builds OffersCells anew from it.
 */
#pragma once

#include <vector>

#include "gui/bank/BankSections.h"
#include "gui/bank/Offer.h"

namespace Korvath::GUI::Bank {

// The day's special offers, until their time is up.
class SpecialOfferSection : public BaseBankSection {
public:
    static constexpr float SECTION_WIDTH = 1065, HEADER_HEIGHT = 105, CELL_HEIGHT = 290;

    void Init(const Offers::SpecialOffers& notification, const CellCallback& buyCallback);
    void Refresh();
    void UpdateTimers();
    void RemoveOffer(std::string_view paymentKey);
    int32_t GetFreeOffersCount() const;
    bool HasActiveOffers() const { return !offersResources.empty(); }
    bool HasScrolls(::Korvath::Common::CurrencyType scroll) const;  // of this kind or of any

    void describe(Runtime::Fields& fields) override;

private:
    using BaseBankSection::Init;
    void LiftEffects();
    int64_t SecondsLeft() const;

    Runtime::Ref<Runtime::SceneObject> effectsContainer;
    Runtime::Ref<Runtime::Text> timeLeftLabel;
    // One for each entry of offersResources, in the same order.
    std::vector<Runtime::Ref<Offers::Offer>> OffersCells;
    Offers::OfferResources offersResources;
    int32_t expireTime = 0;  // of the server's clock
    CellCallback buyCallback;
};

}  // namespace Korvath::GUI::Bank
