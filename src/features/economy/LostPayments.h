#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "features/economy/Prices.h"

namespace Korvath::GUI::Bank {

// Payments whose answers got lost. The next profile from the server tells which of them were booked: it holds less than
// the player's own, which knows of everything else.
class LostPayments {
public:
    void Add(const Product& product, WithdrawKindEnum kind);
    // `takeProfile` puts the server's profile in the place of the player's.
    void Settle(const std::function<void()>& takeProfile);

    bool AreOpen() const;  // no profile has come since
    bool IsPaid(std::string_view paymentKey) const;
    bool TakePaid(std::string_view paymentKey);  // the same, once for each payment

private:
    struct Payment {
        std::string key;
        WithdrawKindEnum kind;
        int32_t price;
        int32_t known = 0;  // money that the player saw before the server's profile came
        bool booked = false;
    };

    std::vector<Payment> payments;
};

}  // namespace Korvath::GUI::Bank
