#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Runtime {

using Bytes = std::vector<uint8_t>;
using BytesView = std::span<const uint8_t>;

inline BytesView asBytes(std::string_view text) { return {reinterpret_cast<const uint8_t*>(text.data()), text.size()}; }
inline std::string_view asText(BytesView bytes) { return {reinterpret_cast<const char*>(bytes.data()), bytes.size()}; }

// Whole buffers. Damage raises FormatError; so does a result above `limit`. Empty survives.
Bytes gzip(BytesView bytes, int level = 6);
Bytes gunzip(BytesView bytes, size_t limit = 64u << 20);

std::string toBase64(BytesView bytes);
Bytes fromBase64(std::string_view text);  // raises FormatError
std::string toHex(BytesView bytes);       // upper case
std::string randomGuid();                 // 32 upper-case hex digits that nobody can guess

// MD5 in pieces.
class Md5 {
public:
    Md5();
    ~Md5();
    Md5(Md5&&) noexcept;
    Md5& operator=(Md5&&) noexcept;
    void add(BytesView bytes);
    std::array<uint8_t, 16> finish();

private:
    struct State;
    std::unique_ptr<State> state;
};

}  // namespace Runtime
