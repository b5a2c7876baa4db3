/*
 * Packs four-part versions into one integer and back, shortens logins for display and resolves
 * host names to numeric addresses.
 */
#include "common/NetworkUtils.h"

#include <netdb.h>

#include <memory>

#include "runtime/base/Error.h"
#include "runtime/base/Text.h"

namespace Quorvane::Common::NetworkUtils {

int32_t versionFromString(std::string_view appVersion) {
    const auto parts = Runtime::split(appVersion, '.');
    if (parts.size() < 4) throw Runtime::IndexRangeError("A version has four parts: " + std::string(appVersion));
    uint32_t packed = 0;
    for (int i = 0; i < 4; ++i) {
        const auto part = Runtime::parseWhole<uint8_t>(parts[i]);
        if (!part) throw Runtime::FormatError("Each part of a version is 0 to 255: " + std::string(appVersion));
        packed = packed << 8 | *part;
    }
    return static_cast<int32_t>(packed);
}

std::string versionToString(int32_t appVersion) {
    // A first part of 128 or more makes the number negative. Unsigned shifts bring in zeros, so
    // that part still reads back correctly.
    const auto packed = static_cast<uint32_t>(appVersion);
    return Runtime::format("{0}.{1}.{2}.{3}", packed >> 24, packed >> 16 & 255, packed >> 8 & 255, packed & 255);
}

std::string shortLogin(std::string_view login) {
    constexpr size_t shown = 4;
    // The cut counts bytes and may fall inside a character, hence the repair to valid UTF-8.
    return login.size() <= shown ? std::string(login) : Runtime::validUtf8(login.substr(0, shown)) + "...";
}

std::string ResolveHostName(const std::string& host) {
    addrinfo* found = nullptr;
    if (const int problem = getaddrinfo(host.c_str(), nullptr, nullptr, &found)) {
        throw Runtime::ArgumentError(host + ": " + gai_strerror(problem));
    }
    // Frees the whole list of results on leaving, though only its first entry is used.
    const std::unique_ptr<addrinfo, decltype(&freeaddrinfo)> owned(found, freeaddrinfo);
    char address[NI_MAXHOST];
    getnameinfo(found->ai_addr, found->ai_addrlen, address, sizeof address, nullptr, 0, NI_NUMERICHOST);
    return address;
}

}  // namespace Quorvane::Common::NetworkUtils
