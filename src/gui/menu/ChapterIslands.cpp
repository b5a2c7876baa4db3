#include "gui/menu/ChapterIslands.h"

#include "data/ResourceManager.h"
#include "runtime/base/Factory.h"
#include "runtime/drawing/Picture.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/Scene.h"
#include "services/GameRegister.h"

namespace Korvath::GUI::ChapterSelection {

static const Runtime::Registered<Runtime::Component(), ChapterIslands> registered;

constexpr int WIDTH = 1000, HEIGHT = 900;  // of the pictures, for cards that grow as large as that in a window

void ChapterIslands::describe(Runtime::Fields& fields) { fields.ref("islands", islands); }

Runtime::SceneObject* ChapterIslands::IslandOf(int32_t chapter) {
    const auto* all = Runtime::Scene::one<ChapterIslands>();
    const auto index = static_cast<size_t>(chapter) - 1;
    return all && index < all->islands.size() ? all->islands[index].get() : nullptr;
}

const Runtime::Picture* ChapterIslands::PictureOf(int32_t chapter) {
    const std::string name = "ZoneChapter" + std::to_string(chapter);
    if (IslandOf(chapter)) return &Runtime::Picture::live(name, WIDTH, HEIGHT);
    return GameRegister::Get<Resources::ResourceManager>()->GetSprite(name);
}

void ChapterIslands::SetSeen(int32_t chapter, bool seen) {
    if (auto* island = IslandOf(chapter)) island->setActive(seen);
}

}  // namespace Korvath::GUI::ChapterSelection
