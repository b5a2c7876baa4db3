/*
 * Holds one player's state in memory and hands it out through small accessors. Filling it has an
 * order: heroes go in by SetHeroById before SetCurrentHero, which refuses an id that isn't owned.
 * heroParams is derived from the profile by RecalculateParameters, which both of those methods
 * call. Heroes are handed out as pointers and their slots as references, so edits made through
 * them reach the profile directly, without a setter.
 */
#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "data/HeroStructureEx.h"
#include "protocol/AwardsNames.h"
#include "protocol/Enums.h"
#include "protocol/ItemsNames.h"
#include "protocol/ProfileNames.h"
#include "protocol/Values.h"
#include "runtime/base/Names.h"
#include "runtime/base/Ordered.h"

namespace Korvath::Resources {
class ABTestGroup;
class ResourceManager;
}  // namespace Korvath::Resources

namespace Korvath::Model {

namespace Agents {
struct HeroParams;
}
struct SceneData;
class ServerTimeSynchronization;

// Lets code ask for talents without depending on the whole profile. UserProfile answers 0 for a
// talent that the player lacks.
class ITalentsProvider {
public:
    virtual ~ITalentsProvider() = default;
    virtual int16_t GetTalentLevelByType(::Korvath::Common::TalentType talent) const = 0;
    virtual int32_t GetTalentUpgrade() const = 0;
};

// The player as the client knows him. It sends and stores nothing itself: the profile's data-access object fills it
// from the server and from disk, controllers and the battle change it.
class UserProfile : public ITalentsProvider {
public:
    using Item = HeroStructureEx::Item;
    using Hero = HeroStructureEx::Hero;
    using Slots = List<Item>;
    using Merchant = Generated::Korvath::Messages::Structures::MerchantStructure;
    using EpicStatus = Generated::Korvath::Messages::Structures::GuaranteedEpicAwardStatus;
    using TalentType = ::Korvath::Common::TalentType;
    using BonusType = ::Korvath::Common::BonusType;
    using CurrencyType = ::Korvath::Common::CurrencyType;
    using EquipmentType = ::Korvath::Common::EquipmentType;

    // Energy may run into debt down to this value: from 5, spending 30 leaves -20, not -25.
    static constexpr int32_t MIN_ENERGY = -20;
    // One place for each of the six worn items: weapon, two rings, pet, armor and amulet.
    // GetEquipments grows shorter lists to this size, and SetEquipment ignores a slot outside it.
    static constexpr size_t SLOTS = 6;

    // What a profile has that has nothing of the kind.
    static const List<RawJson> SUBSCRIPTIONS_NONE;
    static const List<Shared<Merchant>> MERCHANTS_NONE;
    static const List<Slot<EpicStatus>> GUARANTEED_EPIC_AWARD_STATUS_NONE;

    UserProfile();
    ~UserProfile() override;

    int32_t GetId() const { return id; }
    void SetId(int32_t value) { id = value; }
    int16_t GetLevel() const { return level; }
    void SetLevel(int32_t value) { level = static_cast<uint8_t>(value); }
    int32_t GetExperience() const { return experience; }
    void SetExperience(int32_t value) { experience = value; }
    void AddExperience(int32_t delta);

    int32_t GetCoins() const { return coins; }
    void SetCoins(int32_t value);
    void AddCoins(int32_t delta);
    int32_t GetCredits() const { return credits; }
    void SetCredits(int32_t value) { credits = value; }
    void AddCredits(int32_t delta);
    int32_t GetEnergy() const { return energy; }
    void SetEnergy(int32_t value);
    void AddEnergy(int32_t delta);
    int64_t GetLastEnergyUpdateTime() const { return lastEnergyUpdateTime; }
    void SetLastEnergyUpdateTime(int64_t value) { lastEnergyUpdateTime = value; }

    int32_t GetCurrentChapter() const { return currentChapter; }
    void SetCurrentChapter(int32_t value) { currentChapter = value; }
    int32_t GetChapterProgress() const { return chapterProgress; }
    void SetChapterProgress(int32_t value) { chapterProgress = value; }
    void IncreaseChapterProgress(int32_t newProgress);

