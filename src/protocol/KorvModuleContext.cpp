/*
 * Registers a serializer for each command and structure class in the lists AllCommands and
 * AllStructures, when init() is called with the context to fill.
 */
#include "protocol/KorvModuleContext.h"

#include "protocol/AllClasses.h"
#include "protocol/Serializers.h"

namespace generated {

using namespace Quorvane::Serialization;

KorvModuleContext KorvModuleContext::INSTANCE;

namespace {

// The Classes argument carries no data; it only lets the compiler deduce the class list, which the
// fold then goes through in order.
template <class... T>
void addCommands(ApplicationContext& context, Classes<T...>) {
    const auto add = [&](Kind<BasicCommand> kind, int16_t id) {
        context.serializer.addCommandSerializer({kind.type, kind.make}, id,
                                                std::make_shared<CommandSerializer>(kind, id, context.logger));
    };
    (add(Kind<BasicCommand>::of<T>(), T::COMMAND_ID), ...);
}

template <class... T>
void addStructures(ApplicationContext& context, Classes<T...>) {
    // Structures have no id here: they are registered by their type alone.
    const auto add = [&](Kind<BasicStructure> kind) {
        context.serializer.addStructureSerializer(*kind.type, *kind.type,
                                                  std::make_shared<StructureSerializer>(kind, context.logger));
    };
    (add(Kind<BasicStructure>::of<T>()), ...);
}

}  // namespace

void KorvModuleContext::init(ApplicationContext& context) {
    addCommands(context, AllCommands());
    addStructures(context, AllStructures());
}

}  // namespace generated
