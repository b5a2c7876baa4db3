#pragma once

#include <cstdint>

namespace Generated::Korvath::Messages::Structures {
struct UserProfileStructure;
}

namespace Korvath {

// Whose doing the player's energy is. What the server gives and takes it knows already; runs cost energy and time
// brings it back here, and each check-in tells of that.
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
