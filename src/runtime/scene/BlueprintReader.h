#pragma once

#include <memory>
#include <string>

#include "runtime/base/Json.h"

namespace Runtime {

struct Blueprint;

// Turns written scenes and templates into blueprints. What is wrong in a file becomes one console error each, with
// file, object, component and field; the rest of the file is read all the same.
std::unique_ptr<const Blueprint> readTemplate(const std::string& file, const Value& written);
std::unique_ptr<const Blueprint> readScene(const std::string& file, const Value& written);

// Sets the fields of a record that describes itself.
using DescribeRecord = void (*)(void* record, class Fields& fields);
void readRecord(const std::string& file, const Value& written, void* record, DescribeRecord describe);

}  // namespace Runtime
