#pragma once

#include "protocol/Values.h"

namespace Generated::Korvath::Messages::Structures {
struct GenericAwardStructure;
}
namespace Korvath::Model {
class UserProfile;
}

namespace Korvath::GUI::Bank {

// The profile's side of everything that is given and paid.
class ProductReceivingService {
public:
    using Award = Generated::Korvath::Messages::Structures::GenericAwardStructure;

    ProductReceivingService();

    void AddAward(const Award& award);  // the caller stores the profile

private:
    Model::UserProfile* profile;
};

}  // namespace Korvath::GUI::Bank
