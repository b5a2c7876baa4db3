/*
 * Checks how weapon and creature records become definitions, above all records that copy another
 * one, and how whole folders of files are loaded into a repository. Definitions works on records
 * in memory, DefinitionFiles on files in a temporary folder together with the log lines they
 * cause. A reference is looked up in the repository, so the source has to be added before its
 * copy. Copies must leave their source untouched, which several tests verify on the source after
 * the copy is made.
 */
#include <gtest/gtest.h>

#include "../../common/PlayTest.h"
#include "battle/Creature.h"
#include "battle/CreatureDef.h"
#include "battle/skills/CreatureSkill.h"
#include "data/Enums.h"
#include "game/config/ChaptersConfig.h"
#include "game/config/ConfigRepository.h"
#include "game/config/JsonConfigResolver.h"
#include "game/config/JsonCreatureHelper.h"
#include "game/config/JsonSkillHelper.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Files.h"
#include "scene/ai/BotFsmController.h"

using namespace Korvath::Game::Config;
using Drund::Skills::CreatureSkill;
using Korvath::Model::Agents::CreatureTag;
using Korvath::Model::Agents::MeshType;
using Korvath::Model::Common::SoundKey;
using Runtime::parseJson;

// Classes for records that only need one to exist.
namespace {
// The unused pointer argument only lets the compiler work out Base and A from a function type. The
// registered maker returns null, so these names pass a lookup but can't produce a working object.
template <class Base, class... A>
void know(Base (*)(A...), const std::string& name) {
    Runtime::Factory<Base(A...)>::add(name, [](A...) -> std::unique_ptr<Base> { return nullptr; });
}
// The value is of no interest; its initializer registers the names before the tests run. They are
// written in full here, while a record says "Test.Blow" and the reader puts
// "Korvath.Model.Skills." in front.
const bool known = [] {
    constexpr Drund::Skills::SkillByName* skill = nullptr;
    constexpr com::quorvane::ai::state::FsmByName* mind = nullptr;
    know(skill, "Korvath.Model.Skills.Test.Blow");
    know(skill, "Korvath.Model.Skills.Test.Shot");
    know(mind, "Korvath.Game.Ai.FsmTest");
    return true;
}();

class Definitions : public testing::Test {
protected:
    void weapon(std::string_view record) {
        repository.AddSkillDef(std::make_shared<const Drund::Skills::SkillDef>(skill(record)));
    }
    void creature(std::string_view record) {
        repository.AddCreatureDef(std::make_shared<const Korvath::Model::Agents::CreatureDef>(
            JsonCreatureHelper::MakeCreatureDef(parseJson(record), repository)));
    }
    // Makes the definition without storing it, so a later record can't refer to it; weapon()
    // stores it as well.
    Drund::Skills::SkillDef skill(std::string_view record) {
        return JsonSkillHelper::MakeSkillDef(parseJson(record), repository);
    }
    std::string failure(std::string_view record) {
        try {
            skill(record);
            return "none";
        } catch (const std::exception& error) {
            return Runtime::errorMessage(error);
        }
    }

    ConfigRepository repository;
};

}  // namespace

