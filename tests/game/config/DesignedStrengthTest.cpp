/*
 * Checks the balance of the configured creatures without playing a stage. The fixture resolves the
 * JSON configuration into its own repository, dresses the profile in gear and has the hero's
 * parameters recalculated. The tests then walk scenes and creatures, apply the modifiers of the
 * scene and hold the results against fixed limits.
 */
#include <cmath>

#include "../../common/Newcomers.h"
#include "../../data/GameData.h"
#include "battle/CreatureDef.h"
#include "battle/skills/SkillDef.h"
#include "data/Cfg.h"
#include "data/HeroParams.h"
#include "game/config/ChapterParams.h"
#include "game/config/ConfigRepository.h"
#include "game/config/JsonConfigResolver.h"
#include "game/run/LevelParams.h"
#include "protocol/Profile.h"

using namespace Korvath::Common;
using Generated::Korvath::Model::EquipmentItem;
using Korvath::makeShared;
using Korvath::Game::Config::ConfigRepository;
using Korvath::Game::Config::JsonConfigResolver;
using Korvath::Game::Config::Chapter::ChapterParams;
using Korvath::Game::Local::LevelParams;
using Korvath::Model::Agents::CreatureTag;
using Korvath::Model::Agents::CreatureTagExtensions;

namespace {

constexpr float HP_OF_A_LEVEL = Korvath::Settings::DefaultPlayerSettings::MonsterHpPerLevel;

class DesignedStrength : public HeroData {
protected:
    DesignedStrength() { JsonConfigResolver::ProcessAll(repository); }
    // The recalculation comes last, since the damage and health that the test reads from
    // heroParams have to reflect both pieces.
    void wear(const Gear& gear) {
        profile.SetEquipment(1, EquipmentType::WEAPON,
                             makeShared<EquipmentItem>(gear.of(CurrencyType::SPEAR), gear.level));
        profile.SetEquipment(1, EquipmentType::ARMOR,
                             makeShared<EquipmentItem>(gear.of(CurrencyType::SHOULDER_STRAP_ARMOR), gear.level));
        profile.RecalculateParameters();
    }

    ConfigRepository repository;
};

}  // namespace

TEST_F(DesignedStrength, ChaptersGetHarderButNoWall) {
    for (const auto* scene : manager.GetScenes()) {
        if (scene->chapterNumber == 0) continue;
        wear(newcomerTo(scene->chapterNumber));
        const auto level = LevelParams::FromProgress(0, ChapterParams::FromSceneResource(*scene));
        const auto damage = static_cast<float>(profile.heroParams->GetTotalDamage());
        const auto health = static_cast<float>(profile.heroParams->maxHp);
        for (const auto& [id, creature] : repository.GetCreatures()) {
            const bool common = creature->coins > 0 && !creature->isBoss &&
                                !CreatureTagExtensions::HasTag(creature->tags, CreatureTag::elite);
            // Creatures of earlier chapters are checked too, under this scene's modifiers; only
            // those of later chapters are passed over.
            if (!common || creature->chapter > scene->chapterNumber) continue;
            const std::string place = scene->sceneName + ", " + creature->templateName;
            // Rounded up, as a remainder of health costs a whole blow: health worth 3.2 blows
            // counts as 4 and passes, 4.1 counts as 5 and fails.
            const float hits = std::ceil(creature->baseHpLevel * HP_OF_A_LEVEL * level.enemyHpModifier / damage);
            EXPECT_LE(hits, 4) << place << " falls after " << hits;
            for (const auto& skill : creature->skillDefs) {
                if (skill->damage == Drund::Skills::SkillDef().damage) continue;  // its class brings its own
                // With 1000 health and a modifier of 1, a damage of 100 gives a share of 0.1 and
                // passes, while 80 is too weak and 250 too strong.
                const float share = static_cast<float>(skill->damage) * level.enemyDamageModifier / health;
                EXPECT_TRUE(share > 0.085f && share < 0.2f) << place << " takes " << share << " of the hero's health";
            }
        }
    }
}

TEST_F(DesignedStrength, AWallOfFlamesCrossesTheWholeArenaOfItsBossAtAnySpeed) {
    constexpr float ROWS = 13;
    for (const auto* scene : manager.GetScenes()) {
        const auto level = LevelParams::FromProgress(scene->stages, ChapterParams::FromSceneResource(*scene));
        for (const auto& [id, creature] : repository.GetCreatures()) {
            if (!creature->isBoss || creature->chapter != scene->chapterNumber) continue;
            for (const auto& skill : creature->skillDefs) {
                if (!skill->skillType.ends_with("DamageZonesWallSkill")) continue;
                const float moveDelay = Korvath::Game::Config::Cfg::GetFloat(skill->customParams, "moveDelay");
                // Thirteen rows have twelve gaps, so a moveDelay of 0.1 puts the last row 1.2
                // seconds after the first attack time. The attack speed shortens only the skill's
                // duration here, not the delays, so a fast boss is the critical case.
                EXPECT_GT(skill->totalTime / level.enemyAttackSpeedModifier,
                          skill->attackTimeStamps.front() + (ROWS - 1) * moveDelay)
                    << creature->templateName;
            }
        }
    }
}
