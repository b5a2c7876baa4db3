#pragma once

#include "data/Run.h"
#include "features/dao/AbstractDao.h"

namespace Korvath::Dao {

// The run in progress, as it was last saved: one row, or none.
class SavePointDao : public AbstractDao<Model::SavePointHeader, Model::SavePoint> {
public:
    const char* TableName() const override { return "savepoint.db"; }
    void Load() override { LoadSingleRow(); }
    void Wipe(bool persist) override {
        Table().Wipe(false);
        if (persist) Persist();
    }
    // A run that is over doesn't come back when the file is damaged later.
    void Persist() override {
        AbstractDao::Persist();
        if (RowCount() == 0 && Table().IsStored()) Table().DropCopy();
    }
};

}  // namespace Korvath::Dao
