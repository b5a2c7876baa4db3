#pragma once

#include <functional>

#include "network/IConnection.h"
#include "protocol/Commands.h"

namespace Korvath::Network::Controllers {

using Generated::Korvath::Tulvar::Messages::Commands::AbstractRequest;

// Which answer belongs to a request: any of its kind, or only the one that bears its id.
enum class Pairing { ByKind, ById };

void Send(const Shared<AbstractRequest>& request, CommandCallback onAnswer, ResponseMatcher matcher,
          NetworkErrorCallback onNetworkError);

// Sends a request. Its answer is handed on whatever it says: a refusal has its `errCode`. What the callbacks need to
// know of the request they hold themselves, so that any number may be under way.
template <class Response>
void Ask(const Shared<AbstractRequest>& request, std::function<void(const Shared<Response>&)> onAnswer,
         NetworkErrorCallback onNetworkError, Pairing pairing = Pairing::ByKind) {
    Send(
        request, [onAnswer](const Shared<BasicCommand>& command) { onAnswer(command.as<Response>()); },
        [request, pairing](const BasicCommand& command) {
            const auto* response = dynamic_cast<const Response*>(&command);
            return response && (pairing == Pairing::ByKind || response->requestId == request->id);
        },
        std::move(onNetworkError));
}

}  // namespace Korvath::Network::Controllers
