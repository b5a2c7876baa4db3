#include <gtest/gtest.h>

#include <filesystem>

// Tests name their files from the build folder, wherever they are started.
int main(int count, char** arguments) {
    testing::InitGoogleTest(&count, arguments);
    std::filesystem::current_path(std::filesystem::canonical("/proc/self/exe").parent_path());
    return RUN_ALL_TESTS();
}
