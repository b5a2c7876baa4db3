#pragma once

#include <deque>
#include <random>
#include <string>

#include "runtime/base/Vectors.h"
#include "runtime/system/Probe.h"

// Somebody who never sits still: he taps, drags and presses whatever there is, in the menu and in a run. His fingers
// slip. He watches the game while he does, and he can go home.
class RestlessPlayer {
public:
    static constexpr const char* PLAY = "Menu/Tabs/Map/Content/Play";

    RestlessPlayer(Runtime::Probe& probe, std::mt19937& chance) : probe(probe), chance(chance), hasty(upTo(1)) {}

    void fidget();    // one thing of many
    bool comeHome();  // closes what is open until he could tap Play; false when nothing leads there

    void note(std::string deed);
    std::string diary() const;                          // the last things that he did
    const std::string& wrong() const { return fault; }  // the first thing that shouldn't be so; mostly empty
    bool hasQuit() const { return probe.app().quitting(); }
    bool hasPlayed() const { return played; }  // a run

private:
    int upTo(int most) { return std::uniform_int_distribution(0, most)(chance); }
    Runtime::Vector2 anywhere();
    Runtime::Vector2 onSomething();  // that takes taps
    void pass(float seconds);
    void watchTheClock();
    void watchTheRun();

    bool tap(const Runtime::SceneObject& object);
    void tapAt(Runtime::Vector2 place);
    void tapSomething();
    void tapAnywhere();
    void drag();
    void pressKey();
    void leaveTheWindow();
    void play();
    bool closeSomething();

    Runtime::Probe& probe;
    std::mt19937& chance;
    std::deque<std::string> deeds;
    const bool hasty;
    std::string fault;
    bool played = false;
    float unattended = 0;  // seconds of a fight while he was elsewhere
};
