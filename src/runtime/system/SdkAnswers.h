#pragma once

#include <string_view>

#include "runtime/base/Json.h"

namespace Runtime {

// Notes a call of a stand-in for headless runs.
void noteSdkCall(std::string_view call, std::string_view with = {}, const Value::Map& values = {});
// What was set for it; null when nothing was.
const Value& sdkAnswer(std::string_view call);
bool sdkAnswers(std::string_view call, std::string_view text);

}  // namespace Runtime
