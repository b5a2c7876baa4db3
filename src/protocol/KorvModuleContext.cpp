#include "protocol/KorvModuleContext.h"

#include "protocol/CommandTable.h"

namespace generated {

KorvModuleContext KorvModuleContext::INSTANCE;

void KorvModuleContext::init(Quorvane::Serialization::ApplicationContext& context) {
    Quorvane::Serialization::registerSerializers(context);
}

}  // namespace generated
