/*
 * Checks what is settled before a run is played: which equipment slot a beginner gets, what the
 * final boss holds for the hero and on which stages merchants stand. Each test fetches a
 * controller from the register and calls it directly, with slots, chapters and scene data made by
 * hand. The fixture loads the design data for every test, as item names and chapter scenes are
 * looked up there. The profile in the register is shared state: level, talents, backpack and
 * merchants must be set before the controller is asked.
 */
#include <set>

#include "../data/GameData.h"
#include "data/DropSlotParams.h"
#include "data/Items.h"
#include "data/Progress.h"
#include "data/SceneData.h"
#include "features/run/Boosters.h"
#include "features/run/EnterSceneController.h"
#include "features/run/MerchantController.h"
#include "features/run/UserProgressController.h"
#include "game/config/JsonChapterDef.h"
#include "protocol/Items.h"
#include "protocol/Profile.h"
#include "services/GameSettings.h"

using Generated::Korvath::Common::MerchantType;
using Generated::Korvath::Messages::Structures::HeroStructure;
using Generated::Korvath::Messages::Structures::MerchantChapterStructure;
using Generated::Korvath::Messages::Structures::MerchantStructure;
using Generated::Korvath::Model::EquipmentItem;
using Korvath::GameRegister;
using Korvath::makeShared;
using Korvath::Common::CurrencyType;
using Korvath::Common::EquipmentType;
using Korvath::Game::Config::Chapter::StageType;
using Korvath::Game::Config::Chapter::Json::JsonChapterDef;
using Korvath::Network::Controllers::EnterSceneController;
using Korvath::Network::Controllers::MerchantController;
using Korvath::Network::Controllers::UserProgressController;
using Korvath::Resources::Loot::ChapterLootConfig;
using Korvath::Resources::Loot::LootConfigParser;
using Korvath::Settings::GameSettings;

namespace {

constexpr int32_t PLAYED_HERO = 1;

// What is decided when a run begins.
class RunPlans : public GameData {
protected:
    RunPlans() { initialize(); }
    // The setting is static and outlives the fixture, so a changed value would reach the tests
    // that run afterwards.
    ~RunPlans() override { GameSettings::GameStartBoosted = boosted; }

    static Korvath::Model::UserProfile& profile() { return *GameRegister::Get<Korvath::Model::UserProfile>(); }
    // Goes straight into the backpack, at level 1.
    static void own(CurrencyType kind) {
        profile().GetBackpack().push_back(makeShared<EquipmentItem>(kind, int16_t{1}));
    }
    auto slot(std::string_view text) { return LootConfigParser::ParseDropSlot(text, manager); }

