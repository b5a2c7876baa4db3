#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "protocol/Enums.h"
#include "protocol/Values.h"
#include "runtime/base/Ordered.h"

namespace Generated::Korvath::Messages::Structures {
struct GenericAwardStructure;
}
namespace Korvath::Model::Price {
class Price;
}

// Marketing events: what players reach, earn and spend, told to up to four services of other makers. Nobody waits for
// them, and one that fails disturbs nobody.
namespace Korvath::Utils::StatisticEventsUtils {

void SendTutorialBeginEvent();
void SendTutorialCompleteEvent();
void SendStartBattleEvent(int32_t chapterNum);
void SendResumeBattleEvent(int32_t chapterNum, int32_t resumedFrom);
void SendClearStageEvent(int32_t chapterNum, int32_t stage, float duration);
void SendChapterCompleteEvent(int32_t chapterNumber);

void SendLevelUpEvent(int32_t character, int32_t level, int32_t steps);
void SendLevelUpMultiplesOfFiveEvent(int32_t character, int32_t level, int32_t steps);
void SendUnlockAchievementEvent(int32_t achievementId);
void SendRewardAchievementEvent(int32_t achievementId);

// Of several awards of credits only the first is told, and of coins too.
void TrySendEarnVirtualCurrencyEvent(
    const List<Shared<Generated::Korvath::Messages::Structures::GenericAwardStructure>>& awards);
void TrySendEarnVirtualCurrencyEvent(int32_t credits, int32_t coins,
                                     const Runtime::OrderedMap<::Korvath::Common::CurrencyType, int32_t>& scrolls);
void SendEarnVirtualCurrencyEvent(const std::string& currencyName, int32_t value);
void SendSpendVirtualCurrencyEvent(const std::string& itemName, const std::string& currencyName, int32_t value);
void TrySendSpendVirtualCurrencyEvent(const std::string& itemName, const Model::Price::Price& price);

void SendAdWatchedEvent(const std::string& placementName);
void SendAdWatchedTotalCountEvent(int32_t totalAdsViewsCount);
void SendAdWatchedMultiplesOfTimeEvent(int32_t totalAdsViewsCount);
void SendInterstitialEvent(const std::string& placementName);

void SendSpentTimeEvent(int32_t spentTimeMin);
void SendSessionCountMoreEvent(int32_t sessionCount);
void SendDayRetentionEvent(int32_t dayFromReg);

}  // namespace Korvath::Utils::StatisticEventsUtils
