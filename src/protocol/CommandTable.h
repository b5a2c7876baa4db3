/*
 * Makes the serializer of a record class and adds it to the context's registry: commands go under
 * their COMMAND_ID, structures under their type. Each serializer is also given that registry.
 */
#pragma once

#include "protocol/Serializers.h"

namespace Quorvane::Serialization {

// Every command and structure of the schema files.
void registerSerializers(ApplicationContext& context);

template <class T>
void registerCommand(ApplicationContext& context) {
    context.serializer.addCommandSerializer<T>(
        T::COMMAND_ID, std::make_shared<CommandBinarySerializer<T>>(context.logger, context.serializer));
}

template <class T>
void registerStructure(ApplicationContext& context) {
    context.serializer.addStructureSerializer<T, T>(
        std::make_shared<StructureBinarySerializer<T>>(context.logger, context.serializer));
}

}  // namespace Quorvane::Serialization
