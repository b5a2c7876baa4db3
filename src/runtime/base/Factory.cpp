/*
 * Keeps one table per factory type, from class names to makers whose pointer type is erased;
 * Factory casts them back to their true type.
 */
#include "runtime/base/Factory.h"

#include <map>
#include <typeindex>
#include <unordered_map>

#include "runtime/base/Error.h"

namespace Runtime {

namespace {
// Classes join before main, in no fixed order.
std::unordered_map<std::string, AnyMaker>& makersOf(const std::type_info& factory) {
    // A static inside the function is built on first use, so it is ready for whichever source
    // file's initialiser calls addMaker first.
    static std::map<std::type_index, std::unordered_map<std::string, AnyMaker>> all;
    return all[factory];
}
}  // namespace

void addMaker(const std::type_info& factory, const std::string& name, AnyMaker maker) {
    makersOf(factory)[name] = maker;
}

AnyMaker findMaker(const std::type_info& factory, std::string_view name) {
    const auto& makers = makersOf(factory);
    const auto found = makers.find(std::string(name));
    return found == makers.end() ? nullptr : found->second;
}

void raiseUnknownClass(const std::type_info& base, std::string_view name) {
    throw KeyNotFoundError("No class \"" + std::string(name) + "\" is known as a " + typeName(base) + ".");
}

}  // namespace Runtime
