#pragma once

#include <string>

namespace Korvath::Network {

// Tells the address that the server named for it which transport errors players meet.
class ConnectionReportService {
public:
    static const std::string& ReportUrl();
    static bool IsActive() { return !ReportUrl().empty(); }
    void ReportConnectionError(int errorCode);
};

}  // namespace Korvath::Network
