#pragma once

#include "network/IConnection.h"
#include "protocol/EnumsNames.h"
#include "protocol/RewardsNames.h"

namespace Korvath::Network::Controllers {

// What gathers on the server while the player is away.
class TimeRewardController {
public:
    using TimeRewardStateResponse = Generated::Korvath::Messages::Server::TimeRewardStateResponse;
    using WithdrawKindEnum = Generated::Korvath::Common::WithdrawKindEnum;

    TimeRewardController();

    void Init();  // the times of the last session

    // Asks for the state. Those that come unasked are taken too.
    void GetTimeReward(Runtime::Action<> onState);
    // The same in the background. Tells whether a new one has come.
    void RenewTimeReward(Runtime::Action<bool> onEnd);
    // With a bonus for credits or a video, or none.
    void TakeReward(WithdrawKindEnum bonusType, Runtime::Action<> onSuccess);

    float TimeRewardFactor() const;  // how much of the longest time has gathered, from 0 to 1
    bool HasRewards() const;
    const Shared<TimeRewardStateResponse>& GetState() const { return timeRewardState; }

    // Both are in seconds, and kept on the device.
    int32_t GetMaxTimeRewardValue() const { return maxTimeRewardValue; }
    int32_t GetCurrentTimeRewardValue() const { return currentTimeRewardValue; }
    void ChangeMaxTimeRewardValue(int32_t value);
    void ChangeCurrentTimeRewardValue(int32_t value);

    // Decided once a start: enough has gathered, and no run waits to go on.
    bool GetReadyToShowPopupOnStartup() const;
    void ShowOnStartIfNecessary();

    Runtime::Signal<bool> OnStateChanged;  // with whether enough has gathered to tell the player at the start
    Runtime::Signal<> OnPopupDue;

private:
    void OnTimeRewardResponse(const Shared<BasicCommand>& command);
    void SaveValuesOnDisk() const;

    int32_t maxTimeRewardValue = 43200;
    int32_t currentTimeRewardValue = 0;
    bool firstResponseReceived = false;
    Shared<TimeRewardStateResponse> timeRewardState;
    bool isReadyToShowPopupOnStartup = false;
    bool isPopupWasShown = false;
};

}  // namespace Korvath::Network::Controllers
