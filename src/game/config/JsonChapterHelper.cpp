/*
 * Turns a chapter's JSON record into a JsonChapterDef. LoadChapterDef fetches the file and passes
 * its first record to MakeChapterDef, which reads the plain numbers and then hands the same record
 * to one parser per section. Regular and boss stages both go through ParseLevels, which in turn
 * uses ParseCreatures and ParseMeshes. The parsers keep no state: they either return a value or
 * append to the chapter under construction. Keys read with an OrThrow call must be present, while
 * optional sections become empty lists or an empty optional.
 */
#include "game/config/JsonChapterHelper.h"

#include <charconv>

#include "common/Metric.h"
#include "data/JsonConfigLoader.h"
#include "game/config/DefinitionReading.h"
#include "game/config/JsonCreatureHelper.h"

namespace Korvath::Game::Config {

using namespace Chapter;
using namespace Chapter::Json;
using ::Korvath::Utils::Metric;
using Model::Agents::MeshDescriptor;
using Model::Agents::MeshType;
using Runtime::Value;
using Runtime::Vector3;

namespace {

// Lets a loop treat a missing collection like an empty one. Collections that must exist are read
// with GetCollectionOrThrow instead.
Cfg::Items itemsOf(const Value& record, std::string_view key) {
    return Cfg::GetCollection(record, key).value_or(Cfg::Items());
}

// The element type is whatever convert returns, so ParseFloat gives a vector of floats and
// ParseInt one of integers. The call inside decltype is never executed; it only names that type.
template <class Convert>
auto ParseNumbers(const Value& record, std::string_view key, Convert convert) {
    std::vector<decltype(convert(record, key))> numbers;
    for (const Value& number : Cfg::GetCollectionOrThrow(record, key)) numbers.push_back(convert(number, key));
    return numbers;
}

// The position record itself is mandatory for creatures and meshes alike.
RelativeVector2 ParsePosition(const Value& record) {
    const Value& position = Cfg::GetRecOrThrow(record, "position");
    return {Cfg::GetFloat(position, "x"), Cfg::GetFloat(position, "y")};
}

// Rotation may be left out, but once the key is there it must hold a record, or the call throws.
Vector3 ParseRotation(const Value& record) {
    if (!record.get("rotation")) return {};
    const Value& rotation = Cfg::GetRecOrThrow(record, "rotation");
    return {Cfg::GetFloat(rotation, "x"), Cfg::GetFloat(rotation, "y"), Cfg::GetFloat(rotation, "z")};
}

// The occupied cells as binary digits.
int32_t ParseMatrix(const std::string& digits) {
    uint32_t mask = 0;
    // The mask is parsed unsigned so that 32 digits fit: 32 ones overflow a signed integer but
    // here become -1 after the cast. "101" gives 5. With "102" parsing stops before the 2, end
    // falls short of the text's end, and the error below is thrown.
    const auto [end, problem] = std::from_chars(digits.data(), digits.data() + digits.size(), mask, 2);
    if (problem == std::errc() && end == digits.data() + digits.size() && !digits.empty())
        return static_cast<int32_t>(mask);
    throw Runtime::FormatError("\"matrix\": Expected at most 32 binary digits, found " + digits + ".");
}

MeshDescriptor ParseDescriptor(const Value& record) {
    MeshDescriptor descriptor;
    // A text id is enough by itself: the shape keys are then not read, and the descriptor keeps
    // its defaults for them.
    if (const Value* id = record.get("id"); id && id->isText()) {
        descriptor.id = id->toText();
        return descriptor;
    }
    // Without a matrix, 31 ones are parsed, which is 2147483647: every bit set except the sign
    // bit.
    descriptor.matrix = ParseMatrix(Cfg::GetString(record, "matrix", std::string(31, '1')));
    descriptor.type = Cfg::GetEnumOrThrow<MeshType>(record, "type");
    descriptor.width = Cfg::GetIntOrThrow(record, "width");
    descriptor.height = Cfg::GetIntOrThrow(record, "height");
    return descriptor;
}

// Despite the name, the pair holds the minimum first, as MinMax expects.
JsonHpLevelRange::MinMax ParseMaxMin(const Value& record, std::string_view key) {
    const Value& range = Cfg::GetRecOrThrow(record, key);
    return {Cfg::GetFloat(range, "min"), Cfg::GetFloat(range, "max")};
}

}  // namespace

std::shared_ptr<const JsonChapterDef> JsonChapterHelper::LoadChapterDef(const std::string& id) {
    std::shared_ptr<const JsonChapterDef> def;
    // The result leaves through the captured def, because the work runs inside a callback that
    // adds the chapter to any error. An early return there leaves def null.
    explained("The chapter " + id + " can't be read: ", [&] {
        const auto parsing = Metric::Start("first parse chapter: " + id);
        const auto records = JsonConfigLoader().Load("Configs/Chapters/" + id + ".json");
        parsing.Stop();
        if (records.empty()) return;
        const auto processing = Metric::Start("first process chapter: " + id);
        // Only the first record of the file counts; further ones are ignored.
        def = MakeChapterDef(records.front().value);
        processing.Stop();
    });
    return def;
}

// The chapter stays writable while the parsers fill it and becomes const on return, so callers can
// share it without changing it. An exception from any parser discards the half-filled object.
std::shared_ptr<const JsonChapterDef> JsonChapterHelper::MakeChapterDef(const Value& record) {
    auto def = std::make_shared<JsonChapterDef>();
    def->id = Cfg::GetInt(record, "id");
    def->name = Cfg::GetStringOrThrow(record, "name");
    def->initialDamageBonusPc = Cfg::GetIntOrThrow(record, "initialDamageBonusPc");
    def->initialHpBonusPc = Cfg::GetIntOrThrow(record, "initialHpBonusPc");
    def->initialCoinBonusPc = Cfg::GetIntOrThrow(record, "initialCoinBonusPc");
    def->hpGrowthPc = Cfg::GetIntOrThrow(record, "hpGrowthPc");
    def->coinGrowthPc = Cfg::GetIntOrThrow(record, "coinGrowthPc");
    def->xpGrowthPc = Cfg::GetIntOrThrow(record, "xpGrowthPc");
    def->height = Cfg::GetInt(record, "height");
    ParseStages(record, *def);
    ParseTutorials(record, *def);
    def->bossDef = ParseBossStage(record, "bossDef");
    def->lastBossDef = ParseBossStage(record, "lastBossDef");
    def->defaultHpLevelRange = ParseHpParse(record, "defaultHpLevelRange");
    def->eliteHpLevelRange = ParseHpParse(record, "eliteHpLevelRange");
    return def;
}

// Each range is built in place inside the chapter. The reference stays valid through the loop
// body, as nothing there adds to stageDefs; keep it so, since growth could move the elements.
void JsonChapterHelper::ParseStages(const Value& record, JsonChapterDef& def) {
    for (const Value& item : Cfg::GetCollectionOrThrow(record, "stageDefs")) {
        JsonChapterStageDef& range = def.stageDefs.emplace_back();
        range.height = Cfg::GetInt(item, "height");
        range.stageType = Cfg::GetEnumOrThrow<StageType>(item, "stageType");
        // Regular ranges have one whole number each for extraDamage and extraHp, 1 by default,
        // stored as float. Boss ranges have lists of numbers instead.
        range.extraDamage = static_cast<float>(Cfg::GetInt(item, "extraDamage", 1));
        range.extraHp = static_cast<float>(Cfg::GetInt(item, "extraHp", 1));
        range.fromStage = Cfg::GetIntOrThrow(item, "fromStage");
        range.toStage = Cfg::GetIntOrThrow(item, "toStage");
        range.levels = ParseLevels(item);
    }
}

// The constructor has already put the hero's own level into the range, so a record with two levels
// ends up with three, the file's two coming last. All of them share the heroId of the range.
void JsonChapterHelper::ParseTutorials(const Value& record, JsonChapterDef& def) {
    for (const Value& item : itemsOf(record, "tutorialDefs")) {
        const int32_t heroId = Cfg::GetInt(item, "RequiredHeroId");
        JsonTutorialChapterStageDef& range = def.tutorialDefs.emplace_back(heroId);
        for (const Value& level : itemsOf(item, "levels"))
            range.levels.push_back(
                std::make_shared<JsonTutorialChapterStageLevel>(Cfg::GetString(level, "prefab"), heroId));
    }
}

// Serves both bossDef and lastBossDef, each of which may be absent. Once the record exists, its
// stage type, levels and three number lists are mandatory.
std::optional<JsonChapterBossDef> JsonChapterHelper::ParseBossStage(const Value& record, std::string_view key) {
    const Value* item = Cfg::GetRec(record, key);
    if (!item) return std::nullopt;
    JsonChapterBossDef boss;
    boss.stageType = Cfg::GetEnumOrThrow<StageType>(*item, "stageType");
    boss.levels = ParseLevels(*item);
    boss.extraDamage = ParseNumbers(*item, "extraDamage", Cfg::ParseFloat);
    boss.extraHp = ParseNumbers(*item, "extraHp", Cfg::ParseFloat);
    boss.stages = ParseNumbers(*item, "stages", Cfg::ParseInt);
    return boss;
}

std::optional<JsonHpLevelRange> JsonChapterHelper::ParseHpParse(const Value& record, std::string_view key) {
    const Value* item = Cfg::GetRec(record, key);
    if (!item) return std::nullopt;
    JsonHpLevelRange range;
    // The enum's own names serve as keys, so a range that is present must hold a min and max
    // record for each listed difficulty. A new difficulty therefore has to be added to the chapter
    // files that give ranges.
    for (const auto& [difficulty, name] : Runtime::valuesOf<JsonHpDifficulty>())
        range.values.set(difficulty, ParseMaxMin(*item, name));
    return range;
}

// The argument is the record of a range or boss, not its level list, which is looked up here and
// must exist.
StageLevels JsonChapterHelper::ParseLevels(const Value& rangeRecord) {
    StageLevels levels;
    for (const Value& item : Cfg::GetCollectionOrThrow(rangeRecord, "levels")) {
        auto level = std::make_shared<JsonChapterStageLevel>();
        level->name = Cfg::GetString(item, "name");
        level->height = Cfg::GetInt(item, "height");
        level->creatures = ParseCreatures(item);
        level->meshes = ParseMeshes(item, "meshes");
        level->walkableMeshes = ParseMeshes(item, "walkableMeshes");
        // The waves key makes totalWaves and waveCooldownSec mandatory; without it the level's
        // defaults stay. The creatures read above belong to the level itself, while each wave
        // record brings its own list under the same key.
        if (const auto waves = Cfg::GetCollection(item, "waves")) {
            level->TotalWaves = Cfg::GetIntOrThrow(item, "totalWaves");
            level->WaveCooldownSec = Cfg::GetIntOrThrow(item, "waveCooldownSec");
            for (const Value& wave : *waves)
                level->waves.push_back({Cfg::GetStringOrThrow(wave, "name"), ParseCreatures(wave)});
        }
        levels.push_back(std::move(level));
    }
    return levels;
}

std::vector<CreatureInfo> JsonChapterHelper::ParseCreatures(const Value& record) {
    std::vector<CreatureInfo> creatures;
    for (const Value& item : itemsOf(record, "creatures")) {
        CreatureInfo& creature = creatures.emplace_back();
        // A missing monsterId becomes -1, which keeps it distinct from an id of 0.
        creature.monsterId = Cfg::GetInt(item, "monsterId", -1);
        creature.templateName = Cfg::GetString(item, "prefab");
        creature.position = ParsePosition(item);
        creature.rotation = ParseRotation(item);
        // A creature without hp gets the difficulty whose value is zero, so reordering that enum
        // would change such creatures.
        creature.hpDifficulty = Cfg::GetEnum(item, "hp", JsonHpDifficulty{});
        creature.tags = JsonCreatureHelper::ParseTags(itemsOf(item, "tags"));
    }
    return creatures;
}

std::vector<MeshInfo> JsonChapterHelper::ParseMeshes(const Value& record, std::string_view key) {
    std::vector<MeshInfo> meshes;
    for (const Value& item : itemsOf(record, key)) {
        MeshInfo& mesh = meshes.emplace_back();
        mesh.position = ParsePosition(item);
        mesh.rotation = ParseRotation(item);
        // A mesh without a descriptor record keeps the default one; only its position is
        // mandatory.
        if (const Value* descriptor = Cfg::GetRec(item, "descriptor")) mesh.descriptor = ParseDescriptor(*descriptor);
    }
    return meshes;
}

}  // namespace Korvath::Game::Config
