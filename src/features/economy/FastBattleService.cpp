/*
 * Builds the list of fast battles from the design data and looks them up by chapter. OnAppInit has
 * to run after the ResourceManager has its rows; until then the list is empty and each lookup
 * gives null. Each entry joins the parsed price and drop slots with a pointer to the row they came
 * from.
 */
#include "features/economy/FastBattleService.h"

#include <algorithm>

#include "data/DropSlotParams.h"
#include "data/Loot.h"
#include "data/ResourceManager.h"
#include "data/UserProfile.h"
#include "runtime/base/Console.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"

namespace Korvath::Services::FastBattle {

// Read from the row, so `resource` must be set; ToString and the lookup by chapter depend on it
// too.
int32_t FastBattleParams::Chapter() const { return resource->chapter; }

std::string FastBattleParams::ToString() const {
    return Runtime::format("FastBattleParams{chapter={0}, price={1}, coinsLoot={2}}", Chapter(), priceSet.ToString(),
                           coinsLoot);
}

FastBattleService& FastBattleService::OnAppInit() {
    LoadFastBattles();
    return *this;
}

void FastBattleService::LoadFastBattles() {
    const auto* resources = GameRegister::Get<Resources::ResourceManager>();
    // Loading again starts from nothing, and pointers that GetFastBattleByChapter gave out before
    // become invalid.
    fastBattles.clear();
    // Ends at the first chapter without a row: with rows for 1, 2 and 4 the list holds two
    // entries.
    for (int32_t chapter = 1; const auto* row = resources->GetFastBattleByChapter(chapter); ++chapter) {
        try {
            fastBattles.push_back(CreateFastBattle(*row));
        } catch (const Runtime::Error& error) {
            // An unreadable row ends the loading but keeps the chapters before it. Going on
            // instead would leave a gap in the list.
            return Runtime::Console::error("The fast battle of chapter {0} can't be read: {1}", chapter, error.what());
        }
    }
}

FastBattleParams FastBattleService::CreateFastBattle(const Resources::Loot::FastBattleResource& resource) {
    auto& resources = *GameRegister::Get<Resources::ResourceManager>();
    const auto slot = [&](std::string_view text) {
        return Resources::Loot::LootConfigParser::ParseDropSlot(text, resources);
    };
    FastBattleParams params;
    // Only the address is kept, so the row must live as long as the entry does.
    params.resource = &resource;
    params.coinsLoot = resource.minCoins;
    params.priceSet.ParseText(resource.price);
    params.scrollDropSlot = slot(resource.scrollDropSlotParams);
    params.equipDropSlot = slot(resource.equipDropSlotParams);
    params.rerollRuneDropSlot = slot(resource.rerollRuneSlotParams);
    params.finalBossDropSlot = slot(resource.finalBossDropSlotParams);
    return params;
}

const FastBattleParams* FastBattleService::GetFastBattleByChapter(int32_t number) const {
    const auto found = std::ranges::find(fastBattles, number, &FastBattleParams::Chapter);
    // Points into the vector; null for a chapter that wasn't loaded.
    return found == fastBattles.end() ? nullptr : &*found;
}

// Needs the switch in the settings and a current chapter of at least 2.
bool FastBattleService::IsFastBattleAllowed(const Model::UserProfile& profile) {
    return Settings::GameSettings::FastBattleEnabled && profile.GetCurrentChapter() > 1;
}

}  // namespace Korvath::Services::FastBattle
