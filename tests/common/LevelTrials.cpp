/*
 * Plays the levels of one chapter one after another, each in a probe of its own, and counts those
 * whose door stays shut too long. A first probe serves only to read the level names from the
 * chapter's definition. Each name then becomes the scene of a fresh probe, always with the same
 * seed and hero. All the probes share one data directory, which goes once the last of them is
 * done.
 */
#include "LevelTrials.h"

#include <unistd.h>

#include <cmath>
#include <filesystem>
#include <iostream>
#include <set>
#include <vector>

#include "ChapterPlayer.h"
#include "Whereabouts.h"
#include "data/UserProfile.h"
#include "game/config/JsonChapterDef.h"
#include "game/config/JsonChapterHelper.h"
#include "game/run/GameContext.h"
#include "runtime/base/Time.h"
#include "runtime/scene/SceneObject.h"
#include "services/GameRegister.h"

using Korvath::GameRegister;

namespace {

constexpr float ENOUGH = 360;  // seconds in one level
// The process id keeps trials in two processes at once out of each other's data.
const std::filesystem::path data = "test-data/levels-" + std::to_string(getpid());

std::vector<std::string> levelsOf(const std::string& chapter) {
    Runtime::Probe probe({.data = data, .assets = KORVATH_ASSETS});
    probe.step();
    const auto def = Korvath::Game::Config::JsonChapterHelper::LoadChapterDef(chapter);
    std::vector<std::string> names;
    std::set<const void*> seen;
    // Stages may share one definition; its levels are then listed once. The first stage without a
    // definition ends the loop.
    for (int stage = 0; const auto* range = def->GetChapterStagesDef(stage); ++stage) {
        if (!seen.insert(range).second) continue;
        for (const auto& level : range->Levels())
            names.push_back(
                dynamic_cast<const Korvath::Game::Config::Chapter::Json::JsonChapterStageLevel&>(*level).name);
    }
    return names;
}

bool ends(const std::string& level, int seed, int hero) {
    Runtime::Probe probe({.data = data, .assets = KORVATH_ASSETS, .seed = static_cast<uint64_t>(seed), .scene = level});
    const auto hasHeroes = [&] {
        const auto* profile = GameRegister::Find<Korvath::Model::UserProfile>();
        return profile && profile->HasHero(hero);
    };
    // The hero has to be in the profile before he is made the current one below.
    probe.runUntil(hasHeroes);
    auto& profile = *GameRegister::Get<Korvath::Model::UserProfile>();
    profile.SetExperience(1);  // a newcomer would begin with a run and a hero of the game's choice
    profile.SetCurrentHero(hero);
    probe.runUntil([] { return GameRegister::Get<Korvath::Game::GameContext>()->playerHero != nullptr; });
    // A glow that isn't in the scene counts as a closed door, so a level without one runs into the
    // time limit.
    const auto isOpen = [&] {
        const auto* light = probe.object("Battle/Stage/Door/Glow");
        return light && light->activeSelf();
    };
    const bool ended = ChapterPlayer(probe).play(isOpen, ENOUGH);
    std::cout << level;
    if (ended)
        std::cout << " ends after " << std::lround(Runtime::Time::gameTime()) << " s" << std::endl;
    else
        std::cout << " doesn't end:\n" << whereabouts(probe) << std::endl;
    return ended;
}

}  // namespace

int playLevels(int chapter, int seed, int hero) {
    const std::string name = "Chapter" + std::to_string(chapter);
    int endless = 0;
    // A level that doesn't end adds 1, one that ends adds 0.
    for (const std::string& level : levelsOf(name)) endless += !ends(name + '/' + level, seed, hero);
    std::filesystem::remove_all(data);
    return endless;
}
