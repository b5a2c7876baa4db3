#pragma once

#include <cstdint>

#include "protocol/ProfileNames.h"

namespace Korvath {

// Whose doing the player's energy is. What the server gives and takes it knows already; runs cost energy and time
// brings it back here, and each check-in tells of that. An example, from 8 energy on:
//
//   a video brings 5       the shop calls OnServerChange(5)     13, and the server knows it
//   a run begins           the map calls SpendOnRun(5)          8, and the check-in tells the server: 5 less
//   1 point comes back     before the answer: LaterChange()     9, and the next check-in tells the server: 1 more
class EnergyAccount {
public:
    void OnServerChange(int32_t change);  // beside the profile's own number

    // By runs and time since the game began.
    int32_t OwnChange() const;
    // The server's next profile knows of so much.
    void OnAnswer(int32_t told);
    int32_t LaterChange() const { return later; }
    // Before that profile is stored. With `syncEnergy` the player takes its energy. What it holds afterwards is what
    // the next check-in builds on.
    void OnSync(Generated::Korvath::Messages::Structures::UserProfileStructure& answered, bool syncEnergy);

    // What the next run costs. Whoever leaves the game before that has its first save point gets it back.
    void SpendOnRun(int32_t cost);
    void OnRunSaved();
    void OnRunFailed();  // to begin
    int32_t AtStake() const { return atStake; }

private:
    int32_t counted = 0;  // of the own change, in the last profile from the server
    int32_t later = 0;
    int32_t atStake = 0;
};

}  // namespace Korvath
