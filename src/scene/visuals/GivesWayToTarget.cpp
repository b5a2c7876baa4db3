/*
 * Slides an object between its own place and another one, frame by frame, depending on where the
 * hero's target stands. Each frame decides afresh whether to be aside and then moves a share of
 * the remaining way. The decision of the frame before feeds into the next through the field aside.
 */
#include "scene/visuals/GivesWayToTarget.h"

#include <algorithm>
#include <cmath>

#include "battle/Hero.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Time.h"
#include "runtime/drawing/Camera.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Pointer.h"
#include "scene/HeroBehaviour.h"

namespace Korvath::Game::Scene::Effects {

void GivesWayToTarget::describe(Runtime::Fields& fields) { fields.value("otherPlace", otherPlace); }

// Must be read before onFrame moves the object, since this is the place it returns to.
void GivesWayToTarget::onStarted() { ownPlace = object().localPosition(); }

void GivesWayToTarget::onFrame() {
    constexpr float SPEED = 12;
    // The order matters: IsTargetCovered is false without a parent, and IsOtherPlaceSeen uses the
    // parent unchecked.
    aside = IsTargetCovered() && IsOtherPlaceSeen();
    // At 60 frames a second this is a fifth of the remaining way. The limit of 1 keeps a frame
    // longer than a twelfth of a second from overshooting.
    const float share = std::min(SPEED * Runtime::Time::delta(), 1.0f);
    object().setLocalPosition(mix(object().localPosition(), aside ? otherPlace : ownPlace, share));
}

// Once aside, it stays there for a little more, or it would tremble at the edge.
bool GivesWayToTarget::IsTargetCovered() const {
    constexpr double BEHIND = 0.3, DEPTH = 1.8, WIDTH = 1, MORE = 0.3;
    const auto* view = object().parent() ? object().parent()->get<::Client::Engine::HeroBehaviour>() : nullptr;
    const auto* target = view && view->hero ? view->hero->target : nullptr;
    if (!target) return false;
    const double more = aside ? MORE : 0;
    const double behind = target->pos.z - view->hero->pos.z;
    // With a target radius of 0.5, it goes aside when the target is 0.3 to 2.3 behind and less
    // than 1.5 to the side. Once aside, 0 to 2.6 and 1.8 apply.
    return behind > BEHIND - more && behind < DEPTH + target->radius + more &&
           std::abs(target->pos.x - view->hero->pos.x) < WIDTH + target->radius + more;
}

// In a wide window the arena's last row lies at the lower edge, in a tall one its corner beside the skill's button.
bool GivesWayToTarget::IsOtherPlaceSeen() const {
    constexpr float HALF_WIDTH = 0.7f, HALF_HEIGHT = 0.15f;
    const Runtime::Camera* camera = Runtime::Camera::main();
    if (!camera) return true;
    const Runtime::Vector3 place = object().parent()->toWorld().point(otherPlace);
    // Turned with the camera, so that half the height is measured upwards as the viewer sees it.
    const Runtime::Vector3 halfBar = camera->object().rotation() * Runtime::Vector3::UP * HALF_HEIGHT;
    if (camera->toScreen(place - halfBar).y < 0) return false;
    for (const float end : {-HALF_WIDTH, HALF_WIDTH}) {
        const Runtime::Vector3 pixel = camera->toScreen(place + Runtime::Vector3::RIGHT * end);
        const auto* cover = Runtime::Touch::hit({pixel.x, pixel.y});
        if (cover && cover->get<Runtime::Button>()) return false;
    }
    return true;
}

}  // namespace Korvath::Game::Scene::Effects

template struct Runtime::Registered<Korvath::Game::Scene::Effects::GivesWayToTarget>;
