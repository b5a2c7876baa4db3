/*
 * Writes, reads and prints a command that carries a payload as raw bytes behind its id, encoding
 * and length. Measuring, putting and taking follow the same layout, so a change to one of them
 * needs the same change in the others.
 */
#include "protocol/Commands.h"

#include <algorithm>

#include "protocol/BinaryForm.h"
#include "protocol/BinarySerializeUtils.h"
#include "protocol/SecretCommands.h"

namespace Generated::Com::Quorvane::Connections::Http {

using ::Quorvane::Serialization::BinaryRead;
using ::Quorvane::Serialization::BinaryWrite;
namespace BinarySerializeUtils = ::Quorvane::Serialization::BinarySerializeUtils;

// Of a payload that holds secrets only the length may reach a log.
std::string HttpProtoCommand::ToString() const {
    return Runtime::format(
        "{\"COMMAND\": \"HttpProtoCommand\", \"commandId\": {0}, \"encoding\": {1}, \"payload\": {2}}", commandId,
        BinarySerializeUtils::toString(encoding),
        ::Quorvane::Serialization::hasSecrets(commandId) ? Runtime::format("{0} bytes", payload.size())
                                                         : BinarySerializeUtils::arrayToString(payload, false));
}

// The 7 is the fixed part: one byte of encoding, four of length and the rest for commandId. A
// payload of 10 bytes gives 17.
size_t HttpProtoCommand::measureFields() const { return 7 + payload.size(); }

uint8_t* HttpProtoCommand::putFields(uint8_t* at) const {
    BinaryWrite write(at);
    write.write(commandId);
    write.write(static_cast<uint8_t>(encoding));
    write.write(static_cast<int32_t>(payload.size()));
    // The result points just behind the payload's last byte.
    return std::copy(payload.begin(), payload.end(), write.position());
}

void HttpProtoCommand::takeFields(::Quorvane::Serialization::BinaryInput& in) {
    BinaryRead read(in);
    uint8_t form = 0;
    int32_t length = 0;
    read.read(commandId);
    read.read(form);
    encoding = static_cast<HttpProtoEncoding>(form);
    read.read(length);
    // This has to come before the cast, which would turn -1 into an enormous count.
    if (length < 0) throw Runtime::FormatError("A payload of " + std::to_string(length) + " bytes can't be.");
    const auto bytes = read.bytes(static_cast<size_t>(length));
    // The payload is a copy, so it doesn't depend on the input's memory.
    payload = std::vector<uint8_t>(bytes.begin(), bytes.end());
    read.finish();
}

}  // namespace Generated::Com::Quorvane::Connections::Http
