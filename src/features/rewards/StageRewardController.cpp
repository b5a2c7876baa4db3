/*
 * Tells which stage rewards a player can take and fetches them from the server. The profile holds
 * what is taken and how far the player has come, the resource manager holds the milestones, and
 * both are read anew at each question. TakeReward writes the server's answer back to the profile,
 * so later questions reflect it.
 */
#include "features/rewards/StageRewardController.h"

#include "data/ResourceManager.h"
#include "data/UserProfile.h"
#include "features/controllers/Ask.h"
#include "features/rewards/Milestones.h"
#include "features/rewards/ReceiveAwards.h"
#include "protocol/Rewards.h"
#include "services/GameRegister.h"
#include "windows/LoadingPopup.h"

namespace Korvath::Network::Controllers {

using Generated::Korvath::Messages::ErrorEnum;
using Generated::Korvath::Messages::Client::StageRewardRequest;
using Generated::Korvath::Messages::Server::StageRewardResponse;

StageRewardController::StageRewardController()
    : profile(GameRegister::Get<Model::UserProfile>()),
      resourceManager(GameRegister::Get<Resources::ResourceManager>()) {}

bool StageRewardController::IsRewarded(int32_t id) const { return profile->GetStageRewardTaken().contains(id); }

bool StageRewardController::IsAvailableReward(const StageRewardResource& res) const {
    // In chapter 4 with progress 10, a milestone of chapter 3 is reached whatever its stage, one
    // at stage 10 of chapter 4 is too, and one at stage 15 isn't.
    return !IsRewarded(res.id) && Rewards::IsReached(res, profile->GetCurrentChapter(), profile->GetChapterProgress());
}

// The pointers lead to the resource manager's own entries, so the caller doesn't own them.
std::vector<const StageRewardController::StageRewardResource*> StageRewardController::GetAvailableRewards() const {
    std::vector<const StageRewardResource*> available;
    for (const auto& [id, milestone] : resourceManager->GetStageRewardResources())
        if (IsAvailableReward(*milestone)) available.push_back(milestone);
    return available;
}

const StageRewardController::StageRewardResource* StageRewardController::GetAvailableReward() const {
    const auto available = GetAvailableRewards();
    return available.empty() ? nullptr : available.front();
}

const StageRewardController::StageRewardResource* StageRewardController::GetNextReward() const {
    for (const auto& [id, milestone] : resourceManager->GetStageRewardResources())
        if (!Rewards::IsReached(*milestone, profile->GetCurrentChapter(), profile->GetChapterProgress()))
            return milestone;
    return nullptr;
}

// The resource is read before the request leaves, so it needn't outlive the call. The callback is
// copied and runs later.
void StageRewardController::TakeReward(const StageRewardResource& res, Runtime::Action<bool> onTake, bool hasAdsBonus) {
    auto* loading = GameRegister::Get<GUI::Popup::LoadingPopup>();
    loading->Show();
    const auto request = makeShared<StageRewardRequest>();
    request->chapter = res.chapter;
    request->stage = res.stage;
    request->advertisingBonus = hasAdsBonus;
    Ask<StageRewardResponse>(
        request,
        [=, this](const auto& response) {
            loading->Hide();
            if (response->IsOk()) {
                // The server's list replaces the one in the profile before the awards and the
                // signal, so listeners no longer find this reward available. The callback comes
                // last, after everything is in place.
                profile->SetStageRewardTaken(response->stageRewards);
                Rewards::ReceiveAwards(response->awards);
                OnRewardTaken.raise();
            }
            onTake(response->IsOk());
        },
        [=](ErrorEnum) {
            loading->Hide();
            onTake(false);
        });
}

}  // namespace Korvath::Network::Controllers
