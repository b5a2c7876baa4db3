/*
 * Declares one component that gathers a battle scene's roots, pools, gateway and ground parts, so
 * that runners can reach them from a single place. It has no logic beyond listing them in
 * describe.
 */
#pragma once

#include "runtime/base/Names.h"
#include "runtime/base/Ref.h"
#include "runtime/scene/Component.h"

namespace Korvath::GUI::Scene {
class Gateway;
}
namespace Korvath::Game::Config {
class ChapterDef;
namespace Chapter {
class ChapterId;
}
}  // namespace Korvath::Game::Config
namespace Korvath::Utils {
class ObjectPoolContainer;
}

namespace Korvath::Scene {

// What every battle scene names for the runners.
class SceneObjectContainer : public Runtime::Component {
public:
    void describe(Runtime::Fields& fields) override;

    Runtime::Ref<Runtime::SceneObject> rootSceneObject;
    // Three separate references of one type: mixing them up compiles without complaint, so go by
    // the field name.
    Runtime::Ref<::Korvath::Utils::ObjectPoolContainer> vfxPoolContainer;
    Runtime::Ref<::Korvath::Utils::ObjectPoolContainer> objectPoolContainer;
    Runtime::Ref<::Korvath::Utils::ObjectPoolContainer> creaturesPoolContainer;
    Runtime::Ref<GUI::Scene::Gateway> gateway;
    Runtime::Ref<Runtime::Text> levelText;
    // Optional in describe, as are the ground and bottom parts below; a scene may have none of
    // them.
    Runtime::Ref<Runtime::SceneObject> bossArch;
    Runtime::Ref<Runtime::BoxCollider> fullGround;
    Runtime::Ref<Runtime::SceneObject> bottomCollider;
    Runtime::Ref<Runtime::SceneObject> bottomBackground;
    Runtime::Ref<Runtime::SceneObject> gridOrigin;
    Runtime::Ref<Game::Config::ChapterDef> chapterDef;  // for a scene without a chapter file
    Runtime::Ref<Game::Config::Chapter::ChapterId> chapterId;
};

}  // namespace Korvath::Scene
