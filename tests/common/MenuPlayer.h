#pragma once

#include <functional>
#include <map>
#include <string>

#include "runtime/system/Probe.h"

namespace Korvath::GUI {
class ResourceCell;
}

// Does between two runs what a sensible player does, in the menu's own screens.
class MenuPlayer {
public:
    using Deeds = std::map<std::string, int>;

    MenuPlayer(Runtime::Probe& probe, Deeds& done) : probe(probe), done(done) {}

    bool comeHome();  // from a run's results to the map
    // As soon as a finger reaches the button; what opened in front of it is closed. False when that takes too long.
    bool tap(const std::string& button, float patience = 20);

    void chooseHero(int id);
    void useEverything();  // gifts, quick fights, chests, items and coins, until nothing is left to do

private:
    using Cell = Korvath::GUI::ResourceCell;

    bool openTab(const std::string& name);
    void takeGifts();
    void fightQuickly();
    void openChests();
    void fuse();
    void wearTheBest();
    void takeOldItemsApart();
    void upgradeItems();
    void learnTalents();

    bool closeWhatIsInFront();
    bool waitFor(const std::string& button);
    // One that the player is looking for, wherever its list is scrolled to.
    bool press(const std::string& list, const std::function<bool(const Cell&)>& wanted);

    Runtime::Probe& probe;
    Deeds& done;  // what it did, and how often
};
