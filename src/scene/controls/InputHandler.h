#pragma once

namespace Client::Controls {

// Where the player's wishes arrive, whatever they come from.
class InputHandler {
public:
    virtual ~InputHandler() = default;
    virtual void OnMove(float x, float z) = 0;  // toward that point on the ground
    virtual void OnStop() = 0;
    virtual void SetActive(bool active) = 0;
};

}  // namespace Client::Controls
