#include "protocol/KorvModuleContext.h"

#include "protocol/AllClasses.h"
#include "protocol/Serializers.h"

namespace generated {

using namespace Quorvane::Serialization;

KorvModuleContext KorvModuleContext::INSTANCE;

namespace {

template <class... T>
void addCommands(ApplicationContext& context, Classes<T...>) {
    (context.serializer.addCommandSerializer<T>(
         T::COMMAND_ID, std::make_shared<CommandBinarySerializer<T>>(context.logger, context.serializer)),
     ...);
}

template <class... T>
void addStructures(ApplicationContext& context, Classes<T...>) {
    (context.serializer.addStructureSerializer<T, T>(
         std::make_shared<StructureBinarySerializer<T>>(context.logger, context.serializer)),
     ...);
}

}  // namespace

void KorvModuleContext::init(ApplicationContext& context) {
    addCommands(context, AllCommands());
    addStructures(context, AllStructures());
}

}  // namespace generated
