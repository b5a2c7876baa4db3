/*
 * Keeps one check-in going across failures by moving between waiting, scheduled and completed.
 * `Join` wraps a request's callbacks, a failure starts `RepeatSend`, and that sends again once the
 * server is reachable. A success on any joined request completes it, after which the controller
 * lets go of it.
 */
#include "features/controllers/InitialCheckIn.h"

#include "common/Compatibility.h"
#include "common/MobileLogger.h"
#include "network/MainConnection.h"
#include "network/NetworkMonitor.h"
#include "protocol/Session.h"
#include "runtime/base/Time.h"
#include "runtime/scene/Scene.h"

namespace Korvath::Network::Controllers {

using Quorvane::Logging::MobileLogger;

void InitialCheckIn::SendRequest() {
    Controller::SuccessCallback onSuccess;
    Controller::ErrorCallback onError;
    Network::NetworkErrorCallback onNetworkError;
    // `Join` also leaves the scheduled state, so the controller doesn't join this check-in a
    // second time.
    Join(onSuccess, onError, onNetworkError);
    controller.SendRequest(true, onSuccess, onError, onNetworkError, true);
}

void InitialCheckIn::Join(Controller::SuccessCallback& onSuccess, Controller::ErrorCallback& onError,
                          Network::NetworkErrorCallback& onNetworkError) {
    state = InitialCheckInState::waitingForResponse;
    onSuccess = Joined(&InitialCheckIn::InvokeSuccessCallback, std::move(onSuccess));
    onError = Joined(&InitialCheckIn::ErrorCallback, std::move(onError));
    onNetworkError = Joined(&InitialCheckIn::NetworkErrorCallback, std::move(onNetworkError));
}

template <class Argument>
Runtime::Action<Argument> InitialCheckIn::Joined(void (InitialCheckIn::*own)(Argument),
                                                 Runtime::Action<Argument> callers) {
    // The callback shares ownership, so the check-in outlives the controller's pointer while an
    // answer is pending.
    return [self = shared_from_this(), own, callers = std::move(callers)](Argument argument) {
        // Also when a callback raises.
        struct Ending {
            InitialCheckIn& checkIn;
            ~Ending() {
                auto& current = checkIn.controller.initialCheckIn;
                // A late answer may belong to an older check-in; comparing the pointers keeps it
                // from removing a newer one.
                if (checkIn.Completed() && current.get() == &checkIn) current.reset();
            }
        } const ending{*self};
        // Once completed, a late failure can't schedule another repeat, but the joined caller
        // still hears of it.
        if (!self->Completed()) ((*self).*own)(argument);
        callers(argument);
    };
}

void InitialCheckIn::InvokeSuccessCallback(const Shared<CheckInResponse>& response) {
    state = InitialCheckInState::completed;
    callback(response);
}

void InitialCheckIn::ErrorCallback(const Shared<AbstractResponse>& response) {
    if (controller.mainConnection->ErrorPopupEnabled)
        MobileLogger::logWarning("Invalid initial check-in response " + response->ToString(), true);
    Schedule();
}

void InitialCheckIn::NetworkErrorCallback(ErrorEnum error) {
    if (controller.mainConnection->ErrorPopupEnabled)
        MobileLogger::logWarning("Initial check-in network error " + Quorvane::Common::Compatibility::name(error),
                                 true);
    Schedule();
}

void InitialCheckIn::Schedule() {
    state = InitialCheckInState::scheduled;
    // If wait 1 is overtaken by a joined check-in that fails too, wait 2 starts; wait 1 then finds
    // `schedule` at 2 and ends without sending.
    Runtime::start(Runtime::Scene::persistentHost(), RepeatSend(shared_from_this(), ++schedule));
}

Runtime::Routine InitialCheckIn::RepeatSend(std::shared_ptr<InitialCheckIn> checkIn, int number) {
    for (;;) {
        // In real time: the first stage may stand still behind a window.
        const float due = Runtime::Time::realTime() + REPEAT_INTERVAL;
        while (Runtime::Time::realTime() < due) co_await Runtime::nextFrame();
        if (!checkIn->Scheduled() || checkIn->schedule != number) co_return;
        const NetworkMonitor* monitor = checkIn->controller.networkMonitor;
        // An unreachable server costs another full interval before the next look.
        if (monitor && monitor->IsServerReachable()) break;
    }
    bool& loud = checkIn->controller.mainConnection->ErrorPopupEnabled;
    if (loud) MobileLogger::logWarning("Repeating initial check-in", true);
    // Clearing the flag also silences the warnings that later failures would log here.
    loud = false;
    checkIn->SendRequest();
}

}  // namespace Korvath::Network::Controllers
