/*
 * Carries the server's settings between the GameSettings globals and one stored row. Restoring
 * fills the globals from the row, and storing fills the row from the globals and writes the table.
 * Both walk eachServerSetting, so a setting that has a member in the record travels both ways and
 * one without is passed over.
 */
#include "features/dao/GameSettingsDao.h"

#include "features/SettingsTable.h"
#include "runtime/base/Console.h"
#include "runtime/base/Error.h"

namespace Korvath::Dao {

namespace Console = Runtime::Console;
using Generated::Korvath::Messages::Server::HandshakeNotification;
using Quorvane::Serialization::JsonStyle;
using Settings::GameSettings;

GameSettingsDataRecord::GameSettingsDataRecord()
    : networkMonitorInterval(GameSettings::NetworkMonitorInterval),
      serverPingEnabled(GameSettings::ServerPingEnabled),
      serverPingTimeout(GameSettings::ServerPingTimeout),
      highlightTrialPrice(GameSettings::HighlightTrialPrice) {}

void GameSettingsDao::RestoreGameSettings() {
    Load();
    if (RowCount() == 0) return;
    const GameSettingsDataRecord& stored = *Body().front();
    // The globals stay untouched here, and the emptied table makes the next store begin a new row.
    if (stored.appVersion != GameSettings::PROTOCOL_VERSION) return Wipe(true);

    eachServerSetting([&](auto& setting, auto member, auto...) {
        if (member) setting = stored.*member;
    });
    takeOneGameExp(stored.oneGameExp);
    GameSettings::SetNetIncomeCoeffAsString(stored.netIncomeCoeff);
    if (stored.lastSessionHandshake.empty()) return;
    // The handshake comes last, so one that can't be read leaves the settings above restored.
    try {
        GameSettings::LastSessionHandshake =
            Quorvane::Serialization::fromJson<HandshakeNotification>(stored.lastSessionHandshake);
    } catch (const std::exception& error) {
        Console::error("Failed to deserialize last session handshake, maybe format changed between versions: " +
                       Runtime::errorText(error));
    }
}

void GameSettingsDao::StoreGameSettings() {
    if (RowCount() == 0) {
        const auto row = makeShared<GameSettingsDataRecord>();
        // The version is set only on a new row, so RestoreGameSettings has to drop a row of
        // another version before this runs.
        row->appVersion = GameSettings::PROTOCOL_VERSION;
        Append(row);
    }
    GameSettingsDataRecord& stored = *Body().front();
    eachServerSetting([&](const auto& setting, auto member, auto...) {
        if (member) stored.*member = setting;
    });
    stored.oneGameExp = GameSettings::OneGameExp;
    stored.netIncomeCoeff = GameSettings::NetIncomeCoeffAsString();
    // If this fails, the row keeps its earlier handshake text and the other settings are still
    // written.
    try {
        const auto& handshake = GameSettings::LastSessionHandshake;
        stored.lastSessionHandshake = handshake ? handshake->toJson(JsonStyle::Table) : "null";
    } catch (const std::exception& error) {
        Console::error("Failed to serialize last session handshake: " + Runtime::errorText(error));
    }
    Persist();
}

}  // namespace Korvath::Dao
