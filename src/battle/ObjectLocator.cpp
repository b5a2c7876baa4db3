/*
 * Answers questions about who stands near a point by walking the game's creature list and
 * comparing squared distances, which spares the square roots. The radius search is the base of the
 * cone search, and the nearest search is the base of both the neighbour and the chain search.
 * Creatures that are not active are passed over in these walks, and results are borrowed pointers
 * into the game. Heroes go another way: the main player alone is looked at, through a list kept
 * between calls.
 */
#include "battle/ObjectLocator.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "battle/AiCreature.h"
#include "battle/Hero.h"
#include "battle/KorvathGame.h"

namespace Korvath::Model::Levels {

std::vector<ObjectLocator::Creature*> ObjectLocator::GetCreaturesInRadius(const DVector3& center, float radius,
                                                                          bool lookForEnemies) {
    // The result is a value, so the heroes' kept list is copied here and the caller may change
    // what it gets.
    return lookForEnemies ? GetAiCreaturesInRadius(center, radius) : GetHeroesInRadius(center, radius);
}

const std::vector<ObjectLocator::Creature*>& ObjectLocator::GetHeroesInRadius(const DVector3& center, float radius) {
    // Filled on the first call that finds a main player, then reused, so later calls allocate
    // nothing.
    if (playerHeroList.empty() && game.mainPlayer) playerHeroList.push_back(game.mainPlayer);
    // Measured to the hero's centre, without his own radius, unlike the search for creatures
    // below.
    const bool inside = !playerHeroList.empty() && game.mainPlayer->pos.SqrDistance(center) < radius * radius;
    return inside ? playerHeroList : emptyHeroList;
}

std::vector<ObjectLocator::Creature*> ObjectLocator::GetAiCreaturesInRadius(const DVector3& center,
                                                                            float radius) const {
    std::vector<Creature*> found;
    for (AiCreature* creature : game.GetCreatures()) {
        if (!creature->active || creature->hidden) continue;
        // A creature counts as soon as its edge is inside: with radius 5 and a creature of radius
        // 1 the reach is 6, so one at 5.9 is found and one at exactly 6 is not.
        const float reach = creature->radius + radius;
        if (creature->pos.SqrDistance(center) < reach * reach) found.push_back(creature);
    }
    return found;
}

std::vector<ObjectLocator::Creature*> ObjectLocator::GetAiCreaturesInCone(const DVector3& center, float radius,
                                                                          const DVector3& direction,
                                                                          float angle) const {
    std::vector<Creature*> found = GetAiCreaturesInRadius(center, radius);
    std::erase_if(found, [&](const Creature* creature) {
        const double off = (creature->pos - center).Angle2d(direction);
        // The angle is the whole opening, half to each side: 60 keeps what is less than 30 off the
        // direction. It is measured to the creature's centre, even when just its edge is within
        // the radius.
        return !(std::abs(off) < angle / 2);
    });
    return found;
}

ObjectLocator::AiCreature* ObjectLocator::GetNearestCreature(
    const DVector3& pos, float maxDistance, const std::function<bool(const AiCreature&)>& condition) const {
    AiCreature* nearest = nullptr;
    double nearestSqrDistance = std::numeric_limits<double>::infinity();
    for (AiCreature* creature : game.GetCreatures()) {
        if (!creature->active) continue;
        const double sqrDistance = creature->pos.SqrDistance(pos);
        // The distance is tested first, so the condition is asked only about creatures nearer than
        // the best so far. Of two at the same distance the earlier in the list stays. Hidden
        // creatures are not left out here; a caller who minds must say so in the condition.
        if (sqrDistance >= nearestSqrDistance || !condition(*creature)) continue;
        nearest = creature;
        nearestSqrDistance = sqrDistance;
    }
    // The limit can wait until the end, for if the nearest match is too far, so are the others. A
    // creature exactly at maxDistance still counts.
    return nearestSqrDistance <= maxDistance * maxDistance ? nearest : nullptr;
}

ObjectLocator::AiCreature* ObjectLocator::GetNearestNeighbor(const Creature& creature, float maxDistance) const {
    // Without this condition a creature from the list would find itself, at distance 0.
    return GetNearestCreature(creature.pos, maxDistance,
                              [&creature](const AiCreature& candidate) { return candidate.id != creature.id; });
}

void ObjectLocator::GetChainNeighbors(AiCreature& creature, int32_t count, float distance,
                                      std::vector<AiCreature*>& output) const {
    // Holds the output by reference and so sees each link as it is added, which keeps the chain
    // from turning back. Whatever the caller had already put in the output is left out too.
    const auto isFree = [&output](const AiCreature& candidate) {
        return std::find(output.begin(), output.end(), &candidate) == output.end();
    };
    output.push_back(&creature);
    for (; count > 0; --count) {
        // Each hop starts from the last link, not from the first creature: with distance 3 and
        // creatures at 0, 2 and 4 on a line, a count of 2 reaches the one at 4. The count leaves
        // out the starting creature, so up to count + 1 are added.
        AiCreature* next = GetNearestCreature(output.back()->pos, distance, isFree);
        if (!next) return;
        output.push_back(next);
    }
}

}  // namespace Korvath::Model::Levels
