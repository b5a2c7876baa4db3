/*
 * Builds a figure's visible parts on an existing skeleton. The Compose functions collect parts:
 * each skinned mesh of a source is rebuilt below the skeleton's root with its bones looked up by
 * name, and a weapon is parented to a joint. The list of parts then goes to Rebake, which fills
 * the combiner afresh and hands its result to UpdateBounds. The global switch bake turns those
 * last two steps off, and the parts stay as they are.
 */
#include "common/MeshStitcher.h"

#include "runtime/base/Console.h"
#include "runtime/base/Error.h"
#include "runtime/base/Text.h"
#include "runtime/drawing/MeshCombiner.h"
#include "runtime/drawing/SkinnedMesh.h"
#include "runtime/scene/Resources.h"
#include "runtime/scene/Scene.h"

namespace Quorvane::Utils::MeshStitcher {

namespace Console = Runtime::Console;
using Runtime::SceneObject;

namespace {

// Tried in this order as the {0} of a weapon's path.
constexpr const char* TEMPLATES_FOLDER = "Prefabs";
constexpr const char* MESHES_FOLDER = "meshes";

SceneObject* bone(const MeshStitcherData& bones, const std::string& name) {
    const auto found = bones.find(name);
    return found == bones.end() ? nullptr : found->second.get();
}

// For bones a part can't do without, namely the weapon's joint and the root bone of a mesh.
// Ordinary mesh bones use bone() instead, where a missing name gives null.
SceneObject& requiredBone(const MeshStitcherData& bones, const std::string& name) {
    if (SceneObject* found = bone(bones, name)) return *found;
    throw Runtime::KeyNotFoundError("The skeleton of " + bones.root->name() + " has no bone \"" + name + "\"");
}

void reportMissing(std::string_view path) { Console::warning("Resource '" + std::string(path) + "' doesn't exist!"); }

}  // namespace

Parts ComposeMeshes(MeshStitcherData& bones, const std::vector<std::string>& meshNames, std::string_view weaponMeshName,
                    std::string_view weaponJoint, bool rebake) {
    Parts parts;
    for (const std::string& path : meshNames) StitchFbx(path, bones, parts);
    if (!weaponMeshName.empty()) {
        const std::string joint(weaponJoint.empty() ? DefaultWeaponJoint : weaponJoint);
        // The weapon joins the list like any other part, so a rebake draws it into the combined
        // mesh too. An unknown joint throws here, after the other parts were already created.
        parts.push_back(&AttachWeapon(weaponMeshName, requiredBone(bones, joint), *bones.root));
    }
    if (rebake) Rebake(*bones.partsBaker, parts);
    return parts;
}

Parts ComposeFromTemplates(MeshStitcherData& bones, const std::vector<const Runtime::Template*>& templates) {
    Parts parts;
    for (const Runtime::Template* source : templates) {
        // Null entries are passed over, so a caller may leave empty equipment slots in the list.
        if (source) StitchObject(*source, bones, parts);
    }
    Rebake(*bones.partsBaker, parts);
    return parts;
}

// Rebuilds the combined mesh from the given parts alone. Parts without a renderer are left out,
// for instance the empty object that replaces a missing weapon.
void Rebake(Runtime::MeshCombiner& baker, const Parts& parts) {
    if (!bake) return;
    std::vector<SceneObject*> drawn;
    for (const SceneObject* part : parts) {
        if (const auto* renderer = part->below<Runtime::Renderer>()) drawn.push_back(&renderer->object());
    }
    // Clearing comes first, or what an earlier call added would stay in the combined mesh.
    baker.clear();
    baker.add(drawn, Runtime::MeshCombiner::Sources::Hidden);
    baker.apply();
    UpdateBounds(baker);
}

// Works on the first enabled skinned mesh of the baked result and then returns; further ones are
// not touched. No result at all is treated like a result without meshes and ends in the last
// warning.
void UpdateBounds(Runtime::MeshCombiner& baker) {
    if (!bake) return;
    const SceneObject* baked = baker.result();
    for (auto* mesh : baked ? baked->allBelow<Runtime::SkinnedMesh>() : std::vector<Runtime::SkinnedMesh*>()) {
        if (!mesh->enabled()) continue;
        if (forceUpdateOffscreen) {
            Console::warning("SMR: " + mesh->object().name());
            mesh->updateOffScreen = true;
        }
        if (mesh->bones.empty())
            Console::warning("MeshStitcher.UpdateBounds: bones length is 0!");
        else
            mesh->approximateBounds();
        return;
    }
    Console::warning("MeshStitcher.UpdateBounds: no skinned mesh component found");
}

void StitchFbx(std::string_view path, const MeshStitcherData& bones, Parts& parts) {
    const Runtime::Template* source = Runtime::Resources::objectTemplate(path);
    if (source)
        StitchObject(*source, bones, parts);
    else
        reportMissing(path);
}

// A template has to be copied into the scene before its meshes can be read here. The copy is
// thrown away afterwards, which the parts survive because StitchMesh makes new objects for them
// below the root.
void StitchObject(const Runtime::Template& source, const MeshStitcherData& bones, Parts& parts) {
    SceneObject& temporary = Runtime::copy(source);
    for (const auto* mesh : temporary.allBelow<Runtime::SkinnedMesh>()) parts.push_back(&StitchMesh(*mesh, bones));
    temporary.destroy();
}

// Shares the source's mesh and materials but points it at this skeleton's bones, so the part moves
// with the figure.
SceneObject& StitchMesh(const Runtime::SkinnedMesh& source, const MeshStitcherData& bones) {
    SceneObject& part = Runtime::Scene::create(source.object().name() + "_skinned");
    part.setParent(bones.root.get());
    part.setLayer(bones.root->layer());
    ResetTransform(part);

    auto& mesh = part.add<Runtime::SkinnedMesh>();
    mesh.mesh = source.mesh;
    mesh.setMaterials(source.materials());
    // The order of the bones is kept, and one without a match still takes its slot as null.
    // Leaving it out would shift those behind it, and the mesh refers to its bones by index.
    for (const auto& old : source.bones) mesh.bones.emplace_back(old ? bone(bones, old->name()) : nullptr);
    mesh.rootBone = requiredBone(bones, source.rootBone->name());
    return part;
}

SceneObject& AttachWeapon(std::string_view pathTemplate, SceneObject& joint, const SceneObject& root) {
    SceneObject& weapon = AttachFbx(pathTemplate, joint);
    weapon.setLayer(root.layer());
    if (const auto* renderer = weapon.below<Runtime::Renderer>()) renderer->object().setLayer(root.layer());
    return weapon;
}

// With "{0}/sword" this tries "Prefabs/sword", then "meshes/sword". If both fail, the warning
// names the second, since path holds the last one tried.
SceneObject& AttachFbx(std::string_view pathTemplate, SceneObject& joint) {
    const Runtime::Template* source = nullptr;
    std::string path;
    for (const char* folder : {TEMPLATES_FOLDER, MESHES_FOLDER}) {
        path = Runtime::format(pathTemplate, folder);
        source = Runtime::Resources::objectTemplate(path);
        if (source) break;
    }
    if (!source) reportMissing(path);
    SceneObject& attached = source ? Runtime::copy(*source) : Runtime::Scene::create("Missing weapon");
    attached.setParent(&joint);
    // Must follow setParent: the local values are relative to the joint, so the weapon ends up
    // exactly on it.
    ResetTransform(attached);
    return attached;
}

void ResetTransform(SceneObject& object) {
    object.setLocalPosition({});
    object.setLocalRotation({});
    object.setLocalScale(Runtime::Vector3::ONE);
}

}  // namespace Quorvane::Utils::MeshStitcher
