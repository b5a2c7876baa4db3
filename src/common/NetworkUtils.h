#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Quorvane::Common::NetworkUtils {

// "1.1.0.14" in one number, the first part in the top byte.
int32_t versionFromString(std::string_view appVersion);
std::string versionToString(int32_t appVersion);

// What a log or a report may show of a login: enough to tell two players apart, too little to sign in as one.
std::string shortLogin(std::string_view login);

// The first address of a host; an address stays as it is.
std::string ResolveHostName(const std::string& host);

}  // namespace Quorvane::Common::NetworkUtils
