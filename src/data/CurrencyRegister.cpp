/*
 * Fetches the user profile on construction, and reads a currency that has no entry as 0.
 */
#include "data/CurrencyRegister.h"

#include "data/UserProfile.h"
#include "services/GameRegister.h"

namespace Korvath::Model {

CurrencyRegister::CurrencyRegister() : profile(GameRegister::Get<UserProfile>()) {}

int32_t CurrencyRegister::GetCount(::Korvath::Common::CurrencyType currency) const {
    return currencyStore.valueOr(currency, 0);
}

}  // namespace Korvath::Model
