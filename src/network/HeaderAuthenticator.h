#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>

#include "protocol/Record.h"
#include "runtime/base/Enum.h"
#include "runtime/base/Ordered.h"

namespace Korvath::Network {

// The headers by which a request shows who sends it.
enum class AuthHeader : int32_t {
    VERSION,
    USER_AUTH_TOKEN,
    DEVICE_ID,
    DEVICE_PLATFORM,
    DEVICE_MODEL,
    DEVICE_OS,
    PLATFORM_ID,
    PLATFORM_USER_ID,
    PLATFORM_AUTH_TOKEN,
};

// By their names on the wire.
constexpr auto enumRows(AuthHeader) {
    return std::to_array<Runtime::EnumRow<AuthHeader>>({
        {AuthHeader::VERSION, "x-krv-version"},
        {AuthHeader::USER_AUTH_TOKEN, "x-krv-user-token"},
        {AuthHeader::DEVICE_ID, "x-krv-device"},
        {AuthHeader::DEVICE_PLATFORM, "x-krv-device-platform"},
        {AuthHeader::DEVICE_MODEL, "x-krv-device-model"},
        {AuthHeader::DEVICE_OS, "x-krv-device-os"},
        {AuthHeader::PLATFORM_ID, "x-krv-platform"},
        {AuthHeader::PLATFORM_USER_ID, "x-krv-platform-user"},
        {AuthHeader::PLATFORM_AUTH_TOKEN, "x-krv-platform-token"},
    });
}

namespace AuthHeaderX {

inline std::string RawHeaderName(AuthHeader header) { return std::string(Runtime::nameOf(header)); }
inline bool ContainsRawHeader(std::string_view name) { return Runtime::parseEnum<AuthHeader>(name).has_value(); }
inline AuthHeader HeaderFor(std::string_view name) { return Runtime::parseEnum<AuthHeader>(name).value(); }

// Sent only as long as the server has given no user token.
constexpr bool ForUnauthorizedOnly(AuthHeader header) { return header >= AuthHeader::DEVICE_PLATFORM; }
constexpr bool IsDeviceHeader(AuthHeader header) {
    return header >= AuthHeader::DEVICE_PLATFORM && header <= AuthHeader::DEVICE_OS;
}

}  // namespace AuthHeaderX

// The values of the headers, and which of them go with a request. Values are secrets: they never reach a log.
class HeaderAuthenticator {
public:
    using RawHeaders = Runtime::OrderedMap<std::string, std::string>;

    const std::string& operator[](AuthHeader header) const { return headers.at(header); }
    // Nothing takes the header away.
    void Set(AuthHeader header, std::optional<std::string> value);
    bool Contains(AuthHeader header) const { return headers.contains(header); }
    bool IsAuthorized() const { return Contains(AuthHeader::USER_AUTH_TOKEN); }

    RawHeaders GetRawAuthHeaders(const Quorvane::Serialization::BasicCommand& command) const;
    // Takes what an answer gives. A new user token is kept for the next start.
    void UpdateAuthHeaders(const RawHeaders& responseHeaders);

private:
    Runtime::OrderedMap<AuthHeader, std::string> headers;
};

}  // namespace Korvath::Network
