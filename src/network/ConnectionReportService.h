#pragma once

namespace Korvath::Network {

// Tells the address that the server named for it which transport errors players meet.
class ConnectionReportService {
public:
    static bool IsActive();
    void ReportConnectionError(int errorCode);
};

}  // namespace Korvath::Network
