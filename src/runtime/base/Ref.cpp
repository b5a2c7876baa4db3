/*
 * Gives each tracked object a slot and that slot's current generation. When the object goes
 * missing the generation rises, so copies held by a Ref no longer match, even after a later object
 * takes over the slot.
 */
#include "runtime/base/Ref.h"

#include <vector>

#include "runtime/base/Error.h"
#include "runtime/base/TypeName.h"

namespace Runtime {

namespace {

// Never freed: some objects outlive main.
std::vector<uint32_t>& allGenerations() {
    static auto& all = *new std::vector<uint32_t>{0};
    return all;
}
std::vector<uint32_t>& freeSlots() {
    static auto& slots = *new std::vector<uint32_t>;
    return slots;
}

constexpr uint32_t NOBODY = 0;

}  // namespace

const uint32_t* Tracked::generations = &NOBODY;

Tracked::Tracked() {
    if (freeSlots().empty()) {
        slot = static_cast<uint32_t>(allGenerations().size());
        allGenerations().push_back(0);
        // Growing may have moved the array, so the shared pointer is set anew.
        generations = allGenerations().data();
    } else {
        slot = freeSlots().back();
        freeSlots().pop_back();
    }
    generation = generations[slot];
}

Tracked::~Tracked() { becomeMissing(); }

void Tracked::becomeMissing() {
    // The destructor may come after an earlier call; the slot must not be freed twice.
    if (missing()) return;
    ++allGenerations()[slot];
    freeSlots().push_back(slot);
}

void raiseMissing(const std::type_info& type) {
    throw NullReferenceError("There is no " + typeName(type) + " here: it was never set, or it is destroyed.");
}

}  // namespace Runtime
