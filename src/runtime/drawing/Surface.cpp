/*
 * Hands each field of a surface to Fields under a fixed name, so a renamed member must keep its
 * old string.
 */
#include "runtime/drawing/Surface.h"

#include "runtime/scene/Fields.h"

namespace Runtime {

void Surface::describe(Fields& fields) {
    fields.value("radius", radius);
    fields.value("border", border);
    fields.value("borderColor", borderColor);
    fields.value("lower", lower);
    fields.value("shadow", shadow);
    fields.value("shadowDrop", shadowDrop);
    fields.value("shadowColor", shadowColor);
}

}  // namespace Runtime
