#pragma once

#include <exception>
#include <string>
#include <vector>

#include "data/Cfg.h"
#include "game/config/CollectionExtenders.h"
#include "game/config/ConfigRepository.h"

// What the readers of weapons, creatures and amulets share.
namespace Korvath::Game::Config {

struct TypeLoadError : Runtime::Error {
    using Error::Error;
};

// Reads a field over what it holds: without the key it stays. That alone makes a copied definition.
inline void read(const Runtime::Value& record, std::string_view key, bool& field) {
    field = Cfg::GetBool(record, key, field);
}
inline void read(const Runtime::Value& record, std::string_view key, int32_t& field) {
    field = Cfg::GetInt(record, key, field);
}
inline void read(const Runtime::Value& record, std::string_view key, float& field) {
    field = Cfg::GetFloat(record, key, field);
}
inline void read(const Runtime::Value& record, std::string_view key, std::string& field) {
    field = Cfg::GetString(record, key, std::move(field));
}
// Times and values must show that they are real numbers: 1.0, not 1.
void read(const Runtime::Value& record, std::string_view key, std::vector<float>& field);

// An error inside gets a headline and becomes its cause.
template <class Work>
void explained(const std::string& headline, Work work) {
    try {
        work();
    } catch (const std::exception&) {
        throw Runtime::Error(headline, std::current_exception());
    }
}

// A copy of the definition that the record refers to, or a new one.
template <class Def>
Def CreateDef(const Runtime::Value& record, const ConfigRepository::ById<Def>& byId, std::string_view kind,
              const ConfigRepository::ByName<Def>* byName = nullptr, std::string_view nameWord = {}) {
    constexpr std::string_view MISSING = "Ref {0} with {1} {2} doesn't exist or isn't created yet!";
    if (const int32_t refId = Cfg::GetInt(record, "refId"))
        return Utils::GetOrThrow(byId, refId, Runtime::format(MISSING, kind, "id", refId))->Clone();
    const Runtime::Value ref = byName ? Cfg::GetObject(record, "ref") : Runtime::Value();
    if (!ref.isText()) return Def();
    return Utils::GetOrThrow(*byName, ref.toText(), Runtime::format(MISSING, kind, nameWord, ref.toText()))->Clone();
}

}  // namespace Korvath::Game::Config
