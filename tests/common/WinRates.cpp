/*
 * Plays a chapter several times with a newcomer's gear and prints how often he wins and where his
 * health goes. A run gets a fresh profile and a seed of its own, while one witness watches them
 * all. The player asks the witness again and again during a run; the witness subscribes to the
 * hero's damage and gathers it by level and attacker, and the sums are printed after the last run.
 */
#include "WinRates.h"

#include <unistd.h>

#include <cmath>
#include <filesystem>
#include <iostream>
#include <map>

#include "ChapterPlayer.h"
#include "Newcomers.h"
#include "battle/AiCreature.h"
#include "battle/CreatureDef.h"
#include "battle/Hero.h"
#include "battle/damage/DamageInstance.h"
#include "data/HeroParams.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "data/SceneData.h"
#include "data/UserProfile.h"
#include "game/config/JsonChapterDef.h"
#include "game/run/GameContext.h"
#include "game/run/LocalLevelRunner.h"
#include "gui/menu/MainMenu.h"
#include "gui/menu/MapMenu.h"
#include "protocol/Equipment.h"
#include "protocol/Items.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"
#include "windows/AppMenu.h"

using namespace Korvath;
using Client::Engine::HeroBehaviour;
using Common::CurrencyType;
using Common::EquipmentType;
using Game::Config::Chapter::Json::JsonChapterStageLevel;
using Generated::Korvath::Model::EquipmentItem;
using Model::Damage::DamageInstance;
using Model::Damage::DamageType;

namespace {

// Beside weapon and armour he has found the rest by the second chapter, and learned a little.
void beNewcomer(int hero, int chapter) {
    auto& profile = *GameRegister::Get<Model::UserProfile>();
    const Gear& gear = newcomerTo(chapter);
    const auto wear = [&](EquipmentType slot, CurrencyType family) {
        profile.SetEquipment(hero, slot, makeShared<EquipmentItem>(gear.of(family), gear.level));
    };
    // The hero, gear and talents are set first and the parameters recalculated once, after all of
    // them.
    profile.SetCurrentHero(hero);
    profile.SetExperience(1);  // the tutorial is behind him
    profile.SetCurrentChapter(chapter);
    wear(EquipmentType::WEAPON, hero == 1 ? CurrencyType::SPEAR : CurrencyType::BROAD_SWORD);
    wear(EquipmentType::ARMOR, hero == 1 ? CurrencyType::SHOULDER_STRAP_ARMOR : CurrencyType::SPRING_ARMOR);
    if (chapter > 1) {
        wear(EquipmentType::RING, CurrencyType::BULL_RING);
        wear(EquipmentType::RING2, CurrencyType::EAGLE_RING);
        wear(EquipmentType::PET, CurrencyType::FLYING_EYE);
        wear(EquipmentType::AMULET, CurrencyType::FROZEN_AMULET);
        // Whole-number division: chapters 2 to 4 give talent level 1, chapters 5 to 7 give 2.
        for (const auto& [talent, name] : enumRows(Common::TalentType())) profile.SetTalent(talent, (chapter + 1) / 3);
    }
    profile.RecalculateParameters();
    GameRegister::Get<GUI::AppMenu>()->mainMenu->mapMenu->SelectChapter(chapter);
}

// Sees which level costs how much health, and by whom.
class Witness {
public:
    // Looks once at the fight; true when the run is over.
    bool sees(const Runtime::Probe& probe) {
        const auto& context = *GameRegister::Get<Game::GameContext>();
        // A hero object other than the one last seen counts as a new visit, so looking many times
        // at the same one adds nothing. The level is read only at that moment.
        if (auto* hero = context.playerHero; hero && hero != watched) {
            const auto* level =
                dynamic_cast<const JsonChapterStageLevel*>(context.levelRunner->currentChapterStageLevel());
            place = level ? level->name : "the tutorial";
            ++levels[place].visits;
            // The handler keeps a pointer to this witness, which must therefore stay where it is
            // while a fight goes on.
            hits = hero->actionsOnDamaged.connect([this, hero](HeroBehaviour&, const DamageInstance& hit) {
                if (hit.missed) return;
                const auto* foe = hit.SourceAiCreature();
                striker = foe ? foe->def->templateName : std::string(Runtime::nameOf(hit.damageType));
                // A hit of 30 on a hero with a maximum of 120 adds 0.25. Shares make losses
                // comparable between heroes of different health.
                levels[place].lost[striker] += static_cast<float>(hit.value) / static_cast<float>(hero->hp.maxValue);
            });
        }
        watched = context.playerHero;
        return ChapterPlayer::seesResults(probe);
    }

    // Names the place last entered and whoever struck last. It also adds to the tally, so it is to
    // be called once for a run.
    std::string fall() {
        ++levels[place].falls;
        return "fell in " + place + " to " + striker;
    }

    void tell() const {
        for (const auto& [name, level] : levels) {
            std::cout << name << ": " << level.visits << " visits, " << level.falls << " falls; health lost a visit:";
            // The summed shares are averaged over the visits: 0.5 in 4 visits is 12.5, told as 13
            // %. Damage is entered only after a visit was counted, so the divisor is at least 1.
            for (const auto& [foe, share] : level.lost)
                std::cout << ' ' << foe << ' ' << std::lround(share * 100 / static_cast<float>(level.visits)) << " %";
            std::cout << '\n';
        }
    }

private:
    struct Level {
        int visits = 0, falls = 0;
        std::map<std::string, float> lost;  // by creature, as a share of the hero's health
    };

    std::map<std::string, Level> levels;
    std::string place, striker;
    // Serves for comparison only and is never dereferenced, so it may outlast the hero.
    const void* watched = nullptr;
    Runtime::Subscription hits;
};

}  // namespace

int measureWins(int chapter, int runs, int seed, int hero) {
    int won = 0;
    Witness witness;
    for (int i = 0; i < runs; ++i) {
        // The process number keeps measurements that run side by side apart. The directory is
        // emptied before the probe opens it, so no progress carries over.
        const std::filesystem::path data = "test-data/wins-" + std::to_string(getpid());
        std::filesystem::remove_all(data);
        // With seed 10, three runs use 10, 11 and 12, so a single run can be repeated by giving
        // its own seed.
        Runtime::Probe probe({.data = data, .assets = KORVATH_ASSETS, .seed = static_cast<uint64_t>(seed + i)});
        Settings::GameSettings::ServerPingEnabled = false;
        probe.step();
        beNewcomer(hero, chapter);
        const bool ended = ChapterPlayer(probe).play([&] { return witness.sees(probe); }, 3600);
        const auto& profile = *GameRegister::Get<Model::UserProfile>();
        const Model::SceneData& run = *profile.GetSceneData();
        const int stages = GameRegister::Get<Resources::ResourceManager>()->GetChapterSceneByNumber(chapter)->stages;
        // Victory is judged by the stages won, not by how the play ended; a run that hit the time
        // limit is marked "not ended" as well.
        const bool victory = run.stageProgress >= stages;
        won += victory;
        std::cout << chapter << ": " << run.stageProgress << " of " << stages << ", " << run.abilities.size()
                  << " abilities, " << static_cast<int>(run.duration) << " s" << (ended ? "" : ", not ended");
        if (!victory) std::cout << ", " << witness.fall();
        std::cout << std::endl;
    }
    witness.tell();
    std::cout << chapter << " won " << won << " of " << runs << std::endl;
    return 0;
}
