#pragma once

#include <cstdint>

#include "network/IConnection.h"

// How much a player plays and how faithfully he comes back. Each milestone of his time is told once per installation.
namespace Korvath::Network::Controllers {

class IngameTimeStatisticController {
public:
    static constexpr int32_t TIME_5_MIN_IN_SECONDS = 300, TIME_30_MIN_IN_SECONDS = 1800, TIME_60_MIN_IN_SECONDS = 3600,
                             TIME_120_MIN_IN_SECONDS = 7200;

    void Init(int32_t playedBefore);  // in seconds, as the server knows; it may correct the count
    void TrySendEvent() const;
    void CountSecond();

private:
    int32_t ingameTime = 0;
    bool counting = false;
};

class ReturnDayStatisticController {
public:
    void Init();
    int32_t GetDayFromReg() const;

private:
    void HandleNotification(const Shared<BasicCommand>& command);
};

class SessionStatisticController {
public:
    void InitSessionCount();
    void SendSessionStatistic() const;
    int32_t GetSessionCount() const;
};

}  // namespace Korvath::Network::Controllers
