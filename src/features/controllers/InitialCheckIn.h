#pragma once

#include "features/controllers/CheckInController.h"
#include "runtime/scene/Routine.h"

namespace Korvath::Network::Controllers {

enum class InitialCheckInState { waitingForResponse, scheduled, completed };

// Sends the session's first check-in again and again until the server has taken one. While it waits, any other
// check-in takes its place.
class InitialCheckIn : public std::enable_shared_from_this<InitialCheckIn> {
public:
    using CheckInResponse = CheckInController::CheckInResponse;
    using AbstractResponse = CheckInController::AbstractResponse;
    using ErrorEnum = CheckInController::ErrorEnum;
    using Controller = CheckInController;

    static constexpr float REPEAT_INTERVAL = 10;  // seconds

    InitialCheckIn(Controller& controller, Controller::SuccessCallback callback)
        : controller(controller), callback(std::move(callback)) {}

    bool Scheduled() const { return state == InitialCheckInState::scheduled; }
    bool Completed() const { return state == InitialCheckInState::completed; }
    void SendRequest();

    // Another check-in goes in place of this one. Its callbacks come after this one's.
    void Join(Controller::SuccessCallback& onSuccess, Controller::ErrorCallback& onError,
              Network::NetworkErrorCallback& onNetworkError);

private:
    void InvokeSuccessCallback(const Shared<CheckInResponse>& response);
    void ErrorCallback(const Shared<AbstractResponse>& response);
    void NetworkErrorCallback(ErrorEnum error);
    void Schedule();
    static Runtime::Routine RepeatSend(std::shared_ptr<InitialCheckIn> checkIn, int number);

    template <class Argument>
    Runtime::Action<Argument> Joined(void (InitialCheckIn::*own)(Argument), Runtime::Action<Argument> callers);

    Controller& controller;
    Controller::SuccessCallback callback;
    InitialCheckInState state = InitialCheckInState::waitingForResponse;
    int schedule = 0;  // counts them: only the latest one sends
};

}  // namespace Korvath::Network::Controllers
