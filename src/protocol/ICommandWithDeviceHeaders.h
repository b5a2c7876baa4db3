#pragma once

namespace Korvath::Network {

// Marks a command that is sent with the device's headers even when the player has a token.
struct ICommandWithDeviceHeaders {
    virtual ~ICommandWithDeviceHeaders() = default;
};

}  // namespace Korvath::Network
