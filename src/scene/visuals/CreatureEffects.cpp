/*
 * Changes how a creature looks for a given effect type, either by switching a prepared object on
 * or off or by exchanging the renderer's materials. Both components look their type up in a list
 * of pairs filled through describe, and do nothing if it is not there.
 */
#include "scene/visuals/CreatureEffects.h"

#include <algorithm>

#include "runtime/base/Factory.h"
#include "runtime/drawing/Renderer.h"
#include "runtime/scene/Fields.h"

namespace Korvath::Game::Scene::Effects {

namespace {

// The first pair wins if a type is listed twice. The result points into the vector, so it holds
// only until the vector changes.
template <class Pair>
const Pair* firstOf(const std::vector<Pair>& pairs, CreatureEffectType type) {
    const auto found = std::find_if(pairs.begin(), pairs.end(), [type](const Pair& pair) { return pair.type == type; });
    return found == pairs.end() ? nullptr : &*found;
}

}  // namespace

void EffectObjectByType::describe(Runtime::Fields& fields) {
    fields.value("type", type);
    fields.ref("gameObject", gameObject);
}

void CreatureEffects::describe(Runtime::Fields& fields) { fields.record("effectsByType", effectsByType); }

void CreatureEffects::ToggleEffect(CreatureEffectType type, bool active) {
    const auto* found = firstOf(effectsByType, type);
    if (found && found->gameObject) found->gameObject->setActive(active);
}

void MaterialByType::describe(Runtime::Fields& fields) {
    fields.value("type", type);
    fields.value("material", material);
}

void CreatureMaterialByEffect::describe(Runtime::Fields& fields) {
    fields.record("materialByType", materialByType);
    fields.optional("renderer", renderer);
}

void CreatureMaterialByEffect::ToggleMaterial(CreatureEffectType type) {
    const auto* found = firstOf(materialByType, type);
    if (!found || !renderer) return;
    // Kept once, before the first exchange; later calls must not read the renderer again, or they
    // would take a borrowed material for the creature's own.
    if (ownMaterials.empty()) ownMaterials = renderer->materials();
    // Each slot gets the same material: a creature with three of its own gets three copies. A pair
    // with an empty name is the way back to its own.
    renderer->setMaterials(found->material.empty() ? ownMaterials
                                                   : std::vector<std::string>(ownMaterials.size(), found->material));
}

}  // namespace Korvath::Game::Scene::Effects

template struct Runtime::Registered<Korvath::Game::Scene::Effects::CreatureEffects>;
template struct Runtime::Registered<Korvath::Game::Scene::Effects::CreatureMaterialByEffect>;
