#pragma once

#include "battle/DVector3.h"
#include "runtime/base/Names.h"

namespace Drund::Agents {
class Creature;
}

// What a skill does with its owner's object. The owner's agent follows at the end of the frame.
namespace Korvath::Model::Skills::OwnerMoves {

using Creature = Drund::Agents::Creature;
using DVector3 = ::Engine::Physics::DVector3;

// What its animations know of a skill with several stages.
enum class Stage { Preparing, Running, Ending };
void Show(Creature& owner, Stage stage);

void Step(Creature& owner, const DVector3& direction, double distance);  // along the ground, up to its border
void Place(Creature& owner, const DVector3& position);                   // wherever that is
void PlaceNearTarget(Creature& owner, float nearest, float farthest);
void FaceTarget(Creature& owner);
void RunThroughOthers(Creature& owner, bool on);

// Being pushed stops everyone but a boss.
bool IsKnockedBack(const Creature& owner);

// Whoever flies has none, which is an error.
Runtime::Walker& WalkerOf(Creature& owner);

// The way from one to the other on the ground, of length 1.
DVector3 Heading(const DVector3& from, const DVector3& to);

}  // namespace Korvath::Model::Skills::OwnerMoves
