#include "scene/visuals/LinkEffect.h"

#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"
#include "scene/hazards/IDamageZone.h"

namespace Korvath::Game::Scene::Effects {

using Runtime::Vector3;

void LinkEffect::describe(Runtime::Fields& fields) { fields.optional("other", other); }

void LinkEffect::onDisabled() { last.reset(); }

// Stretched at once: it may be seen before its first frame.
void LinkEffect::Join(Runtime::SceneObject& object) {
    other = object;
    Stretch(FindEnds());
}

void LinkEffect::onFrame() {
    if (!other) return;
    const Ends ends = FindEnds();
    Stretch(ends);
    if (HasJumped(ends) && object().get<Behaviours::Obstacles::IDamageZone>()) {
        object().setActive(false);  // it begins afresh, so that whom it now crosses can step aside
        object().setActive(true);
    }
    last = ends;
}

LinkEffect::Ends LinkEffect::FindEnds() const {
    const auto onGround = [](Vector3 place) { return place.withY(0); };
    return {onGround(object().position()), onGround(other->position())};
}

void LinkEffect::Stretch(const Ends& ends) {
    static const Runtime::Rotation FLAT = Runtime::Rotation::euler(90, 0, 90);  // its length lies along x
    const Vector3 way = ends.far - ends.near;
    object().setLocalScale({way.length() * 0.5f, 1, 1});
    object().setRotation(Runtime::Rotation::look(way) * FLAT);
}

bool LinkEffect::HasJumped(const Ends& ends) const {
    constexpr float LEAP = 1;  // nobody walks as far in one frame
    return last && (distance(last->near, ends.near) > LEAP || distance(last->far, ends.far) > LEAP);
}

}  // namespace Korvath::Game::Scene::Effects

template struct Runtime::Registered<Korvath::Game::Scene::Effects::LinkEffect>;
