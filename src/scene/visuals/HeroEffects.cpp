/*
 * Shows and hides what surrounds the hero and plays his one-off effects. References that are not
 * set are skipped, so a hero may lack any of them.
 */
#include "scene/visuals/HeroEffects.h"

#include "runtime/base/Factory.h"
#include "runtime/drawing/Particles.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/Resources.h"
#include "scene/Vfx.h"

namespace Korvath::Game::Scene::Effects {

void HeroEffects::describe(Runtime::Fields& fields) {
    fields.optional("shields", shields);
    fields.optional("energySphere", energySphere);
    fields.optional("fireSphere", fireSphere);
    fields.optional("iceSphere", iceSphere);
    fields.optional("poisonSphere", poisonSphere);
    fields.optional("attackRadius", attackRadius);
    fields.optional("circleAttackEffect", circleAttackEffect);
}

void HeroEffects::Reset() {
    for (const auto& each : {shields, energySphere, fireSphere, iceSphere, poisonSphere})
        if (each) each->setActive(false);
    // The attack radius is not switched off like the others; it only goes back to the size for 1.
    SetAttackRadius(1);
}

void HeroEffects::SetAttackRadius(float r) {
    constexpr float RIM = 0.12f;
    if (!attackRadius) return;
    const auto* parent = object().parent();
    const Runtime::Vector3 scale = parent ? parent->localScale() : Runtime::Vector3::ONE;
    // Divided by the parent's scale, which would otherwise enlarge the ring as well: radius 1
    // under a parent scaled by 2 gives 0.88 / 2 = 0.44. Scales further up are not evened out.
    attackRadius->setLocalScale({(r - RIM) / scale.x, (r - RIM) / scale.y, 1});
}

void HeroEffects::PlayCircleWave() {
    if (circleAttackEffect) circleAttackEffect->play();
}

void HeroSkillEffects::describe(Runtime::Fields& fields) { fields.value("explosion", explosion); }

void HeroSkillEffects::Explosion(Runtime::SceneObject& target, float radius) {
    if (explosion) Vfx::PlayFromPool(Runtime::templateName(*explosion), target, radius);
}

}  // namespace Korvath::Game::Scene::Effects

template struct Runtime::Registered<Korvath::Game::Scene::Effects::HeroEffects>;
template struct Runtime::Registered<Korvath::Game::Scene::Effects::HeroSkillEffects>;
