#pragma once

#include "runtime/base/Vectors.h"
#include "runtime/scene/Component.h"

namespace Korvath::Game::Scene::Effects {

// What stands over the hero's head goes to his feet while he fights somebody right behind him, who would be hidden.
// It stays where it is if the window ends there, or a button covers it.
class GivesWayToTarget : public Runtime::Component {
public:
    void describe(Runtime::Fields& fields) override;
    void onStarted() override;
    void onFrame() override;

    Runtime::Vector3 otherPlace;  // at his feet

private:
    bool IsTargetCovered() const;
    bool IsOtherPlaceSeen() const;

    Runtime::Vector3 ownPlace;
    bool aside = false;
};

}  // namespace Korvath::Game::Scene::Effects
