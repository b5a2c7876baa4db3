/*
 * Gives out the picture of a chapter and keeps its island active only while it is wanted. LookAt
 * marks an island and leaves it on until its picture has been drawn often enough; onFrame switches
 * off the ones that nobody marked since it last ran.
 */
#include "gui/menu/ChapterIslands.h"

#include <utility>

#include "data/ResourceManager.h"
#include "gui/Shortcuts.h"
#include "runtime/base/Factory.h"
#include "runtime/drawing/Picture.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/Scene.h"

namespace Korvath::GUI::ChapterSelection {

constexpr int WIDTH = 860, HEIGHT = 774;  // of the pictures
constexpr int ENOUGH = 3;                 // drawings, for ever: nothing moves there

void ChapterIslands::Island::describe(Runtime::Fields& fields) { fields.ref("object", object); }
void ChapterIslands::describe(Runtime::Fields& fields) { fields.record("islands", islands); }

ChapterIslands::Island* ChapterIslands::IslandOf(int32_t chapter) {
    auto* all = Runtime::Scene::one<ChapterIslands>();
    // Chapter 0 and the −1 of a card without a chapter wrap round to a huge index, so the one
    // comparison below turns them away too.
    const auto index = static_cast<size_t>(chapter) - 1;
    return all && index < all->islands.size() ? &all->islands[index] : nullptr;
}

const Runtime::Picture* ChapterIslands::PictureOf(int32_t chapter) {
    const std::string name = "ZoneChapter" + std::to_string(chapter);
    if (IslandOf(chapter)) return &Runtime::Picture::live(name, WIDTH, HEIGHT);
    return resources().GetSprite(name);
}

void ChapterIslands::LookAt(int32_t chapter) {
    Island* island = IslandOf(chapter);
    if (!island) return;
    island->seen = true;
    island->object->setActive(PictureOf(chapter)->timesDrawn() < ENOUGH);
}

void ChapterIslands::onFrame() {
    // Reading the mark also clears it, so one call of LookAt lasts for a single pass.
    for (Island& island : islands)
        if (!std::exchange(island.seen, false)) island.object->setActive(false);
}

}  // namespace Korvath::GUI::ChapterSelection

template struct Runtime::Registered<Korvath::GUI::ChapterSelection::ChapterIslands>;
