#include <fcntl.h>
#include <signal.h>
#include <sys/wait.h>

#include <random>
#include <thread>

#include "../network/GameSession.h"
#include "features/run/SavePointService.h"

namespace {

// The program, played by another process.
class Player {
public:
    explicit Player(const std::filesystem::path& data) {
        int ends[2];
        if (pipe2(ends, O_CLOEXEC) != 0) throw Runtime::InvalidOperationError("No pipe to the player.");
        const std::string folder = data;
        process = fork();
        if (process == 0) {
            dup2(ends[1], STDOUT_FILENO);
            dup2(open("/dev/null", O_WRONLY), STDERR_FILENO);
            execl("/proc/self/exe", "korvath-tests", "--play", folder.c_str(), nullptr);
            _exit(127);
        }
        close(ends[1]);
        lines = fdopen(ends[0], "r");
    }
    ~Player() {
        if (process) kill();
        fclose(lines);
    }
    // Empty when it has ended.
    std::string readLine() {
        char line[100];
        return fgets(line, sizeof line, lines) ? std::string(line, strcspn(line, "\n")) : "";
    }
    void kill() {
        ::kill(process, SIGKILL);
        waitpid(std::exchange(process, 0), nullptr, 0);
    }

private:
    pid_t process;
    FILE* lines;
};

// KORVATH_KILLS=200 makes a long trial of it.
class KillTrials : public GameSession {
protected:
    // What the player told last. Wherever it is killed, the next one goes on from there.
    std::string playAndKill(std::chrono::milliseconds after) {
        probe.reset();
        Player player(data);
        std::string state = player.readLine();
        while (state == "none") state = player.readLine();
        EXPECT_NE(state, "") << "the player has ended by itself";
        std::this_thread::sleep_for(after);
        player.kill();
        for (std::string next = player.readLine(); !next.empty(); next = player.readLine()) state = next;
        return state;
    }
    // In the frame in which the player is killed a stage may be won, the run lost or the hero risen, and that is kept.
    static bool mayFollow(const std::string& state, const std::string& next) {
        const bool runs = state.starts_with("run ");
        if (!runs && !state.starts_with("rising ")) return false;
        const int stage = std::stoi(state.substr(state.find(' ')));
        return next == "run " + std::to_string(runs ? stage + 1 : stage) || next == "lost " + std::to_string(stage);
    }
    // In the same words.
    std::string found() {
        constexpr const char* YES = "Dialogs/MessageBox/Panel/Buttons/Ok";
        server.tell("hold");  // what the start records is still there to be seen
        start();
        EXPECT_TRUE(until([&] {
            return probe->visible(YES) || probe->visible("Screens/Fight/Hud/Pause") || probe->visible("Menu/Bottom") ||
                   probe->visible("Dialogs/LevelUp/Panel");  // a lost run may bring one
        }));
        probe->run(2);  // the menu may be there before the question
        const auto runs = GameRegister::Get<Korvath::Dao::ChapterRunDao>()->Body();
        server.tell("release");
        if (!probe->visible(YES)) return runs.empty() ? "none" : "lost " + std::to_string(runs.back()->stages.size());
        const auto saved = GameRegister::Get<Korvath::Services::SavePointService>()->GetSavePoint();
        return "run " + std::to_string(saved->stageProgress);
    }
};

TEST_F(KillTrials, TheNextStartOffersTheRunFromItsLastWonStageOrRecordsIt) {
    const char* wish = std::getenv("KORVATH_KILLS");
    const int kills = wish ? std::atoi(wish) : 3;
    std::mt19937 chance(std::random_device{}());
    for (int i = 0; i < kills && !HasFailure(); ++i) {
        const std::chrono::milliseconds after(std::uniform_int_distribution(0, 3000)(chance));
        const std::string state = playAndKill(after);
        SCOPED_TRACE(Runtime::format("{0}, killed after {1} ms", state, after.count()));
        const std::string next = found();
        EXPECT_TRUE(state == "none" || next == state || mayFollow(state, next)) << next;
        EXPECT_EQ(errors(), std::vector<std::string>());
        if (wish) std::cout << i << ": " << state << std::endl;
    }
}

}  // namespace
