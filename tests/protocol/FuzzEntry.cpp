#include <filesystem>
#include <string>

#include "Fuzz.h"
#include "runtime/base/Files.h"

// Where libFuzzer comes in. An empty corpus folder is filled with the seeds first.
extern "C" int LLVMFuzzerInitialize(int* argc, char*** argv) {
    for (int i = 1; i < *argc; ++i) {
        const std::filesystem::path folder = (*argv)[i];
        if (!std::filesystem::is_directory(folder) || !std::filesystem::is_empty(folder)) continue;
        int number = 0;
        for (const auto& seed : seeds()) Runtime::Files::replace(folder / std::to_string(number++), seed);
    }
    return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    readAsOutsider({data, size});
    return 0;
}
