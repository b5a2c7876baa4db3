/*
 * Reports a transport error as an HTTP request whose query holds the code, protocol version,
 * platform and environment.
 */
#include "network/ConnectionReportService.h"

#include "network/AbstractPlatformDependent.h"
#include "network/KorvHttpClient.h"
#include "runtime/base/Text.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"
#include "services/MainServer.h"

namespace Korvath::Network {

using Settings::GameSettings;

const std::string& ConnectionReportService::ReportUrl() { return GameSettings::ConnectionReportUrl; }

void ConnectionReportService::ReportConnectionError(int errorCode) {
    // An empty address turns reporting off; without this check the request would have no host.
    if (!IsActive()) return;
    // The values go into the query unescaped, so text added here must hold no characters such as &
    // or spaces.
    const std::string address =
        Runtime::format("{0}/error?code={1}&version={2}&platform={3}&env={4}", ReportUrl(), errorCode,
                        GameSettings::PROTOCOL_VERSION, GameRegister::platformDependent->GetTruePlatformId(),
                        GameSettings::SERVER_MAIN().IsProduction ? "PROD" : "TEST");
    // Nobody waits for the answer.
    Runtime::Http::send(KorvHttpClientFactory::CreateRequest(address, GameSettings::MainHttpConnectTimeout,
                                                             GameSettings::MainHttpTimeout),
                        {});
}

}  // namespace Korvath::Network
