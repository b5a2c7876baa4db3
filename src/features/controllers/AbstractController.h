#pragma once

#include "network/IConnection.h"
#include "protocol/Commands.h"
#include "services/GameRegister.h"

namespace Korvath::Model {
class UserProfile;
}
namespace Korvath::Network {
class MainConnection;
}

namespace Korvath::Network::Controllers {

// One feature of the server: asks, and applies the answers to the player's profile.
class AbstractController {
public:
    using AbstractRequest = Generated::Korvath::Tulvar::Messages::Commands::AbstractRequest;
    using AbstractResponse = Generated::Korvath::Tulvar::Messages::Commands::AbstractResponse;
    using ErrorEnum = Generated::Korvath::Messages::ErrorEnum;

protected:
    AbstractController();

    template <class T>
    static T* Get() {
        return GameRegister::Get<T>();
    }

    // Accepts the answer to this request, and nobody else's. The request gets its id when it is sent.
    template <class TResponse, class TError = TResponse>
    static Network::ResponseMatcher ResponseMatcher(Shared<AbstractRequest> request) {
        return [request = std::move(request)](const BasicCommand& command) {
            if (!dynamic_cast<const TResponse*>(&command) && !dynamic_cast<const TError*>(&command)) return false;
            const auto* response = dynamic_cast<const AbstractResponse*>(&command);
            return response && response->requestId == request->id;
        };
    }

    static void logError(const AbstractResponse& response);

    Model::UserProfile* profile;
    MainConnection* mainConnection;
};

}  // namespace Korvath::Network::Controllers
