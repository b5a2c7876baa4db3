#pragma once

#include <memory>
#include <string>

#include "data/ProgressNames.h"
#include "runtime/scene/Component.h"
#include "runtime/scene/Routine.h"

namespace Korvath {

// Lets developers look at a skill: starts the game and takes it to an arena with one monster, in which nobody dies of
// hits. Or at a level of a chapter, in which the monsters do die: each door leads to the same level again.
class SkillTrial : public Runtime::Component {
public:
    SkillTrial();
    ~SkillTrial() override;

    void onStarted() override;
    void onFrame() override;
    void describe(Runtime::Fields& fields) override;

private:
    Runtime::Routine EnterArena();

    std::string scene = "SkillTrialArena";
    std::string level;  // of the chapter that bears the scene's name
    std::unique_ptr<Resources::SceneResource> arena;
};

}  // namespace Korvath
