#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/config/JsonChapterDef.h"
#include "runtime/base/Json.h"

namespace Korvath::Game::Config {

// Reads a chapter's file. What is missing or of the wrong kind is an error that names the key.
class JsonChapterHelper {
public:
    using JsonChapterDef = Chapter::Json::JsonChapterDef;

    // A chapter by its id, from its own file; null when that holds no record. Errors name the chapter.
    static std::shared_ptr<const JsonChapterDef> LoadChapterDef(const std::string& id);
    static std::shared_ptr<const JsonChapterDef> MakeChapterDef(const Runtime::Value& record);

private:
    using Levels = Chapter::StageLevels;
    using BossDef = Chapter::Json::JsonChapterBossDef;

    static void ParseStages(const Runtime::Value& record, JsonChapterDef& def);
    static void ParseTutorials(const Runtime::Value& record, JsonChapterDef& def);
    static std::optional<BossDef> ParseBossStage(const Runtime::Value& record, std::string_view key);
    static std::optional<Chapter::Json::JsonHpLevelRange> ParseHpParse(const Runtime::Value& record,
                                                                       std::string_view key);
    static Levels ParseLevels(const Runtime::Value& rangeRecord);
    static std::vector<Chapter::CreatureInfo> ParseCreatures(const Runtime::Value& record);
    static std::vector<Chapter::MeshInfo> ParseMeshes(const Runtime::Value& record, std::string_view key);
};

}  // namespace Korvath::Game::Config
