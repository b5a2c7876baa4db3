/*
 * Loads one shared set of tutorial level definitions on demand and binds its fields to their names
 * in the asset.
 */
#include "battle/levels/TutorialHolder.h"

#include <optional>

#include "runtime/scene/Fields.h"
#include "runtime/scene/Resources.h"
#include "runtime/scene/World.h"

namespace Korvath::Model::Levels {

namespace {
std::optional<TutorialHolder> loaded;
// A reference from Instance dies with this reset; the next call loads anew.
const Runtime::OnClear forget([] { loaded.reset(); });
}  // namespace

const TutorialHolder& TutorialHolder::Instance() {
    // Without the asset an empty holder is kept, so later calls don't search again.
    if (!loaded) loaded = Runtime::Resources::asset<TutorialHolder>("TutorialHolder").value_or(TutorialHolder());
    return *loaded;
}

void TutorialDef::describe(Runtime::Fields& fields) {
    fields.value("template", sceneTemplate);
    fields.value("heroId", heroId);
}

void TutorialHolder::describe(Runtime::Fields& fields) {
    fields.record("tutorialDefs", tutorialDefs);
    fields.value("levelStub", levelStub);
}

}  // namespace Korvath::Model::Levels
