#pragma once

#include <cstdint>
#include <vector>

#include "runtime/base/Names.h"

namespace Korvath::Model::Levels {

// The tutorial level of one hero.
struct TutorialDef {
    const Runtime::Template* sceneTemplate = nullptr;
    int32_t heroId = 0;

    void describe(Runtime::Fields& fields);
};

// The level objects that no chapter brings: an asset, loaded when somebody first asks for it.
struct TutorialHolder {
    std::vector<TutorialDef> tutorialDefs;
    const Runtime::Template* levelStub = nullptr;  // the empty level that a JSON level fills

    static const TutorialHolder& Instance();
    void describe(Runtime::Fields& fields);
};

}  // namespace Korvath::Model::Levels
