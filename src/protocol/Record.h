#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "protocol/Values.h"
#include "runtime/Date.h"

// What schema files turn into: see docs/records.md.
namespace Quorvane::Logging {
class ILogger;
}

namespace Quorvane::Ported::Buffers {
class ChannelBuffer;
}

namespace Quorvane::Serialization {

class JsonReader;

// A message writes every member. A table file leaves out what is null, zero or false, and adds computed values.
enum class JsonStyle { Message, Table, IndentedTable };

// Base of everything that a schema describes.
class Record {
public:
    virtual ~Record() = default;

    const std::string& getClassName() const { return Runtime::typeNameOf(*this); }
    // For logs: secrets are masked, long lists counted.
    virtual std::string ToString() const = 0;

    virtual std::string toJson(JsonStyle style = JsonStyle::Message) const = 0;
    // Members that the text lacks, or gives as null, keep their value; members that the record lacks are passed over.
    virtual void readJson(JsonReader& reader) = 0;

protected:
    Record() = default;
    Record(const Record&) = default;
    Record& operator=(const Record&) = default;
};

// A record that also travels in binary form.
class BinaryRecord : public Record {
public:
    // Appends the fields, without a header. What can't be written raises before anything is appended.
    virtual void writeFields(Ported::Buffers::ChannelBuffer& buffer) const = 0;
    virtual void readFields(Ported::Buffers::ChannelBuffer& buffer, Logging::ILogger& logger) = 0;
};

class BasicCommand : public BinaryRecord {};
class BasicStructure : public BinaryRecord {};

// A row of a worksheet or of a table file.
class Row : public Record {
public:
    // A stored field from its text, as worksheets hold it. False when there is no such field.
    virtual bool setField(std::string_view name, std::string_view text) = 0;
    virtual void eachField(const std::function<void(std::string_view name, std::string text)>& visit) const = 0;
};

// The forms of a class, each made by one visitor. Their code lies in the generated sources.
template <class T>
struct TextForms {
    static std::string text(const T& record);
    static std::string toJson(const T& record, JsonStyle style);
    static void readJson(T& record, JsonReader& reader);
};
template <class T>
struct BinaryForm {
    static void write(const T& record, Ported::Buffers::ChannelBuffer& buffer);
    static void read(T& record, Ported::Buffers::ChannelBuffer& buffer, Logging::ILogger& logger);
};
template <class T>
struct FieldTexts {
    static bool set(T& record, std::string_view name, std::string_view text);
    static void each(const T& record, const std::function<void(std::string_view, std::string)>& visit);
};

// Stand between a generated class and its base, and give it its forms.
template <class T, class Base>
class Coded : public Base {
public:
    std::string ToString() const override { return TextForms<T>::text(self()); }
    std::string toJson(JsonStyle style = JsonStyle::Message) const override {
        return TextForms<T>::toJson(self(), style);
    }
    void readJson(JsonReader& reader) override { TextForms<T>::readJson(self(), reader); }

protected:
    const T& self() const { return static_cast<const T&>(*this); }
    T& self() { return static_cast<T&>(*this); }
};
template <class T, class Base>
class CodedBinary : public Coded<T, Base> {
public:
    void writeFields(Ported::Buffers::ChannelBuffer& buffer) const override {
        BinaryForm<T>::write(this->self(), buffer);
    }
    void readFields(Ported::Buffers::ChannelBuffer& buffer, Logging::ILogger& logger) override {
        BinaryForm<T>::read(this->self(), buffer, logger);
    }
};
template <class T, class Base>
class CodedRow : public Coded<T, Base> {
public:
    bool setField(std::string_view name, std::string_view text) override {
        return FieldTexts<T>::set(this->self(), name, text);
    }
    void eachField(const std::function<void(std::string_view, std::string)>& visit) const override {
        FieldTexts<T>::each(this->self(), visit);
    }
};

template <class T>
class CommandBinarySerializer;
template <class T>
class StructureBinarySerializer;

enum class Mark {
    None,
    Low32,   // 64 bits here, the low 32 on the wire
    Secret,  // masked in every text form
    Quiet,   // in JSON alone
    Json,    // off the wire
};

// A field as visitors see it: its key as JSON writes it.
template <Mark mark = Mark::None>
struct Field {
    std::string_view key;
    constexpr std::string_view name() const { return key.substr(1, key.size() - 3); }
};

}  // namespace Quorvane::Serialization

// Visitors are quick only when they melt into one function. Sanitizers would take minutes over that.
#if defined(__OPTIMIZE__) && !defined(__SANITIZE_ADDRESS__)
#define RECORD_INLINE [[gnu::always_inline]]
#else
#define RECORD_INLINE
#endif
