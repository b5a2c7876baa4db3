#pragma once

#include <cstdint>
#include <vector>

#include "data/Enums.h"
#include "protocol/ProfileNames.h"
#include "protocol/Values.h"
#include "runtime/base/Vectors.h"

namespace Korvath::Game::Config {
class IChapterDef;
}
namespace Korvath::Model {
struct SceneData;
class UserProfile;
}  // namespace Korvath::Model
namespace Korvath::Resources {
class ResourceManager;
}

namespace Korvath::Network::Controllers {

// Which merchants a run can meet, and behind which of its stages one waits. The server says what they offer.
class MerchantController {
public:
    using SceneData = Model::SceneData;
    using Merchant = Generated::Korvath::Messages::Structures::MerchantStructure;
    using Offer = Shared<Generated::Korvath::Messages::Structures::MerchantChapterStructure>;
    using StageTypes = std::vector<Game::Config::Chapter::StageType>;

    static constexpr float MerchantMinStageCoeff = 0.2f, MerchantMaxStageCoeff = 0.8f;
    static constexpr int32_t MerchantStageMinInterval = 3;
    static constexpr float MerchantStartSpawnChance = 0.2f;
    static constexpr int32_t MerchantGenerateAttempts = 10;

    MerchantController();

    void GenerateMerchantsOnChapter(SceneData& sceneData, const Game::Config::IChapterDef& chapterDef);
    void PrepareAvailableMerchants(SceneData& sceneData);
    void UpdateAvailableMerchants(SceneData& sceneData);
    // The merchant's first offer for this chapter and hero, or null.
    Offer GetSlotByChapterAndHero(const Merchant& merchant, const SceneData& sceneData) const;
    void RemoveSlotAndValidateMerchants(const Offer& offer, Merchant& merchant, SceneData& sceneData);
    Runtime::Vector3 GetMerchantPosition() const;

    void TryPlaceMerchants(StageTypes& stageTypes, SceneData& sceneData);
    // One pass over the stages; gives how many merchants are still without one.
    static int32_t PlaceMerchants(int32_t merchantsLeft, int32_t lastSpawnStage, int32_t minStageIx, int32_t maxStageIx,
                                  float spawnChance, StageTypes& stageTypes);

private:
    Resources::ResourceManager* resManager;
    Model::UserProfile* userProfile;
};

}  // namespace Korvath::Network::Controllers
