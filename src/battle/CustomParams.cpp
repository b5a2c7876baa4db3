/*
 * Turns the values of "customParams" into members and keeps a registry of which class reads which
 * keys. Classes enter themselves through Know, and Misspelt later compares given keys with that
 * registry. When an object is built, take looks up one key, hands its value to a parse function
 * and adds the key's name to whatever error comes back.
 */
#include "battle/CustomParams.h"

#include <unordered_map>

#include "data/Cfg.h"
#include "runtime/base/Error.h"

namespace Korvath::Model {

using Game::Config::Cfg;
using Runtime::Value;

namespace {

std::unordered_map<std::string, const ParamKeys*>& classes() {
    // Built on first use, because classes register while the statics of their own source files are
    // initialized, in no fixed order between files.
    static std::unordered_map<std::string, const ParamKeys*> all;
    return all;
}

// Lets a single value stand for a list of one: 5 reads like [5].
Value::List listOf(const Value& given) { return given.isList() ? given.toList() : Value::List{given}; }

}  // namespace

// Keeps the address, not a copy, so the keys must live as long as the registry is asked. The same
// name again replaces the earlier entry.
void ParamKeys::Know(const std::string& className, const ParamKeys& keys) { classes()[className] = &keys; }

std::vector<std::string> ParamKeys::Misspelt(const std::string& className, const Value& customParams) {
    std::vector<std::string> misspelt;
    const auto found = classes().find(className);
    // An unregistered class gives an empty list too, so an empty answer doesn't prove that the
    // keys are known.
    if (found == classes().end() || !customParams.isMap()) return misspelt;
    for (const auto& [key, value] : customParams.toMap())
        if (!found->second->Has(key)) misspelt.push_back(key);
    return misspelt;
}

void ParamKeys::parse(const Value& given, bool& member) { member = Cfg::ParseBool(given); }
void ParamKeys::parse(const Value& given, int32_t& member) { member = Cfg::ParseInt(given); }
void ParamKeys::parse(const Value& given, float& member) { member = Cfg::ParseFloat(given); }
void ParamKeys::parse(const Value& given, std::string& member) {
    // Anything but text leaves the member as it was, without an error.
    if (given.isText()) member = given.toText();
}

void ParamKeys::parse(const Value& given, std::vector<int32_t>& member) {
    // The given list replaces the default one instead of extending it.
    member.clear();
    for (const Value& element : listOf(given)) member.push_back(Cfg::ParseInt(element));
}

void ParamKeys::parse(const Value& given, std::vector<float>& member) {
    member.clear();
    for (const Value& element : listOf(given)) member.push_back(Cfg::ParseFloat(element));
}

void ParamKeys::parse(const Value& given, std::optional<::Engine::Physics::DVector3>& member) {
    const Value::List both = listOf(given);
    // [3, 4] becomes (3, 0, 4); a list of another length leaves the member unchanged.
    if (both.size() == 2) member.emplace(both[0].toReal(), 0, both[1].toReal());
}

void ParamKeys::raiseUnknownName(const std::string& name) {
    throw Runtime::ArgumentError("\"" + name + "\" isn't one of the names.");
}

void ParamKeys::take(const Value& customParams, std::string_view key, Need need,
                     const std::function<void(const Value&)>& read) {
    const std::string name = "The custom parameter \"" + std::string(key) + "\"";
    const Value* given = customParams.get(key);
    if (!given) {
        if (need == Need::Required) throw Runtime::KeyNotFoundError(name + " is missing.");
        return;
    }
    try {
        read(*given);
    } catch (const Runtime::Error& error) {
        // Passes the caught error along as the cause, so the first reason isn't lost behind the
        // key's name.
        throw Runtime::ArgumentError(name + " can't be read: " + error.message(), std::current_exception());
    }
}

}  // namespace Korvath::Model