    const Runtime::OrderedMap<TalentType, int16_t>& GetTalents() const { return talents; }
    void SetTalent(TalentType talent, int32_t talentLevel);
    void ClearTalents() { talents.clear(); }
    int16_t GetTalentLevelByType(TalentType talent) const override;
    int32_t GetTalentUpgrade() const override { return talentUpgradeCount; }
    void SetTalentUpgrade(int32_t value) { talentUpgradeCount = static_cast<int16_t>(value); }
    void IncreaseTalentUpgrade() { ++talentUpgradeCount; }

    const Runtime::OrderedMap<CurrencyType, int32_t>& GetScrolls() const { return scrolls; }
    void SetScroll(CurrencyType scroll, int32_t count);
    void SetScrolls(const List<Slot<Generated::Korvath::Model::ScrollItem>>& items);
    void AddScroll(CurrencyType scroll, int32_t count);
    int32_t GetScrollsCount(CurrencyType scroll) const;
    // The live map: a count written through it skips the overflow guard of AddBonus.
    Runtime::OrderedMap<BonusType, int32_t>& GetBonuses() { return bonuses; }
    const Runtime::OrderedMap<BonusType, int32_t>& GetBonuses() const { return bonuses; }
    void AddBonus(BonusType bonus, int32_t count);
    int32_t GetBonusCount(BonusType bonus) const;

    bool HasHero(int32_t heroId) const { return heroById.contains(heroId); }
    Hero GetHeroStructure(int32_t heroId) const;
    Hero GetCurrentHeroStructure() const { return GetHeroStructure(currentHeroId); }
    int16_t GetCurrentHeroId() const;  // 0 while the selected hero isn't owned
    // Null until SetResourceManager has been called. It goes by the selected id, so the hero
    // needn't be owned.
    const Resources::HeroResource* GetHeroResource() const;
    // Replaces a hero already stored under the id. heroParams is recalculated at once, even if he
    // isn't the selected one.
    void SetHeroById(int32_t heroId, Hero hero);
    void SetCurrentHero(int32_t heroId);
    void RecalculateParameters();
    // A copy of the list, but of pointers: adding to it changes nothing here, while editing a hero
    // in it changes the player's own.
    std::vector<Hero> GetHeroes() const;
    int32_t HeroesCount() const { return static_cast<int32_t>(heroById.size()); }
    // Leaves currentHeroId and heroParams as they were. Until heroes are set again,
    // GetCurrentHeroStructure gives null.
    void ClearHeroes() { heroById.clear(); }

    // The hero's own slots: writing one changes what is worn. Of a hero who isn't owned, empty ones that nobody keeps.
    Slots& GetEquipments(int32_t heroId) const;
    // The slots belong to the hero's structure, so don't keep the reference past SetHeroById or
    // ClearHeroes, which can destroy that structure.
    Slots& GetCurrentEquipments() const { return GetEquipments(currentHeroId); }
    Item GetEquipmentItem(EquipmentType slot) const { return GetEquipmentItem(currentHeroId, slot); }
    Item GetEquipmentItem(int32_t heroId, EquipmentType slot) const;
    Item GetWeapon() const { return GetEquipmentItem(EquipmentType::WEAPON); }
    Item GetRing() const { return GetEquipmentItem(EquipmentType::RING); }
    Item GetPet() const { return GetEquipmentItem(EquipmentType::PET); }
    Item GetArmor() const { return GetEquipmentItem(EquipmentType::ARMOR); }
    Item GetRing2() const { return GetEquipmentItem(EquipmentType::RING2); }
    Item GetAmulet() const { return GetEquipmentItem(EquipmentType::AMULET); }
    // Puts the item in without taking it from the backpack or giving back the one it replaces; the
    // caller has to move those.
    void SetEquipment(int32_t heroId, EquipmentType slot, Item item);
    const Resources::Items::Currency::CurrencyResource* GetEquipmentResource(EquipmentType slot) const;
    template <class T>
    const T* GetEquipmentResource(EquipmentType slot) const {
        // Null when the resource is of another kind than T; a null resource stays null.
        return dynamic_cast<const T*>(GetEquipmentResource(slot));
    }
    const Resources::Items::Currency::WeaponResource* GetWeaponResource() const;
    int32_t GetWeaponSkillId() const;
    int32_t GetPetId() const { return HeroStructureEx::GetPetId(GetCurrentHeroStructure()); }
    int16_t GetArmorSetIndex() const { return HeroStructureEx::GetArmorSetIndex(GetCurrentHeroStructure()); }

