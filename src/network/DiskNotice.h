#pragma once

#include <limits>

#include "services/ITickable.h"

namespace Korvath::Network {

// Tells the player that his files can't be kept: whatever else failed with that, failed because of it.
class DiskNotice : public Korvath::Common::ITickable {
public:
    bool ShowIfFull();  // whether it is so
    void Suspect();     // a file couldn't be written: the player hears why soon, and again each minute
    void Tick(float delta) override;

private:
    static constexpr float NEVER = std::numeric_limits<float>::infinity();

    float due = NEVER;
    float nextReminder = 0;
};

}  // namespace Korvath::Network
