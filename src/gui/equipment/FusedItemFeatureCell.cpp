/*
 * Fills a comparison of one feature before and after a change: Init writes the name and both
 * values and, for a feature marked as new, hides the old value together with the arrow.
 */
#include "gui/equipment/FusedItemFeatureCell.h"

#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/Rectangle.h"

namespace Korvath::GUI::Equipment {

void FusedItemFeatureCell::describe(Runtime::Fields& fields) {
    fields.ref("body", body);
    fields.ref("featureName", featureName);
    fields.ref("prevValue", prevValue);
    fields.ref("nextValue", nextValue);
    fields.ref("arrow", arrow);
}

// A value that is new has no old one before it.
void FusedItemFeatureCell::Init(std::string_view feature, std::string_view previous, std::string_view next,
                                bool isNew) {
    featureName->setText(feature);
    prevValue->setText(previous);
    nextValue->setText(next);
    // Set on every call and not just for new features, so a cell that is used again gets its old
    // value and arrow back.
    prevValue->object().setActive(!isNew);
    arrow->object().setActive(!isNew);
}

}  // namespace Korvath::GUI::Equipment

template struct Runtime::Registered<Korvath::GUI::Equipment::FusedItemFeatureCell>;
