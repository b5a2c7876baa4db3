#include "game/config/ConfigRepository.h"

#include "runtime/base/Console.h"
#include "runtime/base/Text.h"

namespace Korvath::Game::Config {

namespace {

template <class T>
const T* find(const Runtime::OrderedMap<int32_t, std::shared_ptr<const T>>& all, int32_t id, std::string_view kind) {
    if (const auto* def = all.get(id)) return def->get();
    Runtime::Console::error(Runtime::format("{0} with id {1} is not found!", kind, id));
    return nullptr;
}

template <class T>
void add(Runtime::OrderedMap<int32_t, std::shared_ptr<const T>>& all, std::shared_ptr<const T> def) {
    const int32_t id = def->id;
    if (all.contains(id))
        throw Runtime::ArgumentError(Runtime::format("There are two definitions with the id {0}.", id));
    all.set(id, std::move(def));
}

}  // namespace

const ConfigRepository::SkillDef* ConfigRepository::GetSkillDef(int32_t id) const { return find(skills, id, "Skill"); }

const ConfigRepository::ActiveSkillDef* ConfigRepository::GetActiveSkillDef(int32_t id) const {
    return find(activeSkills, id, "Active skill");
}

void ConfigRepository::AddSkillDef(std::shared_ptr<const SkillDef> def) { add(skills, std::move(def)); }

void ConfigRepository::AddActiveSkillDef(std::shared_ptr<const ActiveSkillDef> def) {
    add(activeSkills, std::move(def));
}

}  // namespace Korvath::Game::Config
