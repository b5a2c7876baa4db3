#pragma once

#include <cstdint>

#include "protocol/Enums.h"
#include "runtime/base/Ordered.h"

namespace Korvath::Model {

class UserProfile;

// A tally of amounts by currency.
class CurrencyRegister {
public:
    CurrencyRegister();

    void Reset() { currencyStore.clear(); }
    void Modify(::Korvath::Common::CurrencyType currency, int32_t count) { currencyStore[currency] += count; }
    int32_t GetCount(::Korvath::Common::CurrencyType currency) const;

private:
    UserProfile* profile;  // made here, early among the services, for those that come after
    Runtime::OrderedMap<::Korvath::Common::CurrencyType, int32_t> currencyStore;
};

}  // namespace Korvath::Model
