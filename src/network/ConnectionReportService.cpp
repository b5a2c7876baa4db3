#include "network/ConnectionReportService.h"

#include "app/GameRegister.h"
#include "app/GameSettings.h"
#include "app/MainServer.h"
#include "platform/AbstractPlatformDependent.h"
#include "runtime/Http.h"
#include "runtime/Text.h"

namespace Korvath::Network {

using Settings::GameSettings;

bool ConnectionReportService::IsActive() { return !GameSettings::ConnectionReportUrl.empty(); }

void ConnectionReportService::ReportConnectionError(int errorCode) {
    if (!IsActive()) return;
    const std::string address =
        Runtime::format("{0}/error?code={1}&version={2}&platform={3}&env={4}", GameSettings::ConnectionReportUrl,
                        errorCode, GameSettings::PROTOCOL_VERSION, GameRegister::platformDependent->GetTruePlatformId(),
                        GameSettings::SERVER_MAIN().IsProduction ? "PROD" : "TEST");
    // Nobody waits for the answer.
    Runtime::Http::send({.address = address,
                         .connectMillis = GameSettings::MainHttpConnectTimeout,
                         .totalMillis = GameSettings::MainHttpTimeout},
                        {});
}

}  // namespace Korvath::Network
