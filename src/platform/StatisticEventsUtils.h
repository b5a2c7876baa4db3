/*
 * Offers the game one function for each thing worth telling, together with the texts that events
 * are built from. Callers pass plain facts; the functions choose the event name, the parameters
 * and who hears of it. Those for level multiples, ad totals, sessions and retention can be called
 * on each change, as they decide themselves whether a number deserves an event.
 */
#pragma once

#include <cstdint>
#include <string>

#include "protocol/AwardsNames.h"
#include "protocol/Enums.h"
#include "protocol/Values.h"
#include "runtime/base/Ordered.h"

namespace Korvath::Model::Price {
// Only declared: the price is taken by reference, so this header can do without its definition.
class Price;
}

// Marketing events: what players reach, earn and spend, told to up to four services of other makers. Nobody waits for
// them, and one that fails disturbs nobody.
namespace Korvath::Utils::StatisticEventsUtils {

// The names of events, and of their parameters.
inline constexpr const char *TUTORIAL_BEGIN = "tutorial_begin", *TUTORIAL_COMPLETE = "tutorial_complete",
                            *START_BATTLE = "start_battle", *RESUME_BATTLE = "resume_battle",
                            *CLEAR_STAGE = "clear_stage", *CHAPTER_COMPLETED = "chapter_completed",
                            *LEVEL_UP = "level_up", *EARN_VIRTUAL_CURRENCY = "earn_virtual_currency",
                            *SPEND_VIRTUAL_CURRENCY = "spend_virtual_currency",
                            *UNLOCK_ACHIEVEMENT = "unlock_achievement", *REWARD_ACHIEVEMENT = "reward_achievement",
                            *AD_WATCHED = "ad_watched", *INTERSTITIAL_WATCHED = "interstitial_watched",
                            *EVERY = "every", *RETENTION = "retention", *SPENT_TIME_TEMPLATE = "spent_time_{0}m",
                            *SESSION_COUNT_MORE_TEMPLATE = "session_{0}_more";
// Keys in the parameter maps. LEVEL also begins an event name, so changing it changes both.
inline constexpr const char *CHAPTER_NUMBER = "chapter_number", *RESUMED_FROM = "resumed_from", *STAGE = "stage",
                            *DURATION = "duration", *CHARACTER = "character", *LEVEL = "level", *STEPS = "steps",
                            *VIRTUAL_CURRENCY_NAME = "virtual_currency_name", *VALUE = "value",
                            *ITEM_NAME = "item_name", *ACHIEVEMENT_ID = "achievement_id", *AD_TYPE = "ad_type";
// What interstitials are told as.
inline constexpr const char *EXIT_FROM_BATTLE = "exit_from_battle", *UNKNOWN = "unknown";

void SendTutorialBeginEvent();
void SendTutorialCompleteEvent();
void SendStartBattleEvent(int32_t chapterNum);
void SendResumeBattleEvent(int32_t chapterNum, int32_t resumedFrom);
// duration is in seconds and may have a fraction.
void SendClearStageEvent(int32_t chapterNum, int32_t stage, float duration);
void SendChapterCompleteEvent(int32_t chapterNumber);

void SendLevelUpEvent(int32_t character, int32_t level, int32_t steps);
void SendLevelUpMultiplesOfFiveEvent(int32_t character, int32_t level, int32_t steps);
void SendUnlockAchievementEvent(int32_t achievementId);
void SendRewardAchievementEvent(int32_t achievementId);

// Of several awards of credits only the first is told, and of coins too.
void TrySendEarnVirtualCurrencyEvent(
    const List<Shared<Generated::Korvath::Messages::Structures::GenericAwardStructure>>& awards);
// For callers that hold plain amounts instead of a list of awards.
void TrySendEarnVirtualCurrencyEvent(int32_t credits, int32_t coins,
                                     const Runtime::OrderedMap<::Korvath::Common::CurrencyType, int32_t>& scrolls);
void SendEarnVirtualCurrencyEvent(const std::string& currencyName, int32_t value);
void SendSpendVirtualCurrencyEvent(const std::string& itemName, const std::string& currencyName, int32_t value);
void TrySendSpendVirtualCurrencyEvent(const std::string& itemName, const Model::Price::Price& price);

void SendAdWatchedEvent(const std::string& placementName);
// Call it with each new total: one that is jumped over never sends its milestone.
void SendAdWatchedTotalCountEvent(int32_t totalAdsViewsCount);
// 0 is a multiple too, so call it after a view has been counted.
void SendAdWatchedMultiplesOfTimeEvent(int32_t totalAdsViewsCount);
void SendInterstitialEvent(const std::string& placementName);

// The number becomes part of the event name, so each different value makes an event of its own;
// the caller chooses which values are told.
void SendSpentTimeEvent(int32_t spentTimeMin);
// One call can send several events, and a later call with a higher count sends the lower ones
// again.
void SendSessionCountMoreEvent(int32_t sessionCount);
// Days other than 1, 2 and 7 leave only a console line, so it can be called on any day.
void SendDayRetentionEvent(int32_t dayFromReg);

}  // namespace Korvath::Utils::StatisticEventsUtils
