/*
 * Sets up several object pools below one object, from records filled in beforehand or from a
 * template path given at run time. Both ways end in CreatePoolObject, which names the pool after
 * its template.
 */
#include "common/ObjectPoolContainer.h"

#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"

namespace Korvath::Utils {

void ObjectPoolRec::describe(Runtime::Fields& fields) {
    fields.value("template", source);
    fields.value("precreatedInstances", precreatedInstances);
}

void ObjectPoolContainer::describe(Runtime::Fields& fields) { fields.record("templates", templates); }

// Does nothing once a pool exists, so it can be called repeatedly. A pool made earlier through
// CreatePool counts as well, so Init has to run first for the records to be used.
void ObjectPoolContainer::Init() {
    if (!pools.empty()) return;
    for (const ObjectPoolRec& record : templates) {
        // A record without a template costs a warning, and the others still get their pools.
        if (record.source)
            CreatePoolObject(*record.source, record.precreatedInstances);
        else
            Runtime::Console::warning("A record of pool container " + object().name() + " has no template!");
    }
}

void ObjectPoolContainer::CreatePool(std::string_view templatePath, int precreatedInstances) {
    const Runtime::Template* source = Runtime::Resources::objectTemplate(templatePath);
    if (source)
        CreatePoolObject(*source, precreatedInstances);
    else
        pools.reportMissing(templatePath);
}

void ObjectPoolContainer::CreatePoolObject(const Runtime::Template& source, int precreatedInstances) {
    pools.create(object(), Runtime::templateName(source), source, precreatedInstances);
}

}  // namespace Korvath::Utils

template struct Runtime::Registered<Korvath::Utils::ObjectPoolContainer>;
