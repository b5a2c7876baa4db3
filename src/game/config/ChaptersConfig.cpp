/*
 * Describes the fields of the chapters' map pieces to the runtime and keeps one shared copy of the
 * asset, which Instance() loads on first use.
 */
#include "game/config/ChaptersConfig.h"

#include <optional>

#include "runtime/scene/Fields.h"
#include "runtime/scene/Resources.h"
#include "runtime/scene/World.h"

namespace Korvath::Config::Chapter {

namespace {
std::optional<ChaptersConfig> loaded;
// After the reset the next Instance() loads the asset again. References and pointers into the old
// copy must not be used past this point.
const Runtime::OnClear forget([] { loaded.reset(); });
}  // namespace

void ChapterItemTemplateRecord::describe(Runtime::Fields& fields) {
    fields.value("template", sceneTemplate);
    fields.value("id", id);
    fields.value("aliases", aliases);
    fields.value("gridSize", gridSize);
    fields.value("gridSizeRaw", gridSizeRaw);
    fields.value("sceneSize", sceneSize);
}

void ChapterTemplatesRegistry::describe(Runtime::Fields& fields) {
    fields.value("name", name);
    fields.value("fortuneWheelStages", fortuneWheelStages);
    fields.record("obstacles", obstacles);
    fields.record("water", water);
    fields.record("periodicFeatures", periodicFeatures);
    fields.record("permanentFeatures", permanentFeatures);
}

void ChaptersConfig::describe(Runtime::Fields& fields) { fields.record("AllChapters", AllChapters); }

const ChaptersConfig& ChaptersConfig::Instance() {
    // Without the asset an empty config is stored, so later calls don't look for it again.
    if (!loaded) loaded = Runtime::Resources::asset<ChaptersConfig>("ChaptersConfig").value_or(ChaptersConfig());
    return *loaded;
}

}  // namespace Korvath::Config::Chapter
