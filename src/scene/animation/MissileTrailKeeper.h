#pragma once

#include <string>
#include <vector>

#include "runtime/scene/Component.h"

namespace Korvath::Animation {

// The trails of a missile or blade, of which one is shown.
class MissileTrailKeeper : public Runtime::Component {
public:
    void SelectTrail(const std::string& name);  // the first one when there is none of that name
    void SelectDefaultTrail();
    void Reset();

    void describe(Runtime::Fields& fields) override;
    void onStarted() override;

    std::vector<Runtime::Ref<Runtime::SceneObject>> trails;
    Runtime::Ref<Runtime::SceneObject> activeTrail;

private:
    void Show(Runtime::SceneObject* trail);
};

}  // namespace Korvath::Animation
