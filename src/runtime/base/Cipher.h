#pragma once

#include <array>

#include "runtime/base/Bytes.h"

// AES with 128-bit keys: chained blocks, padded to whole ones.
namespace Runtime::Cipher {

using Block = std::array<uint8_t, 16>;

Bytes encrypt(BytesView plain, const Block& key, const Block& start);
Bytes decrypt(BytesView secret, const Block& key, const Block& start);  // damage raises FormatError

}  // namespace Runtime::Cipher
