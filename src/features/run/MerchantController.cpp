/*
 * Decides which merchants a run can meet and behind which stages they wait.
 * GenerateMerchantsOnChapter turns the chapter's definition into one type per stage, then hands
 * the table to TryPlaceMerchants, which claims stages that are still Default. The merchants come
 * from the user's profile, filtered by chapter, hero and those already met; the same filter runs
 * again after an offer is removed. The results live in SceneData, as availableMerchants and
 * stageTypes.
 */
#include "features/run/MerchantController.h"

#include <algorithm>
#include <cstdlib>

#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "data/SceneData.h"
#include "data/UserProfile.h"
#include "game/config/IChapterDef.h"
#include "game/run/SceneObjects.h"
#include "protocol/Profile.h"
#include "runtime/base/Console.h"
#include "runtime/base/Random.h"
#include "runtime/physics/Collider.h"
#include "runtime/scene/SceneObject.h"
#include "services/GameRegister.h"

namespace Korvath::Network::Controllers {

using Game::Config::Chapter::StageType;

namespace {

constexpr float FROM_WALL = 0.8f;

// A chapter may name its last stage, which no plan holds: nobody waits behind it.
void Mark(MerchantController::StageTypes& stageTypes, int32_t stage, StageType type) {
    if (stage >= 0 && stage < static_cast<int32_t>(stageTypes.size())) stageTypes[static_cast<size_t>(stage)] = type;
}

}  // namespace

MerchantController::MerchantController()
    : resManager(GameRegister::Get<Resources::ResourceManager>()),
      userProfile(GameRegister::Get<Model::UserProfile>()) {}

void MerchantController::GenerateMerchantsOnChapter(SceneData& sceneData, const Game::Config::IChapterDef& chapterDef) {
    StageTypes stageTypes(static_cast<size_t>(resManager->GetSceneById(sceneData.sceneId).stages), StageType::Default);
    chapterDef.IterateStageDefs([&](const Game::Config::Chapter::IChapterRegularStageDef& range) {
        // A range leaves out its end: 4 to 7 marks 4, 5 and 6. With equal ends the loop below
        // would mark nothing, so 4 to 4 is marked here.
        if (range.FromStage() == range.ToStage()) Mark(stageTypes, range.FromStage(), range.StageType());
        for (int32_t stage = range.FromStage(); stage < range.ToStage(); ++stage)
            Mark(stageTypes, stage, range.StageType());
    });
    // Bosses come after the ranges to overrule them, and before the merchants so that none takes a
    // boss's stage.
    if (const auto* bosses = chapterDef.BossDef())
        for (const int32_t stage : bosses->Stages()) Mark(stageTypes, stage, StageType::Boss);
    TryPlaceMerchants(stageTypes, sceneData);
    sceneData.stageTypes = std::move(stageTypes);
}

void MerchantController::TryPlaceMerchants(StageTypes& stageTypes, SceneData& sceneData) {
    PrepareAvailableMerchants(sceneData);
    auto left = static_cast<int32_t>(sceneData.availableMerchants.size());
    const auto count = static_cast<float>(stageTypes.size());
    // Merchants wait in the middle of the run: with 20 stages the window is 4 to 16, both ends
    // included.
    const auto minIx = static_cast<int32_t>(count * MerchantMinStageCoeff);
    const auto maxIx = static_cast<int32_t>(count * MerchantMaxStageCoeff);
    // One pass can leave merchants over, so the same window is tried again, up to ten times. Each
    // pass starts with 0 as the last spawn stage, which means none yet.
    for (int32_t pass = 0; pass < MerchantGenerateAttempts && left > 0; ++pass)
        left = PlaceMerchants(left, 0, minIx, maxIx, MerchantStartSpawnChance, stageTypes);
    if (left > 0)
        Runtime::Console::error("Could not place all merchants on stages, number not placed: " + std::to_string(left));
}

int32_t MerchantController::PlaceMerchants(int32_t merchantsLeft, int32_t lastSpawnStage, int32_t minStageIx,
                                           int32_t maxStageIx, float spawnChance, StageTypes& stageTypes) {
    // A run without stages has the window 0 to 0, and only the cap by the table's size keeps the
    // loop from touching an empty table.
    const int32_t end = std::min(maxStageIx + 1, static_cast<int32_t>(stageTypes.size()));
    for (int32_t i = minStageIx; i < end && merchantsLeft > 0; ++i) {
        StageType& type = stageTypes[static_cast<size_t>(i)];
        if (type != StageType::Default || Runtime::Random::range(0, 1) > spawnChance) continue;
        // After a merchant on stage 5, stages 6 to 8 are refused and 9 is the next that can take
        // one.
        if (lastSpawnStage >= 1 && std::abs(lastSpawnStage - i) <= MerchantStageMinInterval) continue;
        type = StageType::Merchant;
        --merchantsLeft;
        lastSpawnStage = i;
    }
    return merchantsLeft;
}

void MerchantController::PrepareAvailableMerchants(SceneData& sceneData) {
    const auto& merchants = userProfile->GetMerchants();
    sceneData.availableMerchants.assign(merchants.begin(), merchants.end());
    UpdateAvailableMerchants(sceneData);
}

// This takes away and never adds; PrepareAvailableMerchants starts again from the profile's full
// list.
void MerchantController::UpdateAvailableMerchants(SceneData& sceneData) {
    std::erase_if(sceneData.availableMerchants, [&](const auto& merchant) {
        return !merchant || !GetSlotByChapterAndHero(*merchant, sceneData) ||
               sceneData.metMerchants.contains(merchant->type);
    });
}

MerchantController::Offer MerchantController::GetSlotByChapterAndHero(const Merchant& merchant,
                                                                      const SceneData& sceneData) const {
    const int32_t chapter = resManager->GetSceneById(sceneData.sceneId).chapterNumber;
    const int32_t hero = sceneData.hero ? sceneData.hero->id : 0;
    // A 0 in an offer fits any chapter or any hero, and the list's order decides: a general offer
    // placed first wins over a later one for this very hero.
    for (const Offer& offer : merchant.slotsByChapter)
        if (offer && (offer->chapter == 0 || offer->chapter == chapter) &&
            (offer->heroId == 0 || offer->heroId == hero))
            return offer;
    return {};
}

void MerchantController::RemoveSlotAndValidateMerchants(const Offer& offer, Merchant& merchant, SceneData& sceneData) {
    if (!offer) return;
    std::erase(merchant.slotsByChapter, offer);
    UpdateAvailableMerchants(sceneData);
}

Runtime::Vector3 MerchantController::GetMerchantPosition() const {
    const auto& area = GameRegister::Get<Korvath::Scene::SceneObjects>()->walkArea;
    if (!area) {
        Runtime::Console::warning("Couldn't align merchant: walkArea is missing!");
        return {};
    }
    // Midway across the area and just inside its far edge in z: a middle at z 10 and a depth of 12
    // give 10 + 6 - 0.8 = 15.2.
    const Runtime::Vector3 middle = area->object().position() + area->center;
    return {middle.x, 0, middle.z + area->bounds().size.z / 2 - FROM_WALL};
}

}  // namespace Korvath::Network::Controllers
