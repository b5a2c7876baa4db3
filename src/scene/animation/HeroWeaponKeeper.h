#pragma once

#include <string>
#include <vector>

#include "runtime/scene/Component.h"

namespace Client::Animation {

// The weapon models in the hero's hand, of which one is shown.
class HeroWeaponKeeper : public Runtime::Component {
public:
    void Select(const std::string& name);  // "Broad_Sword" finds the model "broadsword"
    void Select(int index);                // one that doesn't exist leaves the hand empty
    void ShowWeapon();
    void HideWeapon();
    void SetWeaponMaterial(const std::string& name);

    void describe(Runtime::Fields& fields) override;
    void onStarted() override { Select(selected); }

    std::vector<Runtime::Ref<Runtime::SceneObject>> weapons;
    int selected = -1;
    Runtime::Ref<Runtime::SceneObject> selectedWeapon;
};

}  // namespace Client::Animation
