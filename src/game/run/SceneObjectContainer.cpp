/*
 * Lists the container's references under fixed names, so that a scene can fill them in.
 */
#include "game/run/SceneObjectContainer.h"

#include "common/ObjectPoolContainer.h"
#include "game/config/ChapterDef.h"
#include "runtime/base/Factory.h"
#include "runtime/physics/Collider.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/widgets/Graphic.h"
#include "scene/Gateway.h"

namespace Korvath::Scene {

// A new reference in the header stays unlisted until it has a line here, and a changed name no
// longer matches data stored under the old one.
void SceneObjectContainer::describe(Runtime::Fields& fields) {
    fields.ref("rootSceneObject", rootSceneObject);
    fields.ref("vfxPoolContainer", vfxPoolContainer);
    fields.ref("objectPoolContainer", objectPoolContainer);
    fields.ref("creaturesPoolContainer", creaturesPoolContainer);
    fields.ref("gateway", gateway);
    fields.ref("levelText", levelText);
    // Those listed as optional may be left empty, so whoever uses them has to test first.
    fields.optional("bossArch", bossArch);
    fields.optional("fullGround", fullGround);
    fields.optional("bottomCollider", bottomCollider);
    fields.optional("bottomBackground", bottomBackground);
    fields.ref("gridOrigin", gridOrigin);
    fields.optional("chapterDef", chapterDef);
    fields.optional("chapterId", chapterId);
}

}  // namespace Korvath::Scene

template struct Runtime::Registered<Korvath::Scene::SceneObjectContainer>;
