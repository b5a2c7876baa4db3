/*
 * Checks the seven-byte header in front of a command and the digest behind it. Headers are written
 * in two shapes by turns, tracked in the global switcher, so tests that compare bytes or the turn
 * set it to 0 first. The reader takes both shapes and packs id and length into one number, which
 * two getters take apart.
 */
#include <gtest/gtest.h>

#include "common/ChannelBuffer.h"
#include "protocol/BinaryCommandHeaderUtils.h"
#include "protocol/ByteStream.h"
#include "protocol/SecurityUtils.h"
#include "runtime/base/Bytes.h"

namespace Quorvane::Serialization {
namespace {

using Ported::Buffers::DynamicChannelBufferBE;
namespace Headers = BinaryCommandHeaderUtils;

std::string written(int16_t id, int32_t length) {
    DynamicChannelBufferBE buffer(7);
    Headers::writeHeader(buffer, id, length);
    return Runtime::toHex(*buffer.array());
}

int64_t read(Runtime::Bytes bytes) {
    ByteStream stream(bytes);
    return Headers::readHeader(stream);
}

TEST(FrameHeader, AlternatesBetweenTwoShapes) {
    Headers::switcher = 0;
    EXPECT_EQ(written(2, 37), "DF000240000025");
    // This shape sets the top bit of both numbers: id 1 becomes 8001 and length 26 becomes
    // 8000001A. The other shape marks only the length, with 40 in its first byte.
    EXPECT_EQ(written(1, 26), "7780018000001A");
    EXPECT_EQ(written(1000, 300), "DF03E84000012C");
}

TEST(FrameHeader, RefusesValuesThatDoNotFit) {
    Headers::switcher = 0;
    // 1073741824 is 2^30, the very bit that marks the length in the DF shape. The cast turns
    // 0x8000 into -32768, so it is a negative id too.
    for (const auto& [id, length] : {std::pair(-1, 0), {0x8000, 0}, {1, -1}, {1, 1073741824}})
        EXPECT_THROW(written(static_cast<int16_t>(id), length), Runtime::Error);
    // A refused header must not use up a turn.
    EXPECT_EQ(Headers::switcher, 0);
    EXPECT_EQ(written(32767, 1073741823).size(), 14u);
}

TEST(FrameHeader, ReadsEitherShapeAndNothingElse) {
    const int64_t header = read({0x77, 0x80, 0x01, 0x80, 0, 0, 0x1A});
    EXPECT_EQ(Headers::getCommandIdFrom(header), 1);
    EXPECT_EQ(Headers::getCommandLengthFrom(header), 26);
    EXPECT_EQ(Headers::getCommandLengthFrom(read({0xDF, 0, 2, 0x40, 0, 0, 0x25})), 37);
    for (const Runtime::Bytes& bytes :
         {Runtime::Bytes{0x57, 0, 2, 0, 0, 0, 0x25}, {0xFF, 0x80, 2, 0xC0, 0, 0, 0x25}, {0xDF, 0, 2, 0, 0, 0, 0x25}})
        EXPECT_THROW(read(bytes), Runtime::Error);
    EXPECT_THROW(read({0x77, 0x80, 0x01, 0x80, 0, 0}), Runtime::EndOfStreamError);
}

TEST(DigestTrailer, FitsItsCommandAlone) {
    for (const char* secret : {"", "key"}) {
        SecurityUtils::Init(secret);
        DynamicChannelBufferBE buffer(4);
        buffer.writeLong(0x0102030405060708);
        SecurityUtils::secure(buffer, 2);
        // The digest adds 16 bytes to the 8 written. Counted from index 2, command and digest are
        // 22 long.
        EXPECT_EQ(buffer.writerIndex(), 24);
        buffer.readerIndex(2);
        EXPECT_TRUE(SecurityUtils::isSecure(buffer, 22));
        buffer.readerIndex(2);
        buffer.setByte(3, 0);
        EXPECT_FALSE(SecurityUtils::isSecure(buffer, 22));
        EXPECT_FALSE(SecurityUtils::isSecure(buffer, 100));
    }
    // The secret outlives this test, so later ones must not inherit "key".
    SecurityUtils::Init("");
}

}  // namespace
}  // namespace Quorvane::Serialization
