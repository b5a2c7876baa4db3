/*
 * Hands a record's static `fields` function a different visitor for each form, so that one list of
 * fields serves text, JSON, binary data and access by name. For the binary form `measure` comes
 * first, because `put` is given no end of its buffer and needs the room to be there.
 */
#pragma once

#include "protocol/BinaryForm.h"
#include "protocol/JsonForm.h"
#include "protocol/RowForm.h"
#include "protocol/TextForm.h"

// One line for each form of a record. Generated sources alone include this, and call these for each class.
namespace Quorvane::Serialization::Codec {

template <class T>
std::string text(const T& record) {
    // The brace stays open for the fields to follow.
    TextWrite out(std::is_base_of_v<BasicCommand, T> ? "{\"COMMAND\": \"" + Runtime::simpleTypeName<T>() + "\"" : "{");
    T::fields(out, record);
    return out.finish();
}

template <class T>
char* writeJson(const T& record, JsonOut& out, char* at, bool lean) {
    JsonWrite write(out, at, lean);
    write.object(record);
    // The buffer may move while it grows, so callers must go on from the returned position, not
    // from `at`.
    return write.position();
}

template <class T>
void readJson(T& record, JsonReader& reader) {
    JsonRead::object(reader, record);
}

template <class T>
size_t measure(const T& record) {
    BinaryMeasure measure;
    T::fields(measure, record);
    return measure.size;
}

template <class T>
uint8_t* put(const T& record, uint8_t* at) {
    BinaryWrite write(at);
    T::fields(write, record);
    return write.position();
}

template <class T>
void take(T& record, BinaryInput& in) {
    BinaryRead read(in);
    T::fields(read, record);
    read.finish();
}

template <class T>
bool setField(T& record, std::string_view name, std::string_view text) {
    FieldFromText field(name, text);
    T::fields(field, record);
    return field.found;
}

template <class T>
void eachField(const T& record, const std::function<void(std::string_view, std::string)>& visit) {
    FieldsAsText fields(visit);
    T::fields(fields, record);
}

}  // namespace Quorvane::Serialization::Codec
