#pragma once

namespace Korvath {

// Starts the player's chapter wherever the menu will come up one day.
class RunStarter {
public:
    static void Init();
    static void Start();
};

}  // namespace Korvath
