#pragma once

#include <string>

#include "data/PriceByPriority.h"
#include "data/ProductsNames.h"
#include "protocol/Values.h"

namespace Korvath::Model {
class UserProfile;
namespace Price {
class Price;
}
}  // namespace Korvath::Model

// What a product costs and what the player has for it.
namespace Korvath::GUI::Bank {

using Product = Shared<Resources::Payments::PaymentResource>;
using Generated::Korvath::Common::WithdrawKindEnum;
using Model::UserProfile;

// 0 where the product has no such price; every video costs 1.
int32_t GetPriceByKind(const Product& product, WithdrawKindEnum kind);
bool HasPriceByKind(const Product& product, WithdrawKindEnum kind);
// Raises what is wrong with a price that can't be paid here: a text that can't be read, or real money. What costs money
// can be had for nothing alone.
void CheckPrice(const Product& product, WithdrawKindEnum kind);

// The price that a shop shows: a video, one of the day's tries, what the player holds, credits. None when a product
// that he holds nothing for can't be had for credits.
Slot<PriceByPriority> GetPriceByPriority(const UserProfile& profile, const Product& product);
Slot<PriceByPriority> GetPriceByPriorityAvoidAds(const UserProfile& profile, const Product& product);
// These three need a product that has such a price.
int32_t GetPriorityPriceValue(const UserProfile& profile, const Product& product);
WithdrawKindEnum GetPriorityPriceKind(const UserProfile& profile, const Product& product);
bool IsEnoughMoneyInProfile(const UserProfile& profile, const Product& product);

int32_t GetMoneyFromProfile(const UserProfile& profile, WithdrawKindEnum kind);
// Videos and tries that are left count too.
int32_t GetMoneyFromProfile(const UserProfile& profile, WithdrawKindEnum kind, const Product& product);
bool IsEnoughMoneyInProfileByKind(const UserProfile& profile, const Product& product, WithdrawKindEnum kind);
bool isEnoughAbilityTokens(const UserProfile& profile);
// The first part of the price that the player can't pay; NONE when he can pay all.
WithdrawKindEnum GetMissingMoneyTypeInProfile(const UserProfile& profile, const Model::Price::Price& price);

// Fixed prices.
int32_t GetOneLifeCost(int32_t revivalAttemptNumber);
int32_t GetBattlePassTierCost(int32_t tiersCount);
int32_t GetAbilitySpinCostInCredits();
int32_t GetAbilitySpinCostInTokens();
int32_t GetNpcAbilityCostInCredits();
// Beside a discounted price.
int32_t GetDefaultChestPriceInCredits(const Product& chest);

// The picture beside a price; empty for kinds without one.
std::string GetPriceIcon(WithdrawKindEnum priceKind);

}  // namespace Korvath::GUI::Bank
