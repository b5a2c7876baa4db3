#pragma once

#include <cstdint>

#include "data/DropLayout.h"

namespace Korvath::Model::Levels {

// Calls the waves of a stage, one step after the other.
class WaveSpawner {
public:
    using Drops = Resources::Loot::DropLayout::Drops;

    virtual ~WaveSpawner() = default;
    virtual int32_t CurWave() const = 0;  // started so far
    virtual int32_t WavesCount() const = 0;
    virtual bool IsWaveTimeLimited() const = 0;
    virtual float SecondsToNextWave() const = 0;
    virtual void Update() = 0;
    virtual bool AllWavesSpawned() const = 0;
    virtual bool DistributeDrop(const Drops& pendingDrop) = 0;
    virtual void PutOff(float) {}  // the next wave, by so many seconds
};

}  // namespace Korvath::Model::Levels
