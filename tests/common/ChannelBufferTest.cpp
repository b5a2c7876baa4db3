/*
 * Checks a growing byte buffer with separate reader and writer positions, and the pool that hands
 * such buffers out again. The write and read calls move those positions, while get and set take an
 * index and leave them alone; many tests write, peek by index and then read the same bytes.
 * Failures are checked by type or by their message, and often also by what must have stayed
 * unchanged.
 */
#include "common/ChannelBuffer.h"

#include <gtest/gtest.h>

#include "common/ChannelBufferPool.h"

namespace Quorvane::Ported::Buffers {
namespace {

// Gives back the message of a Runtime::Error, or "no error" where none came, so a missing error
// fails the comparison too. Other exceptions pass through.
std::string message(const std::function<void()>& call) {
    try {
        call();
    } catch (const Runtime::Error& error) {
        return error.message();
    }
    return "no error";
}

TEST(ChannelBuffer, GrowsByDoublingAndKeepsItsBytes) {
    DynamicChannelBufferBE buffer(512);
    for (int i = 0; i < 510; ++i) buffer.writeByte(i);
    // Four bytes after 510 need 514, so 512 doubles to 1024. The number lies across the old end,
    // which shows that nothing is lost there.
    buffer.writeInt(0x01020304);
    EXPECT_EQ(buffer.capacity(), 1024);
    EXPECT_EQ(buffer.getUnsignedByte(509), 509 & 0xFF);
    EXPECT_EQ(buffer.getInt(510), 0x01020304);

    DynamicChannelBufferBE empty(0);
    empty.writeByte(1);
    EXPECT_EQ(empty.capacity(), 1);
    // Three bytes are needed and there is room for 1, so it doubles twice: 2, then 4.
    empty.writeShort(1);
    EXPECT_EQ(empty.capacity(), 4);
    // Three bytes are written already, so the sum would pass what an int32 holds. The refusal must
    // leave the capacity as it was.
    EXPECT_EQ(message([&] { empty.ensureWritableBytes(INT32_MAX); }), "Maximum size of 2gb exceeded");
    EXPECT_EQ(empty.capacity(), 4);
}

TEST(ChannelBuffer, ValuesAreBigEndianAndCutToTheirWidth) {
    DynamicChannelBufferBE buffer(0);
    buffer.writeShort(0x12345);
    EXPECT_EQ(buffer.getUnsignedByte(0), 0x23);
    EXPECT_EQ(buffer.readShort(), 0x2345);
    buffer.writeShort(0xFFFF);
    EXPECT_EQ(buffer.getUnsignedShort(2), 65535);
    EXPECT_EQ(buffer.readShort(), -1);
    // The top bit of 24 is the sign: read as signed it gives -8388608, unsigned 8388608. It starts
    // at 4, after two shorts, and the int that follows at 7.
    buffer.writeMedium(0x800000);
    EXPECT_EQ(buffer.getUnsignedMedium(4), 8388608u);
    EXPECT_EQ(buffer.readMedium(), -8388608);
    buffer.writeInt(-1);
    EXPECT_EQ(buffer.getUnsignedInt(7), 4294967295);
    // getUnsignedInt didn't move the reader, so the int has to be passed before the long can be
    // read.
    buffer.skipBytes(4);
    buffer.writeLong(-2);
    buffer.writeFloat(1.5f);
    buffer.writeDouble(-0.25);
    buffer.writeChar(0x20AC);
    EXPECT_EQ(buffer.readLong(), -2);
    EXPECT_EQ(buffer.readFloat(), 1.5f);
    EXPECT_EQ(buffer.readDouble(), -0.25);
    EXPECT_EQ(buffer.readChar(), u'€');
}

TEST(ChannelBuffer, ReadsNoFurtherThanWasWritten) {
    DynamicChannelBufferBE buffer(16);
    EXPECT_EQ(buffer.readUtf8(0), "");
    buffer.writeMedium(1);
    EXPECT_EQ(message([&] { buffer.readInt(); }), "Not enough readable bytes - Need 4, maximum is 3");
    EXPECT_EQ(buffer.readerIndex(), 0);
    EXPECT_THROW(buffer.skipBytes(-1), Runtime::IndexRangeError);
    // Would need bytes 13 to 16, but 15 is the last of sixteen.
    EXPECT_THROW(buffer.getInt(13), Runtime::IndexRangeError);
    EXPECT_THROW(buffer.setIndex(3, 2), Runtime::IndexRangeError);
    EXPECT_EQ(buffer.ToString(), "0 of 3 bytes");
    EXPECT_EQ(message([&] { buffer.setZero(0, -1); }), "length must be 0 or greater than 0.");
}

TEST(ChannelBuffer, PacksButDoesNotDiscard) {
    DynamicChannelBufferBE buffer(10);
    for (int i = 0; i < 10; ++i) buffer.writeByte(i);
    // Nothing has been read yet, so there is nothing to discard and no error. After readInt there
    // is.
    buffer.discardReadBytes();
    buffer.readInt();
    EXPECT_THROW(buffer.discardReadBytes(), Runtime::NotImplementedError);
    EXPECT_THROW(buffer.writeBytes(buffer), Runtime::NotImplementedError);
    // Moves the six unread bytes to the front, so the next short is made of 4 and 5.
    buffer.pack();
    EXPECT_EQ(buffer.ToString(), "0 of 6 bytes");
    EXPECT_EQ(buffer.readShort(), 0x0405);
    buffer.resetWriterIndex();  // to 0, before what was read
    buffer.pack();
    EXPECT_EQ(buffer.ToString(), "0 of 0 bytes");
}

TEST(ChannelBuffer, SharesTheArrayThatItIsGiven) {
    const auto array = std::make_shared<Runtime::Bytes>(Runtime::Bytes{1, 2, 3});
    // All three bytes count as written at once, and a change through the buffer shows in the
    // caller's array.
    DynamicChannelBufferBE buffer(array);
    EXPECT_EQ(buffer.readableBytes(), 3);
    buffer.setByte(0, 9);
    EXPECT_EQ((*array)[0], 9);
    EXPECT_EQ(message([] { DynamicChannelBufferBE(nullptr, 0, 0); }), "_array");
}

TEST(ChannelBufferPool, GivesTheLastReturnedFirst) {
    using namespace Utils;
    // The pool is shared by the whole process, so buffers left by other tests must go first.
    ChannelBufferPool::clear();
    auto first = ChannelBufferPool::get(), second = ChannelBufferPool::get();
    EXPECT_EQ(first->capacity(), 512);
    const auto *a = first.get(), *b = second.get();
    second->writeInt(1);
    ChannelBufferPool::put(std::move(first));
    ChannelBufferPool::put(std::move(second));
    // The second was returned last and comes out first, with its writer back at 0 despite the int
    // written before.
    auto again = ChannelBufferPool::get();
    EXPECT_EQ(again.get(), b);
    EXPECT_EQ(again->writerIndex(), 0);
    ChannelBufferPool::setSizeLimit(1);
    ChannelBufferPool::put(std::move(again));  // one is idle already, so this one is dropped
    EXPECT_EQ(ChannelBufferPool::get().get(), a);
    EXPECT_EQ(ChannelBufferPool::get()->capacity(), 512);
    // The limit outlives this test, so it is widened again for those that follow.
    ChannelBufferPool::setSizeLimit(128);
}

}  // namespace
}  // namespace Quorvane::Ported::Buffers
