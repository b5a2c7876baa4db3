#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "runtime/base/Enum.h"
#include "runtime/base/Error.h"
#include "runtime/base/Json.h"
#include "runtime/base/TypeName.h"

namespace Korvath::Game::Config {

// Typed getters over a JSON object, with defaults for missing keys. Numbers may be written as text. A value that
// doesn't convert, and a record that is null, raise an error, which names the key.
class Cfg {
public:
    using Value = Runtime::Value;
    using Items = std::span<const Value>;  // they lie in the record

    static Value GetObject(const Value& record, std::string_view key, Value missing = {});
    // A single value reads as a list of one; nothing for a missing one.
    static std::optional<Items> GetCollection(const Value& record, std::string_view key);
    static std::string GetString(const Value& record, std::string_view key, std::string missing = {});
    static bool GetBool(const Value& record, std::string_view key, bool missing = false);
    static int32_t GetInt(const Value& record, std::string_view key, int32_t missing = 0);
    static float GetFloat(const Value& record, std::string_view key, float missing = 0);
    static const Value* GetRec(const Value& record, std::string_view key);

    static std::string GetStringOrThrow(const Value& record, std::string_view key, std::string_view error = {});
    static int32_t GetIntOrThrow(const Value& record, std::string_view key, std::string_view error = {});
    static float GetFloatOrThrow(const Value& record, std::string_view key, std::string_view error = {});
    static Items GetCollectionOrThrow(const Value& record, std::string_view key);
    static const Value& GetRecOrThrow(const Value& record, std::string_view key);

    template <Runtime::NamedEnum E>
    static E GetEnum(const Value& record, std::string_view key, E missing) {
        const std::string name = GetString(record, key);
        return name.empty() ? missing : ParseEnum<E>(name, key);
    }
    template <Runtime::NamedEnum E>
    static E GetEnumOrThrow(const Value& record, std::string_view key, std::string_view error = {}) {
        return ParseEnum<E>(GetStringOrThrow(record, key, error), key);
    }

    // The key is there for the error alone.
    static bool ParseBool(const Value& value, std::string_view key = {});
    static int32_t ParseInt(const Value& value, std::string_view key = {});
    static float ParseFloat(const Value& value, std::string_view key = {});
    static std::string ParseString(const Value& value, std::string_view key = {});  // of null: empty
    template <Runtime::NamedEnum E>
    static E ParseEnum(std::string_view name, std::string_view key = {}) {
        if (const auto value = Runtime::parseEnum<E>(name)) return *value;
        throw Runtime::ArgumentError(
            Runtime::format("{0}\"{1}\" is no name of {2}.", place(key), name, Runtime::simpleTypeName<E>()));
    }

private:
    static std::string place(std::string_view key);
    template <class T>
    static T converted(const std::optional<T>& read, const Value& value, std::string_view key,
                       std::string_view expected);
    static const Value* find(const Value& record, std::string_view key);
    static const Value& require(const Value& record, std::string_view key, std::string_view error);
};

// Notes, while it lives, which keys the getters are asked for: what a record has besides is misspelt.
class AskedKeys {
public:
    AskedKeys();
    ~AskedKeys();
    AskedKeys(const AskedKeys&) = delete;
    AskedKeys& operator=(const AskedKeys&) = delete;

    // The others in it and in what it holds, such as "skills/missile/sped". Maps of which nobody asked for a key, such
    // as parameters, are free.
    std::vector<std::string> Misspelt(const Runtime::Value& record) const;
};

class JsonHelper {
public:
    // Merges the object under the key into a definition's parameters, which are an object afterwards in any case.
    static void PopulateParams(const Runtime::Value& record, Runtime::Value& parameters, std::string_view key);
};

}  // namespace Korvath::Game::Config
