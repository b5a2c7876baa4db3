#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>

// Tests name their files from the build folder, wherever they are started, and leave the user's own files alone.
int main(int count, char** arguments) {
    testing::InitGoogleTest(&count, arguments);
    std::filesystem::current_path(std::filesystem::canonical("/proc/self/exe").parent_path());
    setenv("XDG_DATA_HOME", "test-data", 1);
    setenv("XDG_CONFIG_HOME", "test-config", 1);
    return RUN_ALL_TESTS();
}
