#pragma once

#include <functional>
#include <limits>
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
    int64_t whole(int64_t low, int64_t high);
    // Nearly all numbers are short and followed by a comma or bracket. Any other is left alone, with false.
    template <class T>
    RECORD_INLINE bool shortWhole(T& value) {
        constexpr int MOST_DIGITS = std::numeric_limits<T>::digits10;
        if (end - at <= MOST_DIGITS) return false;
        T number = 0;
        int count = 0;
        for (; count < MOST_DIGITS && at[count] >= '0' && at[count] <= '9'; ++count)
            number = static_cast<T>(10 * number + (at[count] - '0'));
        const char behind = at[count];
        if ((behind != ',' && behind != '}' && behind != ']') || count == 0 || (at[0] == '0' && count > 1))
            return false;
        at += count;
        value = number;
        return true;
    }
    template <class T>
    T real();
    std::string text();
    std::string_view raw();  // a value as it is written

    // Takes an opening bracket: false when it closes at once, which is passed over.
    RECORD_INLINE bool begins(char bracket) {
        expect(bracket);
        if (peek() != bracket + 2) return true;
        ++at;
        return false;
    }
    // Behind an element or member: takes the comma before another one, or the closing bracket.
    RECORD_INLINE bool next(char bracket) {
        const char character = peek();
        if (character != ',' && character != bracket) failExpecting(',');
        ++at;
        if (character == bracket) return false;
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
