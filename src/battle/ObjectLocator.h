/*
 * Finds creatures around a point for one game, by radius, cone, nearest distance or chain. It
 * keeps a reference to the game and reads positions afresh on each call, so the game must outlive
 * it. The pointers it hands out belong to the game.
 */
#pragma once

#include <functional>
#include <vector>

#include "battle/DVector3.h"

namespace Drund {
class KorvathGame;
}
namespace Drund::Agents {
class AiCreature;
class Creature;
}  // namespace Drund::Agents

namespace Korvath::Model::Levels {

// Who stands where.
class ObjectLocator {
public:
    using Creature = Drund::Agents::Creature;
    using AiCreature = Drund::Agents::AiCreature;
    using DVector3 = ::Engine::Physics::DVector3;
    static constexpr float DefaultMaxLookupDistance = 10.0f;

    explicit ObjectLocator(Drund::KorvathGame& game) : game(game) {}

    std::vector<Creature*> GetCreaturesInRadius(const DVector3& center, float radius, bool lookForEnemies);
    // Gives a reference to one of the two lists below, so it is valid no longer than the locator
    // itself. It is not const, because the first call may fill the list.
    const std::vector<Creature*>& GetHeroesInRadius(const DVector3& center, float radius);
    std::vector<Creature*> GetAiCreaturesInRadius(const DVector3& center, float radius) const;
    std::vector<Creature*> GetAiCreaturesInCone(const DVector3& center, float radius, const DVector3& direction,
                                                float angle) const;
    // Null when nobody fits within maxDistance; the condition must be callable, as it is called
    // without a test.
    AiCreature* GetNearestCreature(const DVector3& pos, float maxDistance,
                                   const std::function<bool(const AiCreature&)>& condition) const;
    AiCreature* GetNearestNeighbor(const Creature& creature, float maxDistance) const;
    // Appends to the output without clearing it, the starting creature first.
    void GetChainNeighbors(AiCreature& creature, int32_t count, float distance, std::vector<AiCreature*>& output) const;

private:
    Drund::KorvathGame& game;
    std::vector<Creature*> playerHeroList;
    // A member rather than a local, since GetHeroesInRadius returns it by reference when the hero
    // is out of reach.
    const std::vector<Creature*> emptyHeroList;
};

}  // namespace Korvath::Model::Levels
