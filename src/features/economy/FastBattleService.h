#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "data/LootNames.h"
#include "data/Price.h"

namespace Korvath::Model {
class UserProfile;
}
namespace Korvath::Resources::Loot {
class DropSlotParams;
}

namespace Korvath::Services::FastBattle {

// What a chapter costs and brings when it is swept without being played.
struct FastBattleParams {
    using DropSlot = std::shared_ptr<const Resources::Loot::DropSlotParams>;

    const Resources::Loot::FastBattleResource* resource = nullptr;
    Model::Price::PriceSet priceSet;
    int32_t coinsLoot = 0;
    DropSlot scrollDropSlot;
    DropSlot equipDropSlot;
    DropSlot rerollRuneDropSlot;
    DropSlot finalBossDropSlot;

    int32_t Chapter() const;
    std::string ToString() const;
};

class FastBattleService {
public:
    FastBattleService& OnAppInit();  // once the design data is there

    int32_t FastBattleCount() const { return static_cast<int32_t>(fastBattles.size()); }
    const FastBattleParams* GetFastBattleByChapter(int32_t number) const;
    static bool IsFastBattleAllowed(const Model::UserProfile& profile);

    bool isLootOnItsWay = false;  // the server has it already, the player sees it fly home

private:
    void LoadFastBattles();
    static FastBattleParams CreateFastBattle(const Resources::Loot::FastBattleResource& resource);

    std::vector<FastBattleParams> fastBattles;  // from chapter 1 on, without gaps
};

}  // namespace Korvath::Services::FastBattle
