/*
 * Hands out waves from a shuffled copy of a pool and refills the copy when it runs out. The
 * constructor compares the pool with the demand but only logs; an empty pool becomes an error in
 * GetWave.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "common/ArrayUtils.h"
#include "runtime/base/Console.h"
#include "runtime/base/Error.h"

namespace Korvath::Model::Levels {

// All waves of a level in random order, again and again: each comes once before any comes twice.
template <class Wave>
class WavesQueue {
public:
    // Holds no waves until another queue is assigned to it; GetWave throws before that.
    WavesQueue() = default;
    WavesQueue(std::string levelName, std::vector<Wave> randomWavePool, int32_t randomWaves)
        : levelName(std::move(levelName)), randomWavePool(std::move(randomWavePool)) {
        Check(randomWaves);
    }

    Wave GetWave() {
        if (randomWavePool.empty()) throw Runtime::ArgumentError(levelName + ": no random waves in this level!");
        // With waves A, B and C, five calls give all three, then two from a fresh shuffle, so the
        // last of one round can also be the first of the next.
        if (waveQueue.empty()) {
            waveQueue = randomWavePool;
            Quorvane::Collections::ArrayUtils::shuffle(waveQueue);
        }
        const Wave next = waveQueue.back();
        waveQueue.pop_back();
        return next;
    }

private:
    void Check(int32_t randomWaves) const {
        // Signed like the demand, so a demand of zero or less logs nothing.
        const auto known = static_cast<int32_t>(randomWavePool.size());
        if (randomWaves > 0 && known == 0)
            Runtime::Console::error("{0}: random wave pool is empty, but there are {1} random waves!", levelName,
                                    randomWaves);
        else if (known < randomWaves)
            Runtime::Console::warning(
                "{0}: random wave pool has less waves than required ({1}/{2}), some waves will be repeated!", levelName,
                known, randomWaves);
    }

    std::string levelName;
    std::vector<Wave> randomWavePool;
    std::vector<Wave> waveQueue;  // the next one last
};

}  // namespace Korvath::Model::Levels
