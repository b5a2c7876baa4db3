#pragma once

#include <cstdint>

#include "runtime/base/Bytes.h"

namespace Korvath::Dao {

// How a table file is packed. The number stands in its first two bytes.
enum class Encodings : int16_t { NONE = 0, GZIP = 1 };

class IDaoEncoder {
public:
    virtual ~IDaoEncoder() = default;

    virtual Encodings GetEncoding() const = 0;
    virtual Runtime::Bytes Encode(Runtime::BytesView json) const = 0;
    // An encoding that this one can't read raises ArgumentError, damage raises FormatError.
    virtual Runtime::Bytes Decode(Encodings encoding, Runtime::BytesView payload) const = 0;
};

class GZipEncoder : public IDaoEncoder {
public:
    static const GZipEncoder INSTANCE;

    Encodings GetEncoding() const override { return Encodings::GZIP; }
    Runtime::Bytes Encode(Runtime::BytesView json) const override;
    Runtime::Bytes Decode(Encodings encoding, Runtime::BytesView payload) const override;
};

// Writes plain text and reads both forms.
class NoEncoder : public IDaoEncoder {
public:
    static const NoEncoder INSTANCE;

    Encodings GetEncoding() const override { return Encodings::NONE; }
    Runtime::Bytes Encode(Runtime::BytesView json) const override { return {json.begin(), json.end()}; }
    Runtime::Bytes Decode(Encodings encoding, Runtime::BytesView payload) const override {
        return GZipEncoder::INSTANCE.Decode(encoding, payload);
    }
};

}  // namespace Korvath::Dao
