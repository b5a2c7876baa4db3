/*
 * Builds one line of log text from a record's fields, in the order they are visited. Starting from
 * "{", fields a and b with texts 1 and 2 finish as "{a 1, b 2}".
 */
#pragma once

#include "protocol/BinarySerializeUtils.h"
#include "protocol/Record.h"

// The visitor behind log texts. Included by generated sources alone.
namespace Quorvane::Serialization {

class TextWrite {
public:
    explicit TextWrite(std::string start) : out(std::move(start)) {}

    template <Mark mark, class T>
    void operator()(Field<mark> field, const T& value) {
        // A secret shows only whether it is there; a quiet field is left out entirely.
        if constexpr (mark == Mark::Secret)
            add(field.key, value == nullptr ? "null" : "***");
        else if constexpr (mark != Mark::Quiet)
            add(field.key, BinarySerializeUtils::toString(value));
    }
    template <class T, class Getter>
    void computed(Field<>, Getter, const T&) {}
    template <class T>
    void reserved() {}

    // Moves the text out, so call it once, at the end.
    std::string finish() { return std::move(out) + "}"; }

private:
    void add(std::string_view key, std::string_view value) {
        if (out.size() > 1) out += ", ";
        out.append(key).append(" ").append(value);
    }

    std::string out;
};

}  // namespace Quorvane::Serialization
