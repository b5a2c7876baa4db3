/*
 * Classifies products by text in their payment keys and finds products by key or by a numbered key
 * template. Family tests look for a part of the key, while the IsDefault tests compare the whole
 * of it. GetNextDiscountChestResource joins both halves: it classifies a chest, fills in the
 * matching discount template and looks the result up in the ResourceManager. The last two
 * functions ask the profile which offers it already lists.
 */
#include "features/economy/ProductFamilies.h"

#include "data/DesignText.h"
#include "data/Products.h"
#include "data/ResourceManager.h"
#include "data/UserProfile.h"
#include "features/economy/PaymentKeys.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"

namespace Korvath::GUI::Bank {

namespace {

// The text may stand anywhere in the key, not just at its start. The product is dereferenced, so a
// caller that may hold null has to test it first, as the coin and chest families do.
bool hasInKey(const Product& product, std::string_view text) { return product->paymentKey.find(text) != Text::npos; }

const char* discountsOf(const Product& chest) {
    if (IsResourceOfFreeChestFamily(chest)) return CHEST_FREE_DISCOUNT_PAYMENT_KEY_TEMPLATE;
    if (IsResourceOfEpicChestBunchFamily(chest)) return CHEST_EPIC_BUNCH_DISCOUNT_PAYMENT_KEY_TEMPLATE;
    // The bunch has to be caught before the last return, which treats whatever is left as a single
    // epic chest.
    if (IsResourceOfGoldChestFamily(chest)) return CHEST_GOLD_DISCOUNT_PAYMENT_KEY_TEMPLATE;
    return CHEST_EPIC_DISCOUNT_PAYMENT_KEY_TEMPLATE;
}

}  // namespace

Product FindProduct(std::string_view paymentKey) {
    return GameRegister::Get<Resources::ResourceManager>()->GetPaymentResource(paymentKey);
}

Product getPaymentResourceByTemplate(std::string_view keyTemplate, int32_t code) {
    return FindProduct(Runtime::format(keyTemplate, code));
}

bool IsResourceOfCoinFamily(const Product& product) { return product && hasInKey(product, COIN); }
bool IsResourceOfChestFamily(const Product& product) { return product && hasInKey(product, CHEST); }
bool IsResourceOfSpecialOfferFamily(const Product& product) { return hasInKey(product, OFFER_KEY_NAME); }
bool IsResourceOfStarterOfferFamily(const Product& product) { return hasInKey(product, BUNDLE_STARTER_PAYMENT_NAME); }
bool IsResourceOfGoldChestFamily(const Product& product) { return hasInKey(product, CHEST_GOLD_PAYMENT_NAME); }
bool IsResourceOfEpicChestFamily(const Product& product) { return hasInKey(product, CHEST_EPIC_PAYMENT_NAME); }
bool IsResourceOfEpicChestBunchFamily(const Product& product) {
    return hasInKey(product, EPIC_CHESTS_BUNCH_PAYMENT_KEY);
}
bool IsResourceOfDiscountFamily(const Product& product) { return hasInKey(product, DISCOUNT); }
bool IsResourceOfFreeChestFamily(const Product& product) { return hasInKey(product, CHEST_FREE_PAYMENT_NAME); }

bool IsDefaultGoldChestResource(const Product& product) { return product->paymentKey == CHEST_GOLD_PAYMENT_KEY; }
bool IsDefaultEpicChestResource(const Product& product) { return product->paymentKey == CHEST_EPIC_PAYMENT_KEY; }
bool IsDefaultFreeChestResource(const Product& product) { return product->paymentKey == CHEST_FREE_PAYMENT_KEY; }
bool IsDefaultEpicChestBunchResource(const Product& product) {
    return product->paymentKey == GetDefaultEpicChestBunchPaymentName();
}
bool IsEnergyByAdsResource(const Product& product) { return product->paymentKey == ENERGY_BY_ADS_PAYMENT_NAME; }
bool IsRepeatChapterAwardResource(const Product& product) {
    return product->paymentKey == REPEAT_CHAPTER_AWARD_PAYMENT_NAME;
}

std::string_view GetDefaultEpicChestBunchPaymentName() {
    // IsDefaultEpicChestBunchResource compares with this same choice, so both follow the setting
    // together.
    return Settings::GameSettings::IsEpicChestBunchEqualTenEpicChests ? EPIC_CHESTS_KEY_BUNCH_PAYMENT_KEY
                                                                      : EPIC_CHESTS_BUNCH_PAYMENT_KEY;
}

Product GetNextDiscountChestResource(const Product& chest) {
    if (!IsResourceOfChestFamily(chest)) return nullptr;
    // A discounted chest carries its step in codePayment, so step 2 asks for 3; a chest without a
    // discount starts at 1.
    const int32_t next =
        IsResourceOfDiscountFamily(chest) ? Resources::readWhole(chest->codePayment, chest->paymentKey) + 1 : 1;
    const std::string cheaper = Runtime::format(discountsOf(chest), next);
    // A missing key is the normal end of the chain. From step 3, with no key for 4, the template
    // is filled with 4 - 1 and step 3 is returned again.
    const bool chainEnds = !GameRegister::Get<Resources::ResourceManager>()->GetPaymentResources().contains(cheaper);
    return chainEnds ? getPaymentResourceByTemplate(discountsOf(chest), next - 1) : FindProduct(cheaper);
}

bool IsOfferPresent(const UserProfile& profile, const std::string& paymentKey) {
    return profile.GetOfferPayments().contains(paymentKey);
}

bool IsRateAppAvailable(const UserProfile& profile) { return !IsOfferPresent(profile, RATE_APP_REWARD_PAYMENT_NAME); }

}  // namespace Korvath::GUI::Bank
