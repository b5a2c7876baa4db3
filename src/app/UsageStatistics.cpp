/*
 * Measures play time, the day since registration and the number of sessions, and reports them as
 * statistic events. Preferences carry the sent milestones, the day and the session count from one
 * launch to the next. Play time advances through a routine that ticks each second, while the day
 * arrives in a server notification. The session report reads the day that the return-day
 * controller stored last, so it depends on that value.
 */
#include "app/UsageStatistics.h"

#include <limits>
#include <utility>

#include "app/PostInitializeService.h"
#include "common/RoutineManager.h"
#include "common/Wait.h"
#include "network/MainConnection.h"
#include "platform/StatisticEventsUtils.h"
#include "protocol/Session.h"
#include "runtime/base/Console.h"
#include "runtime/base/Text.h"
#include "runtime/system/Preferences.h"
#include "services/GameRegister.h"

namespace Korvath::Network::Controllers {

using Generated::Korvath::Messages::Server::ReturnDayNotification;
using Runtime::format;
namespace Console = Runtime::Console;
namespace Events = Utils::StatisticEventsUtils;
namespace Preferences = Runtime::Preferences;

namespace {

constexpr const char* SPENT_TIME_PREFS = "SpentTimePrefs";
constexpr const char* DayFromRegPrefs = "DayFromRegPrefs";
constexpr const char* SessionCountPrefs = "SessionCountPrefs";
constexpr float ONE_SECOND_INTERVAL = 1;
constexpr int32_t FIRST_WEEK = 6;  // its last day

// Saves at once, so the value isn't lost if the game is closed right after.
void store(const std::string& key, int32_t value) {
    Preferences::set(key, value);
    Preferences::save();
}

// Counts before the first wait and never ends by itself. It holds a plain pointer, so the
// controller must live as long as the routine runs.
Runtime::Routine Count(IngameTimeStatisticController* time) {
    while (true) {
        time->CountSecond();
        co_await Runtime::seconds(ONE_SECOND_INTERVAL);
    }
}

}  // namespace

// May be called again to correct the time. The exchange lets only the first call start the
// routine; a second routine would count each second twice.
void IngameTimeStatisticController::Init(int32_t playedBefore) {
    ingameTime = playedBefore;
    if (!std::exchange(counting, true)) Utils::RoutineManager::Start(Count(this));
}

void IngameTimeStatisticController::CountSecond() {
    // Stops at the largest value, because overflow of a signed integer is undefined.
    if (ingameTime < std::numeric_limits<int32_t>::max()) ++ingameTime;
    TrySendEvent();
}

// Who passed a milestone while he played elsewhere has missed it.
void IngameTimeStatisticController::TrySendEvent() const {
    constexpr std::pair<int32_t, int32_t> MILESTONES[] = {
        {30, TIME_30_MIN_IN_SECONDS}, {60, TIME_60_MIN_IN_SECONDS}, {120, TIME_120_MIN_IN_SECONDS}};
    for (const auto& [minutes, reached] : MILESTONES) {
        // A milestone is open for 300 seconds, both ends included. For 30 minutes, 1800 to 2100
        // qualifies: 1810 gives 10 and is sent, 2101 gives 301 and is skipped.
        const int32_t since = ingameTime - reached;
        if (since < 0 || since > TIME_5_MIN_IN_SECONDS) continue;
        const std::string key = format("{0}_{1}", SPENT_TIME_PREFS, minutes);
        // Leaving altogether loses nothing, since the windows don't overlap and no other milestone
        // can be open now.
        if (Preferences::has(key)) return;
        Events::SendSpentTimeEvent(minutes);
        store(key, 1);
    }
}

void ReturnDayStatisticController::Init() {
    GameRegister::Get<MainConnection>()->AddListener<ReturnDayNotification>(
        {this, &ReturnDayStatisticController::HandleNotification});
}

int32_t ReturnDayStatisticController::GetDayFromReg() const { return Preferences::whole(DayFromRegPrefs); }

void ReturnDayStatisticController::HandleNotification(const Shared<BasicCommand>& command) {
    const auto notification = command.as<ReturnDayNotification>();
    if (!notification) return;
    Console::info("=000= HandleNotification, ReturnDayNotification: " + notification->ToString());
    // Holds both the event and the stored day back until the first sync has succeeded; until then
    // GetDayFromReg still gives the earlier value. The day is copied into the callback because it
    // runs later.
    Utils::Wait::While([] { return !GameRegister::Get<Services::PostInitializeService>()->InitialSyncSucceeded; },
                       [day = notification->dayFromReg] {
                           Events::SendDayRetentionEvent(day);
                           store(DayFromRegPrefs, day);
                       });
}

// Adds one with every call, so call it once per session, and before SendSessionStatistic if the
// current session is to be included.
void SessionStatisticController::InitSessionCount() { store(SessionCountPrefs, GetSessionCount() + 1); }

int32_t SessionStatisticController::GetSessionCount() const { return Preferences::whole(SessionCountPrefs); }

void SessionStatisticController::SendSessionStatistic() const {
    const int32_t day = GameRegister::Get<ReturnDayStatisticController>()->GetDayFromReg();
    Console::info("=000= SessionStatisticController, try SendSessionCountMoreEvent, dayFromReg: {0}", day);
    // Day 6 still reports, day 7 no longer does.
    if (day <= FIRST_WEEK) Events::SendSessionCountMoreEvent(GetSessionCount());
}

}  // namespace Korvath::Network::Controllers
