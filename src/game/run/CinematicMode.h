#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "data/EnumsNames.h"
#include "runtime/base/Ref.h"
#include "runtime/base/Signal.h"
#include "runtime/scene/Component.h"

namespace Korvath::Game::Config::Chapter {

// On the root of a scene that is made for recording.
class CinematicModeSettings : public Runtime::Component {
public:
    bool enabled = true;
    int32_t abilitiesOnStart = 10;
    bool setMaxLevel = true;
    bool experimentalCamera = true;  // it stays with the hero to all sides

    void describe(Runtime::Fields& fields) override;
};

// Gives abilities at the press of a key.
class CinematicAbilitiySettings : public Runtime::Component {
public:
    std::vector<Model::Abilities::AbilityType> abilities;
    std::string key;

    void describe(Runtime::Fields& fields) override;
    void onFrame() override;
};

}  // namespace Korvath::Game::Config::Chapter

namespace Korvath::Game::Scene {

// Prepares a run for recording: the hero is strong from the start.
class CinematicModeController {
public:
    using Settings = Config::Chapter::CinematicModeSettings;

    void Init(Settings* sceneSettings);  // at each run's start; null for a usual scene
    bool IsEnabled() const { return enabled; }

private:
    void OnSceneLoaded();
    static void ActivateExperimentalCamera();

    Runtime::Ref<Settings> settings;
    bool enabled = false;
    Runtime::Subscription loaded;
};

}  // namespace Korvath::Game::Scene
