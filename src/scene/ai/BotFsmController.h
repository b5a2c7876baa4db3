#pragma once

#include "battle/ClassesByName.h"
#include "runtime/base/Ref.h"
#include "scene/ai/Fsm.h"

namespace Runtime {
class SceneObject;
}
namespace Client::Engine::Behaviours {
class AiCreatureBehaviour;
}
namespace Drund::Agents {
class AiCreature;
}
namespace Korvath::Game::Movement {
class Navigation;
}

namespace com::quorvane::ai::state {

// The mind of one creature. Each AI type builds its states in InitFsm and is registered beside its class:
//   static const Runtime::Registered<FsmByName, FsmChaser> registered;
class BotFsmController : public engine3d::fsm::FsmController {
public:
    explicit BotFsmController(const Runtime::Value&) {}

    void Init(Runtime::SceneObject& creatureObject);
    void Update() override;
    void ForceInitialWait();  // a creature that still waits acts at once

    virtual void InitFsm() = 0;
    virtual bool ReadyToAttack() { return true; }
    virtual bool IsUnaware() { return currentState == initialWait; }

    Drund::Agents::AiCreature* agent = nullptr;
    Runtime::Ref<::Korvath::Game::Movement::Navigation> nav;
    Runtime::Ref<::Client::Engine::Behaviours::AiCreatureBehaviour> bhvr;

protected:
    void SetInitialState(engine3d::fsm::State& first);

    engine3d::fsm::State* initialWait = nullptr;
    engine3d::fsm::State* firstStateAfterWait = nullptr;
};

}  // namespace com::quorvane::ai::state
