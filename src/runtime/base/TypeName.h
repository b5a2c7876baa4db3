#pragma once

#include <string>
#include <typeinfo>

namespace Runtime {

// "Korvath.Model.UserProfile" for Korvath::Model::UserProfile. Computed once a type.
const std::string& typeName(const std::type_info& type);

template <class T>
const std::string& typeName() {
    static const std::string& name = typeName(typeid(T));
    return name;
}
// The dotted name of an object's run-time type.
template <class T>
const std::string& typeNameOf(const T& object) {
    return typeName(typeid(object));
}

std::string simpleTypeName(const std::type_info& type);  // "UserProfile"
template <class T>
std::string simpleTypeName() {
    return simpleTypeName(typeid(T));
}

}  // namespace Runtime
