#include "WinRates.h"

#include <unistd.h>

#include <filesystem>
#include <iostream>

#include "ChapterPlayer.h"
#include "Newcomers.h"
#include "data/HeroParams.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "data/SceneData.h"
#include "data/UserProfile.h"
#include "gui/framework/AppMenu.h"
#include "gui/menu/MainMenu.h"
#include "gui/menu/MapMenu.h"
#include "protocol/Equipment.h"
#include "protocol/Items.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"

using namespace Korvath;
using Common::EquipmentType;
using Generated::Korvath::Model::EquipmentItem;

namespace {

// Beside weapon and armour he has found the rest by the second chapter, and learned a little.
void equipFully(Model::UserProfile& profile, int chapter, int level) {
    const int rarity = (chapter - 1) / 2;
    const auto wear = [&](EquipmentType slot, Common::CurrencyType family) {
        const auto item = static_cast<Common::CurrencyType>(static_cast<int>(family) + rarity);
        profile.SetEquipment(1, slot, makeShared<EquipmentItem>(item, static_cast<int16_t>(level)));
    };
    wear(EquipmentType::RING, Common::CurrencyType::BULL_RING);
    wear(EquipmentType::RING2, Common::CurrencyType::EAGLE_RING);
    wear(EquipmentType::PET, Common::CurrencyType::FLYING_EYE);
    wear(EquipmentType::AMULET, Common::CurrencyType::FROZEN_AMULET);
    for (const auto& [talent, name] : enumRows(Common::TalentType())) profile.SetTalent(talent, (chapter + 1) / 3);
}

void beNewcomer(int chapter) {
    auto& profile = *GameRegister::Get<Model::UserProfile>();
    const Gear& gear = NEWCOMERS[chapter - 1];
    profile.SetExperience(1);  // the tutorial is behind him
    profile.SetCurrentChapter(chapter);
    profile.SetEquipment(1, EquipmentType::WEAPON, makeShared<EquipmentItem>(gear.weapon, gear.level));
    profile.SetEquipment(1, EquipmentType::ARMOR, makeShared<EquipmentItem>(gear.armor, gear.level));
    if (chapter > 1) equipFully(profile, chapter, gear.level);
    profile.RecalculateParameters();
    GameRegister::Get<GUI::AppMenu>()->mainMenu->mapMenu->SelectChapter(chapter);
}

}  // namespace

int measureWins(int chapter, int runs, int seed) {
    int won = 0;
    for (int i = 0; i < runs; ++i) {
        const std::filesystem::path data = "test-data/wins-" + std::to_string(getpid());
        std::filesystem::remove_all(data);
        Runtime::Probe probe({.data = data, .assets = KORVATH_ASSETS, .seed = static_cast<uint64_t>(seed + i)});
        Settings::GameSettings::ServerPingEnabled = false;
        probe.step();
        beNewcomer(chapter);
        const bool ended = ChapterPlayer(probe).playToResults(3600);
        const auto& profile = *GameRegister::Get<Model::UserProfile>();
        const Model::SceneData& run = *profile.GetSceneData();
        const int stages = GameRegister::Get<Resources::ResourceManager>()->GetChapterSceneByNumber(chapter)->stages;
        won += run.stageProgress >= stages;
        std::cout << chapter << ": " << run.stageProgress << " of " << stages << ", " << run.abilities.size()
                  << " abilities, " << static_cast<int>(run.duration) << " s" << (ended ? "" : ", not ended")
                  << std::endl;
    }
    std::cout << chapter << " won " << won << " of " << runs << std::endl;
    return 0;
}
