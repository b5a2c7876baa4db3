#pragma once

#include <string>
#include <vector>

#include "runtime/base/Names.h"
#include "runtime/scene/Component.h"

namespace Korvath::Animation {

// What a weapon model can wear: an element that the hero strikes with colours it.
class WeaponMaterialKeeper : public Runtime::Component {
public:
    void SetMaterial(const std::string& name);  // "AttackFire" finds "AttackFireMaterial"
    void SetMaterial();

    void describe(Runtime::Fields& fields) override;
    void onStarted() override { SetMaterial(); }

    std::vector<std::string> materials;  // the plain one first
    Runtime::Ref<Runtime::Renderer> weapon;
    int selectedIx = 0;
};

}  // namespace Korvath::Animation
