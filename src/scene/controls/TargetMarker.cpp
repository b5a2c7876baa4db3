/*
 * Hangs a single marker on a target and takes it off again; the copy is made at the first use and
 * then kept.
 */
#include "scene/controls/TargetMarker.h"

#include "runtime/scene/Resources.h"
#include "runtime/scene/SceneObject.h"
#include "scene/HealthBar.h"

namespace Korvath::Controls::Scan {

void TargetMarker::ShowMarker(Runtime::SceneObject& target) {
    constexpr float HEIGHT = 2.5f;
    if (!marker) {
        const Runtime::Template* source = Runtime::Resources::objectTemplate(MarkerTemplate);
        if (!source) return;
        marker = Runtime::copy(*source);
    }
    marker->setActive(true);
    marker->setParent(&target);
    // A place in the world, set after the parent: the height is 2.5 however high the target
    // stands.
    marker->setPosition(target.position().withY(HEIGHT));
    Runtime::SceneObject* arrow = marker->child("OverBar");
    const auto* bar = target.below<GUI::Scene::HealthBar>(true);
    if (arrow && bar) arrow->setPosition(bar->object().position());  // small or large, it isn't hidden
}

void TargetMarker::HideMarker() {
    if (!marker || !marker->activeSelf()) return;
    marker->setParent(nullptr);
    marker->setActive(false);
}

}  // namespace Korvath::Controls::Scan
