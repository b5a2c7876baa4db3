/*
 * Times how HeroMaker::InitPlayer sets up a player object for a new game. The design data,
 * resources and configurations are loaded once, in that order, and the profile is given a hero
 * with abilities. Each pass then uses the same scene object again, and takes the hero apart with
 * the clock stopped.
 */
#include <benchmark/benchmark.h>

#include <memory>

#include "battle/KorvathGame.h"
#include "data/DataProvider.h"
#include "data/ResourceManager.h"
#include "data/SceneData.h"
#include "data/UserProfile.h"
#include "game/config/JsonConfigResolver.h"
#include "protocol/Profile.h"
#include "runtime/base/Files.h"
#include "runtime/scene/Resources.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/system/Probe.h"
#include "scene/hero/HeroMaker.h"
#include "scene/hero/KorvathMeshCombiner.h"
#include "services/GameRegister.h"

namespace {

using namespace Runtime;
using Korvath::GameRegister;

// The hero of one stage, with forty picked abilities: made and taken apart again.
void StageHero(benchmark::State& state) {
    Options options;
    options.assets = KORVATH_ASSETS;
    options.scene = "";
    Probe probe(options);
    DataProvider data;
    DataProvider::SetInstance(&data);
    // The deque is not used; it only lets the compiler deduce the row type T with which the sheet
    // of that name is loaded.
    data.eachSheet([&data]<class T>(std::string_view name, std::deque<T>&) {
        data.LoadXml<T>(Files::readText(DataProvider::GetConfigFilePath(KORVATH_ASSETS, name)));
    });
    GameRegister::Get<Korvath::Resources::ResourceManager>()->Initialize(data, {});
    Korvath::Game::Config::JsonConfigResolver::ProcessAll();

    auto& run = *GameRegister::Get<Korvath::Model::UserProfile>()->GetSceneData();
    run.hero = Korvath::makeShared<Generated::Korvath::Messages::Structures::HeroStructure>();
    run.hero->id = 1;
    run.hero->equipment.resize(6);
    // Takes the first 20 ability types twice: i = 3 and i = 23 pick the same one.
    for (int i = 0; i < 40; ++i)
        run.abilities.push_back(
            Runtime::valuesOf<Korvath::Model::Abilities::AbilityType>()[static_cast<size_t>(i % 20)].value);

    SceneObject& player = copy(*Resources::objectTemplate("Prefabs/Hero/HeroRanged"));
    const bool dressed = state.range(0);
    // The run with argument 0 goes without the mesh combiner, so the difference between the two
    // results is what the combiner costs.
    if (!dressed) player.destroy(*player.get<Korvath::Baking::KorvathMeshCombiner>());
    for (auto _ : state) {
        auto game = std::make_unique<Drund::KorvathGame>();
        Korvath::Game::Scene::HeroMaker maker(*game);
        maker.InitPlayer(player, 0, 0);
        state.PauseTiming();
        // The player is reset and a frame run while the game still exists; only then is the game
        // destroyed.
        maker.ResetPlayerObject(&player);
        probe.step();
        game.reset();
        state.ResumeTiming();
    }
    // The provider is a local variable, so the global pointer to it is taken back before it goes
    // out of scope.
    DataProvider::SetInstance(nullptr);
    GameRegister::reset();
}
BENCHMARK(StageHero)->ArgName("dressed")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

}  // namespace
