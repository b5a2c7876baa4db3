#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "protocol/MemoryLimit.h"

namespace Quorvane::Serialization {

// Reads JSON from front to back, without a tree. What is malformed, or isn't what a field needs, raises FormatError
// with the place and the field; the text itself is never quoted.
class JsonReader {
public:
    explicit JsonReader(std::string_view text, MemoryLimit memory = MemoryLimit())
        : memory(memory), begin(text.data()), at(begin), end(begin + text.size()) {}

    // True, and passed over, when a null stands here.
    RECORD_INLINE bool null() { return peek() == 'n' && (word("null"), true); }
    void skip();    // passes over any value
    void finish();  // nothing but white space may follow

    bool boolean();
    RECORD_INLINE int64_t whole(int64_t low, int64_t high) {
        // Nearly all are short and followed by a comma or bracket.
        const char* digit = at;
        const bool negative = digit != end && *digit == '-';
        int64_t value = 0;
        const char* const first = digit += negative;
        const char* const last = end - first > 18 ? first + 18 : end;
        while (digit != last && *digit >= '0' && *digit <= '9') value = 10 * value + (*digit++ - '0');
        if (negative) value = -value;
        const bool plain = digit != last && (*digit == ',' || *digit == '}' || *digit == ']');
        if (!plain || digit == first || (*first == '0' && digit - first > 1) || value < low || value > high)
            return anyWhole(low, high);
        at = digit;
        return value;
    }
    template <class T>
    T real();
    std::string text();
    std::string_view raw();  // a value as it is written

    RECORD_INLINE void open(char bracket) { expect(bracket); }
    // Behind an opening bracket: true, and passed over, when it closes at once.
    RECORD_INLINE bool closes(char bracket) {
        if (peek() != bracket) return false;
        ++at;
        return true;
    }
    // Behind an element or member: takes the comma before another one, or the closing bracket.
    RECORD_INLINE bool next(char bracket) {
        if (closes(bracket)) return false;
        expect(',');
        peek();
        return true;
    }
    std::string key();  // a member's name and its colon
    // Takes the next characters when they are these.
    RECORD_INLINE bool take(std::string_view word) {
        if (static_cast<size_t>(end - at) < word.size() || __builtin_memcmp(at, word.data(), word.size()) != 0)
            return false;
        at += word.size();
        return true;
    }

    // The field being read, for errors.
    std::string_view field;
    MemoryLimit memory;

    [[noreturn]] void fail(std::string_view expected) const;

private:
    void space() {
        while (at != end && (*at == ' ' || *at == '\n' || *at == '\t' || *at == '\r')) ++at;
    }
    // The next character that is no white space.
    RECORD_INLINE char peek() {
        if (at != end && *at > ' ') return *at;
        space();
        return at == end ? '\0' : *at;
    }
    RECORD_INLINE void expect(char character) {
        if (peek() != character) failExpecting(character);
        ++at;
    }
    [[noreturn]] void failExpecting(char character) const;
    int64_t anyWhole(int64_t low, int64_t high);
    void word(std::string_view word) {
        if (!take(word)) fail(word);
    }
    std::string_view number();
    std::string escaped(const char* start);
    void skipText();

    const char* begin;
    const char* at;
    const char* end;
};

// A new record from its JSON; nothing for the text "null".
template <class T>
Shared<T> fromJson(std::string_view json) {
    JsonReader reader(json);
    Shared<T> record;
    if (!reader.null()) {
        record = makeShared<T>();
        record->readJson(reader);
    }
    reader.finish();
    return record;
}

// The document of a table file: {"header":…,"body":[rows]}.
std::string tableJson(const Record& header, const std::vector<const Record*>& rows, bool indented);
void readTableJson(std::string_view json, Record& header, const std::function<Record&()>& addRow);

template <class T>
std::string tableJson(const Record& header, const std::vector<Shared<T>>& rows, bool indented = false) {
    std::vector<const Record*> all;
    for (const auto& row : rows) all.push_back(row.get());
    return tableJson(header, all, indented);
}
// Adds the rows of the document to `rows`. A document without a body raises FormatError.
template <class T>
void readTableJson(std::string_view json, Record& header, std::vector<Shared<T>>& rows) {
    readTableJson(json, header, [&]() -> Record& { return *rows.emplace_back(makeShared<T>()); });
}

}  // namespace Quorvane::Serialization
