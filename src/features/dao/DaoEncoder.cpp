/*
 * Packs table documents with gzip and unpacks both packed and plain ones, a decoding that the
 * plain encoder borrows.
 */
#include "features/dao/DaoEncoder.h"

#include "runtime/base/Error.h"
#include "runtime/base/Text.h"

namespace Korvath::Dao {

const GZipEncoder GZipEncoder::INSTANCE;
const NoEncoder NoEncoder::INSTANCE;

// The fastest level: tables are written in the middle of play.
Runtime::Bytes GZipEncoder::Encode(Runtime::BytesView json) const { return Runtime::gzip(json, 1); }

Runtime::Bytes GZipEncoder::Decode(Encodings encoding, Runtime::BytesView payload) const {
    // Plain payloads are copied as they are, so a table once written without packing still loads
    // here.
    if (encoding == Encodings::NONE) return {payload.begin(), payload.end()};
    if (encoding == Encodings::GZIP) return Runtime::gunzip(payload);
    throw Runtime::ArgumentError(Runtime::format("Unsupported encoding {0}", static_cast<int>(encoding)));
}

}  // namespace Korvath::Dao
