#include "common/CommonCell.h"

#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"

namespace Korvath::Common {

void CommonCell::describe(Runtime::Fields& fields) {
    fields.optional("Icon", Icon);
    fields.optional("Label", Label);
    fields.optional("Button", Button);
}

void CommonCell::SetListener(Runtime::Action<> callback) {
    if (Button) Button->setHandler(std::move(callback));
}

}  // namespace Korvath::Common

template struct Runtime::Registered<Korvath::Common::CommonCell>;
