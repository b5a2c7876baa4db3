#pragma once

#include <cstdint>
#include <vector>

#include "runtime/base/Ordered.h"

namespace Korvath::GUI::Utils {

// Coins that grow from chapter to chapter, always full tens, and what they are worth in credits.
class CoinsByChapterRate {
public:
    CoinsByChapterRate(int32_t start, const std::vector<int32_t>& growPc);  // growth into chapter 2, 3 …

    int32_t ChapterToCoins(int32_t chapter) const;
    float GetGrow(int32_t chapter) const;
    void SetCreditsPrice(int32_t value) { creditsPrice = value; }  // of one chapter's coins
    int32_t CoinsToCredits(int32_t chapter, int32_t coins) const;
    int32_t CreditsToCoins(int32_t chapter, int32_t credits) const;

private:
    float CoinsPerCredit(int32_t chapter) const;  // 0 without a price

    int32_t start;
    Runtime::OrderedMap<int16_t, float> growByChapter;
    float lastGrowValue = 0;  // for all later chapters
    mutable Runtime::OrderedMap<int16_t, int32_t> chapterToCoinsMap;
    int32_t creditsPrice = 0;
};

}  // namespace Korvath::GUI::Utils
