/*
 * Gathers the constant strings by which the economy code finds products, recognises their families
 * and names price icons. There is no logic here: whole keys go to lookups such as FindProduct, and
 * templates get a number in place of {0} first. The constants are plain character pointers, so
 * comparing two of them with == compares addresses; compare them as std::string_view or
 * std::string.
 */
#pragma once

// The products that the game itself asks for, by the keys of the table of payments, and the parts of keys that tell
// their family.
namespace Korvath::GUI::Bank {

// The three single chests whose credit prices GetDefaultChestPriceInCredits reads as the default
// of their family.
inline constexpr const char* CHEST_GOLD_PAYMENT_KEY = "chest.gold.1";
inline constexpr const char* CHEST_EPIC_PAYMENT_KEY = "chest.epic.1";
inline constexpr const char* CHEST_FREE_PAYMENT_KEY = "chest.free.1";
// The beginning that a family's keys share. "chest.epic" also begins the keys of bunches and
// discounts, so it can't tell a single chest from ten.
inline constexpr const char* CHEST_EPIC_PAYMENT_NAME = "chest.epic";
inline constexpr const char* CHEST_GOLD_PAYMENT_NAME = "chest.gold";
inline constexpr const char* CHEST_FREE_PAYMENT_NAME = "chest.free";
inline constexpr const char* EPIC_CHESTS_KEY_BUNCH_PAYMENT_KEY = "chest.key.epic.10";
// Begins with the whole of "chest.epic.1", so single and bunch must be told apart by the full key,
// not by how it starts.
inline constexpr const char* EPIC_CHESTS_BUNCH_PAYMENT_KEY = "chest.epic.10";
inline constexpr const char* CHEST_GOLD_DISCOUNT_PAYMENT_KEY_TEMPLATE = "chest.gold.discount.{0}";
inline constexpr const char* CHEST_EPIC_DISCOUNT_PAYMENT_KEY_TEMPLATE = "chest.epic.discount.{0}";
inline constexpr const char* CHEST_EPIC_BUNCH_DISCOUNT_PAYMENT_KEY_TEMPLATE = "chest.epic.10.discount.{0}";
inline constexpr const char* CHEST_FREE_DISCOUNT_PAYMENT_KEY_TEMPLATE = "chest.free.discount.{0}";
// The part that the four discount templates above have in common.
inline constexpr const char* DISCOUNT = "discount";
inline constexpr const char* COIN_EXCHANGE_PAYMENT_KEY_TEMPLATE = "coin_exchange.{0}";
// GetOneLifeCost fills in the number of the revival attempt: the second one looks for life.2.
inline constexpr const char* LIFE_BY_CREDITS_PAYMENT_KEY_TEMPLATE = "life.{0}";
// The number is how many tiers are bought at once, so three tiers are one product with its own
// price, battle.pass.tier.3.
inline constexpr const char* BATTLE_PASS_TIER_PAYMENT_KEY_TEMPLATE = "battle.pass.tier.{0}";
inline constexpr const char* CREDITS_BY_ADS_PAYMENT_NAME = "credits.advertising.10";
inline constexpr const char* LIFE_BY_ADS_PAYMENT_NAME = "life.advertising.1";
// EnergyController pays for this one with credits and for the next with a try of ADS_PER_DAY.
inline constexpr const char* ENERGY_BY_CREDITS_PAYMENT_NAME = "energy.20";
inline constexpr const char* ENERGY_BY_ADS_PAYMENT_NAME = "energy.5";
inline constexpr const char* WHEEL_BY_ADS_PAYMENT_NAME = "wheel.advertising.";  // and the number of the chapter
inline constexpr const char* FIRST_PAYMENT_REWARD_PAYMENT_NAME = "first.payment.reward.1";
// Priced in credits and in ability tokens; Prices.cpp asks for both.
inline constexpr const char* ABILITY_SPIN_PAYMENT_NAME = "ability.spin.1";
inline constexpr const char* NPC_ABILITY_PAYMENT_NAME = "npc.ability.1";
inline constexpr const char* REPEAT_CHAPTER_AWARD_PAYMENT_NAME = "repeat.chapter.award.1";
inline constexpr const char* REPEAT_CHAPTER_AWARD_ADS_PAYMENT_NAME = "repeat.chapter.award.ads.1";
inline constexpr const char* REPEAT_CHAPTER_AWARD_CREDITS_PAYMENT_NAME = "repeat.chapter.award.credits.1";
inline constexpr const char* RATE_APP_REWARD_PAYMENT_NAME = "rate.app.reward.1";
// GetPriceIcon uses this one for both kinds of advertising price.
inline constexpr const char* ADVERTISING_ICON_NAME = "advertising";
inline constexpr const char* CRYSTAL_ICON_NAME = "crystalIcon";
inline constexpr const char* COIN_ICON_NAME = "coinIcon";
// Serves as the icon's name as well when a price is in chest keys.
inline constexpr const char* GOLD_CHEST_KEY_NAME = "gold_chest_key";
inline constexpr const char* EPIC_CHEST_KEY_NAME = "epic_chest_key";
inline constexpr const char* CHEST = "chest";
inline constexpr const char* TALENTS = "talents";
inline constexpr const char* FAST_BATTLE = "fast_battle";
inline constexpr const char* COIN = "coin";
inline constexpr const char* BUNDLE_STARTER_PAYMENT_NAME = "qel.bundle.starter";
inline constexpr const char* OFFER_KEY_NAME = "qel.offer";
inline constexpr const char* BATTLE_PASS_BASE_TO_SILVER = "qel.battle.pass.1";
inline constexpr const char* BATTLE_PASS_SILVER_TO_GOLD = "qel.battle.pass.2";
inline constexpr const char* BATTLE_PASS_BASE_TO_GOLD = "qel.battle.pass.3";
inline constexpr const char* COINS_GROWING_1 = "coins.growing.1";
inline constexpr const char* COINS_GROWING_3 = "coins.growing.3";

}  // namespace Korvath::GUI::Bank
