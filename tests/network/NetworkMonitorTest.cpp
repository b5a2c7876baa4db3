/*
 * Feeds a NetworkMonitor hand-made results and checks the quality it derives, the change events it
 * raises and when it probes by itself. Each test ticks the monitor directly, without a real
 * connection, and the listener added in the fixture collects the kind of each change in the order
 * raised.
 */
#include "network/NetworkMonitor.h"

#include "../common/PlayTest.h"
#include "runtime/system/Device.h"
#include "services/GameSettings.h"

using namespace Korvath::Network;
using Korvath::Settings::GameSettings;

namespace {

class Monitor : public PlayTest {
protected:
    Monitor() {
        Runtime::Device::setServerAddress("http://127.0.0.1/");
        monitor.Init();
        monitor.ServerReachableEvent.add(
            [this](auto&, const ServerMonitorEvent& event) { changes.push_back(event.connectionStateChange); });
    }
    ~Monitor() override {
        // The device's address and the settings are static, so a change left here would carry over
        // into the next test.
        Runtime::Device::setServerAddress("");
        GameSettings::reset();
    }
    void tick(float seconds = 0.1f) {
        probe->step(seconds);
        monitor.Tick(seconds);
    }

    NetworkMonitor monitor;
    std::vector<ConnectionStateChange> changes;
};

// A success halves the distance to 1, a failure leaves three tenths: 0.09 becomes 0.09 + 0.91 / 2
// = 0.545, and 0.88625 becomes 0.265875. The last step would give about 0.007, which counts as 0.
TEST_F(Monitor, FoldsResultsIntoOneQuality) {
    const std::pair<bool, double> results[] = {
        {true, 1},       {true, 1},         {false, 0.3},       {false, 0.09},       {true, 0.545}, {true, 0.7725},
        {true, 0.88625}, {false, 0.265875}, {false, 0.0797625}, {false, 0.02392875}, {false, 0},    {false, 0}};
    for (const auto& [success, quality] : results) {
        monitor.OnResult(success, 1, "", false);
        tick();
        EXPECT_NEAR(monitor.GetConnectQuality(), quality, 1e-9);
    }
    using enum ConnectionStateChange;
    // Ten changes for twelve results: the second and the last leave the quality as it was and
    // raise nothing. Crossing between success and failure gives Connect, a move in the same
    // direction gives Quality.
    EXPECT_EQ(changes,
              (std::vector{Initial, Connect, Quality, Connect, Quality, Quality, Connect, Quality, Quality, Quality}));
    EXPECT_TRUE(monitor.IsServerReachable()) << "without pings the device's own word counts";
    GameSettings::ServerPingEnabled = true;
    EXPECT_FALSE(monitor.IsServerReachable());
}

TEST_F(Monitor, ProbesOnlyWhenNothingElseIsHeard) {
    // A result comes every 10.1 seconds, which is soon enough to keep the monitor from probing;
    // the 16 seconds of silence further down are not.
    for (int i = 0; i < 3; ++i) {
        tick(10);
        monitor.OnResult(true, 1, "OK", false);
        tick();
    }
    EXPECT_EQ(lines("monitored=True"), 0);
    tick(16);
    EXPECT_EQ(changes.size(), 1u) << "a probe that tells nothing new raises nothing";
    GameSettings::NetworkMonitorInterval = 100;
    // The log keeps the message up to the line break and the page behind it, with the blank at its
    // end gone.
    monitor.OnResult(false, 1, "Bad day \n <HTML>long page</HTML>", true);
    tick();
    EXPECT_EQ(lines("errorMessage=Bad day, "), 1);
}

}  // namespace
