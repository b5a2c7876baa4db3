#include <gtest/gtest.h>

#include "Fuzz.h"

// A short version of the fuzzer, which runs on its own (docs/records.md): every command, whole and cut off.
TEST(ProtocolFuzz, SeedsAndTheirHalvesAreReadOrRefused) {
    for (const auto& seed : seeds()) {
        readAsOutsider(seed);
        readAsOutsider(Runtime::BytesView(seed).first(seed.size() / 2));
    }
}
