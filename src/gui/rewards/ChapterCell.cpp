/*
 * Fills a carousel card from a milestone and restyles it on each late frame by its distance from
 * the middle. Init must come before the first late frame, since onLateFrame reads the chapter
 * through the stored pointer. The card does not own the milestone, which has to outlive its use
 * here.
 */
#include "gui/rewards/ChapterCell.h"

#include <algorithm>
#include <cmath>

#include "data/Progress.h"
#include "gui/menu/ChapterIslands.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Numbers.h"
#include "runtime/drawing/Particles.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/widgets/Localisation.h"

namespace Korvath::GUI::ChapterReward {

using ChapterSelection::ChapterIslands;
using Runtime::mix;

constexpr float OUT_OF_VIEW = 1900;  // in the widest window
constexpr float ASIDE = 640, ASIDE_Y = -110, ASIDE_SCALE = 0.7f, ASIDE_SHADE = 0.8f;

void ChapterCell::describe(Runtime::Fields& fields) {
    CommonCell::describe(fields);
    fields.ref("Stage", Stage);
    fields.ref("Glow", Glow);
    fields.ref("Shade", Shade);
    fields.ref("Effect", Effect);
}

void ChapterCell::Init(const StageRewardResource& res, bool isAvailableReward) {
    resource = &res;
    Label->setText(Runtime::Localisation::translate("Chapter", res.chapter));
    Icon->setPicture(ChapterIslands::PictureOf(res.chapter));
    Stage->setText(std::to_string(res.stage));
    Effect->object().setActive(isAvailableReward);
}

void ChapterCell::OnTakenReward(const StageRewardResource& takenReward) {
    if (resource->id == takenReward.id) Effect->object().setActive(false);
}

// Kept as the starting value, because fading the current colour anew on each frame would multiply
// the fade until the glow was gone.
void ChapterCell::onCreated() { light = Glow->surface.shadowColor; }

void ChapterCell::onLateFrame() {
    const Runtime::Vector3 place = object().localPosition();
    // Runs from 0 in the middle to 1 at 640 units or more to either side. At x = 320 it is 0.5,
    // which gives the glow an alpha of 0.5 and, mixed evenly, a shade of 0.4, a scale of 0.85 and
    // a y of -55.
    const float aside = std::min(1.0f, std::abs(place.x) / ASIDE);
    if (std::abs(place.x) < OUT_OF_VIEW) ChapterIslands::LookAt(resource->chapter);
    Shade->setAlpha(mix(0, ASIDE_SHADE, aside));
    Glow->setAlpha(1 - aside);
    Glow->surface.shadowColor = light.withAlpha(light.a * (1 - aside));
    object().setLocalScale(Runtime::Vector3::ONE * mix(1, ASIDE_SCALE, aside));
    object().setLocalPosition(place.withY(mix(0, ASIDE_Y, aside)));
}

}  // namespace Korvath::GUI::ChapterReward

template struct Runtime::Registered<Korvath::GUI::ChapterReward::ChapterCell>;
