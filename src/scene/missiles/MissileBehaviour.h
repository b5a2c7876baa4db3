/*
 * Declares the scene side of a missile: it carries the agent's flight, collisions and end over to
 * a pooled scene object. Setup has an order: SetAgent, then the movement, then ReInitMissile, and
 * after that UpdateMaxLifetime. From then on UpdateState and the two collision callbacks drive it
 * until DestroyMissile or ReturnObject lets it go.
 */
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "runtime/base/Names.h"
#include "runtime/base/Signal.h"
#include "runtime/base/Vectors.h"
#include "scene/AgentBehaviour.h"

namespace Drund::Agents {
class Missile;
}
namespace Korvath::Game::Movement {
class VerticalMissileMovement;
}

namespace Client::Engine {

class CreatureBehaviour;

// A missile in the scene. After SetAgent, its skill gives it direction, lifetime, components and movement, then arms
// it.
class MissileBehaviour : public AgentBehaviour {
public:
    static constexpr const char* BorderTag = "Border";
    static constexpr const char* DefaultExplosionVfx = "DeathExplosion";
    // Multiplies the damage factor after each creature that the missile survives.
    static constexpr float CreatureCollisionDamageFactor = 0.7f;
    // Seconds for which a kinematic missile ignores obstacles after its launch.
    static constexpr float CollisionIgnoreDelay = 0.02f;

    MissileBehaviour();
    ~MissileBehaviour() override;

    void InitOnStart() override {}
    void SetAgent(Drund::Agent& value) override;
    void UpdateState() override;

    void ReInitMissile();  // once it has its movement
    // Call it after ReInitMissile, which creates the vertical movement that this uses unchecked.
    void UpdateMaxLifetime(float lifetime);
    void SetHitVfx(const std::string& name) { hitVfx = name; }
    void DestroyMissile();
    void ReturnObject();  // without its end: no blast, no zone

    void describe(Runtime::Fields& fields) override;
    void onTouch(Runtime::SceneObject& other) override;
    void onStrike(Runtime::SceneObject& other, const Runtime::Strike& strike) override;

    // The part that spins and serves as the model. Without it the whole object is the model and
    // does not spin.
    Runtime::Ref<Runtime::SceneObject> missileTransform;
    const Runtime::Template* collisionFx = nullptr;  // name pooled effects
    const Runtime::Template* explosionFx = nullptr;
    float spinSpeed = 0;  // turns a second
    Runtime::Vector3 spinAxis{-1, 0, 0};
    // Not owned, and null between two uses.
    Drund::Agents::Missile* missile = nullptr;
    // Set in ReInitMissile, so it is not yet valid while the movement is being constructed.
    Runtime::Ref<Runtime::Body> rig;
    Runtime::Signal<MissileBehaviour&> OnStartMove;

private:
    void HandleCollision(Runtime::SceneObject& other, std::optional<Runtime::Vector3> contact);
    void HandleCreatureCollision(CreatureBehaviour& target);
    void HandleObstacleCollision(Runtime::SceneObject& other, std::optional<Runtime::Vector3> contact);
    bool CanCollideWithAgent(const CreatureBehaviour& target) const;
    void DamageCreature(CreatureBehaviour& target);
    bool StartInTarget();
    void ReturnToPlayer();
    void PlayHitVfx(std::optional<Runtime::Vector3> position = {}, const std::string& defaultSound = {});
    void PlayExploded(const std::string& defaultSound = {}) const;
    void Explode();
    void LeaveZone();
    void Move(float dTime);
    void UpdateRotation(float dTime);
    Runtime::SceneObject& Model() const;
    void Reset(Runtime::SceneObject& returned);

    std::unique_ptr<::Korvath::Game::Movement::VerticalMissileMovement> vertMovement;
    std::string hitVfx;
    bool originalKinematic = false;
    // False during the start delay, when obstacle hits do not reach the components.
    bool moveStarted = false;
    Runtime::Vector3 originalMissilePos;
    Runtime::Subscription returning;  // to its pool
    // Seconds left, counted down in Move.
    float timeToMoveStart = 0;
};

}  // namespace Client::Engine
