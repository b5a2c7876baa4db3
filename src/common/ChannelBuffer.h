#pragma once

#include <cstdint>
#include <cstring>
#include <memory>
#include <span>
#include <string>

#include "common/BitConverterUtils.h"
#include "runtime/base/Bytes.h"
#include "runtime/base/Error.h"

namespace Quorvane::Ported::Buffers {

namespace Bits = Common::BitConverterUtils;

// Bytes with a place to read and a place to write; what lies between is readable. Numbers are big-endian.
class ChannelBuffer {
public:
    using Array = std::shared_ptr<Runtime::Bytes>;

    virtual ~ChannelBuffer() = default;

    int capacity() const { return static_cast<int>(_array->size()); }
    int readerIndex() const { return _readerIndex; }
    void readerIndex(int index) { setIndex(index, _writerIndex); }
    int writerIndex() const { return _writerIndex; }
    void writerIndex(int index) { setIndex(_readerIndex, index); }
    void setIndex(int readerIndex, int writerIndex);
    int readableBytes() const { return _writerIndex - _readerIndex; }
    int writableBytes() const { return capacity() - _writerIndex; }
    bool readable() const { return readableBytes() > 0; }
    bool writable() const { return writableBytes() > 0; }
    void clear() { _readerIndex = _writerIndex = 0; }
    void markReaderIndex() { _markedReaderIndex = _readerIndex; }
    void resetReaderIndex() { readerIndex(_markedReaderIndex); }
    void markWriterIndex() { _markedWriterIndex = _writerIndex; }
    void resetWriterIndex() { _writerIndex = _markedWriterIndex; }
    void discardReadBytes();
    virtual void ensureWritableBytes(int required) = 0;

    int8_t getByte(int index) const { return get<int8_t>(index); }
    uint8_t getUnsignedByte(int index) const { return get<uint8_t>(index); }
    int16_t getShort(int index) const { return get<int16_t>(index); }
    uint16_t getUnsignedShort(int index) const { return get<uint16_t>(index); }
    int32_t getMedium(int index) const { return static_cast<int32_t>(getUnsignedMedium(index) << 8) >> 8; }
    uint32_t getUnsignedMedium(int index) const;
    int32_t getInt(int index) const { return get<int32_t>(index); }
    int64_t getUnsignedInt(int index) const { return get<uint32_t>(index); }
    int64_t getLong(int index) const { return get<int64_t>(index); }
    char16_t getChar(int index) const { return get<uint16_t>(index); }
    float getFloat(int index) const { return Bits::Int32BitsToFloat(getInt(index)); }
    double getDouble(int index) const { return Bits::Int64BitsToDouble(getLong(index)); }
    void getBytes(int index, std::span<uint8_t> dst) const;
    void getBytes(int index, std::span<int8_t> dst) const { getBytes(index, unsignedBytes(dst)); }
    template <class Byte>
    void getBytes(int index, std::span<Byte> dst, int dstIndex, int length) const {
        getBytes(index, part(dst, dstIndex, length));
    }

    void setByte(int index, int value) { set(index, static_cast<uint8_t>(value)); }
    void setShort(int index, int value) { set(index, static_cast<uint16_t>(value)); }
    void setMedium(int index, int value);
    void setInt(int index, int32_t value) { set(index, static_cast<uint32_t>(value)); }
    void setLong(int index, int64_t value) { set(index, static_cast<uint64_t>(value)); }
    void setChar(int index, int value) { setShort(index, value); }
    void setFloat(int index, float value) { setInt(index, Bits::FloatToInt32Bits(value)); }
    void setDouble(int index, double value) { setLong(index, Bits::DoubleToInt64Bits(value)); }
    void setBytes(int index, std::span<const uint8_t> src);
    void setBytes(int index, std::span<const int8_t> src) { setBytes(index, unsignedBytes(src)); }
    template <class Byte>
    void setBytes(int index, std::span<Byte> src, int srcIndex, int length) {
        setBytes(index, part(src, srcIndex, length));
    }
    void setZero(int index, int length);

