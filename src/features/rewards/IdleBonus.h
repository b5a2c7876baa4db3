#pragma once

#include <cstdint>

namespace Korvath::Rewards {

// What can be had on top of the idle reward of a chapter; nothing where doubling its coins costs nothing.
struct IdleBonus {
    int32_t creditsPrice = 0;  // of its coins once more
    int32_t videoCoins = 0;    // that a video brings at most
};
IdleBonus IdleBonusOf(int32_t coins, int32_t chapter);

// How much of a chapter's idle coins come, in per cent: more with that talent.
int32_t IdleCoinsPercent(int32_t patience);

}  // namespace Korvath::Rewards
