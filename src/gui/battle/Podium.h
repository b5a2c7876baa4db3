#pragma once

#include "data/HeroStructureEx.h"
#include "runtime/base/Names.h"
#include "runtime/scene/Component.h"

namespace Korvath::GUI::Scene {

// Where the hero stands when the results are read: a small scene of its own.
class Podium : public Runtime::Component {
public:
    void Show(const Model::HeroStructureEx::Hero& hero, bool proud);
    void Hide();

    void describe(Runtime::Fields& fields) override;
    void onCreated() override;

private:
    void FitScreen();

    Runtime::Ref<Runtime::Camera> camera;
    Runtime::Ref<Runtime::Image> view;            // what the camera sees, behind the results
    Runtime::Ref<Runtime::SceneObject> heroes;    // one figure for each, named like his template
    Runtime::Ref<Runtime::SceneObject> confetti;  // for the proud
};

}  // namespace Korvath::GUI::Scene
