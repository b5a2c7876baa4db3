/*
 * Passes a request on to the connection and puts its own failure handler in between: the caller
 * hears of a network error first, then every error but a cancellation starts a profile renewal.
 */
#include "features/controllers/Ask.h"

#include "features/controllers/ProfileRenewal.h"
#include "network/MainConnection.h"
#include "services/GameRegister.h"

namespace Korvath::Network::Controllers {

using Generated::Korvath::Messages::ErrorEnum;

void Send(const Shared<AbstractRequest>& request, CommandCallback onAnswer, ResponseMatcher matcher,
          NetworkErrorCallback onNetworkError) {
    const auto fail = [onNetworkError](ErrorEnum error) {
        onNetworkError(error);
        // The server may have done what was asked.
        if (error != ErrorEnum::NET_CANCELED) GameRegister::Get<ProfileRenewal>()->Start();
    };
    GameRegister::Get<MainConnection>()->SendMessage(request, std::move(onAnswer), std::move(matcher), fail);
}

}  // namespace Korvath::Network::Controllers
