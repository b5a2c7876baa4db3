/*
 * Turns whole buffers into other forms and back: gzip through zlib, Base64 and hex text, and MD5
 * through OpenSSL. Both zlib directions check the input's size first, then lay a stream over the
 * caller's bytes and write into a buffer sized here. Apart from Md5, which gathers its input in a
 * context between calls, nothing is kept from one call to the next. Damaged gzip or Base64 ends in
 * an exception, not in a partial result.
 */
#include "runtime/base/Bytes.h"

#include <openssl/evp.h>
#include <zlib.h>

#include <algorithm>
#include <random>

#include "runtime/base/Error.h"

namespace Runtime {

namespace {

constexpr int GZIP_WINDOW = 15 + 16;  // 16 asks for the gzip wrapper
constexpr int BRIEF_WINDOW = 13;      // 8 KB

// The bytes aren't copied, so they have to outlive the stream. zlib only reads through next_in,
// which is why const can be cast away; the zeroed allocator fields make it use its own allocator.
z_stream streamOver(BytesView bytes) {
    z_stream stream{};
    stream.next_in = const_cast<uint8_t*>(bytes.data());
    stream.avail_in = static_cast<uInt>(bytes.size());
    return stream;
}

// zlib counts input in 32 bits. Without this check, made before streamOver, the cast there would
// silently cut a longer size short.
void checkSize(BytesView bytes) {
    if (bytes.size() > UINT32_MAX) throw ArgumentError("More than 4 GB can't be compressed or expanded in one piece.");
}

constexpr std::string_view BASE64 = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

}  // namespace

Bytes gzip(BytesView bytes, int level) {
    checkSize(bytes);
    z_stream stream = streamOver(bytes);
    // Short texts need a small window and little memory, which is taken from the system for each of them.
    const bool brief = bytes.size() <= 1u << BRIEF_WINDOW;
    // A brief text, up to 8192 bytes, gets 31 - 2 = 29: still the gzip wrapper, but with a window
    // of 13 bits.
    const int window = GZIP_WINDOW - (brief ? MAX_WBITS - BRIEF_WINDOW : 0);
    if (deflateInit2(&stream, level, Z_DEFLATED, window, brief ? 5 : 8, Z_DEFAULT_STRATEGY) != Z_OK)
        throw ArgumentError("There is no such compression level.", "level", std::to_string(level));
    // deflateBound gives the worst case for these settings, so one deflate with Z_FINISH completes
    // the stream and no loop is needed.
    Bytes result(deflateBound(&stream, static_cast<uLong>(bytes.size())));
    stream.next_out = result.data();
    stream.avail_out = static_cast<uInt>(result.size());
    deflate(&stream, Z_FINISH);
    result.resize(stream.total_out);
    deflateEnd(&stream);
    return result;
}

Bytes gunzip(BytesView bytes, size_t limit) {
    checkSize(bytes);
    z_stream stream = streamOver(bytes);
    if (inflateInit2(&stream, GZIP_WINDOW) != Z_OK) throw FormatError("Gzip data can't be expanded.");
    const std::unique_ptr<z_stream, int (*)(z_stream*)> end(&stream, inflateEnd);

    // One byte more than the limit may be filled, so that a result of exactly `limit` bytes passes
    // and a longer one is noticed. 1000 bytes of input start with room for 4096, 2000 bytes with
    // 8000.
    Bytes result(std::min(limit + 1, std::max<size_t>(4096, bytes.size() * 4)));
    size_t size = 0;
    for (;;) {
        if (size == result.size()) result.resize(std::min(limit + 1, size * 2));
        // Set anew in each round, since resize may have moved the buffer.
        stream.next_out = result.data() + size;
        stream.avail_out = static_cast<uInt>(std::min<size_t>(result.size() - size, UINT32_MAX));
        const int state = inflate(&stream, Z_NO_FLUSH);
        size = static_cast<size_t>(stream.next_out - result.data());
        if (size > limit) throw FormatError("Gzip data expands to more than " + std::to_string(limit) + " bytes.");
        // Members may stand one behind another, and their contents are joined. Only the end of a
        // member with no input left ends the loop.
        if (state == Z_STREAM_END) {
            if (stream.avail_in == 0) break;
            inflateReset(&stream);  // another member follows
        } else if (state != Z_OK) {
            // The buffer has room in every round, so Z_BUF_ERROR means that the input ran out.
            // Empty input ends here as well.
            throw FormatError(state == Z_BUF_ERROR ? "Gzip data is cut off." : "Gzip data is damaged.");
        }
    }
    result.resize(size);
    return result;
}

std::string toBase64(BytesView bytes) {
    // Filled with padding from the start; the loop overwrites only the places that carry data.
    std::string text((bytes.size() + 2) / 3 * 4, '=');
    for (size_t i = 0, out = 0; i < bytes.size(); i += 3, out += 4) {
        const size_t size = std::min<size_t>(3, bytes.size() - i);
        uint32_t group = 0;
        for (size_t k = 0; k < 3; ++k) group = group << 8 | (k < size ? bytes[i + k] : 0);
        // A group of n bytes yields n + 1 digits. The single byte 0x4D becomes the group 0x4D0000,
        // whose first two digits are 19 and 16, so the text is "TQ==".
        for (size_t k = 0; k <= size; ++k) text[out + k] = BASE64[group >> (18 - 6 * k) & 63];
    }
    return text;
}

Bytes fromBase64(std::string_view text) {
    Bytes result;
    result.reserve(text.size() / 4 * 3);
    uint32_t group = 0;
    size_t digits = 0, padding = 0;
    for (const char c : text) {
        if (c == ' ' || c == '\t' || c == '\r' || c == '\n') continue;
        const size_t value = c == '=' ? 0 : BASE64.find(c);
        padding += c == '=';
        // Padding may stand only in the third and fourth place of a group, and nothing but more
        // padding may follow it. That limits it to two characters.
        if (value == std::string_view::npos || (padding > 0 && c != '=') || (c == '=' && digits % 4 < 2))
            throw FormatError("Base64 text has a character where none of its kind may stand.");
        group = group << 6 | static_cast<uint32_t>(value);
        // The group is never cleared: four new digits push the older bits above the 24 that are
        // read here.
        if (++digits % 4 == 0)
            for (const int shift : {16, 8, 0}) result.push_back(static_cast<uint8_t>(group >> shift));
    }
    if (digits % 4 != 0) throw FormatError("Base64 text is cut off.");
    // Padding was decoded as zero bits, so "TQ==" gave 4D 00 00, of which the last two bytes go.
    result.resize(result.size() - padding);
    return result;
}

std::string toHex(BytesView bytes) {
    constexpr std::string_view DIGITS = "0123456789ABCDEF";
    std::string text;
    text.reserve(bytes.size() * 2);
    for (const uint8_t byte : bytes) text += {DIGITS[byte >> 4], DIGITS[byte & 15]};
    return text;
}

// Logins and tokens are made of it. The game's own source of chance could be seeded, or computed from what it gave.
std::string randomGuid() {
    std::random_device source;
    std::array<uint8_t, 16> bytes;
    for (auto& byte : bytes) byte = static_cast<uint8_t>(source());
    // The 13th hex digit becomes 4, and the next line makes the 17th one of 8, 9, A or B, as in a
    // version 4 UUID. The other 122 bits stay random.
    bytes[6] = static_cast<uint8_t>((bytes[6] & 0x0F) | 0x40);  // marks a random one
    bytes[8] = static_cast<uint8_t>((bytes[8] & 0x3F) | 0x80);
    return toHex(bytes);
}

// Keeps OpenSSL out of the header. The type is complete only here, which is why the destructor and
// the moves are defined in this file.
struct Md5::State {
    std::unique_ptr<EVP_MD_CTX, void (*)(EVP_MD_CTX*)> context{EVP_MD_CTX_new(), EVP_MD_CTX_free};
};

Md5::Md5() : state(std::make_unique<State>()) {
    if (EVP_DigestInit_ex(state->context.get(), EVP_md5(), nullptr) != 1)
        throw NotSupportedError("The system's OpenSSL offers no MD5.");
}
Md5::~Md5() = default;
Md5::Md5(Md5&&) noexcept = default;
Md5& Md5::operator=(Md5&&) noexcept = default;

void Md5::add(BytesView bytes) { EVP_DigestUpdate(state->context.get(), bytes.data(), bytes.size()); }

// Ends the digest: the context isn't started again, so neither add nor finish may follow.
std::array<uint8_t, 16> Md5::finish() {
    std::array<uint8_t, 16> digest{};
    EVP_DigestFinal_ex(state->context.get(), digest.data(), nullptr);
    return digest;
}

}  // namespace Runtime
