#pragma once

#include <memory>

#include "runtime/scene/Component.h"
#include "runtime/scene/Routine.h"

namespace Korvath::Resources {
struct SceneResource;
}

namespace Korvath {

// Lets developers look at a skill: starts the game and takes it to an arena with one monster, in which nobody dies of
// hits. See docs/skills.md.
class SkillTrial : public Runtime::Component {
public:
    SkillTrial();
    ~SkillTrial() override;

    void onStarted() override;
    void onFrame() override;

private:
    Runtime::Routine EnterArena();

    std::unique_ptr<Resources::SceneResource> arena;
};

}  // namespace Korvath
