/*
 * Lets a player have again what was earned once: the coins of the last run, and the awards of
 * levels. RememberLastRun notes a run's coins, its chapter and the chapter the player had reached;
 * PriceOfRunAgain and RunCoinsAgain work from that note until ForgetLastRun erases it. The coins
 * are merely returned, so whoever calls has to grant them and forget the run. RepeatLevelAwards
 * grants by itself and keeps its own list of repeated levels in the player's notes.
 */
#include "gameserver/Repeats.h"

#include <algorithm>

#include "data/Products.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "features/economy/PaymentKeys.h"
#include "features/economy/ProductFamilies.h"
#include "services/GameRegister.h"
#include "windows/PaymentHelper.h"

namespace GameServer {

using Generated::Korvath::Common::AwardKindEnum;
using Korvath::GUI::Utils::PaymentHelper;
using Runtime::Value;
namespace Bank = Korvath::GUI::Bank;

namespace {

// Stays all zero when nothing is noted, and 0 coins is what makes the price 0.
struct LastRun {
    int32_t coins = 0;
    int32_t chapter = 0;  // in which it was
    int32_t reached = 0;  // the player's own chapter before it
};

LastRun lastRun(const Player& player) {
    const Value* run = player.notes.get("lastRun");
    if (!run) return {};
    const auto whole = [run](const char* name) { return static_cast<int32_t>(run->toMap().at(name).toWhole()); };
    return {whole("coins"), whole("chapter"), whole("reached")};
}

// The coins that credits buy in a chapter, and the other way round, go by the largest pack.
const Korvath::Text& rate() { return Bank::FindProduct(Bank::COINS_GROWING_3)->paymentParams; }
int32_t creditsOfRate() {
    return Bank::GetPriceByKind(Bank::FindProduct(Bank::COINS_GROWING_3), Bank::WithdrawKindEnum::CREDITS);
}
// The most that a video brings in a chapter: as many coins as COINS_LIMIT_IN_CREDITS credits buy
// at the rate above.
int32_t coinsOfVideo(int32_t chapter) {
    return PaymentHelper::CreditsToCoins(rate(), chapter, PaymentHelper::COINS_LIMIT_IN_CREDITS, creditsOfRate());
}

}  // namespace

void RememberLastRun(Player& player, const ChapterRun& run) {
    player.notes.set("lastRun", Value::Map{{"coins", run.TotalCoins()},
                                           {"chapter", static_cast<int32_t>(run.chapter)},
                                           {"reached", static_cast<int32_t>(player.profile->currentChapter)}});
}

int32_t PriceOfRunAgain(const Player& player) {
    const LastRun run = lastRun(player);
    return run.coins < 1 ? 0 : PaymentHelper::CoinsToCredits(rate(), run.reached, run.coins, creditsOfRate());
}

// Changes nothing in the player. Without a video it is the full sum; without a noted run it is an
// award of 0 coins.
Awards RunCoinsAgain(const Player& player, bool forVideo) {
    const LastRun run = lastRun(player);
    const bool limited = forVideo && run.coins >= coinsOfVideo(run.reached);
    return std::vector{Award(AwardKindEnum::COINS, limited ? coinsOfVideo(run.chapter) : run.coins)};
}

void ForgetLastRun(Player& player) { player.notes.erase("lastRun"); }

void RepeatLevelAwards(Player& player, const Generated::Korvath::Messages::Client::RepeatLevelUpAwardRequest& request,
                       Generated::Korvath::Messages::Server::RepeatAwardResponse& response) {
    Value& repeated = player.notes["repeatedLevels"];
    if (!repeated.isList()) repeated = Value::List();
    // A copy, written back once each level has passed: one bad level refuses the whole request and
    // nothing is granted. A request for 3 and 3 fails as well, since the second finds the first in
    // the copy.
    Value::List levels = repeated.toList();
    const auto& resources = *Korvath::GameRegister::Get<Korvath::Resources::ResourceManager>();
    Awards awards = Quorvane::Empty{};
    for (const int32_t level : request.levels) {
        // The way to a level pays for it.
        const bool reached = level > 1 && level <= player.profile->level;
        // The awards for reaching level 5 stand at level 4, so level 1 has none to repeat.
        const auto* way = reached ? resources.GetExpResource(level - 1) : nullptr;
        const bool known = std::ranges::find(levels, Value(level)) != levels.end();
        if (!way || known) {
            response.errCode = static_cast<int32_t>(ErrorEnum::REPEAT_AWARDS_ERROR);
            return;
        }
        levels.emplace_back(level);
        awards.insert(awards.end(), way->awards.begin(), way->awards.end());
    }
    repeated = std::move(levels);
    Grant(*player.profile, awards);
    response.awards = awards;
}

}  // namespace GameServer
