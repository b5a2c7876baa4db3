/*
 * Runs the monthly season: which task it has, how far a player has come in it, and which awards he
 * has taken. The season is worked out from the clock and Season.json whenever it is asked for,
 * while a player's pass lies in his notes under the season's id. Code that changes a pass fetches
 * it, changes it and puts it back with keep. Runs and awards add progress; taking an award first
 * checks the tier, then draws the award and marks it in the pass. Passes of ended seasons are gone
 * through separately, once after their end.
 */
#include "gameserver/BattlePass.h"

#include <algorithm>

#include "features/rewards/PassRules.h"
#include "gameserver/Clock.h"
#include "gameserver/Gifts.h"
#include "protocol/Compare.h"
#include "runtime/base/Console.h"
#include "runtime/base/Error.h"
#include "runtime/base/Numbers.h"
#include "runtime/scene/Resources.h"

namespace GameServer {

using namespace Generated::Korvath::Messages::Client;
using namespace Generated::Korvath::Messages::Server;
using Generated::Korvath::Battlepass::Model::BattlePassGrade;
using Generated::Korvath::Battlepass::Model::BattlePassReward;
using Generated::Korvath::Battlepass::Model::BattlePassTier;
using Generated::Korvath::Battlepass::Model::BattleTaskType;
using Generated::Korvath::Common::AwardKindEnum;

namespace {

// Seasons are 30 days counted from the clock's zero, 2592000 seconds, and so don't follow the
// calendar's months.
constexpr int32_t SEASON = 30 * DAY;

// One for each season: a clock that is wrong for a while leads into another one, and back.
std::string noteOf(const std::string& season) { return "pass." + season; }
constexpr const char* OLD_NOTE = "pass";  // was there for all of them

// The season's own note goes first, and the old shared one counts only if it holds this very
// season. Null means that the player hasn't begun it.
Shared<BattlePassStructure> begun(const Player& player, const std::string& season) {
    for (const std::string& name : {noteOf(season), std::string(OLD_NOTE)})
        if (auto pass = Noted<BattlePassStructure>(player, name); pass && pass->seasonId == season) return pass;
    return nullptr;
}

// Writes to the season's own note even if the pass was read from the old one. From then on the old
// copy is out of date, which endedPasses allows for.
void keep(Player& player, const BattlePassStructure& pass) { Note(player, noteOf(pass.seasonId), pass); }

// Read once and held until the process ends, so a change in the file shows after a restart.
const std::string& seasonText() {
    static const auto text = Runtime::Resources::text("Server/Season");
    if (!text) throw Runtime::InvalidOperationError("assets/Server/Season.json is missing.");
    return *text;
}

// What a run's report tells. Nothing else can be a task.
constexpr std::pair<BattleTaskType, int64_t (*)(const ChapterRun&)> COUNTED[] = {
    {BattleTaskType::KILL_ENEMY, [](const ChapterRun& run) { return int64_t{run.enemiesKilled}; }},
    {BattleTaskType::CLEAR_STAGE, [](const ChapterRun& run) { return int64_t{run.Progress()}; }},
    {BattleTaskType::DEAL_DAMAGE, [](const ChapterRun& run) { return run.damageToEnemies; }},
};

// They take turns. How much finishes a tier grows from the first one to the last.
struct Task {
    // Becomes the part of the season's id before the dot, so it must have no dot itself. With
    // another id here, passes already begun no longer lead to this task.
    std::string id;
    BattleTaskType type;
    // Reads this task's number out of a finished run.
    int64_t (*progress)(const ChapterRun&);
    // Tier n, counted from 0, needs first + n * more.
    int32_t first, more;
};

// Finds the counter by the name of the task's type. A type that isn't in COUNTED throws here, on
// reading, rather than giving a season in which nobody gets on.
Task readTask(const Runtime::Value::Map& task) {
    const std::string& name = task.at("type").toText();
    const auto whole = [&](const char* field) { return static_cast<int32_t>(task.at(field).toWhole()); };
    for (const auto& [type, progress] : COUNTED)
        if (Runtime::nameOf(type) == name)
            return {task.at("id").toText(), type, progress, whole("first"), whole("more")};
    throw Runtime::InvalidOperationError("assets/Server/Season.json: no run tells what the task " + name + " counts.");
}

// Parsed on the first call. If that throws, the list isn't set and the next call tries again. The
// list must not be empty: currentId divides by its size, and taskOf falls back on its first task.
const std::vector<Task>& tasks() {
    static const std::vector<Task> all = [] {
        std::vector<Task> read;
        const Runtime::Value file = Runtime::parseJson(seasonText());
        for (const auto& task : file.toMap().at("tasks").toList()) read.push_back(readTask(task.toMap()));
        return read;
    }();
    return all;
}

// "hunters.690" looks for "hunters", and an id without a dot is taken whole. An id that is no
// longer in the file gets the first task, so an old pass can still be worked with.
const Task& taskOf(const std::string& season) {
    const auto named = std::ranges::find(tasks(), season.substr(0, season.find('.')), &Task::id);
    return named == tasks().end() ? tasks().front() : *named;
}

// "hunters.690" is the task's id and the month.
std::string currentId(const Player& player) {
    // From 1788480000 to 1791071999 this is 690. With three tasks, 690 % 3 = 0 gives the first one
    // its turn.
    const int32_t month = Now() / SEASON;
    const auto idOf = [month](const Task& task) { return task.id + "." + std::to_string(month); };
    // Whoever has begun with a task goes on with it, whosever turn it is by now.
    for (const Task& task : tasks())
        if (begun(player, idOf(task))) return idOf(task);
    return idOf(tasks()[static_cast<size_t>(month) % tasks().size()]);
}

Shared<BattleSeason> seasonOf(const std::string& id) {
    const Task& task = taskOf(id);
    // Parsed anew for each call, since the id, the task and the amounts are written into the
    // result below.
    const auto season = Quorvane::Serialization::fromJson<BattleSeason>(seasonText());
    season->id = id;
    season->task.emplace().type = task.type;
    int32_t amount = task.first;
    // With first 100 and more 20, the tiers need 100, 120 and 140.
    for (const auto& tier : season->tiers) {
        tier->amount = amount;
        amount += task.more;
    }
    return season;
}

const std::string& awardText(const BattlePassTier& tier, BattlePassGrade grade) {
    if (grade == BattlePassGrade::GOLD) return tier.goldAward;
    return grade == BattlePassGrade::SILVER ? tier.silverAward : tier.baseAward;
}

// Whether it could be taken now.
ErrorEnum check(const BattleSeason& season, const BattlePassStructure& pass, int32_t tierIx, BattlePassGrade grade) {
    // The tier and grade can come straight from a request, and TakePassAwards casts the number
    // without a look. A grade without a name is none of the enum's values. This must go first, as
    // the questions below use both.
    if (tierIx < 0 || tierIx >= static_cast<int32_t>(season.tiers.size()) || Runtime::nameOf(grade).empty())
        return ErrorEnum::INVALID_ARGUMENT;
    if (Korvath::Rewards::IsAwardLocked(season, pass, tierIx, grade)) return ErrorEnum::NOT_ENOUGH_PROGRESS;
    return pass.IsAwardTaken(tierIx, grade) ? ErrorEnum::ALREADY_REWARDED : ErrorEnum::OK;
}

// Draws one award and marks it as taken, but doesn't give it to the profile: that is left to the
// caller. Expects that check has said OK, for it uses the tier as an index.
Shared<BattlePassReward> take(const Player& player, const BattleSeason& season, BattlePassStructure& pass,
                              int32_t tierIx, BattlePassGrade grade) {
    const auto tier = static_cast<size_t>(tierIx);
    const auto reward = Quorvane::makeShared<BattlePassReward>();
    reward->tierIx = tierIx;
    reward->grade = grade;
    // Drawn before the mark is set: if the text can't be read, this throws and the award still
    // counts as not taken.
    reward->awards = Draw(awardText(*season.tiers[tier], grade), *player.profile);
    // The list grows as far as it is needed; a pass that has just begun has an empty one.
    if (pass.awardsTaken.size() <= tier) pass.awardsTaken.resize(tier + 1);
    // One bit for each grade: a grade of value 2 sets 1 << 2 = 4 and leaves the others' bits
    // alone.
    pass.awardsTaken[tier] |= static_cast<uint8_t>(1 << static_cast<int>(grade));
    return reward;
}

using Rewards = Quorvane::List<Shared<BattlePassReward>>;

// An award whose text can't be read is left out: it must keep nobody from the others, nor from his check-in.
Rewards takeAll(const Player& player, const BattleSeason& season, BattlePassStructure& pass) {
    Rewards rewards = Quorvane::Empty{};
    for (int32_t tier = 0; tier < static_cast<int32_t>(season.tiers.size()); ++tier)
        for (const BattlePassGrade grade : Korvath::Rewards::PASS_GRADES) {
            // Locked and taken awards are the usual case here and are passed over without a word.
            if (check(season, pass, tier, grade) != ErrorEnum::OK) continue;
            try {
                rewards.push_back(take(player, season, pass, tier, grade));
            } catch (const std::exception& error) {
                Runtime::Console::error("Tier {0} of the season: {1}", tier + 1, error.what());
            }
        }
    return rewards;
}

// Of seasons that ended since the last call. Older ones have had theirs, whatever tiers there are by now.
std::vector<Shared<BattlePassStructure>> endedPasses(Player& player) {
    constexpr const char* CALL = "seasonsSettled";
    const int32_t since = NotedNumber(player, CALL);
    std::vector<Shared<BattlePassStructure>> passes;
    for (const auto& [name, note] : player.notes) {
        if (name != OLD_NOTE && !name.starts_with(noteOf(""))) continue;
        const auto pass = Noted<BattlePassStructure>(player, name);
        // The old note counts as replaced once keep has written the same season to its own note.
        // Without this the season would come up twice, and the old copy doesn't know what was
        // taken since.
        const bool replaced = name == OLD_NOTE && player.notes.contains(noteOf(pass->seasonId));
        // The end must lie after the last call and not after now. With the last call at 100 and
        // now at 200, an end at 100 is out and one at 200 is in, so calls that follow each other
        // neither miss a season nor meet it twice.
        if (pass->seasonEndTime > since && pass->seasonEndTime <= Now() && !replaced) passes.push_back(pass);
    }
    // Set after the loop, which is still walking through these notes.
    player.notes.set(CALL, Now());
    return passes;
}

}  // namespace

Shared<BattleSeason> CurrentSeason(const Player& player) { return seasonOf(currentId(player)); }

// A pass that isn't begun yet is made here but not stored; that happens when a caller keeps it.
Shared<BattlePassStructure> PassOf(const Player& player) {
    const std::string season = currentId(player);
    if (auto pass = begun(player, season)) return pass;
    const auto pass = Quorvane::makeShared<BattlePassStructure>();
    pass->seasonId = season;
    // The end of the running period, not 30 days from now: in month 690 it is 691 * 2592000 =
    // 1791072000, whenever the player begins.
    pass->seasonEndTime = (Now() / SEASON + 1) * SEASON;
    pass->awardsTaken = Quorvane::Empty{};
    return pass;
}

void CountForPass(Player& player, const ChapterRun& run) {
    const auto pass = PassOf(player);
    // A run can't lower the progress: a negative number counts as 0, and one beyond 32 bits as the
    // highest.
    Add(pass->taskProgress, Runtime::saturated(std::max<int64_t>(taskOf(pass->seasonId).progress(run), 0)));
    keep(player, *pass);
}

int32_t ProgressToFinish(const Player& player, int32_t tiers) {
    const auto season = CurrentSeason(player);
    const int32_t progress = PassOf(player)->taskProgress;
    const auto current = season->GetTierByProgress(progress);
    if (!current || tiers < 1) return 0;
    int32_t end = current->offset;
    // Asking for more tiers than are left stops at the last one.
    const auto last = std::min(static_cast<size_t>(current->tierIx + tiers), season->tiers.size());
    // For tiers of 100, 120 and 140, a progress of 130 is in the second, whose offset is 100. Two
    // tiers from there end at 100 + 120 + 140 = 360, so 230 are missing.
    for (auto tier = static_cast<size_t>(current->tierIx); tier < last; ++tier) end += season->tiers[tier]->amount;
    return end - progress;
}

// The profile's part goes through the Grant of Awards.h; the loop then picks out the kinds that
// belong to the pass. Silver is put in with max, so that it can't take gold away from somebody,
// which relies on the order of the grades. The pass is kept even if nothing in it changed.
void Grant(Player& player, const Awards& awards) {
    Grant(*player.profile, awards);
    const auto pass = PassOf(player);
    for (const auto& award : awards) {
        if (!award) continue;
        if (award->awardKind == AwardKindEnum::BATTLE_PASS_PROGRESS) Add(pass->taskProgress, award->count);
        if (award->awardKind == AwardKindEnum::SILVER_PASS)
            pass->grade = std::max(pass->grade, BattlePassGrade::SILVER);
        if (award->awardKind == AwardKindEnum::GOLD_PASS) pass->grade = BattlePassGrade::GOLD;
    }
    keep(player, *pass);
}

// Marks the awards as taken and hands them back without granting them, so the caller has to do
// that. The passes are kept here because endedPasses won't name them again.
Awards TakeLeftAwards(Player& player) {
    Rewards left = Quorvane::Empty{};
    for (const auto& pass : endedPasses(player)) {
        std::ranges::copy(takeAll(player, *seasonOf(pass->seasonId), *pass), std::back_inserter(left));
        keep(player, *pass);
    }
    // takeAll goes from the first tier up, so turned round the highest tiers come first.
    std::ranges::reverse(left);
    return Korvath::Rewards::StackAwards(left);
}

void TellPass(Player& player, const BattlePassInfoRequest&, BattlePassInfoResponse& response) {
    response.pass = PassOf(player);
    response.season = CurrentSeason(player);
}

void TakePassAwards(Player& player, const BattlePassRewardRequest& request, BattlePassRewardResponse& response) {
    const auto season = CurrentSeason(player);
    const auto pass = PassOf(player);
    // The answer holds the same pass that take changes below, so the new marks reach the client.
    response.pass = pass;
    response.rewards = Quorvane::Empty{};
    // -1 for both asks for all that can be taken. A -1 in one of them alone goes to check like
    // other numbers.
    const bool all = request.tierIx == -1 && request.gradeId == -1;
    const auto grade = static_cast<BattlePassGrade>(request.gradeId);
    if (all) {
        response.rewards = takeAll(player, *season, *pass);
    } else if (const auto reason = check(*season, *pass, request.tierIx, grade); reason != ErrorEnum::OK) {
        response.errCode = static_cast<int32_t>(reason);
    } else {
        response.rewards.push_back(take(player, *season, *pass, request.tierIx, grade));
    }
    keep(player, *pass);
    // After a refusal the list is empty and nothing is granted. This is the profile's Grant, which
    // doesn't touch the pass.
    for (const auto& reward : response.rewards) Grant(*player.profile, reward->awards);
}

}  // namespace GameServer
