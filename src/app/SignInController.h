#pragma once

#include "network/AbstractPlatformDependent.h"
#include "protocol/ProfileNames.h"
#include "protocol/SessionNames.h"
#include "protocol/Values.h"

namespace Korvath::Depend {

// Binds the player's profile to the account with which he signed in, or goes on with the one that the account has.
// What is refused or lost on the way changes nothing, and the next start tries again.
class SignInController {
public:
    void OnCredentialsChanged(const PlatformCredentials& found);

private:
    using GetProfileResponse = Generated::Korvath::Messages::Server::GetProfileResponse;
    using LinkResponse = Generated::Korvath::Messages::Server::LinkProfileResponse;

    void OnProfile(const GetProfileResponse& response);
    void Link(int32_t profileId);
    void LinkProfileResponse(const LinkResponse& response);
    void HandleLinkedProfileChange();
    static void RestoreChapter();  // a linked player's own, not the one that was chosen here

    PlatformCredentials signInCredentials;
    Shared<Generated::Korvath::Messages::Structures::UserProfileStructure> newProfile;  // of the account, if it has one
};

}  // namespace Korvath::Depend
