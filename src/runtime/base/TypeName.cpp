/*
 * Demangles type names into dotted ones, caches them under a lock and cuts the simple name from
 * the result.
 */
#include "runtime/base/TypeName.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>
#include <mutex>
#include <typeindex>
#include <unordered_map>

#include "runtime/base/Text.h"

namespace Runtime {

const std::string& typeName(const std::type_info& type) {
    static std::mutex lock;
    static auto& names = *new std::unordered_map<std::type_index, std::string>;  // used until the very end
    const std::lock_guard guard(lock);
    // Growth of an unordered_map doesn't move its elements, so the returned reference outlives the
    // lock.
    auto& name = names[type];
    if (name.empty()) {
        int status = 0;
        const std::unique_ptr<char, void (*)(void*)> text(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status),
                                                          std::free);
        name = replaceAll(status == 0 ? text.get() : type.name(), "::", ".");
    }
    return name;
}

std::string simpleTypeName(const std::type_info& type) {
    const std::string& name = typeName(type);
    const size_t end = name.find('<');  // dots of a template's arguments don't count
    // Searches backward from the bracket: "A.List<B.C>" gives "List<B.C>". Without a bracket, end
    // is npos and the whole name is searched.
    const size_t dot = name.rfind('.', end);
    return dot == std::string::npos ? name : name.substr(dot + 1);
}

}  // namespace Runtime
