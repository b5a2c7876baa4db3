#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "battle/ClassesByName.h"
#include "battle/CreatureTag.h"
#include "battle/MeshDescriptor.h"
#include "runtime/base/Ordered.h"

namespace Korvath::Config::Chapter {
struct ChapterItemTemplateRecord;
}
namespace Korvath::Game::Config::Chapter::Json {
struct JsonChapterDef;
}
namespace Korvath::Model::Agents {
struct CreatureDef;
}

namespace Korvath::Game::Config {

// Every definition that the battle builds its agents from. They are read at start, shared, and never change; chapters
// join when they are first played.
class ConfigRepository {
public:
    using CreatureDef = Model::Agents::CreatureDef;
    using SkillDef = Drund::Skills::SkillDef;
    using ActiveSkillDef = Model::Skills::Heroic::Active::ActiveSkillDef;
    using JsonChapterDef = Chapter::Json::JsonChapterDef;
    using ItemTemplate = ::Korvath::Config::Chapter::ChapterItemTemplateRecord;
    template <class T>
    using ById = Runtime::OrderedMap<int32_t, std::shared_ptr<const T>>;
    template <class T>
    using ByName = Runtime::OrderedMap<std::string, std::shared_ptr<const T>>;

    // Null for an unknown id or name, with an error in the console.
    const CreatureDef* GetCreatureDef(int32_t id) const;
    const CreatureDef* GetCreatureDef(const std::string& templateName) const;
    const SkillDef* GetSkillDef(int32_t id) const;
    const ActiveSkillDef* GetActiveSkillDef(int32_t id) const;
    const JsonChapterDef* GetChapterDef(const std::string& id) const;  // null without an error

    // A map piece of the chapter, or of another one: "Chapter2:Rock". An unknown one is an error.
    const ItemTemplate& GetItemTemplate(const std::string& chapterName, const std::string& templateId);

    // What a chapter has of some traits, and which of its map pieces have some shape.
    using CreaturesByTags = std::map<Model::Agents::CreatureTag, std::vector<const CreatureDef*>>;
    using TemplatesByShape = std::map<Model::Agents::MeshDescriptor, std::vector<const ItemTemplate*>>;
    const CreaturesByTags& BuildOrGetCreatureRegistry(const std::string& chapterName);
    const TemplatesByShape& BuildOrGetTemplateRegistry(const std::string& chapterName);

    // The classes that definitions name. Without a definition there is none; a class that can't be made is reported.
    std::unique_ptr<Drund::Skills::CreatureSkill> MakeSkillInstance(int32_t id, Drund::Agents::Creature& agent) const;
    std::unique_ptr<Drund::Skills::CreatureSkill> MakeSkillInstance(const SkillDef* def,
                                                                    Drund::Agents::Creature& agent) const;
    std::unique_ptr<Model::Skills::Heroic::Active::ActiveSkill> MakeActiveSkillInstance(
        int32_t id, Drund::Agents::Hero& agent) const;
    std::unique_ptr<Model::Skills::Heroic::Features::IWeaponFeature> MakeWeaponFeatureInstance(
        Drund::Skills::CreatureSkill* weapon, Drund::Agents::Creature& agent, Common::ResourceRarity rarity) const;

    // An id or name that is there already is an error.
    void AddCreatureDef(std::shared_ptr<const CreatureDef> def);
    void AddSkillDef(std::shared_ptr<const SkillDef> def);
    void AddActiveSkillDef(std::shared_ptr<const ActiveSkillDef> def);
    void AddChapterDef(const std::string& id, std::shared_ptr<const JsonChapterDef> def);

    const ById<CreatureDef>& GetCreatures() const { return creatures; }
    const ByName<CreatureDef>& GetCreaturesByName() const { return creaturesByName; }
    const ById<SkillDef>& GetSkills() const { return skills; }
    const ByName<SkillDef>& GetSkillsByName() const { return skillsByName; }
    const ById<ActiveSkillDef>& GetActiveSkills() const { return activeSkills; }
    bool IsCreaturesEmpty() const { return creatures.empty(); }
    // Before the weapons are loaded nobody needs to ask for one.
    bool empty() const { return skills.empty(); }
    void Clear();

private:
    ById<CreatureDef> creatures;
    ByName<CreatureDef> creaturesByName;
    ById<SkillDef> skills;
    ByName<SkillDef> skillsByName;
    ById<ActiveSkillDef> activeSkills;
    ByName<JsonChapterDef> chapterDefs;
    // By chapter; made when they are first asked for.
    Runtime::OrderedMap<std::string, Runtime::OrderedMap<std::string, const ItemTemplate*>> templates;
    std::map<std::string, CreaturesByTags> creatureRegistry;
    std::map<std::string, TemplatesByShape> templateRegistry;
};

}  // namespace Korvath::Game::Config
