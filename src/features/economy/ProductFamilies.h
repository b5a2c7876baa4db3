#pragma once

#include <string_view>

#include "features/economy/Prices.h"

// What a product is, by its key.
namespace Korvath::GUI::Bank {

Product FindProduct(std::string_view paymentKey);  // null for an unknown key
Product getPaymentResourceByTemplate(std::string_view keyTemplate, int32_t code);

bool IsResourceOfCoinFamily(const Product& product);   // false for none
bool IsResourceOfChestFamily(const Product& product);  // false for none
bool IsResourceOfSpecialOfferFamily(const Product& product);
bool IsResourceOfStarterOfferFamily(const Product& product);
bool IsResourceOfGoldChestFamily(const Product& product);
bool IsResourceOfEpicChestFamily(const Product& product);  // those of the bunch too
bool IsResourceOfEpicChestBunchFamily(const Product& product);
bool IsResourceOfDiscountFamily(const Product& product);
bool IsResourceOfFreeChestFamily(const Product& product);

bool IsDefaultGoldChestResource(const Product& product);
bool IsDefaultEpicChestResource(const Product& product);
bool IsDefaultFreeChestResource(const Product& product);
bool IsDefaultEpicChestBunchResource(const Product& product);
bool IsEnergyByAdsResource(const Product& product);
bool IsRepeatChapterAwardResource(const Product& product);

std::string_view GetDefaultEpicChestBunchPaymentName();
// Each chest that is bought makes the next one cheaper; the last discount stays.
Product GetNextDiscountChestResource(const Product& chest);

// Products that are given once.
bool IsOfferPresent(const UserProfile& profile, const std::string& paymentKey);
bool IsRateAppAvailable(const UserProfile& profile);

}  // namespace Korvath::GUI::Bank
