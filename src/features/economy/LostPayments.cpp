/*
 * Remembers payments without an answer and judges them by comparing the money before and after the
 * server's profile comes in. Add opens a payment, Settle marks it as booked or drops it, and
 * TakePaid removes it once it has been made use of.
 */
#include "features/economy/LostPayments.h"

#include <algorithm>

#include "data/Products.h"
#include "data/UserProfile.h"
#include "services/GameRegister.h"

namespace Korvath::GUI::Bank {

void LostPayments::Add(const Product& product, WithdrawKindEnum kind) {
    payments.push_back({product->paymentKey, kind, GetPriceByKind(product, kind)});
}

void LostPayments::Settle(const std::function<void()>& takeProfile) {
    const auto& profile = *GameRegister::Get<UserProfile>();
    const int32_t player = profile.GetId();
    // Has to be read before `takeProfile`, which overwrites the player's own numbers.
    for (auto& payment : payments) payment.known = GetMoneyFromProfile(profile, payment.kind);
    takeProfile();
    // Another player's money says nothing about these payments.
    if (profile.GetId() != player) return payments.clear();
    // With 100 known and a price of 20, a new profile with 80 or less means booked. The `|=` keeps
    // payments that an earlier profile confirmed, even if this one shows no drop.
    for (auto& payment : payments)
        payment.booked |= payment.known - GetMoneyFromProfile(profile, payment.kind) >= payment.price;
    std::erase_if(payments, [](const Payment& payment) { return !payment.booked; });
}

// False for an empty list too. After Settle only booked payments are left, so this stays false
// until the next Add.
bool LostPayments::AreOpen() const { return !std::ranges::all_of(payments, &Payment::booked); }

bool LostPayments::IsPaid(std::string_view paymentKey) const {
    const auto paid = std::ranges::find(payments, paymentKey, &Payment::key);
    return paid != payments.end() && paid->booked;
}

bool LostPayments::TakePaid(std::string_view paymentKey) {
    const bool paid = IsPaid(paymentKey);
    if (paid) std::erase_if(payments, [&](const Payment& payment) { return payment.key == paymentKey; });
    return paid;
}

}  // namespace Korvath::GUI::Bank
