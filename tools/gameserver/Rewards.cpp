/*
 * Hands out the awards of reached stages and what gathers while a player is away. A milestone is
 * checked, copied, granted and then marked in the profile by its id. The idle reward takes two
 * steps: TellIdleReward works out what waits and notes it with the time, the hero and the chapter,
 * and TakeIdleReward grants just that note. A claim therefore needs a telling before it. It also
 * erases the note, so a second claim fails until the next telling.
 */
#include "gameserver/Rewards.h"

#include <algorithm>

#include "data/ChapterLootConfig.h"
#include "data/Items.h"
#include "data/ResourceManager.h"
#include "features/rewards/IdleBonus.h"
#include "features/rewards/Milestones.h"
#include "gameserver/Clock.h"
#include "gameserver/Gifts.h"
#include "protocol/Compare.h"
#include "runtime/base/Random.h"

namespace GameServer {

using namespace Generated::Korvath::Messages::Client;
using namespace Generated::Korvath::Messages::Server;
using Generated::Korvath::Common::AwardKindEnum;
using Generated::Korvath::Common::WithdrawKindEnum;
using Korvath::Rewards::IdleBonus;

namespace {

// The chance that a full hour brings a try at an item. Over the twelve hours of LONGEST_IDLE_TIME
// that makes 2.4 tries on average.
constexpr float ITEM_PER_HOUR = 0.2f;

const Korvath::Resources::StageRewardResource* findMilestone(int32_t chapter, int32_t stage) {
    for (const auto& [id, milestone] : resources().GetStageRewardResources())
        if (milestone->chapter == chapter && milestone->stage == stage) return milestone;
    return nullptr;
}

bool isKey(const Shared<GenericAwardStructure>& award) {
    return award->awardKind == AwardKindEnum::GOLD_CHEST_KEY || award->awardKind == AwardKindEnum::EPIC_CHEST_KEY;
}

// Refusals come before the first change, so on an error neither the profile nor the awards are
// touched. The id is what keeps a milestone from being granted twice.
ErrorEnum takeMilestone(UserProfileStructure& profile, const StageRewardRequest& request, Awards& awards) {
    const auto* milestone = findMilestone(request.chapter, request.stage);
    if (!milestone) return ErrorEnum::INVALID_ARGUMENT;
    if (profile.stageRewards.contains(milestone->id)) return ErrorEnum::ALREADY_REWARDED;
    if (!Korvath::Rewards::IsReached(*milestone, profile.currentChapter, profile.chapterProgress))
        return ErrorEnum::NOT_ENOUGH_PROGRESS;
    // Nobody is offered a video for a key.
    if (request.advertisingBonus && std::ranges::any_of(milestone->awards, isKey)) return ErrorEnum::INVALID_ARGUMENT;

    awards = Quorvane::Empty{};
    for (const auto& award : milestone->awards) {
        // Copied deeply because the count may be doubled: on the shared award that would change
        // the milestone itself, for whoever claims it later.
        awards.push_back(Quorvane::Serialization::deepCopy(*award));
        if (request.advertisingBonus) awards.back()->count *= 2;
    }
    Grant(profile, awards);
    profile.stageRewards.insert(milestone->id);
    return ErrorEnum::OK;
}

// Since the last claim, or since the player came. What lies ahead was noted by a clock that was wrong: it counts as
// now.
int32_t idleSince(Player& player) {
    // Who has never claimed counts from the day of registration.
    const int32_t since = NotedNumber(player, "idleSince", player.profile->regDate);
    if (since <= Now()) return since;
    // Written back, not just corrected for this call: otherwise the idle time would stay 0 until
    // the clock had caught up with the wrong note.
    player.notes.set("idleSince", Now());
    return Now();
}

// Counts full minutes and rounds down. With 5 coins a minute and a talent that gives 120 percent,
// 3659 seconds are 60 minutes, and 60 * 5 * 120 / 100 = 360 coins. An unknown chapter brings none.
int32_t idleCoins(const UserProfileStructure& profile, int32_t seconds) {
    using Korvath::Common::TalentType;
    const auto* chapter = resources().GetChapterSceneByNumber(profile.currentChapter);
    if (!chapter) return 0;
    int32_t percent = 100;
    for (const auto& talent : profile.talents)
        if (talent && talent->talent == TalentType::TIME_REWARD)
            percent = Korvath::Rewards::IdleCoinsPercent(talent->level);
    return seconds / 60 * chapter->coinsPerMinute * percent / 100;
}

// What the chapter itself drops.
void addIdleItem(const UserProfileStructure& profile, Awards& awards) {
    const auto loot = resources().GetLootConfig(profile.currentChapter, profile.level, 0);
    if (!loot) return;
    // Gear or scrolls with equal chance. If the slot that was picked has no chances, the hour
    // brings nothing; the other slot isn't tried instead.
    const auto& slot = Runtime::Random::unit() < 0.5f ? loot->equipDropSlot : loot->scrollDropSlot;
    if (Korvath::Resources::Loot::DropSlotParams::Chances::IsEmpty(slot->dropChances)) return;
    awards.push_back(NewItem(Suiting(*slot, profile.currentHeroId)->dropChances->Dice(), 1));
}

// Besides the coins. Once the player has chosen another hero, gear that this one can't wear becomes gear of its rarity
// that he can.
Awards waitingItems(const Player& player, const TimeRewardStateResponse& told) {
    const int32_t heroId = player.profile->currentHeroId;
    // Without a note -1 stands in, which makes the hero count as another, so the gear is checked.
    const bool isAnother = NotedNumber(player, "idleHero", -1) != heroId;
    Awards items = Quorvane::Empty{};
    for (const auto& award : told.awards) {
        // TellIdleReward counts the coins anew for the whole time. Taken over from the last
        // telling, they would count twice.
        if (award->awardKind == AwardKindEnum::COINS) continue;
        items.push_back(award);
        const auto& kind = resources().GetCurrencyResource(award->itemId);
        if (!isAnother || kind.IsScroll() || kind.CanEquip(heroId)) continue;
        // A single chance of 1 leaves the draw no other rarity than that of the replaced item.
        const std::string suiting = "RANDOM_EQUIP:{hero:" + std::to_string(heroId) + ", chances:[" +
                                    std::string(Runtime::nameOf(kind.rarity)) + ":1]}";
        items.back() = Draw(suiting, *player.profile).at(0);
    }
    return items;
}

// Raises the coins in the given awards, so it has to run before they are granted. Without coins
// there is nothing to double, and a bonus is refused.
ErrorEnum addBonus(Player& player, WithdrawKindEnum kind, Awards& awards) {
    if (kind == WithdrawKindEnum::NONE) return ErrorEnum::OK;
    const auto coins = std::ranges::find_if(awards, [](const auto& a) { return a->awardKind == AwardKindEnum::COINS; });
    if (coins == awards.end()) return ErrorEnum::TIME_REWARDS_ERROR;
    // The chapter at the time of telling, since the coins were counted for it. The player may have
    // come further in the meantime.
    const auto chapter = static_cast<int32_t>(player.notes.at("idleChapter").toWhole());
    const IdleBonus bonus = Korvath::Rewards::IdleBonusOf((*coins)->count, chapter);
    if (bonus.creditsPrice < 1) return ErrorEnum::TIME_REWARDS_ERROR;
    // A video doubles up to a limit: with videoCoins at 300, 200 coins become 400, but 1000 become
    // 1300. Credits double without that limit, at the price found for the coins before doubling.
    if (kind == WithdrawKindEnum::ADVERTISING) {
        (*coins)->count += std::min((*coins)->count, bonus.videoCoins);
        return ErrorEnum::OK;
    }
    if (kind != WithdrawKindEnum::CREDITS) return ErrorEnum::INVALID_ARGUMENT;
    (*coins)->count *= 2;
    return Pay(*player.profile, kind, bonus.creditsPrice);
}

ErrorEnum takeIdleReward(Player& player, WithdrawKindEnum bonus, Awards& awards) {
    const auto told = Noted<TimeRewardStateResponse>(player, "idle");
    if (!told || told->awards.empty()) return ErrorEnum::TIME_REWARDS_ERROR;
    if (const auto reason = addBonus(player, bonus, told->awards); reason != ErrorEnum::OK) return reason;
    awards = told->awards;
    Grant(*player.profile, awards);
    // From the telling, not from now: the time between telling and claiming counts toward the next
    // reward.
    player.notes.set("idleSince", player.notes.at("idleTold"));
    player.notes.erase("idle");
    return ErrorEnum::OK;
}

}  // namespace

// The list of claimed milestones goes back on a refusal too, so the client learns the state that
// holds.
void TakeMilestone(Player& player, const StageRewardRequest& request, StageRewardResponse& response) {
    response.errCode = static_cast<int32_t>(takeMilestone(*player.profile, request, response.awards));
    response.chapter = request.chapter;
    response.stage = request.stage;
    response.stageRewards = player.profile->stageRewards;
}

// A time before the last claim gives 0, and an absence of days gives no more than
// LONGEST_IDLE_TIME.
int32_t IdleTime(Player& player, int32_t until) { return std::clamp(until - idleSince(player), 0, LONGEST_IDLE_TIME); }

void TellIdleReward(Player& player, const TimeRewardStateRequest&, TimeRewardStateResponse& response) {
    const UserProfileStructure& profile = *player.profile;
    const auto before = Noted<TimeRewardStateResponse>(player, "idle");
    response.rewardedTime = IdleTime(player, Now());
    response.awards = Quorvane::Empty{};
    const int32_t coins = idleCoins(profile, response.rewardedTime);
    if (coins > 0) response.awards.push_back(Award(AwardKindEnum::COINS, coins));
    // Items are drawn once for each hour, however often somebody asks.
    if (before) std::ranges::copy(waitingItems(player, *before), std::back_inserter(response.awards));
    // Goes on after the hours that the last telling covered. If that one saw 7500 seconds and this
    // one sees 15000, hours 0 and 1 are done, and 2 and 3 are tried now. After a claim there is no
    // earlier telling, and it starts at 0.
    for (int32_t hour = before ? before->rewardedTime / HOUR : 0; hour < response.rewardedTime / HOUR; ++hour)
        if (Runtime::Random::unit() < ITEM_PER_HOUR) addIdleItem(profile, response.awards);
    Note(player, "idle", response);
    player.notes.set("idleTold", Now());
    // Noted after the items were fitted to this hero, so the next telling leaves them alone unless
    // the hero changes again.
    player.notes.set("idleHero", int32_t{profile.currentHeroId});
    player.notes.set("idleChapter", int32_t{profile.currentChapter});
}

void TakeIdleReward(Player& player, const TakeTimeRewardRequest& request, TakeTimeRewardResponse& response) {
    response.errCode = static_cast<int32_t>(takeIdleReward(player, request.bonus, response.awards));
}

}  // namespace GameServer
