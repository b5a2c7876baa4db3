/*
 * Shows the health of a stage's bosses as one sum on one bar. UpdateBossHp has to come first: it
 * sets the expected sum, without which OnUpdate does nothing. OnUpdate then looks for living
 * bosses and connects their health changes to OnBossDamaged, which moves the bar. When the sum is
 * used up, the bar runs to nothing and Clear brings the experience back.
 */
#include "gui/battle/BossHpBar.h"

#include <algorithm>
#include <utility>

#include "battle/AiCreature.h"
#include "battle/CreatureDef.h"
#include "battle/KorvathGame.h"
#include "common/GraphicsHelper.h"
#include "game/run/GameContext.h"
#include "game/run/LevelParams.h"
#include "game/run/LocalLevelRunner.h"
#include "gui/battle/BattleUI.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Numbers.h"
#include "runtime/motion/Tween.h"
#include "runtime/scene/Fields.h"
#include "runtime/widgets/Graphic.h"
#include "scene/GameMaster.h"
#include "services/DefaultPlayerSettings.h"

namespace Korvath::GUI::Battle {

using Drund::Agents::AiCreature;
using Quorvane::Utils::GraphicsHelper::SetParentActive;

namespace {

int32_t ExpectedHp(const Game::Local::LocalLevelRunner& stage, float modifier) {
    constexpr float HP_PER_LEVEL = Settings::DefaultPlayerSettings::MonsterHpPerLevel;
    // Rounded boss by boss, not at the end: two bosses of 100.4 add up to 200, not 201.
    int32_t sum = 0;
    for (const auto* def : stage.GetAllCreaturesOnLevel())
        if (def && def->isBoss) sum += Runtime::toInt(Runtime::roundEven(modifier * def->baseHpLevel * HP_PER_LEVEL));
    return sum;
}

}  // namespace

void BossHpBar::describe(Runtime::Fields& fields) {
    fields.ref("levelProgressBar", levelProgressBar);
    fields.ref("bossHpProgressBar", bossHpProgressBar);
}

void BossHpBar::Show(bool bosses) {
    SetParentActive(bossHpProgressBar, bosses);
    SetParentActive(levelProgressBar, !bosses);
}

void BossHpBar::UpdateBossHp(Game::GameContext& context) {
    gameContext = &context;
    if (!context.levelRunner) return;
    bossHp = bossHpBase =
        ExpectedHp(*context.levelRunner, context.levelParams ? context.levelParams->enemyHpModifier : 1);
    // A way left over from the last stage would pull the full bar down again, or end in Clear.
    Runtime::killTweens(bossHpProgressBar->object());
    BattleUI::SetBar(*bossHpProgressBar, 1);
    Show(bossHpBase > 0);
}

bool BossHpBar::IsTracked(const AiCreature& boss) const {
    return std::ranges::any_of(bosses, [&](const Tracked& tracked) { return tracked.boss == &boss; });
}

void BossHpBar::OnUpdate() {
    if (!gameContext || !gameContext->gameMaster || bossHpBase < 1) return;
    // The definitions may have promised more health than was taken. A win removes the rest, so the
    // bar still empties and Clear follows.
    if (gameContext->gameMaster->status() == Game::GameStatus::Win && bossHp > 0) return OnBossDamaged(-bossHp);
    for (AiCreature* creature : gameContext->currentGame->GetCreatures()) {
        // A boss connected twice would have each hit counted twice.
        if (!creature->def->isBoss || creature->hp.value < 1 || IsTracked(*creature)) continue;
        bosses.push_back({creature, creature->hp.ChangedEvent.connect({this, &BossHpBar::OnBossDamaged})});
        // Makes up for what he lost before he was found: 70 of 100 gives -30, full health gives 0.
        OnBossDamaged(creature->hp.value - creature->hp.maxValue);
    }
}

void BossHpBar::OnBossDamaged(int32_t change) {
    const bool wasEmpty = std::exchange(bossHp, bossHp + change) <= 0;
    Runtime::Image& bar = *bossHpProgressBar;
    if (bossHp > 0) {
        if (wasEmpty) Runtime::killTweens(bar.object());  // its way to nothing would end in Clear
        // With 150 left of 200 the bar goes to 0.75.
        if (auto step = BattleUI::TweenBar(bar, static_cast<float>(bossHp) / static_cast<float>(bossHpBase)))
            step->play();
    } else if (auto step = BattleUI::TweenBar(bar, 0, {this, &BossHpBar::Clear})) {
        step->play();
    } else {
        // The bar is empty already, so there is no tween that could call Clear at its end.
        Clear();
    }
}

void BossHpBar::Clear() {
    Show(false);
    // Drops the subscriptions along with the entries.
    bosses.clear();
}

}  // namespace Korvath::GUI::Battle

template struct Runtime::Registered<Korvath::GUI::Battle::BossHpBar>;