    int8_t readByte() { return getByte(taken(1)); }
    uint8_t readUnsignedByte() { return getUnsignedByte(taken(1)); }
    int16_t readShort() { return getShort(taken(2)); }
    uint16_t readUnsignedShort() { return getUnsignedShort(taken(2)); }
    int32_t readMedium() { return getMedium(taken(3)); }
    uint32_t readUnsignedMedium() { return getUnsignedMedium(taken(3)); }
    int32_t readInt() { return getInt(taken(4)); }
    int64_t readUnsignedInt() { return getUnsignedInt(taken(4)); }
    int64_t readLong() { return getLong(taken(8)); }
    char16_t readChar() { return getChar(taken(2)); }
    float readFloat() { return getFloat(taken(4)); }
    double readDouble() { return getDouble(taken(8)); }
    void readBytes(std::span<uint8_t> dst) { getBytes(taken(static_cast<int>(dst.size())), dst); }
    void readBytes(std::span<int8_t> dst) { readBytes(unsignedBytes(dst)); }
    template <class Byte>
    void readBytes(std::span<Byte> dst, int dstIndex, int length) {
        readBytes(part(dst, dstIndex, length));
    }
    std::string readUtf8(int length);  // malformed bytes become U+FFFD
    void skipBytes(int length) { taken(length); }

    void writeByte(int value) { setByte(added(1), value); }
    void writeUnsignedByte(int value) { writeByte(value); }
    void writeShort(int value) { setShort(added(2), value); }
    void writeMedium(int value) { setMedium(added(3), value); }
    void writeInt(int32_t value) { setInt(added(4), value); }
    void writeLong(int64_t value) { setLong(added(8), value); }
    void writeChar(int value) { writeShort(value); }
    void writeFloat(float value) { setFloat(added(4), value); }
    void writeDouble(double value) { setDouble(added(8), value); }
    void writeBytes(std::span<const uint8_t> src) { setBytes(added(static_cast<int>(src.size())), src); }
    void writeBytes(std::span<const int8_t> src) { writeBytes(unsignedBytes(src)); }
    template <class Byte>
    void writeBytes(std::span<Byte> src, int srcIndex, int length) {
        writeBytes(part(src, srcIndex, length));
    }
    void writeZero(int length) { setZero(added(length), length); }

    // Nothing copies from one buffer to another.
    template <class... Rest>
    void getBytes(int, ChannelBuffer&, Rest...) const {
        notImplemented();
    }
    template <class... Rest>
    void setBytes(int, ChannelBuffer&, Rest...) {
        notImplemented();
    }
    template <class... Rest>
    void readBytes(ChannelBuffer&, Rest...) {
        notImplemented();
    }
    template <class... Rest>
    void writeBytes(ChannelBuffer&, Rest...) {
        notImplemented();
    }

    const Array& array() const { return _array; }  // the storage itself; behind the writer index it is stale
    void pack();                                   // moves what is readable to the start
    std::string ToString() const;

protected:
    explicit ChannelBuffer(Array array) : _array(std::move(array)) {}

    int _readerIndex = 0;
    int _writerIndex = 0;
    int _markedReaderIndex = 0;
    int _markedWriterIndex = 0;
    Array _array;

private:
    template <class T>
    T get(int index) const {
        T value;
        std::memcpy(&value, place(index, sizeof value), sizeof value);
        return swapped(value);
    }
    template <class T>
    void set(int index, T value) {
        value = swapped(value);
        std::memcpy(place(index, sizeof value), &value, sizeof value);
    }
    template <class T>
    static T swapped(T value) {
        if constexpr (sizeof value == 2) return static_cast<T>(__builtin_bswap16(value));
        if constexpr (sizeof value == 4) return static_cast<T>(__builtin_bswap32(value));
        if constexpr (sizeof value == 8) return static_cast<T>(__builtin_bswap64(value));
        return value;
    }
    static std::span<uint8_t> unsignedBytes(std::span<int8_t> bytes) {
        return {reinterpret_cast<uint8_t*>(bytes.data()), bytes.size()};
    }
    static std::span<const uint8_t> unsignedBytes(std::span<const int8_t> bytes) {
        return {reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()};
    }
    template <class Byte>
    static std::span<Byte> part(std::span<Byte> bytes, int from, int length) {
        if (from < 0 || length < 0 || bytes.size() < static_cast<size_t>(from) + static_cast<size_t>(length))
            throw Runtime::ArgumentError("The range lies outside the array.");
        return bytes.subspan(static_cast<size_t>(from), static_cast<size_t>(length));
    }

    uint8_t* place(int index, size_t width) const;
    int taken(int width);  // moves the reader index on and gives where it was
    int added(int width);  // makes room, moves the writer index on and gives where it was
    [[noreturn]] static void notImplemented();
};

// Doubles its storage as needed.
class DynamicChannelBufferBE : public ChannelBuffer {
public:
    explicit DynamicChannelBufferBE(int length) : ChannelBuffer(std::make_shared<Runtime::Bytes>(length)) {}
    // Uses the array itself.
    explicit DynamicChannelBufferBE(Array array);
    DynamicChannelBufferBE(Array array, int readerIndex, int writerIndex);

    void ensureWritableBytes(int required) override;
};

}  // namespace Quorvane::Ported::Buffers
