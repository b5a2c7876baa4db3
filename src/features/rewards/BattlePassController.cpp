/*
 * Keeps the season and the player's pass, which come separately or together from the handshake, an
 * info answer, a reward answer or a notification, and works out tiers and awards from the pair on
 * each call. Whatever replaces either of them goes through the two Init methods, so that the panel
 * signal follows. Nothing derived is stored, so readers see the new state at once.
 */
#include "features/rewards/BattlePassController.h"

#include <algorithm>

#include "common/Compatibility.h"
#include "common/MobileLogger.h"
#include "features/controllers/Ask.h"
#include "features/economy/BankMessage.h"
#include "features/rewards/ReceiveAwards.h"
#include "network/MainConnection.h"
#include "protocol/BattlePass.h"
#include "runtime/base/Console.h"
#include "services/GameRegister.h"

namespace Korvath::Network::Controllers {

namespace BankMessage = GUI::BankMessage;
using Generated::Korvath::Battlepass::Model::BattlePassReward;
using Generated::Korvath::Messages::ErrorEnum;
using Generated::Korvath::Messages::Client::BattlePassInfoRequest;
using Generated::Korvath::Messages::Client::BattlePassRewardRequest;
using Generated::Korvath::Messages::Server::BattlePassInfoResponse;
using Generated::Korvath::Messages::Server::BattlePassRewardNotification;
using Quorvane::Common::Compatibility::name;
using Quorvane::Logging::MobileLogger;

namespace {

// Serves both a refusal, which may have a message, and a lost answer, which has none.
void onInfoFailed(ErrorEnum error, const Text& message) {
    BankMessage::ShowError(error, message);
    std::string line = "=0= BattlePassInfoResponse error: " + name(error);
    if (!message.empty()) line += ", " + message;
    MobileLogger::logError(line, true);
}

}  // namespace

BattlePassController::BattlePassController() {
    GameRegister::Get<MainConnection>()->AddListener<BattlePassRewardNotification>(
        {this, &BattlePassController::OnBattlePassRewardNotification});
}

void BattlePassController::InitBattlePass(Shared<BattlePassStructure> pass) {
    battlePass = std::move(pass);
    InitPanelVisibility();
}

void BattlePassController::InitBattleSeason(Shared<BattleSeason> season) {
    battleSeason = std::move(season);
    InitPanelVisibility();
}

// Raised on each change of season or pass, even if the visibility stays the same. A null season or
// pass hides the panel.
void BattlePassController::InitPanelVisibility() const { OnPanelVisibility.raise(checkBattlePassAndSeason()); }

void BattlePassController::OnBattlePassRewardNotification(const Shared<BasicCommand>& command) {
    const auto notification = command.as<BattlePassRewardNotification>();
    if (!notification) return;
    // The new pass is in place before the rewards are granted and OnRewarded is raised, so
    // listeners read the updated state. They are told even when there are no rewards.
    InitBattlePass(notification->pass);
    if (!notification->rewards.empty()) Rewards::GrantAwards(Rewards::StackAwards(notification->rewards));
    OnRewarded.raise();
}

void BattlePassController::RefreshBattlePassInfo() {
    if (!BankMessage::CheckServerReachable()) return;
    Ask<BattlePassInfoResponse>(
        makeShared<BattlePassInfoRequest>(), [this](const auto& response) { OnBattlePassInfo(*response); },
        [](ErrorEnum error) { onInfoFailed(error, {}); });
}

void BattlePassController::OnBattlePassInfo(const BattlePassInfoResponse& response) {
    if (!response.IsOk()) return onInfoFailed(response.ErrEnum(), response.errMessage);
    // The signal is raised twice. The first time the new season is held against the pass from
    // before, so only the second value, after the pass, is final.
    InitBattleSeason(response.season);
    InitBattlePass(response.pass);
}

// Ends in one of the two callbacks. If the server can't be reached, the failure callback runs
// before this method returns.
void BattlePassController::SendBattlePassRewardRequest(
    int32_t tierIx, int32_t gradeId, Runtime::Action<const Shared<BattlePassRewardResponse>&> onSuccesRewardResponse,
    Runtime::Action<> onFailRewardResponse) {
    if (!BankMessage::CheckServerReachable()) return onFailRewardResponse();
    const auto request = makeShared<BattlePassRewardRequest>();
    request->tierIx = tierIx;
    request->gradeId = gradeId;
    Ask<BattlePassRewardResponse>(
        request,
        [=, this](const auto& response) {
            if (!response->IsOk()) {
                BankMessage::ShowError(response->ErrEnum(), {}, [&](const std::string& shown) {
                    Runtime::Console::error("=0= OnBattlePassRewardRequest error: " + shown + ", " +
                                            response->errMessage);
                });
                return onFailRewardResponse();
            }
            // Stored before the callback, which can then ask this controller which awards are
            // taken.
            InitBattlePass(response->pass);
            Runtime::Console::info("=0= OnBattlePassRewardRequest, SUCCESS, BattlePassRewardResponse: " +
                                   response->ToString());
            onSuccesRewardResponse(response);
        },
        [onFailRewardResponse](ErrorEnum error) {
            BankMessage::ShowError(error);
            onFailRewardResponse();
        });
}

// Does nothing without a pass, and raises no signal: whoever adds progress has to refresh what
// shows it.
void BattlePassController::AddProgress(int32_t progress) {
    if (battlePass) battlePass->taskProgress += progress;
}

bool BattlePassController::IsUnlocked(BattlePassGrade grade) const {
    return battlePass && battlePass->IsUnlocked(grade);
}

int32_t BattlePassController::GetUnlockedTiersCount() const {
    return HasBoth() ? Rewards::FinishedTiers(*battleSeason, battlePass->taskProgress) : 0;
}

// A tier with offset 100 and amount 50 ends at 150, so a progress of 120 leaves 30. Zero means
// either that there is no tier left or that the data isn't there yet.
int32_t BattlePassController::GetRemainingAmountForNextTier() const {
    if (!HasBoth()) return 0;
    const auto tier = battleSeason->GetTierByProgress(battlePass->taskProgress);
    return tier ? tier->offset + tier->amount - battlePass->taskProgress : 0;
}

float BattlePassController::GetRelativeProgress() const {
    if (!HasBoth()) return 0;
    const auto tier = battleSeason->GetTierByProgress(battlePass->taskProgress);
    // Past the last tier the bar is full. The check of the amount also keeps the division below
    // from dividing by zero.
    if (!tier || tier->amount <= 0) return 1;
    // Offset 100, amount 50 and progress 120 give 20 / 50 = 0.4.
    return static_cast<float>(battlePass->taskProgress - tier->offset) / static_cast<float>(tier->amount);
}

// No tier for the progress means that all are finished. Without season or pass it is false, so
// missing data doesn't look like a completed pass.
bool BattlePassController::IsTaskComplete() const {
    return HasBoth() && !battleSeason->GetTierByProgress(battlePass->taskProgress);
}

// Locked while either part is missing, so nothing can be claimed before the data is there.
bool BattlePassController::IsAwardLocked(int32_t tierIx, BattlePassGrade grade) const {
    return !HasBoth() || Rewards::IsAwardLocked(*battleSeason, *battlePass, tierIx, grade);
}

bool BattlePassController::IsAwardTaken(int32_t tierIx, BattlePassGrade grade) const {
    return battlePass && battlePass->IsAwardTaken(tierIx, grade);
}

// Counts pairs of tier and grade, with tiers from 0. Three finished tiers with two unlocked grades
// make 6, and with 4 of them taken 2 remain.
int32_t BattlePassController::GetAwailableAwards() const {
    int32_t count = 0;
    for (int32_t tier = 0; tier < GetUnlockedTiersCount(); ++tier)
        count += static_cast<int32_t>(std::ranges::count_if(Rewards::PASS_GRADES, [&](BattlePassGrade grade) {
            // The pass can be read without a check here: without it there are no unlocked tiers
            // and the loop doesn't run.
            return battlePass->IsUnlocked(grade) && !battlePass->IsAwardTaken(tier, grade);
        }));
    return count;
}

int32_t BattlePassController::GetSeasonEndTime() const { return battlePass ? battlePass->seasonEndTime : 0; }

// The ids must agree as well, since a pass of an earlier season may still be held. The tier
// methods ask only that both are there.
bool BattlePassController::checkBattlePassAndSeason() const {
    return HasBoth() && battlePass->seasonId == battleSeason->id;
}

}  // namespace Korvath::Network::Controllers
