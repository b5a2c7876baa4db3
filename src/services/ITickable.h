#pragma once

namespace Korvath::Common {

// A service that is called once a frame, with the frame's seconds of game time.
class ITickable {
public:
    virtual ~ITickable() = default;
    virtual void Tick(float delta) = 0;
};

}  // namespace Korvath::Common
