#pragma once

#include <map>
#include <vector>

#include "features/ab/ABTest.h"
#include "protocol/HandshakeNames.h"
#include "runtime/base/Random.h"

namespace Korvath::Services::AB {

// Draws players who belong to no group yet into one, and lets the tests change the game for their groups. Afterwards
// the server's profile decides.
class ABTestService : public Runtime::Component {
public:
    using Group = ABTest::Group;

    void Init();
    // A profile has come from the server.
    void OnSync();
    void OnHandshake(const Generated::Korvath::Messages::Server::HandshakeNotification&) {}

    ABTest* GetABTest(const std::string& name) const;
    // Whether one of the usable tests has this group; the idle group is everybody's.
    bool Exists(const Group& group) const;

private:
    void InitTests();
    void EnrollToTest();
    const ABTest* GetRandomTest();
    void Broadcast(ABEvent event, const Group& left);

    std::vector<std::unique_ptr<ABTest>> abTests;
    std::map<std::string, ABTest*> abTestDict;
    Runtime::Random::Generator random;
    Group enrollGroup;  // that was last seen in the profile
};

}  // namespace Korvath::Services::AB
