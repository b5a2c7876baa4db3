/*
 * Moves, turns and shows a skill's owner on behalf of the skills. Most of these functions work on
 * his behaviour and do nothing when he has none, while Step goes through his navigation and
 * WalkerOf throws when there is no walker. PlaceNearTarget draws several places and hands the best
 * to Place.
 */
#include "battle/skills/OwnerMoves.h"

#include <algorithm>
#include <cmath>

#include "battle/AiCreature.h"
#include "battle/CreatureDef.h"
#include "battle/effects/Effects.h"
#include "common/RandomUtils.h"
#include "runtime/physics/Collider.h"
#include "runtime/physics/Navigation.h"
#include "runtime/scene/SceneObject.h"
#include "scene/AiCreatureBehaviour.h"
#include "scene/Navigation.h"

namespace Korvath::Model::Skills::OwnerMoves {

using Drund::Agents::AiCreature;
using Runtime::Vector3;
using View = ::Client::Engine::Behaviours::AiCreatureBehaviour;

namespace {

// How far its body reaches from its middle.
float Girth(const Creature& creature) {
    // Half the width of the bounds along x. Without a collider it is 0, so such a creature asks
    // for no extra room.
    const auto body = creature.behaviour ? creature.behaviour->collider : nullptr;
    return body ? body->bounds().size.x / 2 : 0;
}

}  // namespace

void Show(Creature& owner, Stage stage) {
    if (auto* view = dynamic_cast<View*>(owner.behaviour.get())) view->HandleSkillStage(static_cast<int32_t>(stage));
}

void Step(Creature& owner, const DVector3& direction, double distance) {
    owner.navigation->InstantMove(Vector3(direction * distance));
}

void Place(Creature& owner, const DVector3& position) {
    const Vector3 place(position);
    // The height is dropped, so the owner always ends up at 0 within his parent.
    if (owner.behaviour) owner.behaviour->object().setLocalPosition(place.withY(0));
}

// Whoever lands on his target hurts him at once. So another place is drawn where a large body would touch him, or where
// a wall or a block leads back to him.
void PlaceNearTarget(Creature& owner, float nearest, float farthest) {
    constexpr int DRAWS = 8;
    // With nearest 1 and bodies reaching 1.5 and 0.5, the gap has to be 2. The draws still lie
    // between nearest and farthest, so many may fall short.
    const float apart = std::max(nearest, Girth(owner) + Girth(*owner.target));
    const Vector3 target(owner.target->pos);
    const auto gap = [&](Vector3 place) { return std::hypot(place.x - target.x, place.z - target.z); };
    const auto draw = [&] {
        const auto [x, z, none] = Quorvane::Utils::RandomUtils::GetRandomPointBetweenTwoCircles(nearest, farthest);
        const Vector3 place = target + Vector3{x, 0, z};
        // Moving the place onto the walkable ground can bring it closer to the target, which is
        // why the gap is measured only afterwards. Where no such ground is found, the drawn place
        // stays.
        return Runtime::Navigation::nearest(place, farthest).value_or(place);
    };
    Vector3 best = draw();
    for (int drawn = 1; drawn < DRAWS && gap(best) < apart; ++drawn)
        if (const Vector3 other = draw(); gap(other) > gap(best)) best = other;
    Place(owner, best);
}

void FaceTarget(Creature& owner) {
    if (!owner.behaviour || !owner.target || !owner.target->behaviour) return;
    // Read from the objects and not from pos: after a Place in the same frame, the owner's pos
    // would still be the old one.
    const auto place = [](const Creature& creature) { return creature.behaviour->object().position(); };
    owner.direction = Heading(place(owner), place(*owner.target));
}

void RunThroughOthers(Creature& owner, bool on) {
    if (owner.behaviour) owner.behaviour->SetObstacleAvoidance(!on);
}

bool IsKnockedBack(const Creature& owner) {
    const auto* monster = dynamic_cast<const AiCreature*>(&owner);
    // The cast gives null for a creature that is no AiCreature, so the exception for bosses cannot
    // apply to it and the effect alone decides.
    return owner.effects->HasEffect("Knockback") && !(monster && monster->def->isBoss);
}

Runtime::Walker& WalkerOf(Creature& owner) {
    // From the object: its navigation knows it from the next frame on, and skills may start before.
    auto* walking = dynamic_cast<Game::Movement::NavMeshNavigation*>(owner.navigation.get());
    // Another kind of navigation and an object without a walker both end in the error below, so
    // callers can use the reference without a test.
    if (auto* walker = walking ? walking->object().get<Runtime::Walker>() : nullptr) return *walker;
    throw Runtime::InvalidCastError("Only a creature that walks can do this.");
}

DVector3 Heading(const DVector3& from, const DVector3& to) {
    DVector3 way = to - from;
    way.SafeNormalize();
    return way;
}

}  // namespace Korvath::Model::Skills::OwnerMoves
