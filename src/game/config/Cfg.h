#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "runtime/base/Enum.h"
#include "runtime/base/Error.h"
#include "runtime/base/Json.h"
#include "runtime/base/TypeName.h"

namespace Korvath::Game::Config {

// Typed getters over a JSON object, with defaults for missing keys. Numbers may be written as text. A value that
// doesn't convert, and a record that is null, raise an error.
class Cfg {
public:
    using Value = Runtime::Value;

    static Value GetObject(const Value& record, std::string_view key, Value missing = {});
    // A single value reads as a list of one; a missing one is null.
    static Value GetCollection(const Value& record, std::string_view key);
    static std::string GetString(const Value& record, std::string_view key, std::string missing = {});
    static bool GetBool(const Value& record, std::string_view key, bool missing = false);
    static int32_t GetInt(const Value& record, std::string_view key, int32_t missing = 0);
    static float GetFloat(const Value& record, std::string_view key, float missing = 0);
    static const Value* GetRec(const Value& record, std::string_view key);

    static std::string GetStringOrThrow(const Value& record, std::string_view key, std::string_view error = {});
    static int32_t GetIntOrThrow(const Value& record, std::string_view key, std::string_view error = {});
    static float GetFloatOrThrow(const Value& record, std::string_view key, std::string_view error = {});

    template <Runtime::NamedEnum E>
    static E GetEnum(const Value& record, std::string_view key, E missing) {
        const std::string name = GetString(record, key);
        return name.empty() ? missing : member<E>(name);
    }
    template <Runtime::NamedEnum E>
    static E GetEnumOrThrow(const Value& record, std::string_view key, std::string_view error = {}) {
        return member<E>(GetStringOrThrow(record, key, error));
    }

    static bool ParseBool(const Value& value);
    static int32_t ParseInt(const Value& value);
    static float ParseFloat(const Value& value);

private:
    template <Runtime::NamedEnum E>
    static E member(std::string_view name) {
        if (const auto value = Runtime::parseEnum<E>(name)) return *value;
        throw Runtime::ArgumentError("\"" + std::string(name) + "\" is no name of " + Runtime::simpleTypeName<E>() +
                                     ".");
    }
    static const Value* find(const Value& record, std::string_view key);
    static const Value& require(const Value& record, std::string_view key, std::string_view error);
};

class JsonHelper {
public:
    // Merges the object under the key into a definition's parameters, which are an object afterwards in any case.
    static void PopulateParams(const Runtime::Value& record, Runtime::Value& parameters, std::string_view key);
};

}  // namespace Korvath::Game::Config
