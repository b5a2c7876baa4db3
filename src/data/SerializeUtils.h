#pragma once

#include <deque>
#include <functional>
#include <string>
#include <string_view>

#include "protocol/Record.h"

// Lists of rows as XML: <ArrayOfRing><Ring><id>9000</id></Ring></ArrayOfRing>. Fields that a row leaves out keep the
// value that the record begins with.
namespace SerializeUtils {

std::string toXml(const std::string& record, const std::vector<const Quorvane::Serialization::Row*>& rows);
// Logs what it doesn't know and reads on. What can't be read raises an error whose cause names row and field.
void readXml(std::string_view xml, const std::string& record,
             const std::function<Quorvane::Serialization::Row&()>& addRow);

template <class T>
std::string SerializeToString(const std::deque<T>& rows) {
    std::vector<const Quorvane::Serialization::Row*> all;
    for (const T& row : rows) all.push_back(&row);
    return toXml(Runtime::simpleTypeName<T>(), all);
}

template <class T>
std::deque<T> DeserializeFromString(std::string_view xml) {
    std::deque<T> rows;
    readXml(xml, Runtime::simpleTypeName<T>(), [&]() -> Quorvane::Serialization::Row& { return rows.emplace_back(); });
    return rows;
}

}  // namespace SerializeUtils
