#include "common/ChannelBuffer.h"

#include <algorithm>
#include <utility>

#include "common/StringUtils.h"

namespace Quorvane::Ported::Buffers {

void ChannelBuffer::setIndex(int readerIndex, int writerIndex) {
    if (readerIndex < 0 || readerIndex > writerIndex || writerIndex > capacity()) throw Runtime::IndexRangeError("");
    _readerIndex = readerIndex;
    _writerIndex = writerIndex;
}

void ChannelBuffer::discardReadBytes() {
    if (_readerIndex != 0) notImplemented();
}

void ChannelBuffer::notImplemented() {
    throw Runtime::NotImplementedError("Nothing copies from one channel buffer to another.");
}

uint8_t* ChannelBuffer::place(int index, size_t width) const {
    if (index < 0 || _array->size() < static_cast<size_t>(index) + width)
        throw Runtime::IndexRangeError("Index was outside the bounds of the array.");
    return _array->data() + index;
}

int ChannelBuffer::taken(int width) {
    if (width < 0 || readableBytes() < width)
        throw Runtime::IndexRangeError("Not enough readable bytes - Need " + std::to_string(width) + ", maximum is " +
                                       std::to_string(readableBytes()));
    return std::exchange(_readerIndex, _readerIndex + width);
}

int ChannelBuffer::added(int width) {
    if (width < 0) throw Runtime::ArgumentError("length must be 0 or greater than 0.");
    ensureWritableBytes(width);
    return std::exchange(_writerIndex, _writerIndex + width);
}

uint32_t ChannelBuffer::getUnsignedMedium(int index) const {
    const uint8_t* at = place(index, 3);
    return static_cast<uint32_t>(at[0] << 16 | at[1] << 8 | at[2]);
}

void ChannelBuffer::setMedium(int index, int value) {
    uint8_t* at = place(index, 3);
    at[0] = static_cast<uint8_t>(value >> 16);
    at[1] = static_cast<uint8_t>(value >> 8);
    at[2] = static_cast<uint8_t>(value);
}

void ChannelBuffer::getBytes(int index, std::span<uint8_t> dst) const {
    if (index < 0 || _array->size() < static_cast<size_t>(index) + dst.size())
        throw Runtime::ArgumentError("The range lies outside the buffer.");
    std::copy_n(_array->data() + index, dst.size(), dst.data());
}

void ChannelBuffer::setBytes(int index, std::span<const uint8_t> src) {
    if (index < 0 || _array->size() < static_cast<size_t>(index) + src.size())
        throw Runtime::ArgumentError("The range lies outside the buffer.");
    std::copy_n(src.data(), src.size(), _array->data() + index);
}

void ChannelBuffer::setZero(int index, int length) {
    if (length == 0) return;
    if (length < 0) throw Runtime::ArgumentError("length must be 0 or greater than 0.");
    std::fill_n(place(index, static_cast<size_t>(length)), length, uint8_t{0});
}

std::string ChannelBuffer::readUtf8(int length) {
    if (length == 0) return {};
    const int from = taken(length);
    return Common::StringUtils::GetString({_array->data() + from, static_cast<size_t>(length)});
}

void ChannelBuffer::pack() {
    if (!readable()) return clear();
    std::copy(_array->data() + _readerIndex, _array->data() + _writerIndex, _array->data());
    _writerIndex -= std::exchange(_readerIndex, 0);
}

std::string ChannelBuffer::ToString() const {
    return std::to_string(_readerIndex) + " of " + std::to_string(_writerIndex) + " bytes";
}

namespace {

ChannelBuffer::Array present(ChannelBuffer::Array array) {
    if (!array) throw Runtime::NullReferenceError("_array");
    return array;
}

}  // namespace

DynamicChannelBufferBE::DynamicChannelBufferBE(Array array) : ChannelBuffer(present(std::move(array))) {
    _writerIndex = capacity();
}

DynamicChannelBufferBE::DynamicChannelBufferBE(Array array, int readerIndex, int writerIndex)
    : ChannelBuffer(present(std::move(array))) {
    setIndex(readerIndex, writerIndex);
}

void DynamicChannelBufferBE::ensureWritableBytes(int required) {
    if (writableBytes() >= required) return;
    const int64_t need = int64_t{_writerIndex} + required;
    int64_t size = std::max(capacity(), 1);
    while (size < need) size *= 2;
    if (size > INT32_MAX) throw Runtime::InvalidOperationError("Maximum size of 2gb exceeded");
    // Whoever else holds the old array keeps it as it is.
    auto bigger = std::make_shared<Runtime::Bytes>();
    bigger->reserve(static_cast<size_t>(size));
    bigger->assign(_array->begin(), _array->end());
    bigger->resize(static_cast<size_t>(size));
    _array = std::move(bigger);
}

}  // namespace Quorvane::Ported::Buffers
