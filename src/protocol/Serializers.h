/*
 * Lets two plain classes serve every command and structure type. The templates at the end only
 * turn a type T into a Kind, and for commands its COMMAND_ID; the serializers then work through
 * that Kind without knowing T, so their code exists once.
 */
#pragma once

#include "protocol/BinarySerializer.h"

namespace Quorvane::Serialization {

// What a serializer knows of the class that it serves.
template <class Base>
struct Kind {
    // Used to name the expected class in errors; it points to a typeid object, which lives as long
    // as the program.
    const std::type_info* type;
    Shared<Base> (*make)();
    bool (*fits)(const Record&);  // the class itself or one derived from it

    template <class T>
    static Kind of() {
        // Records are made as AsRecord<T>, and `fits` tests for that same class, so a bare T that
        // isn't an AsRecord<T> would be refused. The lambdas capture nothing, which is what lets
        // them become plain function pointers.
        return {&typeid(T), []() -> Shared<Base> { return std::make_shared<AsRecord<T>>(); },
                [](const Record& record) { return dynamic_cast<const AsRecord<T>*>(&record) != nullptr; }};
    }
};

class CommandSerializer : public ICommandSerializer {
public:
    CommandSerializer(Kind<BasicCommand> kind, int16_t id, Logging::ILogger& logger)
        : kind(kind), id(id), logger(logger) {}

    int16_t getCommandId() const { return id; }
    void serializeCommand(const Record& objSelf, Ported::Buffers::ChannelBuffer& buffer) override;
    Shared<BasicCommand> deserializeCommand(Ported::Buffers::ChannelBuffer& stream, int16_t commandId,
                                            int length) override;

private:
    Kind<BasicCommand> kind;
    int16_t id;
    // Not owned: the logger must outlive the serializer.
    Logging::ILogger& logger;
};

class StructureSerializer : public IStructureSerializer {
public:
    StructureSerializer(Kind<BasicStructure> kind, Logging::ILogger& logger) : kind(kind), logger(logger) {}

    void serializeStructure(const Record& objSelf, Ported::Buffers::ChannelBuffer& stream) override;
    Shared<BasicStructure> deserializeStructure(Ported::Buffers::ChannelBuffer& stream) override;
    Shared<BasicStructure> deserializeStructureAndConvert(Ported::Buffers::ChannelBuffer& stream) override;
    Shared<BasicStructure> convert(Shared<Record> source, Shared<Record> targetCurrentValue) override;

private:
    Kind<BasicStructure> kind;
    Logging::ILogger& logger;
};

// T must have a COMMAND_ID. The BinarySerializer argument is accepted but not used.
template <class T>
class CommandBinarySerializer : public CommandSerializer {
public:
    CommandBinarySerializer(Logging::ILogger& logger, const BinarySerializer&)
        : CommandSerializer(Kind<BasicCommand>::of<T>(), T::COMMAND_ID, logger) {}
};

template <class T>
class StructureBinarySerializer : public StructureSerializer {
public:
    StructureBinarySerializer(Logging::ILogger& logger, const BinarySerializer&)
        : StructureSerializer(Kind<BasicStructure>::of<T>(), logger) {}
};

}  // namespace Quorvane::Serialization
