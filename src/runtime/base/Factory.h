#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>

#include "runtime/base/Error.h"
#include "runtime/base/TypeName.h"

namespace Runtime {

// Classes that data names. Beside each class stands one line:
//   static const Runtime::Registered<Skill(SkillContext&), FireballSkill> registered;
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

private:
    static std::unordered_map<std::string, Maker>& makers() {
        static std::unordered_map<std::string, Maker> all;
        return all;
    }
};

template <class Signature, class T>
struct Registered;

template <class Base, class... Args, class T>
struct Registered<Base(Args...), T> {
    Registered() {
        Factory<Base(Args...)>::add(typeName<T>(),
                                    [](Args... args) { return std::make_unique<T>(std::forward<Args>(args)...); });
    }
};

}  // namespace Runtime
