#pragma once

#include <string>
#include <vector>

#include "common/MeshStitcher.h"
#include "runtime/scene/Component.h"

namespace Korvath::Baking {

// Dresses the hero: body and armour from the files of his folder, on his own skeleton.
class KorvathMeshCombiner : public Runtime::Component {
public:
    static constexpr const char* EquipFolder = "Hero/";
    static constexpr const char* Body = "{0}Body/Prefabs/body";
    static constexpr const char* ArmorBody = "{1}Armor{0}/Prefabs/armor_{0}_body";
    static constexpr const char* ArmorPants = "{1}Armor{0}/Prefabs/armor_{0}_pants";
    static constexpr const char* ArmorHair = "{1}Armor{0}/Prefabs/armor_{0}_hair";

    void Prepare();
    void Bake(int armorSetId, bool isMenu);  // a negative set is the plain clothing
    void ClearParts();

    std::vector<std::string> PartPaths(int armorSetId, bool isMenu) const;

    void describe(Runtime::Fields& fields) override;
    void onStarted() override { Prepare(); }

    std::string bodyPartsFolder = "Korvath";
    std::string boneRootName = "Armature";
    bool hasBodyTemplate = true;
    int armorSet = -1;

private:
    void Init();

    std::string equipPath;
    Quorvane::Utils::MeshStitcher::MeshStitcherData bonesMap;
    std::vector<Runtime::Ref<Runtime::SceneObject>> parts;
};

}  // namespace Korvath::Baking
