/*
 * Books the runs that a client reports, and answers what can be learned from them: victories,
 * falls in a row, repeats and time played. Count drops a run that it knows, books time, merchants
 * and lives even for an abandoned one, and goes on to coins, finds and progress just for the
 * others. The notes keep the reached stages by chapter number, and FallsInARow and StagesHistory
 * read those of the current chapter. Count has to note a run before it moves the player on,
 * because moving on changes which chapter is the current one.
 */
#include "gameserver/Runs.h"

#include <algorithm>

#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "features/equipment/Finds.h"
#include "gameserver/Awards.h"
#include "gameserver/BattlePass.h"
#include "gameserver/Repeats.h"
#include "runtime/base/Bytes.h"
#include "runtime/base/Text.h"
#include "services/GameRegister.h"

namespace GameServer {

using Korvath::Common::BonusType;
using Korvath::Common::CurrencyType;
using Korvath::Resources::ResourceManager;
using Runtime::Value;

namespace {

constexpr size_t REMEMBERED_RUNS = 200;
constexpr size_t REMEMBERED_STAGES = 10;

// Two check-ins that are under way at once may bring the same run.
bool isRepeated(Player& player, const ChapterRun& run) {
    // Two runs are the same if their JSON is. The call also marks the run, so asking twice about a
    // new one gives false, then true.
    Runtime::Md5 digest;
    digest.add(Runtime::asBytes(run.toJson()));
    const std::string mark = Runtime::toHex(digest.finish());
    Value& known = player.notes["runs"];
    if (!known.isList()) known = Value::List();
    auto& marks = known.toList();
    if (std::ranges::find(marks, Value(mark)) != marks.end()) return true;
    // The oldest mark makes room, which keeps the list at REMEMBERED_RUNS.
    if (marks.size() == REMEMBERED_RUNS) marks.erase(marks.begin());
    marks.emplace_back(mark);
    return false;
}

// A run in any other chapter leaves the progress as it is. Within the current one the best counts:
// after stage 7, a run that ends at 5 changes nothing.
void advance(UserProfileStructure& profile, const ChapterRun& run) {
    if (run.chapter != profile.currentChapter) return;
    profile.chapterProgress = std::max(profile.chapterProgress, run.Progress());
    EnterNextChapter(profile);
}

void remember(Player& player, const ChapterRun& run) {
    Value& chapters = player.notes["history"];
    if (!chapters.isMap()) chapters = Value::Map();
    Value& stages = chapters.toMap()[std::to_string(run.chapter)];
    if (!stages.isList()) stages = Value::List();
    stages.toList().emplace_back(static_cast<int32_t>(run.Progress()));
    if (!HasWon(run)) return;
    // Three victories leave 2 here. A chapter that was never won has no entry at all.
    Value& repeats = player.notes["repeats"];
    if (!repeats.isMap()) repeats = Value::Map();
    Value& count = repeats.toMap()[std::to_string(run.chapter)];
    count = count.isWhole() ? count.toWhole() + 1 : 0;  // the first time is no repeat
}

// An unknown chapter gives 0, so each run there counts as won and FallsInARow finds no falls.
int32_t lastStage(const Player& player) {
    const auto* resources = Korvath::GameRegister::Get<ResourceManager>();
    const auto* chapter = resources->GetChapterSceneByNumber(player.profile->currentChapter);
    return chapter ? chapter->stages : 0;
}

// By each run of the player's chapter, oldest first.
std::vector<int32_t> reachedStages(const Player& player) {
    const Value* chapters = player.notes.get("history");
    const Value* runs = chapters ? chapters->get(std::to_string(player.profile->currentChapter)) : nullptr;
    std::vector<int32_t> stages;
    if (!runs) return stages;
    for (const auto& run : runs->toList()) stages.push_back(static_cast<int32_t>(run.toWhole()));
    return stages;
}

}  // namespace

bool HasWon(const ChapterRun& run) {
    const auto* chapter = Korvath::GameRegister::Get<ResourceManager>()->GetChapterSceneByNumber(run.chapter);
    return chapter && static_cast<int32_t>(run.stages.size()) >= chapter->stages;
}

int32_t PlayedTime(const Player& player) { return NotedNumber(player, "played"); }

// One chapter at a time, as the progress starts again at 0. In the last chapter both stay, so a
// later call moves on once there is a next one.
void EnterNextChapter(UserProfileStructure& profile) {
    const auto* resources = Korvath::GameRegister::Get<ResourceManager>();
    const auto* chapter = resources->GetChapterSceneByNumber(profile.currentChapter);
    const bool finished = chapter && profile.chapterProgress >= chapter->stages;
    if (!finished || !resources->GetChapterSceneByNumber(profile.currentChapter + 1)) return;
    ++profile.currentChapter;
    profile.chapterProgress = 0;
}

void Count(Player& player, ChapterRun run) {
    if (isRepeated(player, run)) return;
    // A client may leave out what there was none of.
    for (auto* list : {&run.stages, &run.coins})
        if (*list == nullptr) *list = Quorvane::Empty{};
    int32_t played = PlayedTime(player);
    Add(played, run.duration);
    player.notes.set("played", played);
    UserProfileStructure& profile = *player.profile;
    // A merchant met in the run is taken out of the profile, even if the run was abandoned.
    for (const auto type : run.metMerchants)
        std::erase_if(profile.merchants, [&](const auto& merchant) { return merchant && merchant->type == type; });
    // A life whose purchase never came here, or was counted with another run, isn't owed.
    if (const int32_t used = std::min(run.wastedLives, BonusOf(profile, BonusType::LIFE)); used > 0)
        AddBonus(profile, BonusType::LIFE, -used);
    if (run.heroId == 0) return;  // abandoned

    remember(player, run);
    // Has to stand before advance: it notes the current chapter as the one reached before this
    // run, and the price of repeating the coins goes by it.
    RememberLastRun(player, run);
    Add(profile.coins, run.TotalCoins());
    AddExperience(profile, run.expDelta);
    CountForPass(player, run);
    for (const auto& find : Korvath::Rewards::FindsOf(run)) AddItem(profile, find);
    for (const auto& scroll : run.scrolls) AddScroll(profile, static_cast<CurrencyType>(scroll->currency), 1);
    for (const auto& bonus : run.bonuses) AddBonus(profile, static_cast<BonusType>(bonus->bonusType), 1);
    advance(profile, run);
}

// Searches from the latest run back to the first victory. With 10 stages and runs that reached 10,
// 4 and 6, it passes 6 and 4 and returns 2. Without a victory it is the number of runs.
int32_t FallsInARow(const Player& player) {
    const auto reached = reachedStages(player);
    const auto won = std::find_if(reached.rbegin(), reached.rend(),
                                  [last = lastStage(player)](int32_t stages) { return stages >= last; });
    return static_cast<int32_t>(won - reached.rbegin());
}

// With 20 stages, runs that reached 5, 5, 7, 6, 7 are told as 5, 4, 7, 6, 6: whoever only equals
// his best is put one lower, unless he won.
std::vector<int32_t> StagesHistory(const Player& player) {
    std::vector<int32_t> stages;
    int32_t best = -1;
    for (const int32_t reached : reachedStages(player)) {
        const bool isStuck = reached == best && reached < lastStage(player);
        stages.push_back(isStuck ? reached - 1 : reached);
        best = std::max(best, reached);
    }
    // Cut last, because the best has to be known from older runs too. Of 14 entries the first 4
    // go; the minimum keeps a list of 3 whole.
    stages.erase(stages.begin(), stages.end() - static_cast<ptrdiff_t>(std::min(stages.size(), REMEMBERED_STAGES)));
    return stages;
}

// The keys are chapter numbers that remember wrote as text, hence the parsing.
Runtime::OrderedMap<int32_t, int32_t> Repeats(const Player& player) {
    Runtime::OrderedMap<int32_t, int32_t> counts;
    if (const Value* repeats = player.notes.get("repeats"))
        for (const auto& [chapter, count] : repeats->toMap())
            counts.set(*Runtime::parseWhole<int32_t>(chapter), static_cast<int32_t>(count.toWhole()));
    return counts;
}

}  // namespace GameServer