    List<Item>& GetBackpack() { return backpack; }
    const List<Item>& GetBackpack() const { return backpack; }
    void AddBackpack(Item item) { backpack.push_back(std::move(item)); }
    // Backpack items come first, then what the heroes wear, with empty slots left out. Taking from
    // this list doesn't take from the player.
    std::vector<Item> AllObtainedItems() const;
    struct Found {
        Item item;
        // Counts within the list that was searched: the slots of the hero who wears the item, or
        // the backpack. It is -1 when nothing matched, so check it before indexing.
        int32_t index = -1;
    };
    Found GetItemByRef(const Generated::Korvath::Model::EquipmentRef& ref) const;

    const std::shared_ptr<SceneData>& GetSceneData() const { return sceneData; }
    void SetSceneData(std::shared_ptr<SceneData> value) { sceneData = std::move(value); }

    const Runtime::OrderedSet<int32_t>& GetStageRewardTaken() const { return stageRewardsTaken; }
    // Replaces the whole set; ids taken earlier have to be in the new one to stay taken.
    void SetStageRewardTaken(Runtime::OrderedSet<int32_t> ids) { stageRewardsTaken = std::move(ids); }

    int32_t GetBuyByAdEnergyAttempts() const { return buyByAdEnergyAttempts; }
    void SetBuyByAdEnergyAttempts(int32_t value) { buyByAdEnergyAttempts = value; }
    int32_t GetBuyByAdCoinsAttempts() const { return buyByAdCCoinsAttempts; }
    void SetBuyByAdCoinsAttempts(int32_t value) { buyByAdCCoinsAttempts = value; }
    int32_t GetRepeatChapterAwardAttempts() const { return repeatChapterAwardAttempts; }
    void SetRepeatChapterAwardAttempts(int32_t value) { repeatChapterAwardAttempts = value; }
    int32_t GetEnergyAdsResetDay() const { return energyAdsResetDay; }
    // Takes a stamp already counted in days; the overload for a date works it out with
    // MilleniumDay.
    void SetEnergyAdsResetDay(int32_t dayStamp) { energyAdsResetDay = dayStamp; }
    void SetEnergyAdsResetDay(const Runtime::Date& date);

    // Times of advertising and offers by product; missing until the profile is filled for the first time.
    Map<std::string, int32_t>& GetAdvertisingPurchases() { return advertisingPurchases; }
    const Map<std::string, int32_t>& GetAdvertisingPurchases() const { return advertisingPurchases; }
    // Stores a missing map as missing, unlike SetAdsAndOffers, which puts an empty one in its
    // place.
    void SetAdvertisingPurchases(Map<std::string, int32_t> value) { advertisingPurchases = std::move(value); }
    Map<std::string, Text>& GetAdvertisingCountPurchases() { return advertisingCountPurchases; }
    const Map<std::string, Text>& GetAdvertisingCountPurchases() const { return advertisingCountPurchases; }
    void SetAdvertisingCountPurchases(Map<std::string, Text> value) { advertisingCountPurchases = std::move(value); }
    Map<std::string, int32_t>& GetOfferPayments() { return offerPayments; }
    const Map<std::string, int32_t>& GetOfferPayments() const { return offerPayments; }
    void SetOfferNextPayments(Map<std::string, int32_t> value) { offerPayments = std::move(value); }
    void SetAdsAndOffers(const Shared<Generated::Korvath::Messages::Structures::AdsAndOffersStructure>& structure);

