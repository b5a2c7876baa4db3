/*
 * Checks gzip, Base64 and MD5 by round trips, known results and inputs that must be refused. Bad
 * input to either decoder has to end in a FormatError, not in a partial result.
 */
#include "runtime/base/Bytes.h"

#include <gtest/gtest.h>

#include "runtime/base/Error.h"

namespace {

using namespace Runtime;

TEST(Gzip, GivesBackWhatItTook) {
    for (const size_t size : {0, 1, 5000, 3'000'000}) {
        Bytes bytes(size);
        for (size_t i = 0; i < size; ++i) bytes[i] = static_cast<uint8_t>(i * i >> 7);
        EXPECT_EQ(gunzip(gzip(bytes)), bytes);
    }
}

TEST(Gzip, RefusesDamageAndBombs) {
    const Bytes good = gzip(Bytes(100'000, 7));
    Bytes damaged = good, cut = good, extended = good;
    // A gzip stream ends with four bytes of checksum and four of length, so the sixth byte from
    // the end belongs to the checksum.
    damaged[good.size() - 6] ^= 1;  // the checksum
    cut.pop_back();
    extended.push_back(0);
    for (const Bytes& bytes : {damaged, cut, extended, Bytes{}, Bytes{1, 2, 3}})
        EXPECT_THROW(gunzip(bytes), FormatError);
    EXPECT_EQ(gunzip(good, 100'000).size(), 100'000u);
    // The limit counts unpacked bytes and is inclusive: 100,000 pass, one less is refused.
    EXPECT_THROW(gunzip(good, 99'999), FormatError);
}

TEST(Base64, ReadsWhatItWrites) {
    const std::pair<std::string, std::string> cases[] = {
        {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"\xFF\xFE\xFD", "//79"}};
    for (const auto& [plain, text] : cases) {
        EXPECT_EQ(toBase64(asBytes(plain)), text);
        EXPECT_EQ(asText(fromBase64(text)), plain);
    }
    // Line breaks within the text are skipped, but missing, surplus or misplaced padding is an
    // error.
    EXPECT_EQ(asText(fromBase64("Zm\r\n9v")), "foo");
    for (const char* wrong : {"Zg=", "Zg", "Z===", "Zg==Zg==", "Z*9v", "===="})
        EXPECT_THROW(fromBase64(wrong), FormatError);
}

TEST(Md5, HashesInPieces) {
    Md5 hash;
    hash.add(asBytes("a"));
    hash.add(asBytes("bc"));
    EXPECT_EQ(toHex(hash.finish()), "900150983CD24FB0D6963F7D28E17F72");
}

}  // namespace
