#pragma once

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "runtime/base/Names.h"
#include "runtime/base/Ref.h"

// Dresses a skeleton: equipment parts are bound to its bones, weapons hang at a joint, all are drawn as one.
namespace Quorvane::Utils::MeshStitcher {

using Parts = std::vector<Runtime::SceneObject*>;

// The bones of one figure by name.
struct MeshStitcherData : std::unordered_map<std::string, Runtime::Ref<Runtime::SceneObject>> {
    Runtime::Ref<Runtime::SceneObject> root;  // new parts are made below it and take its layer
    Runtime::Ref<Runtime::MeshCombiner> partsBaker;
};

inline constexpr const char* DefaultWeaponJoint = "RightHand";
// While off, parts stay separate.
inline bool bake = true;
inline bool forceUpdateOffscreen = false;

// An empty weapon means none, an empty joint the right hand. In a weapon's path "{0}" stands for the folder. A missing
// part costs a warning; a missing weapon leaves an empty object at the joint.
Parts ComposeMeshes(MeshStitcherData& bones, const std::vector<std::string>& meshNames, std::string_view weaponMeshName,
                    std::string_view weaponJoint, bool rebake);
Parts ComposeFromTemplates(MeshStitcherData& bones, const std::vector<const Runtime::Template*>& templates);

void Rebake(Runtime::MeshCombiner& baker, const Parts& parts);
void UpdateBounds(Runtime::MeshCombiner& baker);

void StitchFbx(std::string_view path, const MeshStitcherData& bones, Parts& parts);
void StitchObject(const Runtime::Template& source, const MeshStitcherData& bones, Parts& parts);
Runtime::SceneObject& StitchMesh(const Runtime::SkinnedMesh& source, const MeshStitcherData& bones);

Runtime::SceneObject& AttachWeapon(std::string_view pathTemplate, Runtime::SceneObject& joint,
                                   const Runtime::SceneObject& root);
Runtime::SceneObject& AttachFbx(std::string_view pathTemplate, Runtime::SceneObject& joint);

void ResetTransform(Runtime::SceneObject& object);

}  // namespace Quorvane::Utils::MeshStitcher
