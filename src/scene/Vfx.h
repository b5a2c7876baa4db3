#pragma once

#include <functional>
#include <limits>
#include <string>
#include <vector>

#include "runtime/base/Ref.h"
#include "runtime/base/Vectors.h"
#include "runtime/scene/Component.h"

namespace Runtime {
class Particles;
class SceneObject;
}  // namespace Runtime
namespace Client::Engine {
class CreatureBehaviour;
}
namespace Korvath::Utils {
class IObjectPoolContainer;
class ObjectPool;
}  // namespace Korvath::Utils

namespace Korvath::Game::Scene {

// Effects by name from the scene's pools. A name without a pool gives the pool's error and null.
class Vfx {
public:
    using SceneObject = Runtime::SceneObject;
    using Vector3 = Runtime::Vector3;

    static void SetPoolContainer(Utils::IObjectPoolContainer* container) { vfxPoolContainer = container; }

    // Taken, placed, not playing. A scale of 0 keeps the template's.
    static SceneObject* GetFromPool(const std::string& name, Vector3 position, SceneObject* parent, float scale);
    static SceneObject* GetFromPool(const std::string& name, SceneObject& target);
    static SceneObject* GetFromPool(const std::string& name, ::Client::Engine::CreatureBehaviour& view);
    // Played, and back in its pool when its particles' time is over.
    static SceneObject* PlayFromPool(const std::string& name, Vector3 position, SceneObject* parent, float scale);
    static SceneObject* PlayFromPool(const std::string& name, SceneObject& target, float scale);
    static void PlayChainVfx(const std::string& name, const std::vector<SceneObject*>& targets);
    static void ResetParticleSystem(SceneObject& object);

    static inline Utils::IObjectPoolContainer* vfxPoolContainer = nullptr;
};

// Plays its effect, calls back after a delay, and returns to its pool.
class EffectCallback : public Runtime::Component {
public:
    static constexpr float DefaultDelay = 2.0f, DefaultDuration = 5.0f;

    void Play(std::function<void()> action, float delay, float totalDuration);
    void Play(float totalDuration) { Play({}, std::numeric_limits<float>::infinity(), totalDuration); }

    void describe(Runtime::Fields& fields) override;
    void onFrame() override;
    void onEffectEnded() override;

    float duration = DefaultDuration;

private:
    void Fire();
    void Return();

    Runtime::Ref<Runtime::Particles> fx;
    std::function<void()> callback;
    float triggerTime = 0;
    float destroyTime = 0;
    Runtime::Ref<Utils::ObjectPool> returnPool;
};

}  // namespace Korvath::Game::Scene
