#pragma once

#include "battle/ClassesByName.h"
#include "runtime/base/Names.h"
#include "runtime/base/Ref.h"
#include "scene/ai/Fsm.h"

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

// The mind of one creature. Each AI type builds its states in InitFsm and is registered beside its class.
class BotFsmController : public engine3d::fsm::FsmController {
public:
    using ByName = FsmByName;
    using State = engine3d::fsm::State;

    void Init(Runtime::SceneObject& creatureObject);
    void Update() override;              // a dead creature thinks no more
    void ForceInitialWait();             // one that still waits acts at once
    void SetInitialState(State& first);  // after a short wait, different for each creature

    virtual void InitFsm() = 0;
    virtual bool ReadyToAttack() { return true; }
    virtual bool IsUnaware() { return currentState == initialWait; }

    Drund::Agents::AiCreature* agent = nullptr;
    Runtime::Ref<::Korvath::Game::Movement::Navigation> nav;
    Runtime::Ref<::Client::Engine::Behaviours::AiCreatureBehaviour> bhvr;

private:
    State* initialWait = nullptr;
    State* firstStateAfterWait = nullptr;
};

}  // namespace com::quorvane::ai::state
