#pragma once

#include <cstdint>
#include <vector>

#include "runtime/base/Names.h"
#include "runtime/base/Ref.h"
#include "runtime/base/Signal.h"
#include "runtime/scene/Component.h"

namespace Drund::Agents {
class AiCreature;
}
namespace Korvath::Game {
class GameContext;
}

namespace Korvath::GUI::Battle {

// One bar for all bosses of a stage, in place of the experience. It begins with what their definitions let expect.
class BossHpBar : public Runtime::Component {
public:
    void UpdateBossHp(Game::GameContext& context);  // once the stage stands
    void OnUpdate();                                // finds bosses that have come
    void OnBossDamaged(int32_t change);
    void Clear();

    void describe(Runtime::Fields& fields) override;

private:
    struct Tracked {
        const Drund::Agents::AiCreature* boss;  // of the running stage; it is only compared
        Runtime::Subscription damaged;
    };
    bool IsTracked(const Drund::Agents::AiCreature& boss) const;
    void Show(bool bosses);

    Runtime::Ref<Runtime::Image> levelProgressBar, bossHpProgressBar;
    std::vector<Tracked> bosses;
    int32_t bossHpBase = 0;
    int32_t bossHp = 0;
    Game::GameContext* gameContext = nullptr;
};

}  // namespace Korvath::GUI::Battle
