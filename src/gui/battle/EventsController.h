/*
 * Declares the chapter listener that puts characters behind won stages and runs the event of the
 * one the hero reaches. News of a run comes in through the two chapter overrides, the Spawn
 * methods place characters, and each Start method takes the character whose event begins. A single
 * interaction field serves all four kinds of event, so there is room for one open event at a time.
 * The last wheel stage, the merchant index and the trainer flag keep their values between calls.
 */
#pragma once

#include <array>
#include <cstdint>

#include "data/EnumsNames.h"
#include "game/run/ChapterPassManager.h"
#include "runtime/base/Enum.h"
#include "runtime/base/Ref.h"

namespace Korvath::GUI::Scene {
class SceneMenu;
}
namespace Korvath::Game {
class GameContext;
}
namespace Korvath::Game::Scene::Interactions {
class EventInteraction;
}
namespace Korvath::Model {
class UserProfile;
}
namespace Korvath::Network::Controllers {
class MerchantController;
}
namespace Korvath::Resources {
class ResourceManager;
}

namespace Korvath::Game::Player {

class AdventureAbilitiesController;

// Who the hero can meet between fights. The names are those of their templates.
enum class AdventureEventType : int32_t { Angel = 0, FortuneWheel = 1, Merchant = 2, Trainer = 3 };
// The parameter has no name because only its type matters: it selects this overload. A new
// enumerator needs a row here as well, or a lookup through this table won't find it.
constexpr auto enumRows(AdventureEventType) {
    return std::to_array<Runtime::EnumRow<AdventureEventType>>({{AdventureEventType::Angel, "Angel"},
                                                                {AdventureEventType::FortuneWheel, "FortuneWheel"},
                                                                {AdventureEventType::Merchant, "Merchant"},
                                                                {AdventureEventType::Trainer, "Trainer"}});
}

// Decides who waits behind a won stage, and opens a character's popup when the hero reaches him.
class EventsController : public Utils::IChapterPassListener {
public:
    using AbilityType = Model::Abilities::AbilityType;
    using Interaction = Scene::Interactions::EventInteraction;
    static constexpr float TrainerShiftPortionY = 0.8f;

    EventsController();

    void Init(GUI::Scene::SceneMenu& menu);  // once, at start-up
    void SpawnNpcOnWin();
    void SpawnFortuneWheel(int32_t stage);  // once for each

    void StartAngelEvent(Interaction& character);
    void StartFortuneWheelEvent(Interaction& character);
    void StartMerchantEvent(Interaction& character);
    void StartTrainerEvent(Interaction& character);
    void FinishEvent();  // the character leaves
    void Reset();

    // A start hands over scene data that may be changed, while a resume brings only the stage
    // number.
    void OnChapterStarted(Model::SceneData& sceneData, const Config::IChapterDef& chapterDef,
                          const Korvath::Scene::ChapterStartParams& chapterStartParams) override;
    void OnChapterResumed(int32_t stage, const Config::IChapterDef& chapterDef) override;

private:
    void OnNewGameStart(bool isResume);
    void OnSceneLoaded();
    void SettleFirstPick();
    void OnAngelAbilitySelected(AbilityType ability);
    void OnAbilitySelected(AbilityType ability);
    void SpawnNpc(AdventureEventType type, float shift);
    void SpawnTrainer(float shift);
    void SpawnMerchant(const Model::SceneData& run);
    bool IsWheelDue(int32_t progress, int32_t stages) const;

    Runtime::Ref<Interaction> interaction;  // whose event is open
    // Starts at -1, which equals no stage counted from 0 or 1, so the first wheel isn't taken for
    // a repeat.
    int32_t lastWheelSpawnStage = -1;
    int32_t currentMerchantIx = 0;
    bool trainerSpawned = false;  // once while the program runs
    bool isFirstPickDue = false;  // of a new run
    Runtime::Ref<GUI::Scene::SceneMenu> sceneMenu;
    // These plain pointers have no initialiser here, so they must be set before any event or spawn
    // uses them.
    AdventureAbilitiesController* abilitiesController;
    Resources::ResourceManager* resManager;
    GameContext* gameContext;
    Model::UserProfile* profile;
    Network::Controllers::MerchantController* merchantController;
};

}  // namespace Korvath::Game::Player
