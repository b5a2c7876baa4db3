/*
 * Picks the stored authentication headers that go with a request and takes over new ones from
 * answers; whether a user token is stored settles which of them are sent.
 */
#include "network/HeaderAuthenticator.h"

#include "protocol/ICommandWithDeviceHeaders.h"
#include "runtime/system/Preferences.h"

namespace Korvath::Network {

void HeaderAuthenticator::Set(AuthHeader header, std::optional<std::string> value) {
    if (value)
        headers.set(header, std::move(*value));
    else
        headers.erase(header);
}

HeaderAuthenticator::RawHeaders HeaderAuthenticator::GetRawAuthHeaders(
    const Quorvane::Serialization::BasicCommand& command) const {
    const bool withDevice = dynamic_cast<const ICommandWithDeviceHeaders*>(&command);
    RawHeaders sent;
    for (const auto& [header, value] : headers) {
        // With a token stored, DEVICE_MODEL goes only with an ICommandWithDeviceHeaders and
        // PLATFORM_ID not at all; without a token, everything stored goes.
        const bool wanted = !IsAuthorized() || !AuthHeaderX::ForUnauthorizedOnly(header) ||
                            (withDevice && AuthHeaderX::IsDeviceHeader(header));
        if (wanted) sent.set(AuthHeaderX::RawHeaderName(header), value);
    }
    return sent;
}

void HeaderAuthenticator::UpdateAuthHeaders(const RawHeaders& responseHeaders) {
    const auto token = [this] { return IsAuthorized() ? (*this)[AuthHeader::USER_AUTH_TOKEN] : std::string(); };
    // Copied before the loop, which may overwrite the stored token; the preference is then written
    // only when the token has changed.
    const std::string before = token();
    for (const auto& [name, value] : responseHeaders)
        if (AuthHeaderX::ContainsRawHeader(name)) headers.set(AuthHeaderX::HeaderFor(name), value);
    if (token() != before) Runtime::Preferences::set("auth.user.token", token());
}

}  // namespace Korvath::Network