TEST_F(Definitions, ACopiedWeaponTakesWhatItDoesNotGive) {
    weapon(R"({"id":1,"name":"Axe","skillType":"Test.Blow","damage":50,"range":3,"effectType":"Shields",
        "animationTypeId":7,"attackTimeStamps":[0.3,0.6],"customParams":{"a":1},"epicFeature":{"descriptionKey":"X"},
        "missile":{"prefab":"Ball","speed":5,"movementParams":{"turn":1}},"sounds":{"attack":"Swing"}})");
    const auto copy = skill(R"({"ref":"Axe","id":2,"name":"Huge","skillType":"Test.Shot","range":0,
        "customParams":{"a":2},"missile":{"speed":6,"movementParams":{"turn":2}},"sounds":{"Death":"Fall"}})");
    // The source decides the type even though the copy names Test.Shot. Damage, time stamps,
    // missile prefab and sounds carry over, and a given 0 still replaces the range of 3. The
    // animation, effect and epic feature don't carry over and return to their defaults.
    EXPECT_EQ(copy.skillType, "Korvath.Model.Skills.Test.Blow");
    EXPECT_EQ(copy.damage, 50);
    EXPECT_EQ(copy.range, 0);
    EXPECT_EQ(copy.attackTimeStamps, (std::vector{0.3f, 0.6f}));
    EXPECT_EQ(copy.animationTypeId, 1);
    EXPECT_EQ(copy.effectType, Korvath::Game::Scene::Effects::CreatureEffectType::None);
    EXPECT_EQ(copy.weaponFeatureDef, nullptr);
    EXPECT_EQ(copy.missileDef->templateName, "Ball");
    EXPECT_EQ(copy.missileDef->speed, 6);
    EXPECT_EQ(copy.sounds.at(SoundKey::Attack), "Swing");
    EXPECT_EQ(copy.ToString(), "WeaponDef (2: Huge, dmg: 50");

    const auto& source = *repository.GetSkillDef(1);
    EXPECT_EQ(source.missileDef->speed, 5);
    EXPECT_EQ(source.missileDef->movementParams, parseJson(R"({"turn":1})")) << "a copy changes its own map";
    EXPECT_EQ(source.customParams, parseJson(R"({"a":1})"));
    // The number is cut to its low eight bits: 300 - 256 = 44.
    EXPECT_EQ(skill(R"({"id":3,"skillType":"Test.Blow","animationTypeId":300})").animationTypeId, 44);
}

TEST_F(Definitions, ABadWeaponTellsWhatIsWrong) {
    const std::pair<const char*, const char*> cases[] = {
        {R"({"refId":9})", "Ref skill with id 9 doesn't exist or isn't created yet!"},
        {R"({"ref":"No"})", "Ref skill with name No doesn't exist or isn't created yet!"},
        {R"({"id":5,"name":"Axe"})", "Exception while populating skill def Axe(5): "},
        {R"({"id":5})", "Skill type is missing in json record 5!"},
        {R"({"id":5,"skillType":"None"})", "Skill type Korvath.Model.Skills.None not found for json record 5"},
        {R"({"skillType":"Test.Blow","attackTimeStamps":[0.3,1]})", "\"attackTimeStamps\""},
        {R"({"id":5,"name":"A","skillType":"Test.Blow","missile":{}})",
         "Prefab is missing in missile record for skill 5:A!"},
        {R"({"skillType":"Test.Blow","epicFeature":{"controllClass":"No"}})", "Controller class No not found"},
        {R"({"skillType":"Test.Blow","totalTime":"soon"})", "\"totalTime\""}};
    // The message also holds the text of outer steps, so only a part is compared. That is how a
    // record without a type can be checked for both the "populating" text and its cause.
    for (const auto& [record, message] : cases)
        EXPECT_NE(failure(record).find(message), std::string::npos) << record << "\n" << failure(record);
}

