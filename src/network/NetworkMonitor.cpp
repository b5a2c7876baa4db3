/*
 * Keeps an estimate, from 0 to 1, of how well the server answers and tells listeners when it
 * moves. OnResult stores an outcome under the lock, be it from the monitor's own probe or from
 * another caller. Tick starts a probe once the interval is over, then lets ProcessPing blend a new
 * outcome into the estimate. One outcome waits at a time, so a later one before the next tick
 * replaces it. With server pings off, the device's network state stands in for the probe.
 */
#include "network/NetworkMonitor.h"

#include <algorithm>
#include <cmath>

#include "common/Compatibility.h"
#include "common/MobileLogger.h"
#include "protocol/Enums.h"
#include "runtime/base/Numbers.h"
#include "runtime/base/Time.h"
#include "runtime/system/Device.h"
#include "runtime/system/Http.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"
#include "services/MainServer.h"

namespace Korvath::Network {

namespace Http = Runtime::Http;
using Quorvane::Logging::MobileLogger;
using Settings::GameSettings;

namespace {

constexpr double successPingWeight = 0.5;
constexpr double failedPingWeight = 0.7;
constexpr double NOTICEABLE = 0.0000001;

// An error page keeps only what stands before it.
std::string withoutPage(const std::string& message) {
    // The search runs on a lower-cased copy, so "Bad Gateway <HTML>..." is cut to "Bad Gateway" as
    // well.
    const size_t page = Runtime::toLower(message).find("<html>");
    return page == message.npos ? message : std::string(Runtime::trimEnd(message.substr(0, page)));
}

// Why a ping failed; empty when it didn't.
std::string problemOf(const Http::Exchange& exchange) {
    const Http::Response* response = exchange.response();
    if (response) {
        return response->success() ? "" : Runtime::format("Invalid Status Code '{0}'", response->status);
    }
    const std::string reason = exchange.error();
    // Never empty, even without a reason, because Ping takes an empty text for success.
    return Quorvane::Common::Compatibility::name(Generated::Korvath::Messages::ErrorEnum::NET_RUNTIME_ERROR) + " (" +
           (reason.empty() ? "no response" : reason) + ")";
}

}  // namespace

std::string ServerPingResult::ToString() const {
    return Runtime::format("ServerPingResult{time={0}, success={1}, errorMessage={2}, elapsed={3} ms, monitored={4}}",
                           time.text("MM/dd/yyyy HH:mm:ss"), success, errorMessage, elapsed, monitored);
}

bool NetworkMonitor::IsInternet() { return Runtime::Device::networkReachable(); }
bool NetworkMonitor::PingEnabled() { return GameSettings::ServerPingEnabled; }
int NetworkMonitor::MonitorInterval() { return std::max(GameSettings::NetworkMonitorInterval, 1); }
int NetworkMonitor::PingTimeout() {
    return GameSettings::timeOut(GameSettings::ServerPingTimeout, GameSettings::USUAL_PING_TIMEOUT);
}

// Counting from here puts the first check one interval after construction, not on the first tick.
NetworkMonitor::NetworkMonitor() : serverCheckTime(Runtime::Time::realMillis()) {}

void NetworkMonitor::Init() {
    connectQuality = IsInternet() ? 1 : 0;
    ServerReachableEvent.raise(*this, {IsServerReachable(), connectQuality, ConnectionStateChange::Undefined});
}

void NetworkMonitor::Tick(float) {
    CheckServer();
    ProcessPing();
}

void NetworkMonitor::OnResult(bool success, double elapsed, std::string errorMessage, bool monitored) {
    // Each call makes a new object, even for an equal outcome: ProcessPing tells new from old by
    // the pointer.
    auto result = std::make_shared<const ServerPingResult>(
        ServerPingResult{Runtime::Time::localNow(), success, withoutPage(errorMessage), elapsed, monitored});
    const std::scoped_lock hold(lock);
    lastReceivedPing = std::move(result);
}

bool NetworkMonitor::IsServerReachable() const {
    if (!IsInternet()) return false;
    const std::scoped_lock hold(lock);
    return !PingEnabled() || !lastProcessedPing || lastProcessedPing->success;
}

std::string NetworkMonitor::GetServerUrl() {
    const std::string& statistics = GameSettings::SERVER_MAIN().StatsUrl;
    return statistics + (statistics.ends_with('/') ? "ping/" : "/ping/");
}

void NetworkMonitor::CheckServer() {
    const int64_t now = Runtime::Time::realMillis();
    // While a probe is under way no other begins, however long its answer takes.
    if (asyncStarted || now - serverCheckTime < int64_t{1000} * MonitorInterval()) return;
    serverCheckTime = now;
    if (PingEnabled()) return Ping();
    const bool reachable = IsInternet();
    OnResult(reachable, 0, reachable ? "" : "Internet Not Reachable", true);
}

void NetworkMonitor::Ping() {
    asyncStarted = true;
    Http::send({.address = GetServerUrl(), .totalMillis = Runtime::saturated(int64_t{1000} * PingTimeout())},
               [began = Runtime::Time::realMillis()](const Http::Exchange& exchange) {
                   // Looked up anew, since the monitor may be gone by the time the answer comes;
                   // the callback captures nothing but the start time.
                   auto* monitor = GameRegister::Find<NetworkMonitor>();
                   if (!monitor) return;
                   monitor->asyncStarted = false;
                   std::string problem = problemOf(exchange);
                   const bool success = problem.empty();
                   const auto elapsed = static_cast<double>(Runtime::Time::realMillis() - began);
                   monitor->OnResult(success, elapsed, std::move(problem), true);
               });
}

void NetworkMonitor::ProcessPing() {
    std::shared_ptr<const ServerPingResult> result, before;
    {
        const std::scoped_lock hold(lock);
        if (!lastReceivedPing || lastReceivedPing == lastProcessedPing) return;
        result = lastReceivedPing;
        before = std::exchange(lastProcessedPing, result);
    }
    // Outside traffic puts off the next probe by a whole interval. The monitor's own checks have
    // set the time when they began.
    if (!result->monitored) serverCheckTime = Runtime::Time::realMillis();

    const double previous = connectQuality;
    // The first outcome counts in full; later ones are blended in, failures more heavily. After a
    // first success (1), a failure gives 1 * 0.3 = 0.3, and another success 0.3 * 0.5 + 0.5 =
    // 0.65.
    const double weight = !before ? 1 : result->success ? successPingWeight : failedPingWeight;
    connectQuality = previous * (1 - weight) + (result->success ? weight : 0);
    // Blending alone would only creep towards the ends. From 1, failures give 0.3, 0.09, 0.027 and
    // 0.0081, which becomes 0; further failures then change nothing and raise no event.
    if (connectQuality > 0.99) connectQuality = 1;
    if (connectQuality < 0.01) connectQuality = 0;

    ConnectionStateChange change = ConnectionStateChange::Quality;
    if (!before)
        change = ConnectionStateChange::Initial;
    else if (before->success != result->success)
        change = ConnectionStateChange::Connect;
    else if (std::abs(connectQuality - previous) <= NOTICEABLE)
        return;
    const std::string line =
        Runtime::format("NetworkMonitor: {0}, connectQuality={1:0.0000}, stateChange={2}", result->ToString(),
                        connectQuality, Quorvane::Common::Compatibility::name(change));
    result->success ? MobileLogger::log(line, true) : MobileLogger::logError(line, true);
    // Raised after the lock is released, so a listener may call IsServerReachable, which takes the
    // same lock.
    ServerReachableEvent.raise(*this, {result->success, connectQuality, change});
}

}  // namespace Korvath::Network
