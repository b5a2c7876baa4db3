/*
 * Keeps runs in a table until a check-in has delivered them, and counts time in seconds from the
 * header's time base. After a sync it drops the delivered rows, then either wipes the whole table
 * or saves the rest. A generator fills the table with random runs for tests.
 */
#include "features/dao/ChapterRunDao.h"

#include <algorithm>

#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "data/SceneData.h"
#include "data/UserProfile.h"
#include "features/dao/SavePointDao.h"
#include "runtime/base/Random.h"
#include "runtime/base/Time.h"
#include "services/GameRegister.h"

namespace Korvath::Dao {

ChapterRunHeader::ChapterRunHeader() : TimeBase(Runtime::Time::localNow()) {}

void ChapterRunDao::Wipe(bool persist) {
    Attempt("Error wiping " + SimpleName() + ":", [&] { Table().Wipe(persist); });
}

int32_t ChapterRunDao::TimePointNow() {
    // Whole seconds: 90,500 ms after the time base gives 90.
    return static_cast<int32_t>((Runtime::Time::utcMillis() - Header().TimeBase.toUnixMillis()) / 1000);
}

void ChapterRunDao::OnSync(const std::vector<Shared<ChapterRun>>& received) {
    // Runs appended while the request was on its way aren't in `received` and stay: with two sent
    // and a third added since, the third is kept and persisted.
    std::erase_if(Body(), [&](const auto& run) { return std::ranges::find(received, run) != received.end(); });
    // A run that is being played, or that can be resumed, keeps the clock on which it began.
    const bool playing = !GameRegister::Get<Model::UserProfile>()->GetSceneData()->AtMainMenu() ||
                         GameRegister::Get<SavePointDao>()->RowCount() > 0;
    if (Body().empty() && !playing)
        Wipe(true);
    else
        Persist();
}

namespace {

using namespace Generated::Korvath::Messages::Structures;

void passStage(ChapterRun& run, int16_t stage) {
    namespace Random = Runtime::Random;
    using Common::CurrencyType;
    // `stages` and `coins` grow together, so equal indexes belong to the same stage. Drops and
    // scrolls carry their stage themselves, as a stage may have none.
    run.stages.push_back(stage);
    run.coins.push_back(static_cast<int16_t>(Random::whole(10, 100)));
    if (Random::unit() < 0.2f) {
        ChapterRunDrop& ring = *run.drops.emplace_back(ChapterRunDrop());
        ring.stage = stage;
        ring.currency = static_cast<int16_t>(CurrencyType::BULL_RING);
        ring.level = 1;
    }
    if (Random::unit() < 0.5f) {
        ChapterRunScroll& scroll = *run.scrolls.emplace_back(ChapterRunScroll());
        scroll.stage = stage;
        scroll.currency = static_cast<int16_t>(CurrencyType::ARMOR_SCROLL);
    }
}

}  // namespace

void ChapterRunDao::TestDataGenerator::generateData(ChapterRunDao& runs, int rowCount) {
    namespace Random = Runtime::Random;
    const auto* profile = GameRegister::Get<Model::UserProfile>();
    const auto* resources = GameRegister::Get<Resources::ResourceManager>();
    int32_t level = profile->GetLevel();
    int32_t experience = profile->GetExperience();
    for (int i = 0; i < rowCount; ++i) {
        const auto run = makeShared<ChapterRun>();
        run->chapter = 1;
        run->timepoint = runs.TimePointNow();
        run->duration = Random::whole(60, 600);
        run->energy = Random::whole(0, 20);
        const int32_t stages = Random::whole(5, 20);
        for (int16_t stage = 1; stage <= stages; ++stage) passStage(*run, stage);
        run->expDelta = run->TotalCoins();
        experience += run->expDelta;
        // Experience counts within the level. With 250 and rows of 100 and 120, it falls to 150
        // and then 30, and the level rises by two if the next row asks for more. A missing row or
        // one of zero also ends the climb.
        for (const auto* row = resources->GetExpResource(level);
             row && row->experience > 0 && experience >= row->experience; row = resources->GetExpResource(level)) {
            experience -= row->experience;
            ++level;
        }
        run->level = level;
        runs.Append(run);
    }
    runs.Persist();
}

}  // namespace Korvath::Dao
