/*
 * Starts a run: makes its scene data, puts it into the profile and settles in advance which items
 * drop at which stages. The equipment slot is chosen first, since a beginner's slot also replaces
 * the stage chances used for scrolls, runes and equipment alike. That slot is then adjusted to the
 * hero and to the item categories before it is distributed. The final boss has a slot of its own,
 * placed at one stage.
 */
#include "features/run/EnterSceneController.h"

#include <algorithm>
#include <memory>

#include "common/MobileLogger.h"
#include "common/RandomUtils.h"
#include "data/Items.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "data/SceneData.h"
#include "data/UserProfile.h"
#include "features/dao/ChapterRunDao.h"
#include "features/run/Boosters.h"
#include "features/run/UserProgressController.h"
#include "protocol/Items.h"
#include "protocol/Profile.h"
#include "services/DebugUtils.h"
#include "services/GameSettings.h"

namespace Korvath::Network::Controllers {

using ::Korvath::Common::BonusType;
using ::Korvath::Common::CurrencyType;
using ::Korvath::Common::EquipmentType;
using ::Korvath::Common::ResourceRarity;
using Quorvane::Logging::MobileLogger;
using Resources::Loot::DropSlotParams;
using Settings::GameSettings;

namespace {

using Amounts = DropSlotParams::Amounts;
using Chances = DropSlotParams::Chances;

const Amounts::Pointer& StartDropAmountChances() {
    // Zero or one item, with equal chances. Built at the first call and then shared as constant
    // data by the slots that use it.
    static const auto chances = std::make_shared<const Amounts>("0:0.5, 1:0.5", DropSlotParams::ParseIntRange);
    return chances;
}
const Amounts::Pointer& GuaranteedStartDropAmount() {
    static const auto chances = std::make_shared<const Amounts>("1:1", DropSlotParams::ParseIntRange);
    return chances;
}
const Amounts::Pointer& StartDropStageChances() {
    // Half the weight lies on stages 3 to 4 and half on 6 to 9.
    static const auto chances = std::make_shared<const Amounts>("3-4:0.5, 6-9:0.5", DropSlotParams::ParseIntRange);
    return chances;
}

// Ids of equipment end in the rarity.
int32_t KindOf(CurrencyType item) { return static_cast<int32_t>(item) / 10 * 10; }
// The last digit: 1234 gives 4, while KindOf gives 1230. Adding a step to a kind makes an id
// again.
int32_t RarityStepOf(CurrencyType item) { return static_cast<int32_t>(item) % 10; }

// A slot that holds nothing has no chances either.
void Distribute(Resources::Loot::DropLayout& layout, const DropSlotParams& slot, const Amounts& stageChances) {
    const int32_t amount = slot.DiceDropAmount();
    if (slot.dropChances) layout.PreDistributeItems(amount, *slot.dropChances, stageChances);
}

}  // namespace

EnterSceneController::EnterSceneController()
    : resourceManager(Get<Resources::ResourceManager>()), progressController(Get<UserProgressController>()) {}

void EnterSceneController::EnterToScene(int32_t id, bool resumeFromSavePoint,
                                        const std::function<void(bool)>& callback) {
    sceneId = static_cast<int16_t>(id);
    // A resumed run keeps the scene data it has; making new data here would dice its drops again.
    if (!resumeFromSavePoint) OnSceneStarted();
    if (callback) callback(true);
}

void EnterSceneController::OnSceneStarted() {
    auto sceneData = std::make_shared<SceneData>(sceneId);
    sceneData->startTimePoint = Get<Dao::ChapterRunDao>()->TimePointNow();
    // A deep copy, so that changes to the hero in the profile don't reach a run that has begun.
    sceneData->hero = profile->GetCurrentHeroStructure()->DeepClone();
    // The profile shares this object, so the layout generated afterwards shows up there too.
    profile->SetSceneData(sceneData);
    if (sceneId > 0) GenerateDropLayout(*sceneData, profile->GetLevel());
}

void EnterSceneController::GenerateDropLayout(SceneData& sceneData, int32_t userProfileLevel) {
    // Emptied first: a scene of chapter 0 or one without a loot config leaves with no drops.
    auto& layout = sceneData.dropLayout = {};
    const auto& scene = resourceManager->GetSceneById(sceneData.sceneId);
    if (scene.chapterNumber == 0) return;

    const auto& repeats = progressController->ChaptersRepeatStat;
    if (repeats == nullptr) MobileLogger::logError("ChaptersRepeatStat is null!", true);
    const int32_t* repeated = repeats.get(scene.chapterNumber);
    // No entry gives 0, and an entry of n gives n + 1. So 1 stands for an entry of 0, the case in
    // which the final boss drops matching items.
    const int32_t repeatCount = repeated ? *repeated + 1 : 0;
    const auto config = resourceManager->GetLootConfig(scene.chapterNumber, userProfileLevel, repeatCount);
    if (!config) return;

    const int32_t heroId = sceneData.hero->id;
    // A local copy, which CheckSpecialEquipDrop may replace; the config itself stays as it is.
    StageChances stageChances = config->stageChances;
    DropSlot equipSlot = CheckSpecialEquipDrop(*config, heroId, stageChances);
    const auto foreignShare = static_cast<float>(GameSettings::ForeignHeroEquipDropChancePercent);
    // Splits the items by whether this hero can wear them. With a foreign share of 20, the two
    // sides are given 80 and 20.
    equipSlot = equipSlot->AdjustChancesByPartition(
        [&](CurrencyType item) { return resourceManager->CanEquip(item, heroId); }, 100 - foreignShare, foreignShare);

    // Scrolls, runes and the category factors wait until equipment is unlocked. The equipment slot
    // below is distributed either way, which is how a beginner gets the first items.
    if (progressController->HasEquipmentUnlocked()) {
        equipSlot = equipSlot->TransformChances(
            [this](const ItemChances& chances) { return ModifyChancesByCurrencyCategory(chances); });
        Distribute(layout, *config->scrollDropSlot, *stageChances);
        layout.PreDistributeItems(config->rerollRuneDropSlot->DiceDropAmount(), BonusType::EQUIP_REROLL_RUNE,
                                  *stageChances);
    }
    Distribute(layout, *equipSlot, *stageChances);
    PreDistributeFinalBossDrop(layout, sceneData, config->finalBossDropSlot, scene.stages, repeatCount == 1);
}

// The order of the cases matters. The booster wins over everything, then comes the usual slot for
// players with equipment unlocked and a high enough level. Of the rest, those without talents get
// no equipment unless the start is boosted, and the others get the beginner's slot.
EnterSceneController::DropSlot EnterSceneController::CheckSpecialEquipDrop(
    const Resources::Loot::ChapterLootConfig& config, int32_t heroId, StageChances& stageChances) {
    using Services::Boosters::BoosterService;
    if (Get<BoosterService>()->HasBooster<Services::Boosters::GuaranteedEquipDropBooster>()) {
        MobileLogger::log("Found BoosterType.GUARANTEED_EQUIP_DROP, using premium equip drop slot", true);
        return config.premiumEquipDropSlot;
    }
    const DropSlot& usual = config.equipDropSlot;
    if (progressController->HasEquipmentUnlocked() && profile->GetLevel() >= MaxGuaranteedStartDropLevel) return usual;
    if (!GameSettings::GameStartBoosted && !progressController->HasTalentsUnlocked()) {
        MobileLogger::log("Beginner's drop: Disable drop of equip until talents are unlocked", true);
        return usual->CapAmount(0);
    }
    try {
        return BeginnersDrop(usual, heroId, stageChances);
    } catch (const std::exception& error) {
        MobileLogger::logError("Failed to generate initial deterministic drop!", error, true);
        Utils::DebugUtils::reportBug(error, false);
        // A failure costs the player the special drop, not the run. BeginnersDrop sets the stage
        // chances after its slot is complete, so an error before that leaves the config's chances
        // in force.
        return usual;
    }
}

// One common item of a kind that the player lacks, early in the run.
EnterSceneController::DropSlot EnterSceneController::BeginnersDrop(const DropSlot& usual, int32_t heroId,
                                                                   StageChances& stageChances) const {
    const bool boosted = GameSettings::GameStartBoosted;
    std::vector<EquipmentType> missing;
    for (const EquipmentType type : UserProgressController::InitialEquipTypes)
        if (!progressController->HasObtainedEquipOfType(type)) missing.push_back(type);
    // Has to come before the resize, which would otherwise add an entry instead of cutting the
    // list down to the first missing type.
    if (missing.empty()) return usual;
    if (boosted) missing.resize(1);

    std::vector<Chances::Entry> items;
    for (const auto* item : resourceManager->FindEquipmentByRarity(ResourceRarity::COMMON))
        if (std::ranges::find(missing, item->inventoryType) != missing.end() && item->CanEquip(heroId))
            items.emplace_back(item->type, 0.25f);
    const int32_t uncertainBelow = boosted ? 1 : DefaultGuaranteedStartDropLevel;
    // Below the level limit the drop is a matter of luck, from it on there is exactly one item. A
    // boosted start lowers the limit to 1.
    const auto& amount = profile->GetLevel() < uncertainBelow ? StartDropAmountChances() : GuaranteedStartDropAmount();
    const auto slot = std::make_shared<const DropSlotParams>(amount, std::make_shared<const Chances>(std::move(items)));
    stageChances = StartDropStageChances();
    MobileLogger::log(Runtime::format("Applied beginner's drop chances: {0} at stages {1}", slot->ToString(),
                                      stageChances->ToString()),
                      true);
    return slot;
}

// Multiplies each weight by its category's factor: 0.25 with a factor of 2 becomes 0.5. The
// weights aren't scaled back to their former sum here.
EnterSceneController::ItemChances EnterSceneController::ModifyChancesByCurrencyCategory(
    const ItemChances& chances) const {
    if (Chances::IsEmpty(chances)) return chances;
    auto entries = chances->Values();
    bool changed = false;
    for (auto& [item, weight] : entries) {
        const float factor =
            resourceManager->GetCurrencyCategoryFactor(resourceManager->GetCurrencyResource(item).category);
        if (factor == 1) continue;
        weight *= factor;
        changed = true;
    }
    // With nothing changed the same object goes back, which saves a copy; otherwise the old one
    // stays as it was, since others may share it.
    return changed ? std::make_shared<const Chances>(std::move(entries)) : chances;
}

void EnterSceneController::PreDistributeFinalBossDrop(Resources::Loot::DropLayout& dropLayout,
                                                      const SceneData& sceneData, const DropSlot& finalBossDropSlot,
                                                      int32_t stage, bool isMatching) {
    if (!finalBossDropSlot || !finalBossDropSlot->dropChances) return;
    const int32_t amount = finalBossDropSlot->DiceDropAmount();
    // The usual case leaves the choice of items to the slot's own chances.
    if (!isMatching) return dropLayout.PreDistributeItemsForStage(amount, *finalBossDropSlot->dropChances, stage);
    for (int32_t i = 0; i < amount; ++i) {
        // Here the dice decide just the rarity, cut to 0 or 1, and the kind comes from what the
        // hero wears. A diced id ending in 3 and a worn item 1234 give 1230 + 1 = 1231. The kind
        // is picked anew for each item, so two drops may differ.
        const int32_t rarity = std::min(RarityStepOf(finalBossDropSlot->dropChances->Dice()), 1);
        const int32_t item = GetMatchingItemId(sceneData.hero) + rarity;
        dropLayout.PreDistributeItem(static_cast<CurrencyType>(item), stage);
    }
}

int32_t EnterSceneController::GetMatchingItemId(const Model::HeroStructureEx::Hero& hero) {
    using namespace Model::HeroStructureEx;
    std::vector<int32_t> worn;
    // Empty slots and items without an id are left out. Each remaining slot adds one kind, with
    // its rarity removed.
    for (const Item& item : {GetWeapon(hero), GetArmor(hero), GetAmulet(hero)})
        if (item && item->currency != CurrencyType{}) worn.push_back(KindOf(item->currency));
    return worn.empty() ? 0 : Quorvane::Utils::RandomUtils::GetRandom(worn);
}

}  // namespace Korvath::Network::Controllers
