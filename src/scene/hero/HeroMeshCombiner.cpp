/*
 * Builds a test figure from equipment meshes and sets its animator to the rifle state. On start
 * the component finds the mesh combiner on its first child, enters that child's descendants by
 * name in bonesMap, and hands the map, the mesh names and the weapon to the stitcher. A
 * TestWeaponSwitcher then raises the layer weights for the held weapon and remembers the state, so
 * that the same layers can be lowered before another state takes over.
 */
#include "scene/hero/HeroMeshCombiner.h"

#include "runtime/base/Console.h"
#include "runtime/base/Error.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Text.h"
#include "runtime/drawing/MeshCombiner.h"
#include "runtime/motion/Animator.h"
#include "runtime/scene/Fields.h"

namespace MeshStitcher = Quorvane::Utils::MeshStitcher;
using Runtime::SceneObject;

namespace {

constexpr const char* WEAPON_BONE = "Rifle";

// The object passed in first is not entered itself, only what lies below it. Children are walked
// depth first, so of two objects with one name the later one stays.
void enterAll(SceneObject& object, MeshStitcher::MeshStitcherData& bones) {
    for (SceneObject* child : object.children()) {
        bones[child->name()] = child;
        enterAll(*child, bones);
    }
}

}  // namespace

TestWeaponSwitcher::TestWeaponSwitcher(Runtime::Animator& animator, int state) : animator(animator) { TurnOn(state); }

void TestWeaponSwitcher::TurnOn(int state) {
    if (state < 0 || state >= static_cast<int>(AnimLayers.size()))
        return Runtime::Console::error("Unknown weapon animation state: " + Runtime::toText(state));
    currentState = state;
    SetWeights(1);
}

void TestWeaponSwitcher::SwitchTo(int state) {
    if (state == currentState) return;
    // The old layers go down first because SetWeights works on currentState, which TurnOn
    // overwrites. From Rifle to Pistol, Layer4 and Layer10 get 0, then Layer3 and Layer9 get 1.
    TurnOffCurrent();
    TurnOn(state);
}

void TestWeaponSwitcher::TurnOffCurrent() { SetWeights(0); }

void TestWeaponSwitcher::SetWeights(float weight) const {
    if (!animator || currentState < 0) return;
    for (const int layer : AnimLayers[static_cast<size_t>(currentState)].layers)
        if (layer >= 0) animator->setFloat("Layer" + Runtime::toText(layer), weight);
}

void HeroMeshCombiner::describe(Runtime::Fields& fields) {
    fields.value("helmet", helmet);
    fields.value("body", body);
    fields.value("pants", pants);
    fields.value("boots", boots);
    fields.value("bag", bag);
    fields.value("weapon", weapon);
}

void HeroMeshCombiner::onStarted() {
    if (bonesMap.empty()) Init();
}

void HeroMeshCombiner::onDestroyed() {
    // partsBaker may still be unset if Init threw or never ran.
    if (bonesMap.partsBaker) bonesMap.partsBaker->clear();
}

void HeroMeshCombiner::Init() {
    SceneObject* root = object().children().empty() ? nullptr : object().children().front();
    auto* baker = root ? root->get<Runtime::MeshCombiner>() : nullptr;
    if (!baker)
        throw Runtime::NullReferenceError("The first child of " + object().name() + " needs a Runtime.MeshCombiner.");
    bonesMap.root = root;
    bonesMap.partsBaker = baker;
    enterAll(*root, bonesMap);
    TestBake();
}

void HeroMeshCombiner::SetModelParams(int modelNumber, uint8_t hairNumber) {
    model = modelNumber == 1 ? "female" : "male";
    hair = hairNumber;
}

std::vector<std::string> HeroMeshCombiner::MeshNames() const {
    // An empty set name falls back to the base set, so an empty body on the male model gives
    // Hero/equip/male/base/meshes/base_body.
    const auto path = [this](const char* format, const std::string& set) {
        return Runtime::format(format, set.empty() ? BaseSet : set, model);
    };
    std::vector<std::string> names{path(HelmetFormat, helmet) + Runtime::toText(hair), path(BodyFormat, body),
                                   path(PantsFormat, pants), path(BootsFormat, boots)};
    // An empty bag means no bag at all, unlike the other parts, where the base set takes its
    // place.
    if (!bag.empty()) names.push_back(path(BagFormat, bag));
    return names;
}

void HeroMeshCombiner::TestBake() {
    SetModelParams(0, 1);
    const std::string held = weapon.empty() ? "" : Runtime::format(WeaponFormat, weapon);
    MeshStitcher::ComposeMeshes(bonesMap, MeshNames(), held, WEAPON_BONE, true);
    if (auto* animator = object().below<Runtime::Animator>())
        switcher = std::make_unique<TestWeaponSwitcher>(*animator, TestWeaponSwitcher::Rifle);
}

void HeroMeshCombiner::ClearParts() {
    for (const auto& part : parts)
        if (part) part->destroy();
}

template struct Runtime::Registered<HeroMeshCombiner>;
