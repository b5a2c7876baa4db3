/*
 * Looks up the profile and the main connection once, at construction, for the controllers built on
 * it, and gives them a common way to log error responses.
 */
#include "features/controllers/AbstractController.h"

#include "common/MobileLogger.h"
#include "data/UserProfile.h"
#include "network/MainConnection.h"

namespace Korvath::Network::Controllers {

using Quorvane::Logging::MobileLogger;

AbstractController::AbstractController() : profile(Get<Model::UserProfile>()), mainConnection(Get<MainConnection>()) {}

void AbstractController::logError(const AbstractResponse& response) {
    const std::string_view known = Runtime::nameOf(response.ErrEnum());
    // A code without a name in the enum is logged as its number, so an unnamed 57 reads 57(57).
    const std::string name = known.empty() ? std::to_string(response.errCode) : std::string(known);
    // The request tells more about what went wrong, so the response itself is logged only when
    // there is none.
    if (response.request)
        MobileLogger::logError(Runtime::format("Got error code: {0}({1}) in response to >> ${2}", name,
                                               response.errCode, response.request->ToString()),
                               true);
    else
        MobileLogger::logError(Runtime::format("Got error code: {0}({1}) in response, full response << ${2}", name,
                                               response.errCode, response.ToString()));
}

}  // namespace Korvath::Network::Controllers
