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
        if constexpr (mark != Mark::Quiet) {
            if (out.size() > 1) out += ", ";
            out.append(field.key).append(" ");
            out += mark == Mark::Secret ? "***" : BinarySerializeUtils::toString(value);
        }
    }
    template <class T, class Getter>
    void computed(Field<>, Getter, const T&) {}
    template <class T>
    void reserved() {}

    std::string finish() { return std::move(out) + "}"; }

private:
    std::string out;
};

}  // namespace Quorvane::Serialization