    const List<Shared<Merchant>>& GetMerchants() const { return merchants; }
    void SetMerchants(List<Shared<Merchant>> value) { merchants = std::move(value); }
    Shared<Merchant> GetMerchant(int32_t index) const;
    void RemoveMerchant(const Shared<Merchant>& merchant);
    const List<Slot<EpicStatus>>& GetGuaranteedEpicAwardStatus() const { return guaranteedEpicAwardStatus; }
    void SetGuaranteedEpicAwardStatus(List<Slot<EpicStatus>> value);
    int32_t GetGuaranteedEpicAwardCountsLeft(std::string_view namePayment) const;

    bool InventoryHasBeenUnlocked() const { return inventoryHasBeenUnlocked; }
    void SetInventoryHasBeenUnlocked(bool value) { inventoryHasBeenUnlocked = value; }
    int32_t GetLastPaymentTime() const { return lastPaymentTime; }
    void SetLastPaymentTime(int32_t value) { lastPaymentTime = value; }
    // Who has paid once never sees interstitial advertising.
    bool IsInterstitialAvailable() const { return lastPaymentTime == 0; }
    // False while abGroup is null; upper and lower case don't count in either name.
    bool IsInABGroup(std::string_view testName, std::string_view groupName) const;

    // The profile doesn't own the manager, which must outlive its use here. Without it
    // GetHeroResource gives null, and GetWeaponSkillId throws when no weapon is found.
    void SetResourceManager(Resources::ResourceManager* value) { resourceManager = value; }
    void SetTimeSynchronization(ServerTimeSynchronization* value) { timeSynchronization = value; }

    // Const behind the pointer, so readers can't change the figures. RecalculateParameters swaps
    // the pointer, and a copy taken earlier keeps the earlier figures alive.
    std::shared_ptr<const Agents::HeroParams> heroParams;
    // Null means that no draw has been made, which ABTestService takes as the sign to enroll the
    // player. One who was left out of the tests has the Idle group instead.
    Shared<const Resources::ABTestGroup> abGroup;
    List<RawJson> subscriptions = SUBSCRIPTIONS_NONE;  // carried from server to disk and back

private:
    int32_t id = 0;
    int16_t level = 0;
    int32_t experience = 0;
    int32_t coins = 0;
    int32_t credits = 0;
    int32_t energy = 0;
    int64_t lastEnergyUpdateTime = 0;
    int32_t buyByAdEnergyAttempts = 0;
    int32_t buyByAdCCoinsAttempts = 0;
    int32_t repeatChapterAwardAttempts = 0;
    int32_t currentChapter = 0;
    int32_t chapterProgress = 0;
    int16_t talentUpgradeCount = 0;
    int32_t energyAdsResetDay = 0;
    Runtime::OrderedMap<TalentType, int16_t> talents;
    // A new profile points at hero 2 while heroById is empty, so GetCurrentHeroId gives 0 until a
    // selected hero is owned.
    int32_t currentHeroId = 2;
    // A present key counts as owned in HasHero, so don't store a null hero: he could be selected
    // and would still read as missing.
    Runtime::OrderedMap<int32_t, Hero> heroById;
    List<Item> backpack = Empty{};
    Runtime::OrderedMap<CurrencyType, int32_t> scrolls;
    Runtime::OrderedMap<BonusType, int32_t> bonuses;
    Runtime::OrderedSet<int32_t> stageRewardsTaken;
    std::shared_ptr<SceneData> sceneData;
    Resources::ResourceManager* resourceManager = nullptr;
    ServerTimeSynchronization* timeSynchronization = nullptr;
    Map<std::string, int32_t> advertisingPurchases;
    Map<std::string, Text> advertisingCountPurchases;
    Map<std::string, int32_t> offerPayments;
    bool inventoryHasBeenUnlocked = false;
    List<Shared<Merchant>> merchants = MERCHANTS_NONE;
    List<Slot<EpicStatus>> guaranteedEpicAwardStatus;
    // 0 means that no payment is known, and interstitial advertising may be shown.
    int32_t lastPaymentTime = 0;
};

}  // namespace Korvath::Model
