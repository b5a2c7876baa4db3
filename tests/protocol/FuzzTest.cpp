#include <gtest/gtest.h>

#include "Fuzz.h"

// A short version of the fuzzer, which runs on its own (docs/records.md): every command, whole and cut off. Each input
// ends where its memory ends, so that sanitizers see who reads on.
TEST(ProtocolFuzz, SeedsAreReadOrRefusedWhereverTheyAreCutOff) {
    for (const auto& seed : seeds())
        for (size_t length = seed.size(); length > 0; length -= length / 8 + 1)
            readAsOutsider(Runtime::Bytes(seed.begin(), seed.begin() + static_cast<std::ptrdiff_t>(length)));
}
