#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "protocol/Values.h"
#include "runtime/base/Date.h"

namespace Quorvane::Ported::Buffers {
class ChannelBuffer;
}

// What schema files turn into: see docs/records.md.
namespace Quorvane::Serialization {

struct BinaryInput;
class JsonOut;
class JsonReader;

// A message writes every member. A table file leaves out what is null, zero or false, and adds computed values.
enum class JsonStyle { Message, Table, IndentedTable };

// Base of everything that a schema describes. What is pure here is made for each class, each by one visitor.
class Record {
public:
    virtual ~Record() = default;

    virtual const std::string& getClassName() const { return Runtime::typeNameOf(*this); }
    // For logs: secrets are masked, long lists counted.
    virtual std::string ToString() const = 0;

    std::string toJson(JsonStyle style = JsonStyle::Message) const;
    // Writes behind `at`, where there is room for a number, and gives the new end with as much room behind it.
    virtual char* writeJson(JsonOut& out, char* at, bool lean) const = 0;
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
    void writeFields(Ported::Buffers::ChannelBuffer& buffer) const;

    virtual size_t measureFields() const = 0;
    virtual uint8_t* putFields(uint8_t* at) const = 0;  // into room that was measured
    // For new records alone. Call readRecord, which also tells what was damaged.
    virtual void takeFields(BinaryInput& in) = 0;
};

class BasicCommand : public BinaryRecord {};
class BasicStructure : public BinaryRecord {};

// A value that has no virtual table, for those who ask for a record.
template <class T>
struct Boxed final : BasicStructure {
    Boxed() = default;
    explicit Boxed(const T& value) : value(value) {}

    const std::string& getClassName() const override { return Runtime::typeName<T>(); }
    std::string ToString() const override { return value.ToString(); }
    char* writeJson(JsonOut& out, char* at, bool lean) const override { return value.writeJson(out, at, lean); }
    void readJson(JsonReader& reader) override { value.readJson(reader); }
    size_t measureFields() const override { return value.measureFields(); }
    uint8_t* putFields(uint8_t* at) const override { return value.putFields(at); }
    void takeFields(BinaryInput& in) override { value.takeFields(in); }

    T value;
};
template <class T>
using AsRecord = std::conditional_t<std::is_base_of_v<Record, T>, T, Boxed<T>>;

// A row of a worksheet or of a table file.
class Row : public Record {
public:
    // A stored field from its text, as worksheets hold it. False when there is no such field.
    virtual bool setField(std::string_view name, std::string_view text) = 0;
    virtual void eachField(const std::function<void(std::string_view name, std::string text)>& visit) const = 0;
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
#if defined(__OPTIMIZE__) && !defined(__SANITIZE_ADDRESS__) && !defined(KORVATH_FUZZ)
#define RECORD_INLINE [[gnu::always_inline]]
#else
#define RECORD_INLINE
#endif
