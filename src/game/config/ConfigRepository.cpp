/*
 * Stores the shared definitions of creatures, skills and chapters, and answers look-ups by id,
 * name, tags or shape. The Add methods fill the maps, and the getters hand out plain pointers that
 * the maps keep alive. The per-chapter indexes are built on the first request and then reused, so
 * definitions must be in place before that. The Make methods go from a definition to a live object
 * by the class name that it carries.
 */
#include "game/config/ConfigRepository.h"

#include <algorithm>

#include "battle/CreatureDef.h"
#include "battle/hero/ActiveSkill.h"
#include "battle/hero/IWeaponFeature.h"
#include "battle/skills/CreatureSkill.h"
#include "battle/skills/SkillDef.h"
#include "game/config/ChaptersConfig.h"
#include "game/config/CollectionExtenders.h"
#include "game/config/JsonChapterDef.h"
#include "runtime/base/Console.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Numbers.h"
#include "runtime/base/Text.h"
#include "services/DebugUtils.h"

namespace Korvath::Game::Config {

using ::Korvath::Config::Chapter::ChaptersConfig;
using ::Korvath::Config::Chapter::ChapterTemplatesRegistry;
using Model::Agents::CreatureTagExtensions;
using Model::Agents::MeshDescriptor;
using Model::Agents::MeshType;

namespace {

// A miss yields an empty shared pointer and so null. The result is not owned by the caller: it
// lives as long as the map or another owner holds the definition. The error text is formatted
// before the look-up, even when the key is found.
template <class Map, class Key>
auto find(const Map& all, const Key& key, std::string_view notFound) {
    return Game::Utils::GetOrDefault(all, key, {}, Runtime::format(notFound, key)).get();
}

// The check comes before set, so a duplicate leaves the first definition in place.
template <class Map, class Key, class Def>
void add(Map& all, const Key& key, const Def& def) {
    if (all.contains(key)) throw Runtime::ArgumentError(Runtime::format("There are two definitions of {0}.", key));
    all.set(key, def);
}

// The name must match exactly. The result refers into the shared ChaptersConfig, and so do the
// piece pointers that the callers keep.
const ChapterTemplatesRegistry& piecesOf(const std::string& chapterName) {
    const auto& all = ChaptersConfig::Instance().AllChapters;
    const auto found =
        std::find_if(all.begin(), all.end(), [&](const auto& registry) { return registry.name == chapterName; });
    if (found == all.end())
        throw Runtime::ArgumentError("ChaptersConfig has no map pieces for the chapter \"" + chapterName + "\".");
    return *found;
}

// Three by three for a corner of water.
int32_t cellsOf(const std::string& pieceId) {
    // Only the start of the id counts, so any suffix behind it gets the same mask. Each of the two
    // masks sets five of the nine bits.
    if (pieceId.starts_with("Water_Corner_SE")) return 0b100100111;
    if (pieceId.starts_with("Water_Corner_SW")) return 0b001001111;
    return MeshDescriptor::ALL_CELLS;
}

void AddToTemplateCache(ConfigRepository::TemplatesByShape& byShape,
                        const std::vector<ConfigRepository::ItemTemplate>& pieces, MeshType type) {
    for (const auto& piece : pieces) {
        const auto width = Runtime::toInt(piece.gridSize.x), height = Runtime::toInt(piece.gridSize.z);
        // Pieces that agree in type, width, height and cells share one list, in the order in which
        // they are added. A water corner differs in its cells, so it never lands among full pieces
        // of the same size. The depth along z serves as the height.
        byShape[{"", type, width, height, cellsOf(piece.id)}].push_back(&piece);
    }
}

// An object that can't be made is reported, and the battle goes on without it.
template <class Constructor, class... A>
auto make(const std::string& className, int32_t id, std::string_view problem, A&... arguments)
    -> decltype(Runtime::Factory<Constructor>::make(className, arguments...)) {
    // The factory may throw for a class name or from a constructor; catching it here means that
    // callers only have to deal with null.
    try {
        return Runtime::Factory<Constructor>::make(className, arguments...);
    } catch (const std::exception& error) {
        Runtime::Console::error(problem, id, Runtime::errorText(error));
        ::Korvath::Utils::DebugUtils::reportBug(error, false);
        return nullptr;
    }
}

}  // namespace

const ConfigRepository::CreatureDef* ConfigRepository::GetCreatureDef(int32_t id) const {
    return find(creatures, id, "Creature with id {0} is not found!");
}

const ConfigRepository::CreatureDef* ConfigRepository::GetCreatureDef(const std::string& templateName) const {
    return find(creaturesByName, templateName, "Creature with name {0} is not found!");
}

const ConfigRepository::SkillDef* ConfigRepository::GetSkillDef(int32_t id) const {
    return find(skills, id, "Skill with id {0} is not found!");
}

const ConfigRepository::ActiveSkillDef* ConfigRepository::GetActiveSkillDef(int32_t id) const {
    return find(activeSkills, id, "Active skill with id {0} is not found!");
}

// The map returns a pointer to the stored shared pointer, hence the two steps.
const ConfigRepository::JsonChapterDef* ConfigRepository::GetChapterDef(const std::string& id) const {
    const auto* def = chapterDefs.get(id);
    return def ? def->get() : nullptr;
}

const ConfigRepository::ItemTemplate& ConfigRepository::GetItemTemplate(const std::string& chapterName,
                                                                        const std::string& templateId) {
    // A prefix replaces the chapter that was passed in: "Chapter2:Rock" asked for in Chapter1
    // becomes a search for "Rock" in Chapter2. The split is at the first colon, and the rest goes
    // through the same check again.
    if (const size_t colon = templateId.find(':'); colon != std::string::npos)
        return GetItemTemplate(templateId.substr(0, colon), templateId.substr(colon + 1));
    if (!templates.contains(chapterName)) {
        // This must come before the entry is made: it throws for an unknown chapter, and an empty
        // entry left behind would pass for a finished index next time.
        const ChapterTemplatesRegistry& pieces = piecesOf(chapterName);
        auto& byId = templates[chapterName];
        for (const auto* list : {&pieces.permanentFeatures, &pieces.periodicFeatures, &pieces.water, &pieces.obstacles})
            for (const auto& piece : *list) byId.set(piece.id, &piece);
    }
    if (const auto* piece = templates.at(chapterName).get(templateId)) return **piece;
    throw Runtime::ArgumentError(Runtime::format("Prefab {0} not found in {1}", templateId, chapterName));
}

const ConfigRepository::CreaturesByTags& ConfigRepository::BuildOrGetCreatureRegistry(const std::string& chapterName) {
    const auto [byTags, isNew] = creatureRegistry.try_emplace(chapterName);
    // Filled only when the chapter is new here, so creatures added later don't show up in it. A
    // creature whose chapter is 3 belongs to "Chapter3"; a name that matches none keeps an empty
    // registry.
    if (isNew)
        for (const auto& [id, def] : creatures)
            if (Runtime::format("Chapter{0}", def->chapter) == chapterName)
                byTags->second[CreatureTagExtensions::RemoveUnusedTags(def->tags)].push_back(def.get());
    return byTags->second;
}

const ConfigRepository::TemplatesByShape& ConfigRepository::BuildOrGetTemplateRegistry(const std::string& chapterName) {
    if (const auto known = templateRegistry.find(chapterName); known != templateRegistry.end()) return known->second;
    // Looked up before the entry is made, so that an unknown chapter throws and leaves no empty
    // registry behind.
    const ChapterTemplatesRegistry& pieces = piecesOf(chapterName);
    TemplatesByShape& byShape = templateRegistry[chapterName];
    AddToTemplateCache(byShape, pieces.permanentFeatures, MeshType::permanent_feature);
    AddToTemplateCache(byShape, pieces.periodicFeatures, MeshType::periodic_feature);
    AddToTemplateCache(byShape, pieces.water, MeshType::water);
    AddToTemplateCache(byShape, pieces.obstacles, MeshType::obstacle);
    return byShape;
}

std::unique_ptr<Drund::Skills::CreatureSkill> ConfigRepository::MakeSkillInstance(
    int32_t id, Drund::Agents::Creature& agent) const {
    // An unknown id is logged by GetSkillDef, and its null passes through the other overload as
    // null.
    return MakeSkillInstance(GetSkillDef(id), agent);
}

std::unique_ptr<Drund::Skills::CreatureSkill> ConfigRepository::MakeSkillInstance(
    const SkillDef* def, Drund::Agents::Creature& agent) const {
    if (!def) return nullptr;
    return make<Drund::Skills::SkillByName>(def->skillType, def->id, "Exception while creating skill for def {0}: {1}",
                                            *def, agent);
}

std::unique_ptr<Model::Skills::Heroic::Active::ActiveSkill> ConfigRepository::MakeActiveSkillInstance(
    int32_t id, Drund::Agents::Hero& agent) const {
    const ActiveSkillDef* def = GetActiveSkillDef(id);
    if (!def) return nullptr;
    return make<Model::Skills::Heroic::Active::ActiveSkillByName>(
        def->skillType, def->id, "Exception while active skill for def {0}: {1}", *def, agent);
}

std::unique_ptr<Model::Skills::Heroic::Features::IWeaponFeature> ConfigRepository::MakeWeaponFeatureInstance(
    Drund::Skills::CreatureSkill* weapon, Drund::Agents::Creature& agent, Common::ResourceRarity rarity) const {
    // A missing weapon and a weapon without a feature both end in null, with no error. If the
    // making fails, the report carries the id of the weapon's definition.
    const auto* feature = weapon ? weapon->Def().weaponFeatureDef.get() : nullptr;
    if (!feature) return nullptr;
    return make<Model::Skills::Heroic::Features::FeatureByName>(feature->controllClass, weapon->Def().id,
                                                                "Exception while creating weapon feature def {0}: {1}",
                                                                *feature, *weapon, agent, rarity);
}

// Both maps share the one definition, so id and template name must each be unique.
void ConfigRepository::AddCreatureDef(std::shared_ptr<const CreatureDef> def) {
    add(creatures, def->id, def);
    add(creaturesByName, def->templateName, def);
}

void ConfigRepository::AddSkillDef(std::shared_ptr<const SkillDef> def) {
    add(skills, def->id, def);
    add(skillsByName, def->name, def);
}

void ConfigRepository::AddActiveSkillDef(std::shared_ptr<const ActiveSkillDef> def) { add(activeSkills, def->id, def); }

// Unlike the other Add methods, this one doesn't reject an id that is already known.
void ConfigRepository::AddChapterDef(const std::string& id, std::shared_ptr<const JsonChapterDef> def) {
    chapterDefs.set(id, std::move(def));
}

// Assigning a fresh repository drops the definitions together with the indexes built from them,
// which hold plain pointers to creatures. Pointers got from here earlier must not be used
// afterwards unless something else owns the definition.
void ConfigRepository::Clear() { *this = ConfigRepository(); }

}  // namespace Korvath::Game::Config
