#pragma once

#include "features/rewards/PassRules.h"
#include "network/IConnection.h"
#include "protocol/BattlePassNames.h"
#include "protocol/EnumsNames.h"

namespace Korvath::Network::Controllers {

// The season as the handshake tells it, and the player's pass in it. Until both are there, no tier is finished and no
// award waits.
class BattlePassController {
public:
    using BattlePassGrade = Rewards::BattlePassGrade;
    using BattlePassStructure = Rewards::BattlePassStructure;
    using BattleSeason = Rewards::BattleSeason;
    using BattlePassRewardResponse = Generated::Korvath::Messages::Server::BattlePassRewardResponse;

    static constexpr int32_t ALL_ITEMS_CODE = -1;  // for tier and grade alike

    BattlePassController();

    void InitBattlePass(Shared<BattlePassStructure> pass);
    void InitBattleSeason(Shared<BattleSeason> season);
    void InitPanelVisibility() const;  // the map's panel: there while the pass is one of this season
    void RefreshBattlePassInfo();
    // Who asks grants the rewards of the answer.
    void SendBattlePassRewardRequest(int32_t tierIx, int32_t gradeId,
                                     Runtime::Action<const Shared<BattlePassRewardResponse>&> onSuccesRewardResponse,
                                     Runtime::Action<> onFailRewardResponse);
    void AddProgress(int32_t progress);  // that was bought

    const Shared<BattleSeason>& GetBattleSeason() const { return battleSeason; }
    const Shared<BattlePassStructure>& GetBattlePass() const { return battlePass; }
    bool IsUnlocked(BattlePassGrade grade) const;  // the player's pass is as good
    int32_t GetUnlockedTiersCount() const;
    int32_t GetRemainingAmountForNextTier() const;
    float GetRelativeProgress() const;  // within the tier
    bool IsTaskComplete() const;
    bool IsAwardLocked(int32_t tierIx, BattlePassGrade grade) const;
    bool IsAwardTaken(int32_t tierIx, BattlePassGrade grade) const;
    int32_t GetAwailableAwards() const;  // that could be taken now
    int32_t GetSeasonEndTime() const;
    bool checkBattlePassAndSeason() const;  // both are there and belong together

    Runtime::Signal<bool> OnPanelVisibility;
    Runtime::Signal<> OnRewarded;  // by the server, unasked

private:
    void OnBattlePassRewardNotification(const Shared<BasicCommand>& command);
    void OnBattlePassInfo(const Generated::Korvath::Messages::Server::BattlePassInfoResponse& response);
    bool HasBoth() const { return battleSeason && battlePass; }

    Shared<BattleSeason> battleSeason;
    Shared<BattlePassStructure> battlePass;
};

}  // namespace Korvath::Network::Controllers
