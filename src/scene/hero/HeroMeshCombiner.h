/*
 * Holds the table of weapon animation layers, the switcher that applies it to an animator, and the
 * component that dresses a test figure. The component fills its path patterns with a set name and
 * the model, and owns the switcher it creates once the figure is baked.
 */
#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "common/MeshStitcher.h"
#include "runtime/base/Names.h"
#include "runtime/scene/Component.h"

// Places holding -1 are skipped when weights are set, so a state may use fewer than three layers.
struct WeaponAnimationLayer {
    int id;
    std::array<int, 3> layers;  // -1 for none
};

// Switches the animator's layers to how a weapon is held: each layer is the parameter "Layer" and its number.
class TestWeaponSwitcher {
public:
    static constexpr int Unarmed = 0, Melee1h = 1, Melee2h = 2, Pistol = 3, Rifle = 4;
    // Entries are found by position, not by id, so their order must follow the state constants:
    // Rifle is 4 and picks the fifth entry, with layers 4 and 10.
    static constexpr std::array<WeaponAnimationLayer, 5> AnimLayers{{{Unarmed, {0, 5, 6}},
                                                                     {Melee1h, {1, 7, -1}},
                                                                     {Melee2h, {2, 8, -1}},
                                                                     {Pistol, {3, 9, -1}},
                                                                     {Rifle, {4, 10, -1}}}};

    TestWeaponSwitcher(Runtime::Animator& animator, int state);
    void TurnOn(int state);
    void SwitchTo(int state);
    void TurnOffCurrent();

    // Stays -1 until TurnOn accepts a state; SetWeights does nothing while it is negative.
    int currentState = -1;

private:
    void SetWeights(float weight) const;

    Runtime::Ref<Runtime::Animator> animator;
};

// Puts a test figure together from the meshes of its equipment, for whoever tries new ones.
class HeroMeshCombiner : public Runtime::Component {
public:
    static constexpr const char* EquipPath = "Hero/equip/{1}/{0}/meshes/{0}";  // the others of a set add their part
    static constexpr const char* HelmetFormat = "Hero/equip/{1}/{0}/meshes/{0}_helmet";
    static constexpr const char* BodyFormat = "Hero/equip/{1}/{0}/meshes/{0}_body";
    static constexpr const char* PantsFormat = "Hero/equip/{1}/{0}/meshes/{0}_pants";
    static constexpr const char* BootsFormat = "Hero/equip/{1}/{0}/meshes/{0}_boots";
    // Here {0} is the bag and {1} the model, so base on a male gives
    // Hero/equip/male/bags/meshes/bag_base.
    static constexpr const char* BagFormat = "Hero/equip/{1}/bags/meshes/bag_{0}";
    static constexpr const char* WeaponFormat = "Hero/weapons/meshes/{0}";
    static constexpr const char* BaseSet = "base";

    void SetModelParams(int modelNumber, uint8_t hairNumber);  // 1 is a woman
    void TestBake();
    void ClearParts();

    void describe(Runtime::Fields& fields) override;
    void onStarted() override;
    void onDestroyed() override;

    std::string model = "male";
    uint8_t hair = 1;
    std::string helmet = BaseSet, body = BaseSet, pants = BaseSet, boots = BaseSet, bag = BaseSet;
    std::string weapon = "rifle";

private:
    void Init();
    std::vector<std::string> MeshNames() const;

    // Empty until Init fills it, which is how onStarted tells whether the figure has still to be
    // set up.
    Quorvane::Utils::MeshStitcher::MeshStitcherData bonesMap;
    std::vector<Runtime::Ref<Runtime::SceneObject>> parts;
    std::unique_ptr<TestWeaponSwitcher> switcher;
};
