/*
 * Composes body and armour parts onto a skeleton found below the component. Prepare sets the
 * folder path and, while the bone map is empty, has Init enter the bones by name; Bake then swaps
 * the parts of the last set for those of a new one. Bake relies on both the path and the bone map,
 * so Prepare has to come first.
 */
#include "scene/hero/KorvathMeshCombiner.h"

#include "runtime/base/Error.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Text.h"
#include "runtime/drawing/MeshCombiner.h"
#include "runtime/scene/Fields.h"

namespace Korvath::Baking {

namespace MeshStitcher = Quorvane::Utils::MeshStitcher;
using Runtime::SceneObject;

namespace {

// The starting bone is entered as well as everything below it.
void enter(SceneObject& bone, MeshStitcher::MeshStitcherData& bones) {
    bones[bone.name()] = bone;
    for (SceneObject* child : bone.children()) enter(*child, bones);
}

}  // namespace

void KorvathMeshCombiner::describe(Runtime::Fields& fields) {
    fields.value("bodyPartsFolder", bodyPartsFolder);
    fields.value("boneRootName", boneRootName);
    fields.value("hasBodyTemplate", hasBodyTemplate);
    fields.value("armorSet", armorSet);
}

void KorvathMeshCombiner::Prepare() {
    // Set before Init, which may bake at once and needs the path; the folder Korvath gives
    // Hero/Korvath/.
    equipPath = EquipFolder + bodyPartsFolder + "/";
    if (bonesMap.empty()) Init();
}

void KorvathMeshCombiner::Init() {
    auto* baker = object().below<Runtime::MeshCombiner>();
    SceneObject* skeleton = baker ? baker->object().child(boneRootName) : nullptr;
    if (!skeleton)
        throw Runtime::NullReferenceError("The figure of " + object().name() + " needs a Runtime.MeshCombiner with \"" +
                                          boneRootName + "\" below it.");
    bonesMap.partsBaker = baker;
    bonesMap.root = baker->object();
    enter(*skeleton, bonesMap);
    // With the default of -1 nothing is baked here, and the figure waits for a call to Bake.
    if (armorSet >= 0) Bake(armorSet, false);
}

// Set 3 in Hero/Korvath/ gives Hero/Korvath/Armor3/Prefabs/armor_3_body, and a negative set puts
// "default" where the 3 stands. For the menu each path, the body template's included, ends in
// _menu.
std::vector<std::string> KorvathMeshCombiner::PartPaths(int armorSetId, bool isMenu) const {
    const std::string set = armorSetId < 0 ? "default" : Runtime::toText(armorSetId);
    std::vector<std::string> paths;
    if (hasBodyTemplate) paths.push_back(Runtime::format(Body, equipPath));
    for (const char* part : {ArmorBody, ArmorPants, ArmorHair}) paths.push_back(Runtime::format(part, set, equipPath));
    if (isMenu)
        for (std::string& path : paths) path += "_menu";
    return paths;
}

void KorvathMeshCombiner::Bake(int armorSetId, bool isMenu) {
    ClearParts();
    for (SceneObject* part : MeshStitcher::ComposeMeshes(bonesMap, PartPaths(armorSetId, isMenu), {}, {}, !isMenu))
        parts.emplace_back(part);
}

void KorvathMeshCombiner::ClearParts() {
    for (const auto& part : parts)
        if (part) part->destroy();
    parts.clear();
}

}  // namespace Korvath::Baking

template struct Runtime::Registered<Korvath::Baking::KorvathMeshCombiner>;
