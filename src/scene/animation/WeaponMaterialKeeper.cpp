/*
 * Puts one of several named materials on a weapon's renderer, chosen by name or by the stored
 * index.
 */
#include "scene/animation/WeaponMaterialKeeper.h"

#include <algorithm>

#include "runtime/base/Factory.h"
#include "runtime/drawing/Renderer.h"
#include "runtime/scene/Fields.h"

namespace Korvath::Animation {

void WeaponMaterialKeeper::describe(Runtime::Fields& fields) {
    fields.value("materials", materials);
    fields.ref("weapon", weapon);
}

void WeaponMaterialKeeper::SetMaterial(const std::string& name) {
    const auto found = std::find(materials.begin(), materials.end(), name + "Material");
    // An unknown name leaves the present material on.
    if (found == materials.end()) return;
    selectedIx = static_cast<int>(found - materials.begin());
    SetMaterial();
}

void WeaponMaterialKeeper::SetMaterial() {
    // A set weapon needs at least one material, since at() throws for an index outside the list.
    if (weapon) weapon->setMaterial(0, materials.at(static_cast<size_t>(selectedIx)));
}

}  // namespace Korvath::Animation

template struct Runtime::Registered<Korvath::Animation::WeaponMaterialKeeper>;
