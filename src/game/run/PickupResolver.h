/*
 * Declares the resolver that credits consumed pickups to the run and tells listeners the type of
 * each.
 */
#pragma once

#include <memory>

#include "runtime/base/Names.h"
#include "runtime/base/Ref.h"
#include "runtime/base/Signal.h"

namespace Client::Engine {
class HeroBehaviour;
}
namespace Korvath::Game::Behaviours {
class LootPickupBehaviour;
class PickupBehaviour;
// The underlying type must match the full definition in PickupBehaviour.h.
enum class PickupType : int32_t;
}  // namespace Korvath::Game::Behaviours
namespace Korvath::Model {
struct SceneData;
}

namespace Korvath::Game::Local {

struct LevelParams;

// What a pickup gives when the hero has it.
class PickupResolver {
public:
    PickupResolver(Runtime::SceneObject& player, const LevelParams& levelParams);

    void Consume(Behaviours::PickupBehaviour& pickup);

    Runtime::Signal<Behaviours::PickupType> OnPickedUp;

private:
    void TakeCoin(int32_t value);
    void TakeGlobe();
    void TakeLoot(const Behaviours::LootPickupBehaviour& loot);
    ::Client::Engine::HeroBehaviour* Hero();

    Runtime::Ref<Runtime::SceneObject> player;
    // A cache filled by Hero(), which is the way to read it, as it may be empty.
    Runtime::Ref<::Client::Engine::HeroBehaviour> heroBehaviour;
    std::shared_ptr<Model::SceneData> sceneData;
    // Only referred to, so the level's parameters must outlive the resolver.
    const LevelParams& levelParams;
};

}  // namespace Korvath::Game::Local
