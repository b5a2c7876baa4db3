#pragma once

#include "protocol/BinaryCommandHeaderUtils.h"
#include "protocol/BinarySerializer.h"

namespace Quorvane::Serialization {

// The record seen as its class; another class raises InvalidCastError.
template <class T>
const T& castRecord(const Record& record) {
    if (const T* same = dynamic_cast<const T*>(&record)) return *same;
    throw Runtime::InvalidCastError(record.getClassName() + " is no " + Runtime::typeName<T>() + ".");
}

template <class T>
class CommandBinarySerializer : public ICommandSerializer {
public:
    CommandBinarySerializer(Logging::ILogger& logger, BinarySerializer& serializer)
        : logger(logger), serializer(serializer) {}

    int16_t getCommandId() const { return T::COMMAND_ID; }

    void serializeCommand(const Record& objSelf, Ported::Buffers::ChannelBuffer& buffer) override {
        const T& command = castRecord<T>(objSelf);
        const int body = buffer.writerIndex() + BinaryCommandHeaderUtils::SIZE;
        buffer.ensureWritableBytes(BinaryCommandHeaderUtils::SIZE);
        buffer.writerIndex(body);
        command.T::writeFields(buffer);
        // The header goes in last, into the room that was left for it.
        const int length = buffer.writerIndex() - body;
        buffer.markWriterIndex();
        buffer.writerIndex(body - BinaryCommandHeaderUtils::SIZE);
        BinaryCommandHeaderUtils::writeHeader(buffer, getCommandId(), length);
        buffer.resetWriterIndex();
    }

    Shared<BasicCommand> deserializeCommand(Ported::Buffers::ChannelBuffer& stream, int16_t, int) override {
        auto command = makeShared<T>();
        stream.markReaderIndex();
        command->T::readFields(stream, logger);
        return command;
    }

protected:
    Logging::ILogger& logger;
    BinarySerializer& serializer;
};

template <class T>
class StructureBinarySerializer : public IStructureSerializer {
public:
    StructureBinarySerializer(Logging::ILogger& logger, BinarySerializer& serializer)
        : logger(logger), serializer(serializer) {}

    void serializeStructure(const Record& objSelf, Ported::Buffers::ChannelBuffer& stream) override {
        castRecord<T>(objSelf).T::writeFields(stream);
    }
    Shared<BasicStructure> deserializeStructure(Ported::Buffers::ChannelBuffer& stream) override {
        auto structure = makeShared<T>();
        structure->T::readFields(stream, logger);
        return structure;
    }
    Shared<BasicStructure> deserializeStructureAndConvert(Ported::Buffers::ChannelBuffer& stream) override {
        return convert(deserializeStructure(stream), nullptr);
    }
    Shared<BasicStructure> convert(Shared<Record> source, Shared<Record>) override {
        if (source) castRecord<T>(*source);
        return source.template as<BasicStructure>();
    }

protected:
    Logging::ILogger& logger;
    BinarySerializer& serializer;
};

}  // namespace Quorvane::Serialization
