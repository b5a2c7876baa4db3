#pragma once

#include <vector>

#include "runtime/scene/Component.h"

namespace Korvath::Common {

// Puts the weapon of the running stage's hero into a figure's hand. The models bear the same names as his.
class CurrentHeroWeaponSelector : public Runtime::Component {
public:
    void SelectCurrentWeapon();

    void describe(Runtime::Fields& fields) override;
    void onEnabled() override { SelectCurrentWeapon(); }

    std::vector<Runtime::Ref<Runtime::SceneObject>> weapons;

private:
    static const Runtime::SceneObject* CurrentWeapon();
};

}  // namespace Korvath::Common