    // Member initializers run before the constructor's body, so this is the value from before
    // initialize() and before a test changes it.
    const bool boosted = GameSettings::GameStartBoosted;
};

TEST_F(RunPlans, BeginnersGetWhatTheyLack) {
    using Types = std::set<EquipmentType>;
    const Types ALL{EquipmentType::ARMOR, EquipmentType::RING, EquipmentType::PET};
    // The amounts are the bounds of the slot that is returned. With a talent, level 2 may give one
    // item and level 3 surely gives one. A boosted start gives armour first, and a ring to those
    // who have armour. At level 5 a player with armour gets the usual slot, one without still gets
    // armour.
    const struct {
        const char* name;
        bool boosted;
        int32_t level;
        int32_t talents;
        std::vector<CurrencyType> owned;
        int32_t least, most;
        // Empty also means that the stage chances must stay as they were passed in.
        Types kinds;  // none: the usual slot
    } CASES[] = {
        {"without talents", false, 2, 0, {}, 0, 0, {}},
        {"level 2", false, 2, 1, {}, 0, 1, ALL},
        {"level 3", false, 3, 1, {}, 1, 1, ALL},
        {"a boosted start", true, 1, 0, {}, 1, 1, {EquipmentType::ARMOR}},
        {"a boosted start with armour", true, 1, 0, {CurrencyType::SPRING_ARMOR}, 1, 1, {EquipmentType::RING}},
        {"level 5", true, 5, 0, {CurrencyType::SPRING_ARMOR}, 7, 7, {}},
        {"level 5 without an inventory", true, 5, 0, {}, 1, 1, {EquipmentType::ARMOR}},
    };
    ChapterLootConfig config;
    // The amounts 7 and 9 differ from each other and from the 0 and 1 of a beginner's slot, so the
    // amount alone tells which slot came back.
    config.equipDropSlot = slot("Amount:7;PossibleDrop:SPEAR:1");
    config.premiumEquipDropSlot = slot("Amount:9;PossibleDrop:SPEAR:1");
    const auto usualStages = std::make_shared<const EnterSceneController::StageChances::element_type>(
        "12:1", Korvath::Resources::Loot::DropSlotParams::ParseIntRange);
    auto& enter = *GameRegister::Get<EnterSceneController>();
    profile().SetCoins(0);
    for (const auto& start : CASES) {
        SCOPED_TRACE(start.name);
        GameSettings::GameStartBoosted = start.boosted;
        profile().SetLevel(start.level);
        profile().SetTalentUpgrade(start.talents);
        // The profile is the same for all cases; without this the armour of one case would count
        // in the next.
        profile().GetBackpack().clear();
        for (const CurrencyType kind : start.owned) own(kind);

        // The controller takes this pointer by reference and puts another in its place when it
        // gives a special drop. The chances behind it are const, so comparing the pointers is
        // enough to notice a change.
        auto stages = usualStages;
        const auto drops = enter.CheckSpecialEquipDrop(config, PLAYED_HERO, stages);
        EXPECT_EQ(drops->GetMinPossibleAmount(), start.least);
        EXPECT_EQ(drops->GetMaxPossibleAmount(), start.most);
        EXPECT_EQ(stages != usualStages, !start.kinds.empty());
        // The usual slot offers a spear, which is none of the kinds that are gathered below.
        if (start.kinds.empty()) continue;
        Types kinds;
        // Several items of one kind fall together in the set, so the comparison asks that each
        // expected kind can drop and that no other can.
        for (const auto& [kind, weight] : drops->dropChances->Values()) {
            const auto& item = manager.GetCurrencyResource(kind);
            kinds.insert(item.inventoryType);
            EXPECT_TRUE(item.CanEquip(PLAYED_HERO) && item.rarity == Korvath::Common::ResourceRarity::COMMON);
        }
        EXPECT_EQ(kinds, start.kinds);
    }

    // The last case left a boosted player of level 5 without armour, who would get armour. The
    // booster goes before that: the premium slot itself is returned and the stage chances stay.
    GameRegister::Get<Korvath::Services::Boosters::BoosterService>()->SetActiveBoosters({"GUARANTEED_EQUIP_DROP"});
    auto stages = usualStages;
    EXPECT_EQ(enter.CheckSpecialEquipDrop(config, PLAYED_HERO, stages), config.premiumEquipDropSlot);
    EXPECT_EQ(stages, usualStages);
}

TEST_F(RunPlans, TheFirstRepetitionsBossDropsWhatTheHeroWears) {
    Korvath::Model::SceneData run(2);
    run.hero = makeShared<HeroStructure>();
    run.hero->equipment = Korvath::Empty{};
    // There must be a place for each index used below, as the weapon is assigned by its index and
    // not appended.
    run.hero->equipment.resize(6);
    Korvath::Resources::Loot::DropLayout drops;
    auto& enter = *GameRegister::Get<EnterSceneController>();
    enter.PreDistributeFinalBossDrop(drops, run, slot("Amount:1;PossibleDrop:AXE:1"), 20, true);
    EXPECT_TRUE(drops.GetDropByStage(20).empty()) << "he wears nothing";

    // The hero wears a spear, so each axe turns into a spear. The rarity follows the boss's slot
    // up to a limit: plain gives plain, great gives great, and legendary gives great as well,
    // although the worn spear is epic. The layout gathers the drops of all calls, so stage 20
    // lists them in the order of the loop.
    run.hero->equipment[static_cast<size_t>(EquipmentType::WEAPON)] =
        makeShared<EquipmentItem>(CurrencyType::SPEAR_EPIC, int16_t{4});
    for (const char* boss : {"AXE", "AXE_GREAT", "AXE_LEGENDARY"})
        enter.PreDistributeFinalBossDrop(drops, run, slot("Amount:1;PossibleDrop:" + std::string(boss) + ":1"), 20,
                                         true);
    std::vector<CurrencyType> kinds;
    for (const auto& drop : drops.GetDropByStage(20)) kinds.push_back(drop.as<EquipmentItem>()->currency);
    EXPECT_EQ(kinds, (std::vector{CurrencyType::SPEAR, CurrencyType::SPEAR_GREAT, CurrencyType::SPEAR_GREAT}));
}

TEST_F(RunPlans, MerchantsWaitOnFreeStagesFarApart) {
    JsonChapterDef chapter;
    const auto range = [&](int32_t from, int32_t to, StageType type) {
        auto& stages = chapter.stageDefs.emplace_back();
        stages.fromStage = from;
        stages.toStage = to;
        stages.stageType = type;
    };
    range(0, 0, StageType::Start);
    range(1, 9, StageType::Default);
    range(10, 10, StageType::Boss);
    // A plan of 20 stages has the indexes 0 to 19, so this range also reaches one past it.
    range(11, 20, StageType::Default);
    range(20, 20, StageType::Boss);  // behind the plan's end

    // A 0 for the chapter or the hero fits any. For hero 1 in chapter 3 the offers (0, 0) and (3,
    // 1) remain, while (2, 0) belongs to another chapter and (0, 2) to another hero.
    const auto offer = [](MerchantType type, int16_t ofChapter, int16_t hero) {
        const auto merchant = makeShared<MerchantStructure>();
        merchant->type = type;
        const auto slots = makeShared<MerchantChapterStructure>();
        slots->chapter = ofChapter;
        slots->heroId = hero;
        merchant->slotsByChapter = Korvath::Empty{};
        merchant->slotsByChapter.push_back(slots);
        return merchant;
    };
    auto& merchants = *GameRegister::Get<MerchantController>();
    Korvath::Model::SceneData run(manager.GetChapterSceneByNumber(3)->id);
    // The ranges above and the bounds below are written for this length.
    ASSERT_EQ(manager.GetSceneById(run.sceneId).stages, 20);
    run.hero = makeShared<HeroStructure>();
    run.hero->id = PLAYED_HERO;

    Korvath::List<Korvath::Shared<MerchantStructure>> known = Korvath::Empty{};
    known.push_back(offer(MerchantType::EQUIPMENT, 0, 0));
    known.push_back(offer(MerchantType::SCROLL, 3, PLAYED_HERO));
    known.push_back(offer(MerchantType::SCROLL, 2, 0));
    known.push_back(offer(MerchantType::SCROLL, 0, 2));
    profile().SetMerchants(known);
    // The same run is used in each round, so the lists must be replaced and not grow: after 50
    // rounds there are still 2 merchants and 20 stages.
    for (int i = 0; i < 50; ++i) {
        merchants.GenerateMerchantsOnChapter(run, chapter);
        ASSERT_EQ(run.availableMerchants.size(), 2u) << "the others are for another chapter or hero";
        ASSERT_EQ(run.stageTypes.size(), 20u);
        EXPECT_EQ(run.stageTypes[0], StageType::Start);
        EXPECT_EQ(run.stageTypes[10], StageType::Boss);
        for (size_t stage = 0; stage < 20; ++stage)
            EXPECT_TRUE(run.stageTypes[stage] != StageType::Merchant || (stage >= 4 && stage <= 16)) << stage;
    }

    MerchantController::StageTypes plan(20, StageType::Default);
    // Nine merchants are to stand between the stages 4 and 16. Four find a place, on 4, 8, 12 and
    // 16, and the result is the number left over: 9 − 4 = 5.
    EXPECT_EQ(MerchantController::PlaceMerchants(9, 0, 4, 16, 1, plan), 5);
    for (const size_t stage : {4u, 8u, 12u, 16u}) EXPECT_EQ(plan[stage], StageType::Merchant);
    plan.assign(4, StageType::Default);
    EXPECT_EQ(MerchantController::PlaceMerchants(2, 0, 0, 3, 1, plan), 0) << "the first stage keeps nobody away";

    // Merchants are struck out by their type once met, so of the two only the one with scrolls
    // remains.
    run.metMerchants.insert(MerchantType::EQUIPMENT);
    merchants.UpdateAvailableMerchants(run);
    ASSERT_EQ(run.availableMerchants.size(), 1u);
    EXPECT_EQ(run.availableMerchants.front()->type, MerchantType::SCROLL);
}

}  // namespace
