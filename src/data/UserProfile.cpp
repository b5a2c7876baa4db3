/*
 * Keeps a player's balances, heroes and gear within their limits while other code changes them.
 * Additions go through one clamping helper, so coins and credits stop at 0 and energy at
 * MIN_ENERGY when something is taken away. Heroes sit in heroById, and the methods for gear,
 * weapon skill and worn items start from a hero found there. Adding or selecting a hero rebuilds
 * heroParams through HeroParamsLoader, which therefore has to be in GameRegister before either
 * happens.
 */
#include "data/UserProfile.h"

#include <algorithm>
#include <limits>

#include "common/ArrayUtils.h"
#include "common/DateTimeUtils.h"
#include "common/MobileLogger.h"
#include "data/ABTestGroup.h"
#include "data/HeroParams.h"
#include "data/HeroParamsLoader.h"
#include "data/Items.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "data/SceneData.h"
#include "protocol/Profile.h"
#include "services/GameRegister.h"

namespace Korvath::Model {

using Generated::Korvath::Messages::Structures::AdsAndOffersStructure;

namespace {

// A rich player's balance stops at the highest number instead of turning over.
int32_t sum(int32_t balance, int32_t delta, int32_t lowest = std::numeric_limits<int32_t>::min()) {
    // The addition is done in 64 bits, as a 32-bit overflow would be undefined before the clamp
    // could act. 2147483000 + 1000 gives 2147483647, and 50 - 80 with a lowest of 0 gives 0.
    const int64_t result = int64_t{balance} + delta;
    return static_cast<int32_t>(std::clamp<int64_t>(result, lowest, std::numeric_limits<int32_t>::max()));
}

}  // namespace

const List<RawJson> UserProfile::SUBSCRIPTIONS_NONE = Empty{};
const List<Shared<UserProfile::Merchant>> UserProfile::MERCHANTS_NONE = Empty{};
const List<Slot<UserProfile::EpicStatus>> UserProfile::GUARANTEED_EPIC_AWARD_STATUS_NONE = Empty{};

// heroParams and sceneData start as default objects, not null, so they can be read before a hero
// is set. Creating them needs the full types, which the header only declares.
UserProfile::UserProfile()
    : heroParams(std::make_shared<Agents::HeroParams>()),
      sceneData(std::make_shared<SceneData>(SceneData::MAIN_MENU_SCENE_ID)),
      guaranteedEpicAwardStatus(GUARANTEED_EPIC_AWARD_STATUS_NONE) {}

UserProfile::~UserProfile() = default;

void UserProfile::AddExperience(int32_t delta) { experience = sum(experience, delta); }

void UserProfile::SetCoins(int32_t value) { coins = std::max(value, 0); }
void UserProfile::AddCoins(int32_t delta) { coins = sum(coins, delta, 0); }
void UserProfile::AddCredits(int32_t delta) { credits = sum(credits, delta, 0); }
void UserProfile::SetEnergy(int32_t value) { energy = std::max(value, MIN_ENERGY); }
void UserProfile::AddEnergy(int32_t delta) { energy = sum(energy, delta, MIN_ENERGY); }

// Progress moves only upward here: with 7 reached, a report of 5 leaves 7. SetChapterProgress is
// the one that can lower it.
void UserProfile::IncreaseChapterProgress(int32_t newProgress) {
    chapterProgress = std::max(chapterProgress, newProgress);
}

void UserProfile::SetEnergyAdsResetDay(const Runtime::Date& date) {
    energyAdsResetDay = Quorvane::Common::DateTimeUtils::MilleniumDay(date);
}

// A level of 0 or less removes the entry, which GetTalentLevelByType then reads as 0.
void UserProfile::SetTalent(TalentType talent, int32_t talentLevel) {
    if (talentLevel > 0)
        talents[talent] = static_cast<int16_t>(talentLevel);
    else
        talents.erase(talent);
}

int16_t UserProfile::GetTalentLevelByType(TalentType talent) const { return talents.valueOr(talent, 0); }

void UserProfile::SetScroll(CurrencyType scroll, int32_t count) {
    if (count > 0)
        scrolls[scroll] = count;
    else
        scrolls.erase(scroll);
}

void UserProfile::SetScrolls(const List<Slot<Generated::Korvath::Model::ScrollItem>>& items) {
    // The list replaces all earlier scrolls, so a kind it leaves out drops to 0. If a kind comes
    // twice, the later count wins, and a later 0 removes it.
    scrolls.clear();
    for (const auto& item : items)
        if (item.has_value()) SetScroll(item->currency, item->count);
}

void UserProfile::AddScroll(CurrencyType scroll, int32_t count) { scrolls[scroll] = sum(scrolls[scroll], count); }
void UserProfile::AddBonus(BonusType bonus, int32_t count) { bonuses[bonus] = sum(bonuses[bonus], count); }

int32_t UserProfile::GetScrollsCount(CurrencyType scroll) const { return scrolls.valueOr(scroll, 0); }
int32_t UserProfile::GetBonusCount(BonusType bonus) const { return bonuses.valueOr(bonus, 0); }

UserProfile::Hero UserProfile::GetHeroStructure(int32_t heroId) const { return heroById.valueOr(heroId, nullptr); }

int16_t UserProfile::GetCurrentHeroId() const {
    const Hero hero = GetCurrentHeroStructure();
    return hero ? static_cast<int16_t>(hero->id) : int16_t{0};
}

const Resources::HeroResource* UserProfile::GetHeroResource() const {
    return resourceManager ? resourceManager->GetHeroResource(currentHeroId) : nullptr;
}

void UserProfile::SetHeroById(int32_t heroId, Hero hero) {
    heroById[heroId] = std::move(hero);
    RecalculateParameters();
}

void UserProfile::SetCurrentHero(int32_t heroId) {
    if (HasHero(heroId)) {
        // The id changes before the recalculation, because the loader is handed this profile and
        // would otherwise see the earlier hero.
        currentHeroId = heroId;
        return RecalculateParameters();
    }
    std::vector<int32_t> owned;
    for (const auto& [ownedId, hero] : heroById) owned.push_back(ownedId);
    Quorvane::Logging::MobileLogger::logError(
        Runtime::format("Cannot set current hero={0}, only has heroes {1}\n{2}", heroId,
                        Quorvane::Collections::ArrayUtils::toString(owned), Runtime::callStack()));
}

void UserProfile::RecalculateParameters() {
    // heroParams is a snapshot. SetTalent, SetEquipment and writes through GetEquipments don't
    // refresh it, so call this after them when the figures have to follow.
    heroParams = GameRegister::Get<Agents::HeroParamsLoader>()->FromUserProfile(*this);
}

std::vector<UserProfile::Hero> UserProfile::GetHeroes() const {
    std::vector<Hero> heroes;
    for (const auto& [heroId, hero] : heroById) heroes.push_back(hero);
    return heroes;
}

UserProfile::Slots& UserProfile::GetEquipments(int32_t heroId) const {
    static Slots nobodys;
    const Hero hero = GetHeroStructure(heroId);
    // The spare list is shared by the calls for heroes who aren't owned; emptying it drops what an
    // earlier caller wrote there.
    if (!hero) nobodys.clear();
    Slots& slots = hero ? hero->equipment : nobodys;
    // A shorter list is padded with empty slots, four becoming six, so an index below SLOTS is
    // within range for the callers. A longer one isn't cut.
    if (slots.size() < SLOTS) slots.resize(SLOTS);
    return slots;
}

UserProfile::Item UserProfile::GetEquipmentItem(int32_t heroId, EquipmentType slot) const {
    return HeroStructureEx::GetEquipmentItem(GetHeroStructure(heroId), slot);
}

void UserProfile::SetEquipment(int32_t heroId, EquipmentType slot, Item item) {
    const auto index = static_cast<size_t>(slot);
    if (HasHero(heroId) && index < SLOTS) GetEquipments(heroId)[index] = std::move(item);
}

const Resources::Items::Currency::CurrencyResource* UserProfile::GetEquipmentResource(EquipmentType slot) const {
    return HeroStructureEx::GetEquipmentResource(GetCurrentHeroStructure(), slot);
}

const Resources::Items::Currency::WeaponResource* UserProfile::GetWeaponResource() const {
    return GetEquipmentResource<Resources::Items::Currency::WeaponResource>(EquipmentType::WEAPON);
}

int32_t UserProfile::GetWeaponSkillId() const {
    // Integer division drops the last digit: weapons 1230 to 1239 share the skill 1230.
    if (const auto* weapon = GetWeaponResource()) return weapon->id / 10 * 10;
    const Resources::HeroResource* hero = GetHeroResource();
    // Without a weapon the hero's resource has to answer, so the call also ends here when no
    // resource manager has been set.
    if (!hero) throw Runtime::NullReferenceError("No hero has the id " + std::to_string(currentHeroId) + ".");
    return hero->unarmedWeaponId;
}

std::vector<UserProfile::Item> UserProfile::AllObtainedItems() const {
    std::vector<Item> items = backpack;
    for (const auto& [heroId, hero] : heroById)
        std::copy_if(hero->equipment.begin(), hero->equipment.end(), std::back_inserter(items),
                     [](const Item& item) { return item != nullptr; });
    return items;
}

UserProfile::Found UserProfile::GetItemByRef(const Generated::Korvath::Model::EquipmentRef& ref) const {
    const Slots& items = ref.IsEquipped() ? GetEquipments(ref.equippedByHeroId) : backpack;
    const auto remembered = static_cast<int32_t>(ref.equippedAt);
    // The remembered slot is tried first in case two worn items match: with equals in slots 2 and
    // 4 and 4 remembered, the search below would stop at 2. If the item has moved, that search
    // still finds it.
    if (ref.IsEquipped() && remembered >= 0 && remembered < static_cast<int32_t>(items.size()) &&
        ref.Matches(items[static_cast<size_t>(remembered)]))
        return {items[static_cast<size_t>(remembered)], remembered};
    for (size_t i = 0; i < items.size(); ++i)
        if (ref.Matches(items[i])) return {items[i], static_cast<int32_t>(i)};
    return {};
}

void UserProfile::SetAdsAndOffers(const Shared<AdsAndOffersStructure>& structure) {
    // A missing map becomes an empty one, so the three maps exist after this call even when the
    // whole structure is null.
    const auto taken = [](const auto& map) { return map == nullptr ? std::decay_t<decltype(map)>(Empty{}) : map; };
    const AdsAndOffersStructure given = structure ? *structure : AdsAndOffersStructure();
    advertisingPurchases = taken(given.advertisingPurchases);
    offerPayments = taken(given.offerPayments);
    advertisingCountPurchases = taken(given.advertisingCountPurchases);
}

Shared<UserProfile::Merchant> UserProfile::GetMerchant(int32_t index) const {
    return index < static_cast<int32_t>(merchants.size()) ? merchants.at(static_cast<size_t>(index)) : nullptr;
}

void UserProfile::RemoveMerchant(const Shared<Merchant>& merchant) {
    // Merchants behind the removed one move up, index 2 becoming 1, so indexes kept elsewhere go
    // stale. A merchant who isn't in the list is ignored.
    const auto found = std::find(merchants.begin(), merchants.end(), merchant);
    if (found != merchants.end()) merchants.erase(found);
}

void UserProfile::SetGuaranteedEpicAwardStatus(List<Slot<EpicStatus>> value) {
    guaranteedEpicAwardStatus = std::move(value);
}

int32_t UserProfile::GetGuaranteedEpicAwardCountsLeft(std::string_view namePayment) const {
    // Empty slots are passed over and the first entry with the name decides. An unknown name gives
    // 0, the same answer as one with nothing left.
    for (const auto& status : guaranteedEpicAwardStatus)
        if (status.has_value() && status->namePayment == namePayment) return status->countsLeft;
    return 0;
}

bool UserProfile::IsInABGroup(std::string_view testName, std::string_view groupName) const {
    return abGroup && Runtime::equalsCaseBlind(abGroup->testName, testName) &&
           Runtime::equalsCaseBlind(abGroup->name, groupName);
}

}  // namespace Korvath::Model
