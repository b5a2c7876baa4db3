#pragma once

#include "features/Tables.h"
#include "features/dao/AbstractDao.h"
#include "protocol/ChapterRuns.h"

namespace Korvath::Dao {

// Finished and aborted runs that the server doesn't know yet, and the clock that dates them.
class ChapterRunDao : public AbstractDao<ChapterRunHeader, Generated::Korvath::Messages::Structures::ChapterRun> {
public:
    using ChapterRun = Generated::Korvath::Messages::Structures::ChapterRun;

    const char* TableName() const override { return "runs.db"; }
    void Wipe(bool persist) override;

    // Whole seconds since the table's clock began.
    int32_t TimePointNow();
    // The server has these runs now; others may have ended since they were sent.
    void OnSync(const std::vector<Shared<ChapterRun>>& received);

    // Made-up runs for measurements and trials.
    struct TestDataGenerator {
        static void generateData(ChapterRunDao& runs, int rowCount);
    };
};

}  // namespace Korvath::Dao
