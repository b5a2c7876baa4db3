#include "protocol/Awards.h"

namespace Generated::Korvath::Messages::Structures {

const List<Shared<GenericAwardStructure>> GenericAwardStructure::NO_ITEMS = Empty{};

}  // namespace Generated::Korvath::Messages::Structures
