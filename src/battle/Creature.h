#pragma once

#include <limits>
#include <memory>
#include <string>

#include "battle/Agent.h"
#include "battle/ParamValue.h"
#include "runtime/base/Ref.h"
#include "runtime/base/Signal.h"

namespace Client::Engine {
class CreatureBehaviour;
}
namespace Korvath::Game::Movement {
class Navigation;
}
namespace Korvath::Model::Damage {
struct DamageInstance;
}
namespace Korvath::Model::Effects {
class Effects;
}

namespace Drund::Agents {

// A living agent. Its view moves and shows it.
class Creature : public Agent {
public:
    Creature(int32_t id, const std::string& name);
    ~Creature() override;

    const std::string& GetName() const { return name; }
    DVector3 GetBarrelPoint() const;  // where its missiles start: the view's barrel, else its own place

    // Immune as long as one of its reasons holds.
    enum class Immunity : uint8_t { Effect = 1, Leap = 2, Skill = 4 };
    bool immune() const { return immunities != 0; }
    void SetImmune(Immunity reason, bool on);

    float radius = 0.1f;
    ::Korvath::Model::Common::ParamValue hp{0};
    Creature* target = nullptr;
    std::string name;
    bool frozen = false;
    float lastFreezeTime = -std::numeric_limits<float>::infinity();
    bool stunned = false;
    bool hidden = false;
    std::unique_ptr<::Korvath::Model::Effects::Effects> effects;  // never null
    Runtime::Ref<::Korvath::Game::Movement::Navigation> navigation;
    Runtime::Ref<::Client::Engine::CreatureBehaviour> behaviour;                // null once it is dead
    Runtime::Signal<const ::Korvath::Model::Damage::DamageInstance&> OnDamage;  // for the source of each hit

private:
    uint8_t immunities = 0;
};

}  // namespace Drund::Agents
