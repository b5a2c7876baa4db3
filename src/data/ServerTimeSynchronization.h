#pragma once

#include <cstdint>

namespace Korvath::Model {

// The server's clock, carried on by the time that has passed since the server last told it.
class ServerTimeSynchronization {
public:
    void Init(int64_t newServerTime);       // seconds since 1970
    void InitByDevice(int64_t deviceTime);  // until the server tells its own
    bool IsToldByServer() const { return toldByServer; }
    int64_t TimeLeft() const;  // whole seconds since then
    int64_t GetCurrentServerTime() const { return serverTime + TimeLeft(); }

private:
    int64_t serverTime = 0;
    bool toldByServer = false;
    float timeWhenReceiveServerTime = 0;
};

}  // namespace Korvath::Model
