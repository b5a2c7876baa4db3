#pragma once

#include <typeindex>
#include <unordered_map>

#include "common/ChannelBuffer.h"
#include "common/ConsoleLogger.h"
#include "protocol/Record.h"

namespace Quorvane::Serialization {

class ByteStream;

// A command class as the program finds it by its id.
struct CommandType {
    const std::type_info* type;
    Shared<BasicCommand> (*make)();

    const std::string& name() const { return Runtime::typeName(*type); }
};

class ICommandResolver {
public:
    virtual ~ICommandResolver() = default;

    // Unknown classes and ids raise ArgumentError.
    virtual int16_t GetCommandId(const std::type_info& t) const = 0;
    virtual const CommandType& GetCommandType(int16_t id) const = 0;
};

class ISerializer {
public:
    virtual ~ISerializer() = default;
};

class ICommandSerializer : public ISerializer {
public:
    // Appends header and body. An object of another class raises InvalidCastError.
    virtual void serializeCommand(const Record& objSelf, Ported::Buffers::ChannelBuffer& buffer) = 0;
    virtual Shared<BasicCommand> deserializeCommand(Ported::Buffers::ChannelBuffer& stream, int16_t commandId,
                                                    int length) = 0;
};

class IStructureSerializer : public ISerializer {
public:
    virtual void serializeStructure(const Record& objSelf, Ported::Buffers::ChannelBuffer& stream) = 0;
    virtual Shared<BasicStructure> deserializeStructure(Ported::Buffers::ChannelBuffer& stream) = 0;
    virtual Shared<BasicStructure> deserializeStructureAndConvert(Ported::Buffers::ChannelBuffer& stream) = 0;
    // The source itself when it is of the serializer's class.
    virtual Shared<BasicStructure> convert(Shared<Record> source, Shared<Record> targetCurrentValue) = 0;
};

class IProtocolSerializer {
public:
    virtual ~IProtocolSerializer() = default;

    // The id and length of the frame that follows, packed as BinaryCommandHeaderUtils tells.
    virtual int64_t deserializeHeader(Ported::Buffers::ChannelBuffer& stream) const = 0;
    virtual int64_t deserializeHeader(ByteStream& stream) const = 0;
    virtual bool canSerializeCommand(const std::type_info& objType) const = 0;
    virtual ICommandSerializer* getSerializerFor(const std::type_info& objType) const = 0;
    virtual void serializeCommand(ICommandSerializer* serializer, const Record& obj,
                                  Ported::Buffers::ChannelBuffer& buffer) const = 0;
};

// What serializers exist, by class and by id.
class ProtocolSerializer : public IProtocolSerializer, public ICommandResolver {
public:
    int64_t deserializeHeader(Ported::Buffers::ChannelBuffer& stream) const override;
    int64_t deserializeHeader(ByteStream& stream) const override;

    bool canSerializeCommand(const std::type_info& objType) const override {
        return getSerializerFor(objType) != nullptr;
    }
    ICommandSerializer* getSerializerFor(const std::type_info& objType) const override;
    int16_t GetCommandId(const std::type_info& t) const override;
    const CommandType& GetCommandType(int16_t id) const override;
    const CommandType& FindCommandType(std::string_view simpleName) const;  // the same errors

    Shared<BasicCommand> deserializeCommand(Ported::Buffers::ChannelBuffer& stream, int16_t commandId,
                                            int length) const;
    void serializeCommand(const Record& obj, Ported::Buffers::ChannelBuffer& buffer) const;
    void serializeCommand(ICommandSerializer* serializer, const Record& obj,
                          Ported::Buffers::ChannelBuffer& buffer) const override;
    void serializeStructure(const std::type_info& objClass, const Record& obj,
                            Ported::Buffers::ChannelBuffer& stream) const;

protected:
    struct Command {
        int16_t id;
        CommandType type;
        std::shared_ptr<ICommandSerializer> serializer;
    };

    std::unordered_map<int16_t, Command> commandsById;
    std::unordered_map<std::type_index, Command> commandsByType;
    std::unordered_map<std::type_index, std::shared_ptr<IStructureSerializer>> structureSerializers;
    std::unordered_map<int16_t, std::shared_ptr<IStructureSerializer>> structureSerializersById;
};

class BinarySerializer : public ProtocolSerializer {
public:
    explicit BinarySerializer(Logging::ILogger& logger) : logger(logger) {}

    // Registering a class or an id again replaces the earlier entry.
    void addCommandSerializer(CommandType type, int16_t commandId, std::shared_ptr<ICommandSerializer> serializer);
    void addStructureSerializer(const std::type_info& type, const std::type_info& to,
                                std::shared_ptr<IStructureSerializer> serializer);
    // An id that is taken raises ArgumentError.
    void addPolymorphicStructureSerializer(const std::type_info& type, const std::type_info& to, int16_t structId,
                                           std::shared_ptr<IStructureSerializer> serializer);

    template <class T>
    IStructureSerializer* getStructureSerializer() const {
        return structureSerializer(typeid(T));
    }
    template <class T, class TO>
    IStructureSerializer* getStructureTOSerializer() const {
        return structureSerializer(typeid(TO));
    }
    ICommandSerializer* getCommandSerializer(const std::type_info& classType) const {
        return getSerializerFor(classType);
    }
    ICommandSerializer& getCommandSerializerById(int16_t id) const;
    IStructureSerializer& getPolymorphicStructureSerializer(int16_t id) const;
    [[noreturn]] Shared<BasicStructure> deserializeStructure(Ported::Buffers::ChannelBuffer& stream) const;

private:
    IStructureSerializer* structureSerializer(const std::type_info& type) const;

    Logging::ILogger& logger;
};

// A logger and the one serializer, for those who register the classes of a module.
struct ApplicationContext {
    explicit ApplicationContext(Logging::ILogger& logger) : logger(logger), serializer(logger) {}

    Logging::ILogger& logger;
    BinarySerializer serializer;
};

class ModuleContext {
public:
    virtual ~ModuleContext() = default;
    virtual void init(ApplicationContext& appContext) = 0;
};

// Commands that open a session of the stream connection.
class BasicEnterAccount {
public:
    virtual ~BasicEnterAccount() = default;
    virtual std::string getSessionKey() const = 0;
};

class MergeBeanFactory {
public:
    static const MergeBeanFactory INSTANCE;

    // Always a new object.
    template <class T, class Marked>
    Shared<T> getBean(const Shared<T>&, const Marked&) const {
        return makeShared<T>();
    }
};

}  // namespace Quorvane::Serialization
