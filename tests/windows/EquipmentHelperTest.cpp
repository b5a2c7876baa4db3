/*
 * Checks when an item can be upgraded: the scrolls of its kind, the coins and a level below the
 * item's limit are all required. The price comes from the game data, so the test follows changes
 * to it.
 */
#include "windows/EquipmentHelper.h"

#include "../data/GameData.h"

using Korvath::Common::CurrencyType;
using Korvath::GUI::Utils::EquipmentHelper;

class EquipmentHelperTest : public GameData {};

TEST_F(EquipmentHelperTest, AsksForScrollsCoinsAndALevelToReach) {
    initialize();
    auto* profile = Korvath::GameRegister::Get<Korvath::Model::UserProfile>();
    const auto* price = manager.GetEquipmentLevelResource(3);
    EXPECT_FALSE(EquipmentHelper::IsUpdateAvailable(CurrencyType::SPEAR, 3));
    profile->SetScroll(CurrencyType::WEAPON_SCROLL, price->scrolls);
    // One coin short must refuse, and the coin added below reaches the price exactly, which is
    // enough.
    profile->SetCoins(price->coins - 1);
    EXPECT_FALSE(EquipmentHelper::IsUpdateAvailable(CurrencyType::SPEAR, 3));
    profile->AddCoins(1);
    EXPECT_TRUE(EquipmentHelper::IsUpdateAvailable(CurrencyType::SPEAR, 3));
    EXPECT_FALSE(EquipmentHelper::IsUpdateAvailable(CurrencyType::BULL_RING, 3)) << "other scrolls";

    // Plenty of both leaves the item's level limit as the deciding condition.
    profile->SetScroll(CurrencyType::WEAPON_SCROLL, 1000);
    profile->SetCoins(1000000);
    EXPECT_FALSE(EquipmentHelper::IsUpdateAvailable(CurrencyType::SPEAR, 10)) << "a common item ends at level 10";
    EXPECT_TRUE(EquipmentHelper::IsUpdateAvailable(static_cast<CurrencyType>(8301), 10));
    EXPECT_FALSE(EquipmentHelper::IsUpdateAvailable(static_cast<CurrencyType>(29999), 1));
}
