#include "protocol/BinarySerializer.h"

#include "protocol/BinaryCommandHeaderUtils.h"
#include "runtime/base/Text.h"

namespace Quorvane::Serialization {

using Ported::Buffers::ChannelBuffer;
using Runtime::typeName;

namespace {

template <class Entries, class Key>
auto* found(const Entries& entries, const Key& key) {
    const auto entry = entries.find(key);
    return entry == entries.end() ? nullptr : &entry->second;
}

}  // namespace

const MergeBeanFactory MergeBeanFactory::INSTANCE;

int64_t ProtocolSerializer::deserializeHeader(ChannelBuffer& stream) const {
    return BinaryCommandHeaderUtils::readHeader(stream);
}

int64_t ProtocolSerializer::deserializeHeader(ByteStream& stream) const {
    return BinaryCommandHeaderUtils::readHeader(stream);
}

ICommandSerializer* ProtocolSerializer::getSerializerFor(const std::type_info& objType) const {
    const Command* command = found(commandsByType, std::type_index(objType));
    return command ? command->serializer.get() : nullptr;
}

int16_t ProtocolSerializer::GetCommandId(const std::type_info& t) const {
    if (const Command* command = found(commandsByType, std::type_index(t))) return command->id;
    throw Runtime::ArgumentError(Runtime::format("Invalid command type {0}", typeName(t)));
}

const CommandType& ProtocolSerializer::GetCommandType(int16_t id) const {
    if (const Command* command = found(commandsById, id)) return command->type;
    throw Runtime::ArgumentError(Runtime::format("Invalid command type {0}", id));
}

const CommandType& ProtocolSerializer::FindCommandType(std::string_view simpleName) const {
    for (const auto& [type, command] : commandsByType)
        if (Runtime::simpleTypeName(*command.type.type) == simpleName) return command.type;
    throw Runtime::ArgumentError("There is no command " + std::string(simpleName));
}

Shared<BasicCommand> ProtocolSerializer::deserializeCommand(ChannelBuffer& stream, int16_t commandId,
                                                            int length) const {
    if (const Command* command = found(commandsById, commandId))
        return command->serializer->deserializeCommand(stream, commandId, length);
    throw Runtime::Error("Can't find serializer for command: " + std::to_string(commandId));
}

void ProtocolSerializer::serializeCommand(const Record& obj, ChannelBuffer& buffer) const {
    serializeCommand(getSerializerFor(typeid(obj)), obj, buffer);
}

void ProtocolSerializer::serializeCommand(ICommandSerializer* serializer, const Record& obj,
                                          ChannelBuffer& buffer) const {
    if (!serializer) throw Runtime::Error("Can't find serializer for object: " + obj.ToString());
    serializer->serializeCommand(obj, buffer);
}

void ProtocolSerializer::serializeStructure(const std::type_info& objClass, const Record& obj,
                                            ChannelBuffer& stream) const {
    const auto* serializer = found(structureSerializers, std::type_index(objClass));
    if (!serializer) throw Runtime::Error("Can't find serializer for class: " + typeName(objClass));
    (*serializer)->serializeStructure(obj, stream);
}

void BinarySerializer::addCommandSerializer(CommandType type, int16_t commandId,
                                            std::shared_ptr<ICommandSerializer> serializer) {
    if (logger.isDebugEnabled())
        logger.debug(Runtime::format("add serializer for command [{0}] with id [{1}]", type.name(), commandId));
    const Command command{commandId, type, std::move(serializer)};
    commandsById.insert_or_assign(commandId, command);
    commandsByType.insert_or_assign(*type.type, command);
}

void BinarySerializer::addStructureSerializer(const std::type_info& type, const std::type_info& to,
                                              std::shared_ptr<IStructureSerializer> serializer) {
    if (logger.isDebugEnabled())
        logger.debug(Runtime::format("add serializer for structure [{0}] with TO [{1}]", typeName(type), typeName(to)));
    structureSerializers.insert_or_assign(type, serializer);
    structureSerializers.insert_or_assign(to, std::move(serializer));
}

void BinarySerializer::addPolymorphicStructureSerializer(const std::type_info& type, const std::type_info& to,
                                                         int16_t structId,
                                                         std::shared_ptr<IStructureSerializer> serializer) {
    if (logger.isDebugEnabled())
        logger.debug(Runtime::format("add serializer for polymorphic structure [{0}] with TO [{1}] and id [{2}]",
                                     typeName(type), typeName(to), structId));
    if (!structureSerializersById.emplace(structId, serializer).second)
        throw Runtime::ArgumentError("An item with the same key has already been added.", "structId",
                                     std::to_string(structId));
    structureSerializers.insert_or_assign(type, serializer);
    structureSerializers.insert_or_assign(to, std::move(serializer));
}

IStructureSerializer* BinarySerializer::structureSerializer(const std::type_info& type) const {
    const auto* serializer = found(structureSerializers, std::type_index(type));
    return serializer ? serializer->get() : nullptr;
}

ICommandSerializer& BinarySerializer::getCommandSerializerById(int16_t id) const {
    if (const Command* command = found(commandsById, id)) return *command->serializer;
    throw Runtime::Error("Can't find serializer for command: %d" + std::to_string(id));
}

IStructureSerializer& BinarySerializer::getPolymorphicStructureSerializer(int16_t id) const {
    if (const auto* serializer = found(structureSerializersById, id)) return **serializer;
    throw Runtime::Error("Can't find serializer for structure: " + std::to_string(id));
}

Shared<BasicStructure> BinarySerializer::deserializeStructure(ChannelBuffer&) const {
    throw Runtime::Error("UnsupportedOperationException");
}

}  // namespace Quorvane::Serialization
