#include "features/rewards/ReceiveAwards.h"

#include "features/economy/ProductReceivingService.h"
#include "services/GameRegister.h"

namespace Korvath::Rewards {

void ReceiveAwards(const AwardList& awards) {
    GameRegister::Get<GUI::Bank::ProductReceivingService>()->InitProfile(awards, nullptr, nullptr, false, false);
}

}  // namespace Korvath::Rewards
