#pragma once

#include <vector>

#include "data/ProgressNames.h"
#include "runtime/base/Signal.h"

namespace Korvath::Model {
class UserProfile;
}
namespace Korvath::Resources {
class ResourceManager;
}

namespace Korvath::Network::Controllers {

// The rewards for the first time that certain stages are reached, in the order of the design table.
class StageRewardController {
public:
    using StageRewardResource = Resources::StageRewardResource;

    StageRewardController();

    bool IsRewarded(int32_t id) const;
    bool IsAvailableReward(const StageRewardResource& res) const;  // reached, and not taken yet
    std::vector<const StageRewardResource*> GetAvailableRewards() const;
    int32_t GetAvailableRewardsCount() const { return static_cast<int32_t>(GetAvailableRewards().size()); }
    const StageRewardResource* GetAvailableReward() const;  // the first one, or none
    const StageRewardResource* GetNextReward() const;       // the first one that isn't reached yet, or none

    // The callback learns whether the server agreed; without an answer it gets false, too.
    void TakeReward(const StageRewardResource& res, Runtime::Action<bool> onTake, bool hasAdsBonus);

    Runtime::Signal<> OnRewardTaken;

private:
    Model::UserProfile* profile;
    Resources::ResourceManager* resourceManager;
};

}  // namespace Korvath::Network::Controllers
