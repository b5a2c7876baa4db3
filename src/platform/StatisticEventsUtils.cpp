/*
 * Names marketing events, fills in their parameters and hands them to the social, analytics,
 * attribution and CRM services. The public Send functions write a console line and then call the
 * inner Send with a set of channels; that one gives each service the parameters in the form it
 * takes and keeps errors from the caller. The TrySend functions pick what is worth telling from
 * awards or prices and go through the plain ones. Functions with milestones log each call but send
 * only when a number fits. No state is kept between calls, so what was already sent isn't
 * remembered.
 */
#include "platform/StatisticEventsUtils.h"

#include <algorithm>

#include "data/Items.h"
#include "data/Price.h"
#include "data/ResourceManager.h"
#include "platform/AnalyticsPushService.h"
#include "platform/AttributionBehaviour.h"
#include "platform/EventQueue.h"
#include "platform/Placement.h"
#include "protocol/Awards.h"
#include "runtime/base/Console.h"
#include "runtime/base/Numbers.h"
#include "runtime/base/Text.h"
#include "runtime/system/Sdk.h"
#include "services/DebugUtils.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"

namespace Korvath::Utils::StatisticEventsUtils {

using Generated::Korvath::Common::AwardKindEnum;
using Generated::Korvath::Common::WithdrawKindEnum;
using Runtime::format;
using Runtime::Value;
using Settings::GameSettings;

namespace {

// Who hears of an event.
enum Channels : unsigned { SOCIAL = 1, ANALYTICS = 2, ATTRIBUTION = 4, CRM = 8 };
// As bits COUNTERS is 6, USUAL 7 and ALL 15, so one & tells whether a channel is meant.
constexpr unsigned COUNTERS = ANALYTICS | ATTRIBUTION, USUAL = SOCIAL | COUNTERS, ALL = USUAL | CRM;

// Builds a new map under the same names, so the parameters stay as they were for the next channel.
template <class Form>
Value::Map each(const Value::Map& parameters, Form form) {
    Value::Map formed;
    for (const auto& [name, value] : parameters) formed.set(name, form(value));
    return formed;
}

// Only the analytics take parts of a second.
Value whole(const Value& value) { return value.isNumber() ? Value(value.toWhole()) : value; }
// Made whole first and text second, so a duration reaches attribution without its fraction.
Value text(const Value& value) { return Services::eventText(whole(value)); }

// Whatever derives from std::exception ends here as a bug report, so a failing service doesn't
// break the game code that told the event.
void guarded(const auto& send) {
    try {
        send();
    } catch (const std::exception& error) {
        DebugUtils::reportBug(error, true);
    }
}

// Social, analytics and attribution share one guard and go in this order: an exception from one
// ends the round for those after it. CRM has a guard of its own and is told even then.
void Send(const std::string& event, unsigned channels, const Value::Map& parameters = {}) {
    guarded([&] {
        // Settings can silence social and analytics; attribution and CRM depend on the channels
        // alone.
        if ((channels & SOCIAL) && GameSettings::SocialTrackAllStatistic)
            Runtime::SocialSdk::current().event(event, each(parameters, whole));
        if ((channels & ANALYTICS) && GameSettings::AnalyticsTrackAllStatistic)
            GameRegister::Get<Services::AnalyticsPushService>()->LogEvent(event, parameters);
        if (channels & ATTRIBUTION) Services::AttributionBehaviour::SendEvent(event, each(parameters, text));
    });
    if (channels & CRM) guarded([&] { Services::CrmAttribution::trackEvent(event, each(parameters, text)); });
}

// "--- SendClearStageEvent, chapterNum: 1, stage: 2"
void Log(std::string_view sender, const Value::Map& arguments = {}) {
    std::string line = "--- " + std::string(sender);
    for (const auto& [name, value] : arguments) line += ", " + name + ": " + Services::eventText(value);
    Runtime::Console::info(line);
}

// The key tells one scroll currency from another, which the name of the award kind can't.
std::string CurrencyKey(::Korvath::Common::CurrencyType scroll) {
    return GameRegister::Get<Resources::ResourceManager>()->GetCurrencyResource(scroll).currencyTypeKey;
}

Value::Map Growth(int32_t character, int32_t level, int32_t steps) {
    return {{CHARACTER, character}, {LEVEL, level}, {STEPS, steps}};
}

}  // namespace

void SendTutorialBeginEvent() {
    // __func__ is the name of the function it stands in, so renaming the function changes its
    // console line.
    Log(__func__);
    Send(TUTORIAL_BEGIN, ALL);
}

void SendTutorialCompleteEvent() {
    Log(__func__);
    Send(TUTORIAL_COMPLETE, ALL);
}

void SendStartBattleEvent(int32_t chapterNum) {
    Log(__func__, {{"chapterNum", chapterNum}});
    Send(START_BATTLE, ALL, {{CHAPTER_NUMBER, chapterNum}});
}

void SendResumeBattleEvent(int32_t chapterNum, int32_t resumedFrom) {
    Log(__func__, {{"chapterNum", chapterNum}, {"resumedFrom", resumedFrom}});
    // Unlike a start, a resume isn't told to the CRM.
    Send(RESUME_BATTLE, USUAL, {{CHAPTER_NUMBER, chapterNum}, {RESUMED_FROM, resumedFrom}});
}

void SendClearStageEvent(int32_t chapterNum, int32_t stage, float duration) {
    Log(__func__, {{"chapterNum", chapterNum}, {"stage", stage}});
    // Stays a double for the analytics; Send makes it whole for the other two.
    Send(CLEAR_STAGE, USUAL, {{CHAPTER_NUMBER, chapterNum}, {STAGE, stage}, {DURATION, static_cast<double>(duration)}});
}

// The analytics know this number as a text.
void SendChapterCompleteEvent(int32_t chapterNumber) {
    Log(__func__, {{"chapterNumber", chapterNumber}});
    // Sent in two calls because one map serves all channels of a call: social gets the number
    // here, the others the text below.
    Send(CHAPTER_COMPLETED, SOCIAL, {{CHAPTER_NUMBER, chapterNumber}});
    Send(CHAPTER_COMPLETED, COUNTERS | CRM, {{CHAPTER_NUMBER, std::to_string(chapterNumber)}});
}

void SendLevelUpEvent(int32_t character, int32_t level, int32_t steps) {
    Log(__func__, Growth(character, level, steps));
    Send(LEVEL_UP, USUAL, Growth(character, level, steps));
}

void SendLevelUpMultiplesOfFiveEvent(int32_t character, int32_t level, int32_t steps) {
    Log(__func__, Growth(character, level, steps));
    // Level 10 sends "level_10"; level 12 sends nothing and leaves just the console line.
    if (level % 5 == 0) Send(format("{0}_{1}", LEVEL, level), USUAL, Growth(character, level, steps));
}

void SendUnlockAchievementEvent(int32_t achievementId) {
    Log(__func__, {{"achievementId", achievementId}});
    Send(UNLOCK_ACHIEVEMENT, USUAL, {{ACHIEVEMENT_ID, achievementId}});
}

void SendRewardAchievementEvent(int32_t achievementId) {
    Log(__func__, {{"achievementId", achievementId}});
    Send(REWARD_ACHIEVEMENT, USUAL, {{ACHIEVEMENT_ID, achievementId}});
}

void TrySendEarnVirtualCurrencyEvent(
    const List<Shared<Generated::Korvath::Messages::Structures::GenericAwardStructure>>& awards) {
    // Looks for the first award of each of these kinds and skips null entries. Credits of 5,
    // credits of 10 and coins of 30 give two events: credits 5 and coins 30.
    for (const auto kind : {AwardKindEnum::CREDITS, AwardKindEnum::COINS}) {
        const auto first =
            std::ranges::find_if(awards, [&](const auto& award) { return award && award->awardKind == kind; });
        if (first != awards.end()) SendEarnVirtualCurrencyEvent(std::string(Runtime::nameOf(kind)), (*first)->count);
    }
    // Scrolls are told one by one, since each award may be of another currency; for this kind
    // itemId holds the currency type.
    for (const auto& award : awards)
        if (award && award->awardKind == AwardKindEnum::SCROLL)
            SendEarnVirtualCurrencyEvent(CurrencyKey(static_cast<::Korvath::Common::CurrencyType>(award->itemId)),
                                         award->count);
}

void TrySendEarnVirtualCurrencyEvent(int32_t credits, int32_t coins,
                                     const Runtime::OrderedMap<::Korvath::Common::CurrencyType, int32_t>& scrolls) {
    // Credits and coins of 0 or less aren't told. Scroll counts below go out unchecked, so a 0 in
    // the map makes an event too.
    if (credits > 0) SendEarnVirtualCurrencyEvent("CREDITS", credits);
    if (coins > 0) SendEarnVirtualCurrencyEvent("COINS", coins);
    for (const auto& [scroll, count] : scrolls) SendEarnVirtualCurrencyEvent(CurrencyKey(scroll), count);
}

void SendEarnVirtualCurrencyEvent(const std::string& currencyName, int32_t value) {
    Log(__func__, {{"currencyName", currencyName}, {"value", value}});
    Send(EARN_VIRTUAL_CURRENCY, USUAL, {{VIRTUAL_CURRENCY_NAME, currencyName}, {VALUE, value}});
}

void SendSpendVirtualCurrencyEvent(const std::string& itemName, const std::string& currencyName, int32_t value) {
    Log(__func__, {{"itemName", itemName}, {"currencyName", currencyName}, {"value", value}});
    Send(SPEND_VIRTUAL_CURRENCY, USUAL, {{ITEM_NAME, itemName}, {VIRTUAL_CURRENCY_NAME, currencyName}, {VALUE, value}});
}

void TrySendSpendVirtualCurrencyEvent(const std::string& itemName, const Model::Price::Price& price) {
    using enum WithdrawKindEnum;
    // A price can have several parts, and each fitting one becomes its own event: 100 coins and 2
    // scrolls give two. Scrolls go under the name of their kind here, not under a currency key.
    // Other kinds are passed over.
    for (const auto& [kind, amount] : price.Components())
        if (kind == CREDITS || kind == COINS || kind == SCROLL)
            SendSpendVirtualCurrencyEvent(itemName, std::string(Runtime::nameOf(kind)), amount);
}

void SendAdWatchedEvent(const std::string& placementName) {
    Log(__func__, {{"placementName", placementName}});
    // The type comes from the list of placements; a name that isn't there is told as "unknown" and
    // the event still goes out.
    const Value::Map parameters{{AD_TYPE, Advertising::Placement::GetAdType(placementName)}};
    // Social knows this event under a prefixed name, hence a call of its own.
    Send(Runtime::SocialSdk::EVENT_PREFIX + std::string(AD_WATCHED), SOCIAL, parameters);
    Send(AD_WATCHED, COUNTERS, parameters);
}

void SendAdWatchedTotalCountEvent(int32_t totalAdsViewsCount) {
    constexpr int32_t MILESTONES[] = {5, 10, 20, 30, 40, 50, 100, 200};
    Log(__func__, {{"totalAdsViewsCount", totalAdsViewsCount}});
    // Exact matches only: 20 sends "ad_watched_20", 21 sends nothing.
    if (std::ranges::find(MILESTONES, totalAdsViewsCount) != std::end(MILESTONES))
        Send(format("{0}_{1}", AD_WATCHED, totalAdsViewsCount), COUNTERS);
}

void SendAdWatchedMultiplesOfTimeEvent(int32_t totalAdsViewsCount) {
    Log(__func__, {{"totalAdsViewsCount", totalAdsViewsCount}});
    // Both steps are tried: 15 sends "ad_watched_every_5", and 10 sends that and
    // "ad_watched_every_10".
    for (const int32_t every : {5, 10})
        if (totalAdsViewsCount % every == 0) Send(format("{0}_{1}_{2}", AD_WATCHED, EVERY, every), COUNTERS);
}

void SendInterstitialEvent(const std::string& placementName) {
    Log(__func__, {{"placementName", placementName}});
    // Interstitials aren't looked up in the placements; this one name decides between the two
    // types.
    const bool afterRun = placementName == "DefaultInterstitial";
    Send(INTERSTITIAL_WATCHED, USUAL, {{AD_TYPE, afterRun ? EXIT_FROM_BATTLE : UNKNOWN}});
}

void SendSpentTimeEvent(int32_t spentTimeMin) {
    Log(__func__, {{"spentTimeMin", spentTimeMin}});
    Send(format(SPENT_TIME_TEMPLATE, spentTimeMin), COUNTERS);
}

void SendSessionCountMoreEvent(int32_t sessionCount) {
    Log(__func__, {{"sessionCount", sessionCount}});
    constexpr std::pair<int32_t, int32_t> MILESTONES[] = {{1, 2}, {2, 3}, {4, 5}, {9, 10}};
    // The first number is the bound to exceed, the second goes into the name. A count of 3 is
    // above 1 and 2, so it sends "session_2_more" and "session_3_more"; a count of 1 sends
    // nothing.
    for (const auto& [above, name] : MILESTONES)
        if (sessionCount > above) Send(format(SESSION_COUNT_MORE_TEMPLATE, name), COUNTERS);
}

void SendDayRetentionEvent(int32_t dayFromReg) {
    Log(__func__, {{"dayFromReg", dayFromReg}});
    // Day 7 sends "d7_retention"; day 3 sends nothing.
    if (dayFromReg == 1 || dayFromReg == 2 || dayFromReg == 7) Send(format("d{0}_{1}", dayFromReg, RETENTION), USUAL);
}

}  // namespace Korvath::Utils::StatisticEventsUtils