TEST_F(Definitions, ACopiedCreatureChangesItsSkillsByPosition) {
    creature(R"({"id":1,"prefab":"Bat","ai":"Test","tags":["fly","elite"],"aiParams":{"wait":1},
        "skills":[{"id":11,"skillType":"Test.Blow"},{"id":12,"skillType":"Test.Shot","damage":80}],
        "passiveSkills":[{"skillType":"Test.Blow","totalTime":2}],
        "skillsOnDeath":[{"skillType":"Test.Blow","totalTime":2}]})");
    // Overrides are matched by position: the first changes the damage, the empty second changes
    // nothing, and the third has no partner in Bat and adds nothing. Owl's own skill follows the
    // two copied ones, which makes three, and is named after its prefab and index.
    creature(R"({"id":2,"prefab":"Owl","ref":"Bat","aiParams":{"wait":2},"overrideRefSkills":[{"damage":10},{},{}],
        "overrideRefPassiveSkills":[{"damage":10}],"skills":[{"skillType":"Test.Blow"}]})");
    creature(R"({"id":3,"prefab":"Rat","refId":1,"tags":[],"overrideRefSkills":[]})");
    const auto& bat = *repository.GetCreatureDef(1);
    const auto& owl = *repository.GetCreatureDef("Owl");
    const auto& rat = *repository.GetCreatureDef(3);

    ASSERT_EQ(owl.skillDefs.size(), 3u);
    EXPECT_EQ(owl.skillDefs[0]->damage, 10);
    EXPECT_EQ(owl.skillDefs[0]->name, "");
    EXPECT_EQ(owl.skillDefs[1]->damage, 80);
    EXPECT_EQ(owl.skillDefs[2]->name, "Owl_Skill2");
    EXPECT_TRUE(owl.passiveSkills[0]->repeatable);
    // The totalTime of 2 in the record isn't kept for a skill on death.
    EXPECT_EQ(bat.skillsOnDeath[0]->totalTime, 0);
    // 125 is the value for a record without damage; the 10 given for Owl didn't reach Bat.
    EXPECT_EQ(bat.skillDefs[0]->damage, 125);
    EXPECT_EQ(bat.aiParams, parseJson(R"({"wait":1})")) << "a copy changes its own map";
    EXPECT_EQ(rat.skillDefs[0], bat.skillDefs[0]) << "unchanged skills are shared";
    // A given empty list clears the tags, whereas Owl gives none and keeps those of Bat.
    EXPECT_EQ(static_cast<int>(rat.tags), 0);
    EXPECT_EQ(owl.tags, bat.tags);
    EXPECT_EQ(owl.ToString(), "CreatureDef#2{ prefab: Owl, isBoss: False}");

    const auto& byTags = repository.BuildOrGetCreatureRegistry("Chapter0");
    EXPECT_EQ(byTags.at(CreatureTag::elite), (std::vector{&bat, &owl})) << "whether they fly tells nothing";
}

namespace {

class DefinitionFiles : public PlayTest {
protected:
    DefinitionFiles() : PlayTest({}, folder().string()) {}
    ~DefinitionFiles() override { std::filesystem::remove_all(folder()); }
    // Static because the constructor needs the path before the PlayTest base exists. The process
    // id keeps test programs that run side by side out of each other's folder.
    static std::filesystem::path folder() {
        const auto path = std::filesystem::temp_directory_path() / ("korvath-configs-" + std::to_string(getpid()));
        Runtime::Files::makeFolders(path);
        return path;
    }
    // Paths start at Configs, so "../ChaptersConfig.json" lands next to that folder.
    static void write(const std::string& file, std::string_view text) {
        Runtime::Files::makeFolders((folder() / "Configs" / file).parent_path());
        Runtime::Files::replace(folder() / "Configs" / file, text);
    }

    ConfigRepository repository;
};

}  // namespace

TEST_F(DefinitionFiles, ASkillThatCannotBeMadeIsMissedOnce) {
    Runtime::Factory<Drund::Skills::SkillByName>::add(
        "Broken", [](const Drund::Skills::SkillDef&, Drund::Agents::Creature&) -> std::unique_ptr<CreatureSkill> {
            throw Runtime::ArgumentError("no time stamps");
        });
    Drund::Agents::Creature agent(1, "Bat");
    Drund::Skills::SkillDef def;
    def.id = 7;
    def.skillType = "Broken";
    // The maker's exception doesn't reach the caller, who gets null and one log line, and has to
    // check for null.
    EXPECT_EQ(repository.MakeSkillInstance(&def, agent), nullptr);
    EXPECT_EQ(lines("Exception while creating skill for def 7: "), 1);
    EXPECT_EQ(repository.MakeSkillInstance(nullptr, agent), nullptr);
}

TEST_F(DefinitionFiles, TheFirstBadRecordEndsTheLoad) {
    write("Weapons/Axe.json", R"([{"id":1,"name":"Axe","skillType":"Test.Blow"},
                                  {"id":2,"name":"Bow","skillType":"Test.Shot"}])");
    write("Weapons/Draft-1.json", "not even JSON");
    write("Creatures/A.json", R"({"id":1,"prefab":"Bat","ai":"Test"})");
    write("Creatures/Far/B.json", R"({"id":1,"prefab":"Owl","ai":"Test"})");
    write("Creatures/Far/C.json", R"({"id":3,"prefab":"Rat","ai":"Test"})");
    write("Amulets/A.json", "[]");
    // Weapons are in before the creatures fail, so both stay. Far/B.json repeats id 1 and ends the
    // load, so C.json is never added and only Bat remains. Draft-1.json is passed over, or its
    // text would have caused an error of its own.
    JsonConfigResolver::ProcessAll(repository);
    EXPECT_EQ(repository.GetSkills().size(), 2u);
    EXPECT_EQ(repository.GetCreatures().size(), 1u);
    EXPECT_EQ(lines("Failed to load configs: "), 1);
    EXPECT_EQ(lines("Duplicate creatures: 1:Owl and 1:Bat"), 1);
    EXPECT_EQ(lines("Configs/Creatures/Far/B.json"), 1) << "the causes name the file";
}

