#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Keys that only the game server reads: encrypted with what follows from a number that travels with them.
namespace Korvath::Depend::Utils::AuthUtils {

constexpr uint8_t PROTOCOL_ID = 1;

std::string encode(std::string_view plainText);
// Another protocol raises ArgumentError, damage FormatError.
std::string decode(std::string_view encryptedText);
// Lower-case letters.
std::string randomAscii(int minChars, int maxChars);

}  // namespace Korvath::Depend::Utils::AuthUtils
