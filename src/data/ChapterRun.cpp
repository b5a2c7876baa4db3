/*
 * Starts a chapter run with the energy and level the profile has at that moment.
 */
#include "data/UserProfile.h"
#include "protocol/ChapterRuns.h"

namespace Generated::Korvath::Messages::Structures {

ChapterRun::ChapterRun(const ::Korvath::Model::UserProfile& profile)
    : energy(profile.GetEnergy()), level(profile.GetLevel()) {}

}  // namespace Generated::Korvath::Messages::Structures
