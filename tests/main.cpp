#include <gtest/gtest.h>

#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <iostream>
#include <string>

#include "common/Career.h"
#include "common/LevelTrials.h"
#include "common/UnattendedPlayer.h"
#include "common/WinRates.h"
#include "runtime/base/Console.h"
#include "runtime/base/Error.h"
#include "runtime/base/Text.h"
#include "runtime/base/Threads.h"
#include "runtime/base/Time.h"
#include "runtime/scene/World.h"

// No test answers for an earlier one, and a failed ASSERT ends its test, also when a helper makes it.
struct EachAlone : testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override {
        Runtime::dropPosted();
        Runtime::Time::restart();
        Runtime::Console::clearEntries();
        Runtime::Console::keepEntries(true);
    }
    void OnTestPartResult(const testing::TestPartResult& result) override {
        if (!result.fatally_failed() || !result.file_name()) return;  // without a file it tells of an exception
        const std::string stack = Runtime::callStack();
        const auto calls = Runtime::split(stack, '\n');  // this one, the failed line, who called it …, main
        for (size_t i = 2; i + 1 < calls.size(); ++i) std::cout << "called by " << calls[i] << std::endl;
        throw testing::AssertionException(result);
    }
    void OnTestEnd(const testing::TestInfo&) override { Runtime::World::clear(); }
};

// Tests name their files from the build folder, wherever they are started, and leave the user's own files alone.
int main(int count, char** arguments) {
    testing::InitGoogleTest(&count, arguments);
    std::filesystem::current_path(std::filesystem::canonical("/proc/self/exe").parent_path());
    const std::filesystem::path data =  // many of these programs run at once
        std::filesystem::temp_directory_path() / ("korvath-tests-" + std::to_string(getpid()));
    setenv("XDG_DATA_HOME", data.c_str(), 1);
    setenv("XDG_CONFIG_HOME", "test-config", 1);
    setenv("KORVATH_PRODUCTION_HOST", "127.0.0.1:9", 1);  // nobody answers there, but it can be asked without a network
    setenv("no_proxy", "*", 1);
    if (count == 3 && std::string_view(arguments[1]) == "--play") return playUntilKilled(arguments[2]);
    const auto number = [&](int i, int otherwise = 0) { return i < count ? std::stoi(arguments[i]) : otherwise; };
    if (count >= 5 && std::string_view(arguments[1]) == "--wins")
        return measureWins(number(2), number(3), number(4), number(5, 1));
    if (count >= 4 && std::string_view(arguments[1]) == "--levels")
        return playLevels(number(2), number(3), number(4, 1));
    if (count == 4 && std::string_view(arguments[1]) == "--career") return playCareer(number(2), number(3));
    testing::UnitTest::GetInstance()->listeners().Append(new EachAlone);
    const int result = RUN_ALL_TESTS();
    std::filesystem::remove_all(data);
    return result;
}
