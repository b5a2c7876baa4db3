#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "runtime/base/Names.h"
#include "runtime/base/Vectors.h"

// The look of the chapters: an asset, loaded when the first chapter asks for it.
namespace Korvath::Config::Chapter {

// One map piece and the id by which levels name it.
struct ChapterItemTemplateRecord {
    static constexpr float GRID_SIZE_RATIO = 0.92f;  // cells in a unit

    const Runtime::Template* sceneTemplate = nullptr;
    std::string id;
    std::vector<std::string> aliases;
    Runtime::Vector3 gridSize;     // in cells, whole ones …
    Runtime::Vector3 gridSizeRaw;  // … and as measured
    Runtime::Vector3 sceneSize;

    void describe(Runtime::Fields& fields);
};

struct ChapterTemplatesRegistry {
    std::string name;
    std::vector<int32_t> fortuneWheelStages;  // behind which the wheel appears
    std::vector<ChapterItemTemplateRecord> obstacles;
    std::vector<ChapterItemTemplateRecord> water;
    std::vector<ChapterItemTemplateRecord> periodicFeatures;
    std::vector<ChapterItemTemplateRecord> permanentFeatures;

    void describe(Runtime::Fields& fields);
};

struct ChaptersConfig {
    std::vector<ChapterTemplatesRegistry> AllChapters;

    static const ChaptersConfig& Instance();
    void describe(Runtime::Fields& fields);
};

}  // namespace Korvath::Config::Chapter
