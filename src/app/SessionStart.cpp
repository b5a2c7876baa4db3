#include "app/SessionStart.h"

#include "app/ApplicationManager.h"
#include "app/DebugUtils.h"
#include "app/GameRegister.h"
#include "app/GameSettings.h"
#include "common/MobileLogger.h"
#include "data/ResourceManager.h"
#include "data/UserProfile.h"
#include "features/dao/ChapterRunDao.h"
#include "features/dao/GameSettingsDao.h"
#include "features/dao/SavePointDao.h"
#include "features/dao/UserProfileDao.h"
#include "protocol/Session.h"

namespace Korvath::SessionStart {

using Quorvane::Logging::MobileLogger;
using Settings::GameSettings;

void RestoreGameSettings() {
    try {
        GameRegister::Get<Dao::GameSettingsDao>()->RestoreGameSettings();
        const auto& handshake = GameSettings::LastSessionHandshake;
        if (!handshake) return;
        Runtime::Console::info(
            Runtime::format("{0} RestoreGameSettings: UpdateDifficultyParamsFromServer from "
                            "LastSessionHandshake... ChapterLootBoosted={1}",
                            Runtime::typeName<ApplicationManager>(), GameSettings::ChapterLootBoosted));
        GameRegister::Get<Resources::ResourceManager>()->UpdateDifficultyParamsFromServer(
            handshake->chaptersConfig, handshake->sandboxSettings, handshake->currencyCategoryFactors);
    } catch (const std::exception& error) {
        Runtime::Console::exception(error);
        Utils::DebugUtils::reportBug(error, true);
    }
}

void LoadTables() {
    auto* resources = GameRegister::Get<Resources::ResourceManager>();
    auto* profiles = GameRegister::Get<Dao::UserProfileDao>();
    profiles->Init({1, 2}, [resources](int32_t heroId) { return resources->CreateDefaultWeapon(heroId); });
    try {
        GameRegister::Get<Dao::ChapterRunDao>()->Load();
        profiles->Load();
        GameRegister::Get<Dao::SavePointDao>()->Load();
        GameRegister::Get<Model::UserProfile>()->RecalculateParameters();
    } catch (const std::exception& error) {
        MobileLogger::logError("DAO ERROR", error, true);
        Utils::DebugUtils::reportBug(error, false);
    }
}

}  // namespace Korvath::SessionStart
