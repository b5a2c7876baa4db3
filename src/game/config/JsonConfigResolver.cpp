/*
 * Loads the weapon, creature and active skill records into a ConfigRepository. For each record a
 * helper builds the definition, an Assert function compares it with what the repository already
 * holds, and only then is it added. The helpers are given the same repository, so a definition can
 * draw on those added earlier, and the order of folders and records matters. Errors gain the
 * file's name in eachRecord and travel up to ProcessAll, the one place that catches them.
 */
#include "game/config/JsonConfigResolver.h"

#include "common/Metric.h"
#include "game/config/DefinitionReading.h"
#include "game/config/JsonCreatureHelper.h"
#include "game/config/JsonSkillHelper.h"
#include "runtime/base/Console.h"
#include "services/DebugUtils.h"
#include "services/GameRegister.h"

namespace Korvath::Game::Config {

using Drund::Skills::SkillDef;
using Model::Agents::CreatureDef;
using Model::Skills::Heroic::Active::ActiveSkillDef;
using Runtime::format;

namespace {

void check(bool condition, const std::string& message) {
    if (!condition) throw Runtime::Error(message);
}

// Takes the results of two lookups, either of which may be null, and returns the definition found,
// preferring the first. Null means that neither key is taken.
template <class T>
const T* heldDef(const std::shared_ptr<const T>* first, const std::shared_ptr<const T>* second) {
    return first ? first->get() : second ? second->get() : nullptr;
}

// An id of 0 counts as missing. Both name and id must be new: with 7:Axe stored, 7:Bow finds
// nothing by name but is caught by id, and the message shows both pairs.
void AssertWeaponDef(const SkillDef& def, const ConfigRepository& repository) {
    check(def.id != 0, "Skill (weapon) id is missing in json record!");
    check(!def.name.empty(), format("Skill (weapon) name is missing in json record {0}!", def.id));
    if (const SkillDef* held = heldDef(repository.GetSkillsByName().get(def.name), repository.GetSkills().get(def.id)))
        check(false, format("Duplicate skill (weapon): {0}:{1} and {2}:{3}", def.id, def.name, held->id, held->name));
}

// The id is looked up before the prefab, so when they clash with two different creatures, the
// error names the one with the same id.
void AssertCreatureDef(const CreatureDef& def, const ConfigRepository& repository) {
    check(def.id != 0, "Creature id is missing in json record!");
    check(!def.templateName.empty(), format("Creature prefab is missing in json record {0}!", def.id));
    if (const CreatureDef* held =
            heldDef(repository.GetCreatures().get(def.id), repository.GetCreaturesByName().get(def.templateName)))
        check(false, format("Duplicate creatures: {0}:{1} and {2}:{3}", def.id, def.templateName, held->id,
                            held->templateName));
}

// Only the id has to be unique here; active skills are not compared by name.
void AssertActiveSkillDef(const ActiveSkillDef& def, const ConfigRepository& repository) {
    check(def.id != 0, "Active skill id is missing in json record!");
    check(!repository.GetActiveSkills().contains(def.id), format("Duplicate active skills with id {0}", def.id));
}

// Errors tell the file, and so do keys that nobody reads.
template <class Work>
void eachRecord(const std::vector<JsonConfigLoader::Record>& records, Work work) {
    for (const auto& record : records) {
        // Has to exist before the work starts, since it notes the keys that the work asks for. A
        // fresh one per record keeps the keys of one record from hiding an unread key in the next.
        const AskedKeys keys;
        explained("In " + record.file + ": ", [&] { work(record.value); });
        // Reached only when the work succeeded, as an exception leaves the loop. Unread keys
        // merely give a warning; the definition has been added by then.
        for (const std::string& key : keys.Misspelt(record.value))
            Runtime::Console::warning("{0}: Nothing reads \"{1}\".", record.file, key);
    }
}

}  // namespace

void JsonConfigResolver::ProcessAll() { ProcessAll(*GameRegister::Get<ConfigRepository>()); }

void JsonConfigResolver::ProcessAll(ConfigRepository& repository) {
    const JsonConfigLoader loader;
    const auto load = [&](const char* folder) { return loader.Load(std::string(ConfigPath) + folder); };
    // Weapons go first because skills inside creature records are built with the repository's
    // skills at hand. One try covers all three jobs: a bad creature keeps the weapons and the
    // creatures before it, while active skills are not loaded at all.
    try {
        // Loading happens inside the job, so the metric covers reading the files as well as
        // processing them.
        MetricJob("weapons load", [&] { ProcessWeapons(load("Weapons"), repository); });
        MetricJob("creatures load", [&] { ProcessCreatures(load("Creatures"), repository); });
        MetricJob("active skills load", [&] { ProcessActiveSkills(load("Amulets"), repository); });
    } catch (const std::exception& error) {
        Runtime::Console::error("Failed to load configs: " + Runtime::errorText(error));
        ::Korvath::Utils::DebugUtils::reportBug(error, false);
    }
}

void JsonConfigResolver::MetricJob(const std::string& name, const std::function<void()>& job) {
    const auto metric = ::Korvath::Utils::Metric::Start(name);
    job();
    metric.Stop();
}

// Definitions are added one by one rather than at the end, so a record is also checked against
// earlier ones of the same folder.
void JsonConfigResolver::ProcessWeapons(const Records& records, ConfigRepository& repository) {
    eachRecord(records, [&](const Runtime::Value& record) {
        auto def = std::make_shared<const SkillDef>(JsonSkillHelper::MakeSkillDef(record, repository));
        AssertWeaponDef(*def, repository);
        repository.AddSkillDef(std::move(def));
    });
}

void JsonConfigResolver::ProcessCreatures(const Records& records, ConfigRepository& repository) {
    eachRecord(records, [&](const Runtime::Value& record) {
        auto def = std::make_shared<const CreatureDef>(JsonCreatureHelper::MakeCreatureDef(record, repository));
        // Only the creature is checked. Skills nested in it do not pass through AssertWeaponDef,
        // so they may go without an id.
        AssertCreatureDef(*def, repository);
        repository.AddCreatureDef(std::move(def));
    });
}

void JsonConfigResolver::ProcessActiveSkills(const Records& records, ConfigRepository& repository) {
    eachRecord(records, [&](const Runtime::Value& record) {
        auto def = std::make_shared<const ActiveSkillDef>(JsonActiveSkillHelper::MakeSkillDef(record, repository));
        AssertActiveSkillDef(*def, repository);
        repository.AddActiveSkillDef(std::move(def));
    });
}

}  // namespace Korvath::Game::Config
