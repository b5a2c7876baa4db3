/*
 * Plays a whole career without a person: runs through chapters, the menu between them and rests
 * for energy, until no further chapter exists or it gives up. Career owns the data folder, a local
 * server and the running game. Its loop alternates ChapterPlayer, which plays a run to its
 * results, with MenuPlayer, which goes home and spends what was won. Time the player would spend
 * is not waited for but told to the server, and the same seconds are summed for the report.
 */
#include "Career.h"

#include <unistd.h>

#include <cmath>
#include <filesystem>
#include <iostream>
#include <memory>

#include "../network/LocalServer.h"
#include "ChapterPlayer.h"
#include "MenuPlayer.h"
#include "Whereabouts.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "data/SceneData.h"
#include "data/UserProfile.h"
#include "gui/Shortcuts.h"
#include "protocol/Items.h"
#include "runtime/base/Text.h"
#include "services/GameRegister.h"

using Korvath::GameRegister;
using Korvath::GUI::player;
using Korvath::Resources::ResourceManager;

namespace {

constexpr int ENOUGH_RUNS = 400;  // nobody would play on
constexpr int MOST_STUCK = 3;
constexpr int RUN_ENERGY = 5;
constexpr int BREAK = 4 * 60 * 60;  // seconds, in which all energy comes back

class Career {
public:
    // The address must be in the environment before enter starts a game. The server is already up
    // here, as members are built before this body.
    Career(int hero, int seed) : hero(hero), seed(seed) {
        setenv("KORVATH_SERVER", server.address().c_str(), 1);
        enter();
    }
    // The game closes first, so that it doesn't write into a folder being removed.
    ~Career() {
        probe.reset();
        std::filesystem::remove_all(data);
    }

    bool play() {
        while (!complete && runs < ENOUGH_RUNS) {
            if (!ChapterPlayer(*probe).playToResults()) {  // who is stuck starts the game anew and goes on
                std::cout << "Stuck: " << whereabouts(*probe) << std::endl;
                // Three times are forgiven; the fourth ends the career.
                if (++done["stuck"] > MOST_STUCK) return false;
                enter();
                continue;
            }
            countRun();
            MenuPlayer menu(*probe, done);
            if (!menu.comeHome()) return false;
            menu.chooseHero(hero);
            menu.useEverything();
            if (player().GetEnergy() < RUN_ENERGY) rest();
        }
        return complete;
    }

    void tell() const {
        std::cout << (complete ? "The game was played to its end" : "The game wasn't played to its end");
        for (const auto& [deed, times] : done) std::cout << ", " << deed << ' ' << times;
        std::cout << std::endl;
    }

private:
    void enter() {
        probe.reset();  // one game runs at a time
        // Seed 2 with 3 runs behind it gives 2 * 400 + 3 = 803, so a game started after further
        // runs meets other chances, yet the same ones when the career is repeated.
        const auto chances = static_cast<uint64_t>(seed * ENOUGH_RUNS + runs);
        probe =
            std::make_unique<Runtime::Probe>(Runtime::Options{.data = data, .assets = KORVATH_ASSETS, .seed = chances});
    }

    void countRun() {
        const auto& run = *player().GetSceneData();
        const auto& scene = GameRegister::Get<ResourceManager>()->GetSceneById(run.sceneId);
        ++runs;
        played += run.duration;
        pass(static_cast<int>(run.duration));
        stages += " " + std::to_string(run.stageProgress);
        // A run that fell short only adds to the chapter's list of stages. A won one prints the
        // line, empties the list for the next chapter and looks whether there is one.
        if (run.stageProgress < scene.stages) return;
        std::cout << "chapter " << scene.chapterNumber << " won, stages reached:" << stages << "; " << runs << " runs, "
                  << std::lround(played / 60) << " min in them, " << hours() << " h; level " << player().GetLevel()
                  << equipment() << std::endl;
        stages.clear();
        complete = !GameRegister::Get<ResourceManager>()->GetChapterSceneByNumber(scene.chapterNumber + 1);
    }

    static std::string equipment() {
        std::string all;
        for (const auto& item : player().GetCurrentEquipments())
            if (item) all += ", " + std::string(Runtime::nameOf(item->currency)) + " " + std::to_string(item->level);
        return all;
    }

    // The player comes back when he can play again.
    void rest() {
        // The game is shut while the hours pass and then starts anew against a server that is
        // 14400 seconds ahead.
        probe.reset();
        pass(BREAK);
        enter();
    }
    void pass(int seconds) {
        passed += seconds;
        server.tell("ahead " + std::to_string(seconds));
    }
    long hours() const { return std::lround(passed / 3600.0); }

    // The process id keeps careers running side by side apart. Declared before server, which is
    // built from it.
    const std::filesystem::path data = "test-data/career-" + std::to_string(getpid());
    LocalServer server{data};
    std::unique_ptr<Runtime::Probe> probe;
    const int hero, seed;
    int runs = 0, passed = 0;
    float played = 0;
    std::string stages;  // how far each run of the chapter came
    bool complete = false;
    MenuPlayer::Deeds done;
};

}  // namespace

int playCareer(int hero, int seed) {
    Career career(hero, seed);
    const bool complete = career.play();
    career.tell();
    return complete ? 0 : 1;
}
