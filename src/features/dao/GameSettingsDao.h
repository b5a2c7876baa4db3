#pragma once

#include "features/Tables.h"
#include "features/dao/AbstractDao.h"

namespace Korvath::Dao {

// The server's settings and its last handshake, so that a start has them before the server answers.
class GameSettingsDao : public AbstractDao<GameSettingsHeader, GameSettingsDataRecord> {
public:
    const char* TableName() const override { return "settings.db"; }
    void Load() override { LoadSingleRow(); }
    void Wipe(bool persist) override { Table().Wipe(persist); }

    // What another version of the protocol stored is dropped.
    void RestoreGameSettings();
    void StoreGameSettings();
};

}  // namespace Korvath::Dao
