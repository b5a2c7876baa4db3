#pragma once

#include <algorithm>
#include <functional>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "battle/ClassesByName.h"
#include "battle/DVector3.h"
#include "runtime/base/Enum.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Json.h"

namespace Korvath::Model {

enum class Need { Optional, Required };

// Which keys of "customParams" a class reads.
class ParamKeys {
public:
    // For the check of the design data: the given keys that the class of that name doesn't read.
    static std::vector<std::string> Misspelt(const std::string& className, const Runtime::Value& customParams);
    static void Know(const std::string& className, const ParamKeys& keys);

    virtual bool Has(std::string_view key) const = 0;

protected:
    ~ParamKeys() = default;

    // Turn a value into a member, or raise an error.
    static void parse(const Runtime::Value& given, bool& member);
    static void parse(const Runtime::Value& given, int32_t& member);
    static void parse(const Runtime::Value& given, float& member);
    static void parse(const Runtime::Value& given, std::string& member);
    static void parse(const Runtime::Value& given, std::vector<int32_t>& member);
    static void parse(const Runtime::Value& given, std::vector<float>& member);
    static void parse(const Runtime::Value& given, std::optional<::Engine::Physics::DVector3>& member);  // [x, z]
    template <Runtime::NamedEnum E>
    static void parse(const Runtime::Value& given, E& member) {
        const auto named = Runtime::parseEnum<E>(given.toText());
        if (!named) raiseUnknownName(given.toText());
        member = *named;
    }
    [[noreturn]] static void raiseUnknownName(const std::string& name);

    // Errors of reading tell the key.
    static void take(const Runtime::Value& customParams, std::string_view key, Need need,
                     const std::function<void(const Runtime::Value&)>& read);
};

// The custom parameters of a class, listed once by key and member. A member without its key keeps its value.
//   const CustomParams<JumpSkill> JumpSkill::PARAMS{TargetedWeaponSkill::PARAMS, {{"height", &JumpSkill::height}}};
template <class T>
class CustomParams : public ParamKeys {
public:
    struct Param {
        template <class M>
        Param(std::string_view key, M T::*member, Need need = Need::Optional)
            : key(key),
              need(need),
              read([member](T& target, const Runtime::Value& given) { parse(given, target.*member); }) {}

        std::string_view key;
        Need need;
        std::function<void(T&, const Runtime::Value&)> read;
    };

    CustomParams(std::initializer_list<Param> own) : params(own) {}
    CustomParams(const ParamKeys& inherited, std::initializer_list<Param> own) : inherited(&inherited), params(own) {}

    // For the constructor of the class; those of its bases have read theirs.
    void Read(const Runtime::Value& customParams, T& target) const {
        for (const Param& param : params)
            take(customParams, param.key, param.need, [&](const Runtime::Value& given) { param.read(target, given); });
    }

    bool Has(std::string_view key) const override {
        return std::ranges::find(params, key, &Param::key) != params.end() || (inherited && inherited->Has(key));
    }

private:
    const ParamKeys* inherited = nullptr;
    std::vector<Param> params;
};

// Makes a class with PARAMS known by its name. Its source file ends with the line, outside of all namespaces:
//   template struct Korvath::Model::NamedClass<Korvath::Model::Skills::JumpSkill>;
template <class T>
struct NamedClass {
    NamedClass() = delete;

private:
    static inline const bool known = (Runtime::Factory<typename T::ByName>::template add<T>(),
                                      ParamKeys::Know(Runtime::typeName<T>(), T::PARAMS), true);
};

}  // namespace Korvath::Model
