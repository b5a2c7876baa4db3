/*
 * Encrypts and decrypts whole buffers with AES-128 in CBC mode through OpenSSL. Both directions
 * share one function and differ only in the flag they pass, so decrypting needs the same key and
 * start block that encrypting was given.
 */
#include "runtime/base/Cipher.h"

#include <openssl/evp.h>

#include <memory>

#include "runtime/base/Error.h"

namespace Runtime::Cipher {

namespace {

Bytes run(BytesView bytes, const Block& key, const Block& start, int encrypting) {
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(),
                                                                                  EVP_CIPHER_CTX_free);
    // Padding adds 1 to 16 bytes: 5 bytes become 16, and 16 become 32. One spare block is
    // therefore enough.
    Bytes result(bytes.size() + key.size());
    int count = 0, rest = 0;
    const bool whole =
        EVP_CipherInit_ex(context.get(), EVP_aes_128_cbc(), nullptr, key.data(), start.data(), encrypting) == 1 &&
        EVP_CipherUpdate(context.get(), result.data(), &count, bytes.data(), static_cast<int>(bytes.size())) == 1 &&
        EVP_CipherFinal_ex(context.get(), result.data() + count, &rest) == 1;
    if (!whole) throw FormatError("The encrypted bytes are damaged.");
    result.resize(static_cast<size_t>(count + rest));
    return result;
}

}  // namespace

Bytes encrypt(BytesView plain, const Block& key, const Block& start) { return run(plain, key, start, 1); }
Bytes decrypt(BytesView secret, const Block& key, const Block& start) { return run(secret, key, start, 0); }

}  // namespace Runtime::Cipher