TEST_F(DefinitionFiles, MisspeltKeysAreToldWithTheirFile) {
    write("Weapons/Axe.json", R"({"id":1,"name":"Axe","skillType":"Test.Blow","customParams":{"free":1}})");
    write("Amulets/A.json", "[]");
    write("Creatures/Bat.json", R"({"id":1,"prefab":"Bat","ai":"Test","maxSped":3,"aiParams":{"free":1},"sounds":{},
        "skills":[{"ref":"Axe"},{"skillType":"Test.Shot","missile":{"prefab":"Ball","sped":5}}]})");
    write("Creatures/Owl.json", R"({"id":2,"prefab":"Owl","ref":"Bat","overrideRefSkills":{"damge":1}})");
    JsonConfigResolver::ProcessAll(repository);
    EXPECT_EQ(repository.GetCreatures().size(), 2u) << "they do no harm";
    // The two "free" keys aren't counted, because customParams and aiParams may hold any key. A
    // reported path names the nested keys but no list position.
    EXPECT_EQ(lines("Nothing reads"), 3);
    EXPECT_EQ(lines("Configs/Creatures/Bat.json: Nothing reads \"maxSped\"."), 1);
    EXPECT_EQ(lines("Configs/Creatures/Bat.json: Nothing reads \"skills/missile/sped\"."), 1);
    EXPECT_EQ(lines("Configs/Creatures/Owl.json: Nothing reads \"overrideRefSkills/damge\"."), 1);
}

TEST_F(DefinitionFiles, MapPiecesAreFoundByTheirIdOrTheirShape) {
    write("../ChaptersConfig.json", R"({"AllChapters":[
        {"name":"Chapter1","obstacles":[{"id":"Rock","gridSize":[2,0,1]},{"id":"Stone","gridSize":[2,5,1]}],
         "water":[{"id":"Water_Corner_SW_1","gridSize":[3,0,3]}]},
        {"name":"Chapter2","permanentFeatures":[{"id":"Slab"}],"obstacles":[{"id":"Slab"}]}]})");
    EXPECT_EQ(repository.GetItemTemplate("Chapter1", "Rock").id, "Rock");
    // A chapter name before the colon looks in that chapter instead of the one asked. Without it
    // "Slab" isn't found from Chapter1, as the next check shows.
    const auto& last = repository.GetItemTemplate("Chapter1", "Chapter2:Slab");
    const auto& slabs = repository.BuildOrGetTemplateRegistry("Chapter2");
    EXPECT_EQ(slabs.at({"", MeshType::obstacle, 0, 0}), std::vector{&last}) << "the later of two with one id";
    try {
        repository.GetItemTemplate("Chapter1", "Slab");
        // FAIL() records the failure and returns rather than throwing, so the catch below can't
        // swallow it.
        FAIL();
    } catch (const Runtime::ArgumentError& error) {
        EXPECT_EQ(error.message(), "Prefab Slab not found in Chapter1");
    }
    EXPECT_THROW(repository.GetItemTemplate("Chapter3", "Slab"), Runtime::Error);

    const auto& pieces = repository.BuildOrGetTemplateRegistry("Chapter1");
    // Only the first and third grid numbers form the key, so Rock (2,0,1) and Stone (2,5,1) share
    // one entry.
    EXPECT_EQ(pieces.at({"", MeshType::obstacle, 2, 1}).size(), 2u);
    // A water piece is found with a matrix in its key, though its record gives only an id and a
    // grid size.
    EXPECT_EQ(pieces.at({"", MeshType::water, 3, 3, 79}).size(), 1u);
}
