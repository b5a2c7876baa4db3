#pragma once

#include "protocol/BinaryForm.h"
#include "protocol/JsonForm.h"
#include "protocol/RowForm.h"
#include "protocol/TextForm.h"

// The bodies behind Record.h. Included by generated sources alone, which instantiate them for each class.
namespace Quorvane::Serialization {

template <class T>
std::string TextForms<T>::text(const T& record) {
    TextWrite out(std::is_base_of_v<BasicCommand, T> ? "{\"COMMAND\": \"" + Runtime::simpleTypeName<T>() + "\"" : "{");
    T::fields(out, record);
    return out.finish();
}

template <class T>
std::string TextForms<T>::toJson(const T& record, JsonStyle style) {
    JsonOut out;
    JsonWrite write(out, style != JsonStyle::Message);
    write.object(record);
    return out.finish(write.position(), style);
}

template <class T>
void TextForms<T>::readJson(T& record, JsonReader& reader) {
    JsonRead(reader).object(record);
}

template <class T>
void BinaryForm<T>::write(const T& record, Ported::Buffers::ChannelBuffer& buffer) {
    BinaryMeasure measure;
    T::fields(measure, record);
    if (measure.size > INT32_MAX) throw Runtime::InvalidOperationError("Maximum size of 2gb exceeded");
    const int size = static_cast<int>(measure.size);
    buffer.ensureWritableBytes(size);
    BinaryWrite out(buffer.array()->data() + buffer.writerIndex());
    T::fields(out, record);
    buffer.writerIndex(buffer.writerIndex() + size);
}

template <class T>
void BinaryForm<T>::read(T& record, Ported::Buffers::ChannelBuffer& buffer, Logging::ILogger& logger) {
    const uint8_t* start = buffer.array()->data();
    BinaryRead in(start + buffer.readerIndex(), start + buffer.writerIndex(), logger);
    in.record(record);
    buffer.readerIndex(static_cast<int>(in.position() - start));
}

template <class T>
bool FieldTexts<T>::set(T& record, std::string_view name, std::string_view text) {
    FieldFromText field(name, text);
    T::fields(field, record);
    return field.found;
}

template <class T>
void FieldTexts<T>::each(const T& record, const std::function<void(std::string_view, std::string)>& visit) {
    FieldsAsText fields(visit);
    T::fields(fields, record);
}

}  // namespace Quorvane::Serialization
