/*
 * Writes the values of a handshake over the loaded design data. Scenes and products are changed in
 * place, so whoever holds them sees the new values; the disassembling, sandbox and factor tables
 * are replaced whole. Scenes and products have to be indexed beforehand, because a change is
 * matched to an existing entry and otherwise skipped. The payment and difficulty updates log and
 * report a standard exception and don't pass it on to the caller.
 */
#include "data/ABTestGroup.h"
#include "data/DataProvider.h"
#include "data/ResourceTables.h"
#include "data/UserProfile.h"
#include "runtime/base/Console.h"
#include "services/DebugUtils.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"

// What the server changes in the design data, with each handshake.
namespace Korvath::Resources {

using Common::ResourceRarity;
using Generated::Korvath::Messages::Structures::PaymentStructure;
using Generated::Korvath::Messages::Structures::SceneStructure;
namespace Console = Runtime::Console;

void ResourceManager::InitDisassembling(List<Slot<Disassembling>> config) {
    tables->disassembleConfig = std::move(config);
}
// Counts slots, filled or not: a list with nothing but empty slots is still enabled, although
// GetDisassemblingResource then gives null for each rarity.
bool ResourceManager::IsDisassemblingEnabled() const { return !tables->disassembleConfig.empty(); }

// The first filled slot with the rarity wins, so a later duplicate has no effect.
const ResourceManager::Disassembling* ResourceManager::GetDisassemblingResource(ResourceRarity rarity) const {
    for (const auto& row : tables->disassembleConfig)
        if (row.has_value() && row->rarity == rarity) return &*row;
    return nullptr;
}

void ResourceManager::InitPaymentsDiffResources(const List<Shared<PaymentStructure>>& payments) {
    for (const auto& change : payments) {
        if (!change) continue;
        // Points to the map's shared pointer, which is why the product itself is reached with two
        // dereferences below.
        const auto* product = tables->paymentResources.get(change->paymentKey);
        if (!product) {
            Console::error("An element with the key[" + change->paymentKey + "] NOT exists in the dictionary.");
            continue;
        }
        // Tried on a copy first: a row that can't be read leaves the product as it was and stops no other.
        try {
            PaymentResource changed = **product;
            // The server's values go in before the products and prices are worked out again, so
            // that nothing is derived from the old ones.
            changed.priceString = change->priceString;
            changed.paymentParams = change->paymentParams;
            changed.isActive = change->isActive;
            changed.InitProductsByParams();
            changed.ResetSortedPricesByPriority();
            // The result is dropped on purpose. Called here, a failure hits the copy inside the
            // try and not a later reader of the product.
            if (!changed.IsPayment()) changed.GetSortedPricesByPriority();
            **product = std::move(changed);
        } catch (const std::exception& error) {
            Console::error("The server's change of the product {0} can't be read: {1}", change->paymentKey,
                           error.what());
            Utils::DebugUtils::reportBug(error, false);
        }
    }
}

void ResourceManager::ApplyScenes(const List<Shared<SceneStructure>>& scenes) {
    if (scenes.empty()) return;
    Console::info("Applying {0} scene difficulty settings", scenes.size());
    // Used just for the log line, yet the profile must already be registered, since it is
    // dereferenced unchecked. Only the group may be absent.
    const auto& group = GameRegister::Get<Model::UserProfile>()->abGroup;
    Console::info("{0} UpdateDifficultyParamsFromServer: ChapterLootBoosted={1} abGroup={2}",
                  Runtime::typeName<ResourceManager>(), Settings::GameSettings::ChapterLootBoosted,
                  group ? group->ToString() : "");
    for (const auto& change : scenes) {
        if (!change) continue;
        // The server names a scene by its chapter number, so a scene outside this index can't be
        // changed from here.
        SceneResource* scene = find(tables->chapterSceneByNumber, change->chapterNumber);
        if (!scene) continue;
        // Each of these fields is overwritten without a test, so the server has to send the full
        // set: a 0 counts as a value and not as "unchanged".
        scene->coinsPerMinute = change->coinsPerMinute;
        scene->expBonus = change->expBonus;
        scene->timeRewardBonusAllowed = change->timeRewardBonusAllowed;
        scene->enemyHpSettings = change->enemyHpSettings;
        scene->enemyDamageSettings = change->enemyDamageSettings;
        scene->enemyAttackSpeedSettings = change->enemyAttackSpeedSettings;
        scene->enemyMissileSpeedSettings = change->enemyMissileSpeedSettings;
        scene->coinDropSettings = change->coinDropSettings;
    }
}

// The order matters on failure: an error in the scenes skips the factors and the sandbox, while an
// error in the sandbox leaves the other two applied.
void ResourceManager::UpdateDifficultyParamsFromServer(
    const List<Shared<SceneStructure>>& scenes,
    const List<Slot<Generated::Korvath::Resources::SandboxSettingsResource>>& sandbox,
    const Map<int32_t, float>& categoryFactors) {
    try {
        ApplyScenes(scenes);
        // Null means that no factors were sent and keeps the old ones. An empty map that isn't
        // null replaces them.
        if (!(categoryFactors == nullptr)) tables->currencyCategoryFactors = categoryFactors;
        // Leaves the method, so a step that must also run without sandbox settings belongs above
        // this line.
        if (sandbox.empty()) return;
        Console::info("Applying {0} sandbox settings", sandbox.size());
        // Collected aside and swapped in at the end, so a row that fails to convert leaves the
        // former settings whole. Empty slots are dropped.
        std::vector<Shared<const SandboxSettingsResource>> rows;
        for (const auto& row : sandbox)
            if (row) rows.push_back(SandboxSettingsResource::FromStructure(*row));
        tables->sandboxSettings = std::move(rows);
    } catch (const std::exception& error) {
        Console::exception(error);
        Utils::DebugUtils::reportBug(error, true);
    }
}

// Builds only the chapter loot again. Without a data provider the present loot stays.
void ResourceManager::ReinitForChapterLootBoosted() {
    if (const auto data = DataProvider::Instance()) InitLootByChapter(*data);
}

}  // namespace Korvath::Resources
