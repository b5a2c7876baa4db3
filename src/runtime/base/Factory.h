#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>

#include "runtime/base/Error.h"
#include "runtime/base/TypeName.h"

namespace Runtime {

// Classes that data names. A base says how its classes are made: using ByName = Skill(SkillContext&);
// Each class has a line of its own at the end of its source file, outside of all namespaces:
//   template struct Runtime::Registered<Korvath::Battle::FireballSkill>;
template <class Signature>
class Factory;

template <class Base, class... Args>
class Factory<Base(Args...)> {
public:
    using Maker = std::function<std::unique_ptr<Base>(Args...)>;

    static bool has(std::string_view name) { return find(name); }

    // For whoever makes many of one class; none for an unknown name.
    static const Maker* find(std::string_view name) {
        const auto found = makers().find(std::string(name));
        return found == makers().end() ? nullptr : &found->second;
    }

    static std::unique_ptr<Base> make(std::string_view name, Args... args) {
        if (const Maker* maker = find(name)) return (*maker)(std::forward<Args>(args)...);
        throw KeyNotFoundError("No class \"" + std::string(name) + "\" is known as a " + typeName<Base>() + ".");
    }

    static void add(const std::string& name, Maker maker) { makers()[name] = std::move(maker); }
    template <class T>
    static void add() {
        add(typeName<T>(), [](Args... args) { return std::make_unique<T>(std::forward<Args>(args)...); });
    }

private:
    static std::unordered_map<std::string, Maker>& makers() {
        static std::unordered_map<std::string, Maker> all;
        return all;
    }
};

template <class T>
struct Registered {  // write: template struct Runtime::Registered<Full::Name>; at the end, outside of all namespaces
    Registered() = delete;

private:
    static inline const bool known = (Factory<typename T::ByName>::template add<T>(), true);
};

}  // namespace Runtime
