#pragma once

#include <string_view>

#include "runtime/base/Json.h"

// What a headless run did to the outside: sounds, opened links, calls of animators and SDKs, in order. In a window
// nothing is kept.
namespace Runtime::Recording {

void keep(bool keep);
void add(std::string_view what, Value entry);
const Value::List& entries(std::string_view what);
bool asked(std::string_view what);  // for what is too much to be kept unless somebody wants it
void clear();

}  // namespace Runtime::Recording
