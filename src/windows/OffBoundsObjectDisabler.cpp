/*
 * Switches a list of objects on or off by whether a body overlaps its bounds sideways. onFrame
 * calls CheckVisibility only when the body has moved from lastPos, and CheckVisibility stores the
 * new place.
 */
#include "windows/OffBoundsObjectDisabler.h"

#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"
#include "runtime/widgets/Rectangle.h"

namespace Korvath::GUI::Common {

void OffBoundsObjectDisabler::describe(Runtime::Fields& fields) {
    fields.ref("bounds", bounds);
    fields.ref("body", body);
    fields.ref("objToHide", objToHide);
}

static Runtime::Vector2 PlaceOf(const Runtime::Rectangle& rectangle) {
    const auto place = rectangle.object().localPosition();
    return {place.x, place.y};
}

void OffBoundsObjectDisabler::onFrame() {
    // An empty lastPos differs from any place, so the first frame checks, too.
    if (lastPos != PlaceOf(*body)) CheckVisibility();
}

void OffBoundsObjectDisabler::SetEnable(bool enable) {
    setEnabled(enable);
    if (enable) return CheckVisibility();
    for (const auto& hidden : objToHide) hidden->setActive(false);
}

void OffBoundsObjectDisabler::CheckVisibility() {
    // With a pivot of 0.5, a body at 100 that is 40 wide reaches from 80 to 120.
    const auto right = [](const Runtime::Rectangle& r) { return PlaceOf(r).x + r.width() * r.pivot().x; };
    const auto left = [](const Runtime::Rectangle& r) { return PlaceOf(r).x - r.width() * r.pivot().x; };
    // Edges that just touch still count as inside.
    const bool outside = right(*bounds) < left(*body) || left(*bounds) > right(*body);
    for (const auto& hidden : objToHide) hidden->setActive(!outside);
    lastPos = PlaceOf(*body);
}

}  // namespace Korvath::GUI::Common

template struct Runtime::Registered<Korvath::GUI::Common::OffBoundsObjectDisabler>;
