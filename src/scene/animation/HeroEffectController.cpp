/*
 * Plays the hero's particles: dust while he moves, and single effects on revival or on taking an
 * ability. onStarted turns the described list into a map, so OnAbilityTaken finds effects only
 * after that.
 */
#include "scene/animation/HeroEffectController.h"

#include "runtime/base/Factory.h"
#include "runtime/base/Time.h"
#include "runtime/drawing/Particles.h"
#include "runtime/scene/Fields.h"
#include "scene/Navigation.h"

namespace Korvath::Animation {

void AbilityEffect::describe(Runtime::Fields& fields) {
    fields.value("ability", ability);
    fields.ref("effect", effect);
}

void HeroEffectController::describe(Runtime::Fields& fields) {
    fields.optional("dust", dust);
    fields.optional("revive", revive);
    fields.record("abilityTakenEffects", abilityTakenEffects);
}

void HeroEffectController::onStarted() {
    // If an ability is listed twice, the later entry wins.
    for (const AbilityEffect& each : abilityTakenEffects) abilityEffectsMap[each.ability] = each.effect;
}

void HeroEffectController::onFrame() {
    constexpr float STANDING = 1e-7f;
    dustTime += Runtime::Time::delta();
    // The time also grows while he stands, so after a rest of 0.5 or more his first step raises
    // dust at once.
    if (dustTime < DustPeriod) return;
    const auto* parent = object().parent();
    const auto* navigation = parent ? parent->get<Game::Movement::Navigation>() : nullptr;
    if (!navigation || navigation->GetCurrentSpeedValue() < STANDING) return;
    if (dust) dust->play();
    // Reached only when he moves; a standing hero keeps his time.
    dustTime = 0;
}

void HeroEffectController::OnRevive() {
    if (revive) revive->play();
}

void HeroEffectController::OnAbilityTaken(Model::Abilities::AbilityType ability) {
    const auto found = abilityEffectsMap.find(ability);
    if (found != abilityEffectsMap.end() && found->second) found->second->play();
}

}  // namespace Korvath::Animation

template struct Runtime::Registered<Korvath::Animation::HeroEffectController>;
