#pragma once

#include <limits>
#include <string>
#include <vector>

#include "runtime/base/Names.h"
#include "runtime/base/Ref.h"
#include "runtime/base/Signal.h"
#include "runtime/base/Vectors.h"
#include "runtime/scene/Component.h"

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

    static void SetPoolContainer(::Korvath::Utils::IObjectPoolContainer* container);

    // Taken, placed, not playing. A scale of 0 keeps the template's.
    static SceneObject* GetFromPool(const std::string& name, Vector3 position, SceneObject* parent, float scale);
    static SceneObject* GetFromPool(const std::string& name, SceneObject& target);
    static SceneObject* GetFromPool(const std::string& name, ::Client::Engine::CreatureBehaviour& view);
    // The same, larger on a large body.
    static SceneObject* GetForBody(const std::string& name, ::Client::Engine::CreatureBehaviour& view);
    // Played, and back in its pool when its particles' time is over.
    static SceneObject* PlayFromPool(const std::string& name, Vector3 position, SceneObject* parent, float scale);
    static SceneObject* PlayFromPool(const std::string& name, SceneObject& target, float scale);
    static void PlayChainVfx(const std::string& name, const std::vector<SceneObject*>& targets);
    static void ResetParticleSystem(SceneObject& object);

    static inline Runtime::Ref<::Korvath::Utils::IObjectPoolContainer> vfxPoolContainer;
};

// Plays its effect, calls back after a delay, and returns to its pool. One that returns earlier doesn't call.
class EffectCallback : public Runtime::Component {
public:
    using SceneObject = Runtime::SceneObject;
    static constexpr float DefaultDelay = 2.0f, DefaultDuration = 5.0f;

    // False, after a console error, when there are no particles to play. NaN stands for the component's own duration.
    bool Play(Runtime::Action<> action, float delay, float totalDuration);
    bool Play(float totalDuration) { return Play({}, std::numeric_limits<float>::infinity(), totalDuration); }

    void describe(Runtime::Fields& fields) override;
    void onFrame() override;
    void onEffectEnded() override;

    float duration = DefaultDuration;

private:
    void Fire();
    void Return();
    void Disarm(SceneObject& returned);

    Runtime::Ref<Runtime::Particles> fx;
    Runtime::Action<> callback;
    float triggerTime = 0;
    float destroyTime = 0;
    Runtime::Ref<::Korvath::Utils::ObjectPool> returnPool;  // none while nothing plays
};

}  // namespace Korvath::Game::Scene
