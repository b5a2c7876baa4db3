/*
 * Keeps the energy right although devices change it too and report it later, perhaps twice or from
 * an outdated profile. A running total holds what the devices changed, and a note says how much of
 * it was in each profile sent. A check-in brings the total to what its profile held plus what the
 * device reports, so telling the same thing again changes nothing. Restoring and spending work on
 * the same balance and the same update time.
 */
#include "gameserver/Energy.h"

#include <algorithm>

#include "features/economy/EnergyController.h"
#include "gameserver/Clock.h"
#include "runtime/base/Text.h"
#include "services/GameSettings.h"

namespace GameServer {

using Korvath::Settings::GameSettings;
using Runtime::Value;

namespace {

// What devices have changed so far, in all, and what of it each sent profile held, by its check-in time.
constexpr const char* TOTAL = "energyChange";
constexpr const char* SENT = "energyChangeSent";
constexpr size_t REMEMBERED_PROFILES = 50;

// The balance and the total move together; a change to one alone would shift the result of the
// next check-in.
void change(Player& player, int32_t points) {
    Add(player.profile->energy, points);
    player.notes.set(TOTAL, NotedNumber(player, TOTAL) + points);
}

}  // namespace

void CountEnergy(Player& player, const Generated::Korvath::Messages::Client::CheckInRequest& request) {
    UserProfileStructure& profile = *player.profile;
    const int32_t total = NotedNumber(player, TOTAL);
    const int32_t base = request.profile ? request.profile->checkInTime : profile.checkInTime;
    // The request's own number has 16 bits.
    const int32_t changed =
        request.profile ? static_cast<int16_t>(int64_t{request.energy} - request.profile->energy) : int16_t{0};

    const Value* known = player.notes.get(SENT);
    const Value::Map sent = known ? known->toMap() : Value::Map();
    // A profile that isn't remembered counts as holding the whole total, so just the reported
    // change is added.
    const int32_t held = static_cast<int32_t>(sent.valueOr(std::to_string(base), total).toWhole());
    // With a total of 7, 5 held and -3 reported, this adds 5 - 3 - 7 = -5 and the total is 2. The
    // same request again adds 5 - 3 - 2 = 0.
    change(player, held + changed - total);
    profile.energyUpdateTime = std::min(std::max(profile.energyUpdateTime, request.energyUpdateTime), Now());
    // Goes up by at least 1, since it is the key in the note: two check-ins within a second need
    // different ones.
    profile.checkInTime = std::max(Now(), profile.checkInTime + 1);

    // Nobody builds on an older profile any more.
    Value::Map kept{{std::to_string(base), held}};
    for (const auto& [time, sum] : sent)
        if (Runtime::parseWhole<int32_t>(time).value_or(0) > base && kept.size() < REMEMBERED_PROFILES)
            kept.set(time, sum);
    kept.set(std::to_string(profile.checkInTime), held + changed);
    player.notes.set(SENT, kept);
}

// The next check-in will tell of these points too.
int32_t RestoreEnergy(Player& player) {
    constexpr int32_t PERIOD = Korvath::Network::Controllers::EnergyController::ENERGY_RESTORE_PERIOD;
    UserProfileStructure& profile = *player.profile;
    const int32_t missing = GameSettings::MAX_ENERGY - profile.energy;
    // Whole periods only.
    const int32_t points = (Now() - profile.energyUpdateTime) / PERIOD;
    if (missing > 0 && points > 0) {
        change(player, std::min(points, missing));
        // Moves on by the periods used, not to now, so a begun one isn't lost: after 2.5 periods,
        // half a one still counts.
        profile.energyUpdateTime += points * PERIOD;
    }
    return profile.energy;
}

void TakeEnergy(Player& player, int32_t cost) {
    UserProfileStructure& profile = *player.profile;
    // Asked before the cost goes off. While the energy is full the time stands still, and without
    // a new start the long wait would pay the cost back at once.
    if (profile.energy >= GameSettings::MAX_ENERGY) profile.energyUpdateTime = Now();
    Add(profile.energy, -cost);
}

}  // namespace GameServer
