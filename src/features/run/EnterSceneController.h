#pragma once

#include <cstdint>
#include <functional>

#include "data/ChapterLootConfig.h"
#include "data/HeroStructureEx.h"
#include "features/controllers/AbstractController.h"

namespace Korvath::Model {
struct SceneData;
}
namespace Korvath::Resources {
class ResourceManager;
}
namespace Korvath::Resources::Loot {
class DropLayout;
}

namespace Korvath::Network::Controllers {

class UserProgressController;

// Begins a run: its data, its hero, and what it will drop. All of it is decided here, without the server.
class EnterSceneController : public AbstractController {
public:
    using SceneData = Model::SceneData;
    using DropSlot = Resources::Loot::DropSlotParams::Pointer;
    using ItemChances = Resources::Loot::DropSlotParams::Chances::Pointer;
    using StageChances = Resources::Loot::DropSlotParams::Amounts::Pointer;
    static constexpr int32_t DefaultGuaranteedStartDropLevel = 3, MaxGuaranteedStartDropLevel = 5;

    EnterSceneController();

    void EnterToScene(int32_t id, bool resumeFromSavePoint, const std::function<void(bool)>& callback);
    void OnSceneStarted();
    void GenerateDropLayout(SceneData& sceneData, int32_t userProfileLevel);

    // The equipment slot after the rules for boosters and beginners, who also get other stages.
    DropSlot CheckSpecialEquipDrop(const Resources::Loot::ChapterLootConfig& config, int32_t heroId,
                                   StageChances& stageChances);
    void PreDistributeFinalBossDrop(Resources::Loot::DropLayout& dropLayout, const SceneData& sceneData,
                                    const DropSlot& finalBossDropSlot, int32_t stage, bool isMatching);
    // A kind that the hero wears, without its rarity; 0 for one who wears none.
    static int32_t GetMatchingItemId(const Model::HeroStructureEx::Hero& hero);
    ItemChances ModifyChancesByCurrencyCategory(const ItemChances& chances) const;

private:
    DropSlot BeginnersDrop(const DropSlot& usual, int32_t heroId, StageChances& stageChances) const;

    Resources::ResourceManager* resourceManager;
    UserProgressController* progressController;
    int16_t sceneId = 0;
};

}  // namespace Korvath::Network::Controllers
