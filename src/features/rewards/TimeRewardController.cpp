/*
 * Keeps the state of the reward that gathers over time, together with its two durations on the
 * device. States arrive through one listener, whether asked for or not; it stores them and raises
 * OnStateChanged. The first good state also decides whether the reward is worth a popup at the
 * start. Taking the reward resets the local copy without waiting for another state.
 */
#include "features/rewards/TimeRewardController.h"

#include "features/controllers/Ask.h"
#include "features/rewards/ReceiveAwards.h"
#include "features/run/SavePointService.h"
#include "network/MainConnection.h"
#include "protocol/Rewards.h"
#include "runtime/base/Console.h"
#include "runtime/base/Numbers.h"
#include "runtime/system/Preferences.h"
#include "services/GameRegister.h"
#include "windows/LoadingPopup.h"

namespace Korvath::Network::Controllers {

namespace Preferences = Runtime::Preferences;
using Generated::Korvath::Messages::ErrorEnum;
using Generated::Korvath::Messages::Client::TakeTimeRewardRequest;
using Generated::Korvath::Messages::Client::TimeRewardStateRequest;
using Generated::Korvath::Messages::Server::TakeTimeRewardResponse;
using GUI::Popup::LoadingPopup;

namespace {

constexpr const char* MAX_TIME = "maxTimeRewardValue";
constexpr const char* CURRENT_TIME = "currentTimeRewardValue";
// With a longest time of 43200 seconds, the popup becomes worthwhile from 21600 on.
constexpr float WORTH_A_POPUP = 0.5f;  // of the longest time

}  // namespace

TimeRewardController::TimeRewardController() {
    GameRegister::Get<MainConnection>()->AddListener<TimeRewardStateResponse>(
        {this, &TimeRewardController::OnTimeRewardResponse});
}

// The present values serve as defaults, so a device without stored ones keeps them. This has to
// run before the first state arrives: taking a state saves both values, and a stored maximum would
// be overwritten by the default.
void TimeRewardController::Init() {
    maxTimeRewardValue = Preferences::whole(MAX_TIME, maxTimeRewardValue);
    currentTimeRewardValue = Preferences::whole(CURRENT_TIME, currentTimeRewardValue);
}

// The popup shown here is hidden by OnTimeRewardResponse, not by the callback.
void TimeRewardController::GetTimeReward(Runtime::Action<> onState) {
    GameRegister::Get<LoadingPopup>()->Show();
    // The listener has taken the state by then. Any other answer ends the request in silence.
    Send(makeShared<TimeRewardStateRequest>(),
         [onState](const Shared<BasicCommand>& answer) {
             const auto state = answer.as<TimeRewardStateResponse>();
             if (state && state->IsOk()) onState();
         },
         {}, {});
}

// Unlike GetTimeReward, this shows no popup and reports failure too: the callback gets false for a
// refusal as well as for an error.
void TimeRewardController::RenewTimeReward(Runtime::Action<bool> onEnd) {
    const auto request = makeShared<TimeRewardStateRequest>();
    request->sentFromBackground = true;
    Ask<TimeRewardStateResponse>(
        request, [onEnd](const auto& state) { onEnd(state->IsOk()); }, [onEnd](ErrorEnum) { onEnd(false); });
}

void TimeRewardController::OnTimeRewardResponse(const Shared<BasicCommand>& command) {
    // Stands before the checks, so a refused answer also takes the popup away.
    GameRegister::Get<LoadingPopup>()->Hide();
    const auto state = command.as<TimeRewardStateResponse>();
    if (!state || !state->IsOk()) return;
    ChangeCurrentTimeRewardValue(state->rewardedTime);
    timeRewardState = state;
    // Comes after the checks, so a refused answer doesn't use up the one decision at the start.
    const bool first = !std::exchange(firstResponseReceived, true);
    if (first) {
        const float gathered = static_cast<float>(state->rewardedTime) / static_cast<float>(maxTimeRewardValue);
        isReadyToShowPopupOnStartup =
            gathered >= WORTH_A_POPUP && GameRegister::Get<Services::SavePointService>()->IsEmpty();
    }
    // Raised when time and state are both stored. Later states pass false, even though the
    // readiness flag itself keeps its value.
    OnStateChanged.raise(first && isReadyToShowPopupOnStartup);
}

// Success is told through the callback alone; a refusal or an error just hides the popup.
void TimeRewardController::TakeReward(WithdrawKindEnum bonusType, Runtime::Action<> onSuccess) {
    auto* loading = GameRegister::Get<LoadingPopup>();
    loading->Show();
    const auto request = makeShared<TakeTimeRewardRequest>();
    request->bonus = bonusType;
    Ask<TakeTimeRewardResponse>(
        request,
        [=, this](const auto& response) {
            loading->Hide();
            if (!response->IsOk()) return;
            // Emptying the awards makes HasRewards false at once, and the time goes back to 0. No
            // OnStateChanged is raised here, so a display has to be renewed from the callback.
            if (timeRewardState) timeRewardState->awards.clear();
            ChangeCurrentTimeRewardValue(0);
            Rewards::ReceiveAwards(response->awards);
            onSuccess();
        },
        [loading](ErrorEnum) { loading->Hide(); });
}

float TimeRewardController::TimeRewardFactor() const {
    if (currentTimeRewardValue <= 0 || maxTimeRewardValue <= 0) return 0;
    // 10800 of 43200 seconds give 0.25. More than the longest time is held at 1, and the check
    // above keeps a maximum of 0 out of the division.
    return Runtime::clamp01(static_cast<float>(currentTimeRewardValue) / static_cast<float>(maxTimeRewardValue));
}

bool TimeRewardController::HasRewards() const { return timeRewardState && !timeRewardState->awards.empty(); }

void TimeRewardController::ChangeMaxTimeRewardValue(int32_t value) {
    maxTimeRewardValue = value;
    SaveValuesOnDisk();
}

void TimeRewardController::ChangeCurrentTimeRewardValue(int32_t value) {
    currentTimeRewardValue = value;
    SaveValuesOnDisk();
}

// Writes both values whichever has changed, so the other must already hold what is to be kept.
void TimeRewardController::SaveValuesOnDisk() const {
    Preferences::set(MAX_TIME, maxTimeRewardValue);
    Preferences::set(CURRENT_TIME, currentTimeRewardValue);
}

bool TimeRewardController::GetReadyToShowPopupOnStartup() const {
    Runtime::Console::info("{0}.GetReadyToShowPopupOnStartup: {1}", Runtime::typeNameOf(*this),
                           isReadyToShowPopupOnStartup);
    return isReadyToShowPopupOnStartup;
}

// Raises OnPopupDue on each call without asking GetReadyToShowPopupOnStartup, so that question is
// the caller's to put first. The two log lines show the flag before and after it is set.
void TimeRewardController::ShowOnStartIfNecessary() {
    const auto tell = [this](const char* arrows) {
        Runtime::Console::info("{0}.ShowOnStartIfNecessary: {1} {2}", Runtime::typeNameOf(*this), arrows,
                               isPopupWasShown);
    };
    tell("<<");
    isPopupWasShown = true;
    tell(">>");
    OnPopupDue.raise();
}

}  // namespace Korvath::Network::Controllers
