#include "scene/visuals/LinkEffect.h"

#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"

namespace Korvath::Game::Scene::Effects {

void LinkEffect::describe(Runtime::Fields& fields) { fields.optional("other", other); }

void LinkEffect::onFrame() {
    if (!other) return;
    static const Runtime::Rotation FLAT = Runtime::Rotation::euler(90, 0, 90);  // its length lies along x
    const Runtime::Vector3 way = other->position() - object().position();
    const Runtime::Vector3 flat{way.x, 0, way.z};
    object().setLocalScale({flat.length() * 0.5f, 1, 1});
    object().setRotation(Runtime::Rotation::look(flat) * FLAT);
}

}  // namespace Korvath::Game::Scene::Effects

template struct Runtime::Registered<Korvath::Game::Scene::Effects::LinkEffect>;
