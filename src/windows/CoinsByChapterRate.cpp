/*
 * Computes a chapter's coins by compound growth from a start amount and converts between coins and
 * credits. ChapterToCoins caches each result, and the conversions use it for their rate, which is
 * 0 until SetCreditsPrice has set a price.
 */
#include "windows/CoinsByChapterRate.h"

#include "runtime/base/Numbers.h"

namespace Korvath::GUI::Utils {

using Runtime::toInt;

// Rounds up: 121 becomes 130, while 120 stays. The sum is a double, so it can't overflow before
// toInt.
static int32_t FullTens(int32_t coins) {
    if (coins % 10 < 1) return coins;
    return toInt(static_cast<double>(coins) - coins % 10 + 10);
}

CoinsByChapterRate::CoinsByChapterRate(int32_t start, const std::vector<int32_t>& growPc) : start(start) {
    for (const int32_t percent : growPc) {
        lastGrowValue = static_cast<float>(percent) / 100;
        // The map is empty at first, so the first percentage belongs to chapter 2.
        growByChapter.set(static_cast<int16_t>(growByChapter.size() + 2), lastGrowValue);
    }
}

float CoinsByChapterRate::GetGrow(int32_t chapter) const {
    return growByChapter.valueOr(static_cast<int16_t>(chapter), lastGrowValue);
}

int32_t CoinsByChapterRate::ChapterToCoins(int32_t chapter) const {
    const auto key = static_cast<int16_t>(chapter);
    if (const int32_t* known = chapterToCoinsMap.get(key)) return *known;
    int32_t coins = start;
    // From 100 with growth of 10 and 20 percent, chapter 2 gives 110 and chapter 3 gives 132,
    // hence 140.
    for (int32_t c = 2; c <= chapter; ++c) coins = FullTens(toInt((GetGrow(c) + 1) * static_cast<float>(coins)));
    return chapterToCoinsMap.set(key, coins);
}

float CoinsByChapterRate::CoinsPerCredit(int32_t chapter) const {
    return creditsPrice == 0 ? 0 : static_cast<float>(ChapterToCoins(chapter)) / static_cast<float>(creditsPrice);
}

int32_t CoinsByChapterRate::CreditsToCoins(int32_t chapter, int32_t credits) const {
    // Rounds down to tens: at 3.5 coins per credit, 13 credits are worth 45.5 coins and give 40.
    return toInt(CoinsPerCredit(chapter) * static_cast<float>(credits)) / 10 * 10;
}

int32_t CoinsByChapterRate::CoinsToCredits(int32_t chapter, int32_t coins) const {
    const float rate = CoinsPerCredit(chapter);
    return rate == 0 ? 0 : toInt(static_cast<float>(coins) / rate);
}

}  // namespace Korvath::GUI::Utils
