#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>

#include "runtime/base/TypeName.h"

namespace Runtime {

// Kept here for all factories, each of which knows the true type of its own.
using AnyMaker = void (*)();
void addMaker(const std::type_info& factory, const std::string& name, AnyMaker maker);
AnyMaker findMaker(const std::type_info& factory, std::string_view name);
[[noreturn]] void raiseUnknownClass(const std::type_info& base, std::string_view name);

// Classes that data names. A base says how its classes are made: using ByName = Skill(SkillContext&);
// Each class has a line of its own at the end of its source file, outside of all namespaces:
//   template struct Runtime::Registered<Korvath::Battle::FireballSkill>;
template <class Signature>
class Factory;

template <class Base, class... Args>
class Factory<Base(Args...)> {
public:
    using Maker = std::unique_ptr<Base> (*)(Args...);

    static bool has(std::string_view name) { return find(name); }

    // For whoever makes many of one class; null for an unknown name.
    static Maker find(std::string_view name) { return reinterpret_cast<Maker>(findMaker(typeid(Factory), name)); }

    static std::unique_ptr<Base> make(std::string_view name, Args... args) {
        if (const Maker maker = find(name)) return maker(std::forward<Args>(args)...);
        raiseUnknownClass(typeid(Base), name);
    }

    static void add(const std::string& name, Maker maker) {
        addMaker(typeid(Factory), name, reinterpret_cast<AnyMaker>(maker));
    }
    template <class T>
    static void add() {
        add(typeName<T>(),
            [](Args... args) -> std::unique_ptr<Base> { return std::make_unique<T>(std::forward<Args>(args)...); });
    }
};

template <class T>
struct Registered {  // write: template struct Runtime::Registered<Full::Name>; at the end, outside of all namespaces
    Registered() = delete;

private:
    static inline const bool known = (Factory<typename T::ByName>::template add<T>(), true);
};

}  // namespace Runtime
