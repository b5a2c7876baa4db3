#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "data/Products.h"

namespace Korvath::GUI::Utils {

struct PriceCulture;

// Reads the short texts that say what a product, a letter or a pass gives:
//   "COINS:500;RANDOM_EQUIP:{count:2, categories:[WEAPON], chances:[RARE:70,EPIC:30]}"
// An entry without ":" or with a number that is too large raises an error.
class PaymentHelper {
public:
    using PaymentType = Resources::Payments::PaymentType;
    using PaymentResource = Resources::Payments::PaymentResource;
    static constexpr int32_t COINS_LIMIT_IN_CREDITS = 15;

    static std::vector<PaymentResource::RewardParam> ExtractPaymentParams(std::string_view paymentParams,
                                                                          int32_t chapter);
    // The same for texts from outside: none for one that can't be read.
    static std::optional<std::vector<PaymentResource::RewardParam>> TryExtractPaymentParams(
        std::string_view paymentParams, int32_t chapter);
    static std::vector<::Korvath::Common::ResourceRarity> ExtractChestRarities(std::string_view paymentParams);

    // These read the text's first amount that grows by chapter, and give 0 without one.
    static float GetGrow(std::string_view paymentParams, int32_t chapter);
    static int32_t CreditsToCoins(std::string_view paymentParams, int32_t chapter, int32_t credits,
                                  int32_t creditsPrice);
    static int32_t CoinsToCredits(std::string_view paymentParams, int32_t chapter, int32_t coins, int32_t creditsPrice);

    static std::string_view GetPaymentIconKey(PaymentType type);
    static bool IsEquipment(PaymentType type);
    static bool IsScroll(PaymentType type);
    static bool IsRewardDisplayed(PaymentType type);
    static PaymentType ToRandomPaymentType(::Korvath::Common::CurrencyCategory category);
    static int32_t GetSaleMultiplier(const PaymentResource& product);

    // Learns from one price how the player's store writes them all. Until then they have two decimals and no currency.
    static void InitCurrentCulture(const Runtime::Decimal& price, std::string_view localizedPrice);
    static std::string GetPriceFormattedByCurrentCulture(const Runtime::Decimal& price);

    static const PriceCulture* CurrentCulture;  // null until it is learned
};

}  // namespace Korvath::GUI::Utils
