/*
 * Writes and reads commands and structures through the Kind that each serializer was given.
 * Writing first checks that the record is of the served class, then lets it write its own fields;
 * reading makes an empty record and has readRecord fill it. Only commands get a header on writing,
 * and reading starts behind it, at the fields.
 */
#include "protocol/Serializers.h"

#include "protocol/BinaryCommandHeaderUtils.h"
#include "protocol/Deserialization.h"

namespace Quorvane::Serialization {

using Ported::Buffers::ChannelBuffer;

namespace {

template <class Base>
const Base& fitting(const Kind<Base>& kind, const Record& record) {
    if (kind.fits(record)) return dynamic_cast<const Base&>(record);
    throw Runtime::InvalidCastError(record.getClassName() + " is no " + Runtime::typeName(*kind.type) + ".");
}

}  // namespace

void CommandSerializer::serializeCommand(const Record& objSelf, ChannelBuffer& buffer) {
    const BasicCommand& command = fitting(kind, objSelf);
    const int header = buffer.writerIndex(), body = header + BinaryCommandHeaderUtils::SIZE;
    // Room must be there before the writer index skips over the header.
    buffer.ensureWritableBytes(BinaryCommandHeaderUtils::SIZE);
    buffer.writerIndex(body);
    command.writeFields(buffer);
    // The header goes in last, into the room that was left for it.
    const int length = buffer.writerIndex() - body;
    // Marks the end of the body, so that resetWriterIndex returns there after the header is
    // written. With the body from 100 to 130 the header gets length 30, its own size left out.
    buffer.markWriterIndex();
    buffer.writerIndex(header);
    BinaryCommandHeaderUtils::writeHeader(buffer, id, length);
    buffer.resetWriterIndex();
}

Shared<BasicCommand> CommandSerializer::deserializeCommand(ChannelBuffer& stream, int16_t, int) {
    auto command = kind.make();
    stream.markReaderIndex();
    readRecord(command, stream, logger);
    return command;
}

void StructureSerializer::serializeStructure(const Record& objSelf, ChannelBuffer& stream) {
    fitting(kind, objSelf).writeFields(stream);
}

Shared<BasicStructure> StructureSerializer::deserializeStructure(ChannelBuffer& stream) {
    auto structure = kind.make();
    readRecord(structure, stream, logger);
    return structure;
}

Shared<BasicStructure> StructureSerializer::deserializeStructureAndConvert(ChannelBuffer& stream) {
    return convert(deserializeStructure(stream), nullptr);
}

// Checks the class and returns the same object, not a copy. Null passes through as null, and the
// second argument has no effect.
Shared<BasicStructure> StructureSerializer::convert(Shared<Record> source, Shared<Record>) {
    if (source) fitting(kind, *source);
    return source.as<BasicStructure>();
}

}  // namespace Quorvane::Serialization
