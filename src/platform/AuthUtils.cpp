/*
 * Encrypts short texts so that the receiver can derive the key from the message itself. encode
 * draws a seed, lets Keys make key and start block from it, and writes protocol byte, seed and
 * ciphertext as one Base64 text. decode takes these apart in the same order and builds the same
 * Keys again.
 */
#include "platform/AuthUtils.h"

#include <algorithm>
#include <limits>

#include "common/RandomInt.h"
#include "runtime/base/Cipher.h"
#include "runtime/base/Error.h"
#include "runtime/base/Random.h"

namespace Korvath::Depend::Utils::AuthUtils {

namespace Random = Runtime::Random;

namespace {

// One byte for the protocol and four for the seed; the ciphertext begins at index 5.
constexpr size_t headerLength = 5;  // protocol and seed

struct Keys {
    explicit Keys(int32_t seed) {
        Quorvane::Utils::RandomInt random(seed);
        // Key and start block take their bytes in turn from one generator. Both ends must draw in
        // this same order: filling the key first and the start block after it would give other
        // bytes for the same seed.
        for (size_t i = 0; i < key.size(); ++i) {
            key[i] = static_cast<uint8_t>(random.nextInt(256));
            start[i] = static_cast<uint8_t>(random.nextInt(256));
        }
    }
    Runtime::Cipher::Block key, start;
};

}  // namespace

std::string encode(std::string_view plainText) {
    const int32_t seed = Random::whole(0, std::numeric_limits<int32_t>::max());
    const Keys keys(seed);
    Runtime::Bytes bytes{PROTOCOL_ID};
    // Highest byte first: the seed 0x01020304 becomes the bytes 1, 2, 3, 4.
    for (int shift = 24; shift >= 0; shift -= 8) bytes.push_back(static_cast<uint8_t>(seed >> shift));
    const auto secret = Runtime::Cipher::encrypt(Runtime::asBytes(plainText), keys.key, keys.start);
    bytes.insert(bytes.end(), secret.begin(), secret.end());
    return Runtime::toBase64(bytes);
}

std::string decode(std::string_view encryptedText) {
    const Runtime::Bytes bytes = Runtime::fromBase64(encryptedText);
    // Checked before the length, so that even a short text of another protocol raises
    // ArgumentError. An empty one has no first byte and falls through to the FormatError.
    if (!bytes.empty() && bytes[0] != PROTOCOL_ID)
        throw Runtime::ArgumentError("Invalid encryption protocol " + std::to_string(bytes[0]));
    if (bytes.size() < headerLength) throw Runtime::FormatError("The encrypted text is too short.");
    uint32_t seed = 0;
    // The reverse of the loop in encode: 1, 2, 3, 4 become 0x01020304 again. The unsigned type
    // keeps the shifts free of a sign.
    for (size_t i = 1; i < headerLength; ++i) seed = seed << 8 | bytes[i];
    const Keys keys(static_cast<int32_t>(seed));
    const auto plain = Runtime::Cipher::decrypt(Runtime::BytesView(bytes).subspan(headerLength), keys.key, keys.start);
    return std::string(Runtime::asText(plain));
}

// Both limits are included: 3 and 16 give 3 to 16 letters. A maximum below the minimum counts as
// the minimum, so 5 and 2 give exactly 5.
std::string randomAscii(int minChars, int maxChars) {
    std::string text;
    for (int left = Random::whole(minChars, std::max(minChars, maxChars) + 1); left > 0; --left)
        text += static_cast<char>('a' + Random::whole(0, 26));
    return text;
}

}  // namespace Korvath::Depend::Utils::AuthUtils
