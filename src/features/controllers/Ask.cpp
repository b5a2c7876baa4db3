#include "features/controllers/Ask.h"

#include "network/MainConnection.h"
#include "services/GameRegister.h"

namespace Korvath::Network::Controllers {

void Send(const Shared<AbstractRequest>& request, CommandCallback onAnswer, ResponseMatcher matcher,
          NetworkErrorCallback onNetworkError) {
    GameRegister::Get<MainConnection>()->SendMessage(request, std::move(onAnswer), std::move(matcher),
                                                     std::move(onNetworkError));
}

}  // namespace Korvath::Network::Controllers
