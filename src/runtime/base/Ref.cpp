#include "runtime/base/Ref.h"

#include "runtime/base/Error.h"
#include "runtime/base/TypeName.h"

namespace Runtime {

namespace {

std::vector<uint32_t>& freeSlots() {
    static auto& slots = *new std::vector<uint32_t>;
    return slots;
}

}  // namespace

Tracked::Tracked() {
    if (freeSlots().empty()) {
        slot = static_cast<uint32_t>(generations.size());
        generations.push_back(0);
    } else {
        slot = freeSlots().back();
        freeSlots().pop_back();
    }
    generation = generations[slot];
}

Tracked::~Tracked() { becomeMissing(); }

void Tracked::becomeMissing() {
    if (missing()) return;
    ++generations[slot];
    freeSlots().push_back(slot);
}

void raiseMissing(const std::type_info& type) {
    throw NullReferenceError("There is no " + typeName(type) + " here: it was never set, or it is destroyed.");
}

}  // namespace Runtime
