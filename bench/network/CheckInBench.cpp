/*
 * Measures a check-in between the game and a server in the same process. The server is started
 * first and its address put into the environment, then the probe plays until the initial sync is
 * through. Each iteration sends one check-in and plays short frames until the answer is there.
 */
#include <benchmark/benchmark.h>
#include <unistd.h>

#include "../../tests/common/Consent.h"
#include "../../tests/network/LocalServer.h"
#include "../runtime/ThreadTime.h"
#include "app/PostInitializeService.h"
#include "features/controllers/CheckInController.h"
#include "protocol/Session.h"
#include "runtime/system/Probe.h"
#include "services/GameRegister.h"

namespace {

double threadMicros() { return threadTime() * 1e6; }

// A check-in and its answer over loopback. "client" is what the game's own thread works for it, in microseconds, beyond
// the frames that it plays anyway.
void CheckIn(benchmark::State& state) {
    // The process id keeps two runs at the same time out of each other's directory.
    const auto data = std::filesystem::temp_directory_path() / ("korvath-bench-" + std::to_string(getpid()));
    LocalServer server(data);
    setenv("KORVATH_SERVER", server.address().c_str(), 1);
    Runtime::Options options;
    options.data = data;
    options.assets = KORVATH_ASSETS;
    Runtime::Probe probe(options);
    answerConsent();
    probe.runUntil([] {
        // Find may give null in the first frames, before the service is registered, hence the
        // check.
        const auto* service = Korvath::GameRegister::Find<Korvath::Services::PostInitializeService>();
        return service && service->InitialSyncSucceeded;
    });
    auto& controller = *Korvath::GameRegister::Get<Korvath::Network::Controllers::CheckInController>();
    double worked = 0, waited = 0;
    int frames = 0;
    for (auto _ : state) {
        bool answered = false;
        const double before = threadMicros();
        // The callback holds a reference to answered, which is valid because the loop below
        // doesn't leave the iteration before the callback has run.
        controller.BackgroundSyncProgress([&](const auto&) { answered = true; });
        worked += threadMicros() - before;
        while (!answered) {
            const double frame = threadMicros();
            probe.step(0.0001f);
            (answered ? worked : waited) += threadMicros() - frame;
            frames += !answered;
        }
    }
    const auto rounds = static_cast<double>(state.iterations());
    // The frame that brings the answer is counted in worked as a whole, so the mean of the frames
    // without an answer is taken off once per round. With 10 rounds, 3000 worked and 5000 waited
    // over 100 frames, this gives 300 - 50 = 250. The max avoids a division by zero when each
    // answer came within the first frame.
    state.counters["client"] = worked / rounds - waited / std::max(frames, 1);
    unsetenv("KORVATH_SERVER");
    std::filesystem::remove_all(data);
}
BENCHMARK(CheckIn)->Unit(benchmark::kMicrosecond)->UseRealTime();

}  // namespace
