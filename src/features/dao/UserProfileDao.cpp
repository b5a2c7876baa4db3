/*
 * Turns the live profile into a stored record and back. CreateProfile supplies the profile that
 * the other steps work on; Load fills it from the second row, Persist writes that row anew from
 * it, and OnSync takes a server's record into both rows. A wiped table, or one without exactly two
 * rows, goes through Rebuild, which fills it from the live profile. The rows may share one record,
 * so a row is changed by putting in a new record and not by editing the old one.
 */
#include "features/dao/UserProfileDao.h"

#include "common/Compatibility.h"
#include "common/MobileLogger.h"
#include "common/TimeUtils.h"
#include "data/ABTestGroup.h"
#include "data/Items.h"
#include "data/ResourceManager.h"
#include "data/ServerTimeSynchronization.h"
#include "data/UserProfile.h"
#include "features/economy/EnergyAccount.h"
#include "features/economy/LostPayments.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"

namespace Korvath::Dao {

using Common::CurrencyType;
using Generated::Korvath::Messages::Structures::AdsAndOffersStructure;
using Generated::Korvath::Messages::Structures::HeroStructure;
using Generated::Korvath::Model::BonusItem;
using Generated::Korvath::Model::EquipmentItem;
using Generated::Korvath::Model::ScrollItem;
using Generated::Korvath::Model::TalentItem;
using Model::UserProfile;
using Resources::ABTestGroup;
using Resources::ResourceManager;

namespace {

constexpr int32_t FRESH_ENERGY = 35;
constexpr int32_t FRESH_MONEY = 100;
constexpr int32_t FIRST_FREE_CHEST_SECONDS = 10080;

}  // namespace

UserProfileDao::UserProfileDao()
    : heroDefaultWeaponFactory([](int32_t heroId) {
          return makeShared<EquipmentItem>(heroId == 1 ? CurrencyType::SPEAR : CurrencyType::BROAD_SWORD, int16_t{1});
      }) {}

// Both values are read when heroes are added, so heroes that a profile already has keep their
// equipment. An empty factory is allowed and leaves new heroes without a weapon.
void UserProfileDao::Init(std::vector<int32_t> heroIds, HeroWeaponFactory weaponFactory) {
    if (!heroIds.empty()) initialHeroIds = std::move(heroIds);
    heroDefaultWeaponFactory = std::move(weaponFactory);
}

// The caller owns the profile. Only a bare pointer is kept here, so the profile must live for as
// long as this table is used.
std::shared_ptr<UserProfile> UserProfileDao::CreateProfile() {
    auto made = std::make_shared<UserProfile>();
    profile = made.get();
    InitProfile();
    profile->SetResourceManager(GameRegister::Get<ResourceManager>());
    profile->SetTimeSynchronization(GameRegister::Get<Model::ServerTimeSynchronization>());
    return made;
}

// Resets the existing object instead of making another, so that whoever holds the profile sees the
// fresh state after a wipe.
void UserProfileDao::InitProfile() {
    profile->SetId(0);
    profile->SetEnergy(FRESH_ENERGY);
    profile->SetLastEnergyUpdateTime(0);
    profile->SetLevel(1);
    profile->SetTalentUpgrade(0);
    profile->SetExperience(0);
    profile->SetCredits(FRESH_MONEY);
    profile->SetCoins(FRESH_MONEY);
    profile->SetCurrentChapter(1);
    profile->SetChapterProgress(0);
    // The value is a due time, not a duration: at a clock of 1000 the entry becomes 11080, 2 hours
    // and 48 minutes later. GetAdsAvailableTimeLeft counts down to it.
    profile->SetAdvertisingPurchases({{"chest.epic.1", Utils::TimeUtils::Current() + FIRST_FREE_CHEST_SECONDS}});
    profile->SetOfferNextPayments(Empty{});
    profile->SetAdvertisingCountPurchases(Empty{});
    profile->ClearTalents();
    profile->ClearHeroes();
    for (const int32_t heroId : initialHeroIds) AddInitialHero(heroId);
    profile->SetCurrentHero(Settings::GameSettings::InitialHeroId);
    profile->GetBackpack().clear();
    profile->SetScrolls({});
    profile->GetBonuses().clear();
    profile->SetStageRewardTaken({});
    profile->subscriptions = UserProfile::SUBSCRIPTIONS_NONE;
    profile->SetMerchants(UserProfile::MERCHANTS_NONE);
    profile->SetLastPaymentTime(0);
}

// The slots exist from the start, all null, so that AddInitialHero can index them by equipment
// type.
List<UserProfileDao::Item> UserProfileDao::NewEmptyEquipment() { return std::vector<Item>(UserProfile::SLOTS); }

void UserProfileDao::AddInitialHero(int32_t heroId) {
    const auto hero = makeShared<HeroStructure>();
    hero->id = heroId;
    hero->equipment = NewEmptyEquipment();
    if (heroDefaultWeaponFactory)
        hero->equipment[static_cast<size_t>(Common::EquipmentType::WEAPON)] = heroDefaultWeaponFactory(heroId);
    profile->SetHeroById(heroId, hero);
}

void UserProfileDao::Load() {
    Attempt("Error loading " + SimpleName() + ":", [this] {
        // The result is dropped on purpose: the call is there to have the profile made, since only
        // CreateProfile sets the pointer.
        if (!profile) GameRegister::Get<UserProfile>();
        // Any count but two, such as 0 for an empty table, means there is no usable pair, and both
        // rows are made from the live profile as it stands.
        if (ReadTable() == 2)
            RestoreFromStructure(*Body()[1], true);
        else
            Rebuild(true);
    });
}

// Row 1 gets a new record, because after Rebuild or a sync both rows can be the same object and an
// edit would change row 0 too. The energy at stake is added to the stored row alone: with 10 on
// the profile and 5 at stake, the row holds 15 and the live profile stays at 10.
void UserProfileDao::Persist() {
    (*this)[1] = ConvertToStructure();
    (*this)[1]->energy += GameRegister::Get<EnergyAccount>()->AtStake();
    Table().Persist();
}

void UserProfileDao::Wipe(bool persist) {
    Attempt("Error wiping " + SimpleName() + ":", [&] {
        // This has to come before InitProfile; a first load after it would put the stored values
        // back over the fresh ones.
        Table();  // its first use loads the stored profile
        InitProfile();
        Rebuild(persist);
    });
}

void UserProfileDao::Rebuild(bool persist) {
    // The empty table isn't written, so the disk goes straight from the old rows to the new pair.
    Table().Wipe(false);
    const auto record = ConvertToStructure();
    Append(record);
    Append(record);
    if (persist) Table().Persist();
}

// The record must not be null, and it is kept, not copied: it becomes both rows, including any
// equipment that restoring moved to its backpack. Without syncEnergy, Persist then replaces row 1
// by the live profile, so row 0 holds the server's energy and row 1 the player's.
void UserProfileDao::OnSync(const Shared<UserProfileStructure>& profileSync, bool syncEnergy) {
    GameRegister::Get<GUI::Bank::LostPayments>()->Settle([&] { RestoreFromStructure(*profileSync, syncEnergy); });
    Body() = {profileSync, profileSync};
    // In one write: a start after a kill must not find the server's energy in place of the player's.
    syncEnergy ? Table().Persist() : Persist();
}

// Whatever the record lacks counts as empty, so that nothing here can fail half-way.
void UserProfileDao::RestoreFromStructure(UserProfileStructure& source, bool restoreEnergy) {
    profile->SetId(source.id);
    profile->SetLevel(source.level);
    profile->SetExperience(source.exp);
    profile->SetCoins(source.coins);
    profile->SetCredits(source.credits);
    // Energy and its update time are replaced or kept as a pair, since the server's time would
    // date the player's own energy wrongly.
    if (restoreEnergy) {
        profile->SetEnergy(source.energy);
        profile->SetLastEnergyUpdateTime(source.energyUpdateTime);
    }
    profile->SetAdsAndOffers(source.adsAndOffersStructure);
    profile->SetCurrentChapter(source.currentChapter);
    profile->SetChapterProgress(source.chapterProgress);
    profile->SetStageRewardTaken(source.stageRewards);
    profile->ClearTalents();
    for (const auto& talent : source.talents)
        if (talent.has_value()) profile->SetTalent(talent->talent, talent->level);
    profile->SetTalentUpgrade(source.talentUpgradeCount);
    // Heroes come before the backpack, because this step can move unknown equipment into
    // source.backpack. Copying the backpack first would leave those items out of the live profile.
    RestoreHeroes(source);
    // An id below 2, such as the 0 of a record that names no hero, selects hero 1.
    profile->SetCurrentHero(source.currentHeroId < 2 ? 1 : source.currentHeroId);
    profile->GetBackpack().clear();
    // Clones keep later changes to the live items out of the record, which may stay behind as row
    // 0.
    for (const auto& item : source.backpack)
        if (item) profile->AddBackpack(item->Clone());
    profile->SetScrolls(source.scrolls);
    profile->GetBonuses().clear();
    for (const auto& bonus : source.bonuses)
        if (bonus.has_value()) profile->GetBonuses()[bonus->bonus] = bonus->count;
    profile->abGroup = ABTestGroup::RestoreFromString(source.abGroup);
    profile->SetInventoryHasBeenUnlocked(source.inventoryBeenUnlocked);
    profile->SetMerchants(source.merchants);
    profile->SetGuaranteedEpicAwardStatus(source.guaranteedEpicAwardStatus);
    profile->SetLastPaymentTime(source.lastPaymentTime);
    profile->subscriptions = source.subscriptions;
}

void UserProfileDao::RestoreHeroes(UserProfileStructure& source) {
    for (const auto& hero : source.heroes) {
        if (!hero) continue;
        // Stripping precedes the clone, so that the live hero and the record both end up with the
        // emptied slot.
        StripUnknownEquipment(hero->equipment, source.backpack);
        profile->SetHeroById(hero->id, hero->DeepClone());
    }
    // Profiles of the old form have the first hero's equipment alone.
    if (source.heroes == nullptr) {
        StripUnknownEquipment(source.equipment, source.backpack);
        const auto hero = makeShared<HeroStructure>();
        hero->id = 1;
        hero->equipment = EquipmentItem::DeepClone(source.equipment);
        // A shorter list is filled up with empty slots so that each can be indexed; a longer one
        // keeps its length.
        if (hero->equipment.size() < UserProfile::SLOTS) hero->equipment.resize(UserProfile::SLOTS);
        profile->SetHeroById(1, hero);
    }
    // This runs after the stored heroes are in place, so that none of them is reset to its default
    // weapon. With ids 1 and 2 and only hero 1 stored, just hero 2 is added.
    for (const int32_t heroId : initialHeroIds)
        if (!profile->HasHero(heroId)) AddInitialHero(heroId);
}

void UserProfileDao::StripUnknownEquipment(List<Item>& slots, List<Item>& backpack) {
    auto* resources = GameRegister::Get<ResourceManager>();
    // Before the resources are there, known items can't be told from unknown ones, so everything
    // stays equipped.
    if (!resources->IsInitialized()) return;
    for (Item& item : slots) {
        if (!item || resources->GetCurrencyResource(item->currency).IsKnown()) continue;
        Quorvane::Logging::MobileLogger::logWarning(
            Runtime::format("Stripped unknown equipment {0} lev.{1}", static_cast<int>(item->currency), item->level),
            true);
        // The item moves and isn't lost: the exchange empties the slot, so it can't be in both
        // places. The two lists must be different ones, as this push would otherwise disturb the
        // loop.
        backpack.push_back(std::exchange(item, nullptr));
    }
}

Shared<UserProfileDao::UserProfileStructure> UserProfileDao::ConvertToStructure() const {
    const auto record = makeShared<UserProfileStructure>();
    record->id = profile->GetId();
    record->level = profile->GetLevel();
    record->exp = profile->GetExperience();
    record->coins = profile->GetCoins();
    record->credits = profile->GetCredits();
    // This is the plain live value; Persist adds the energy at stake to its own record afterwards.
    record->energy = profile->GetEnergy();
    record->energyUpdateTime = static_cast<int32_t>(profile->GetLastEnergyUpdateTime());
    record->currentHeroId = profile->GetCurrentHeroId();
    // The record has 16 bits for the chapter and its progress, so neither may exceed 32767.
    record->currentChapter = static_cast<int16_t>(profile->GetCurrentChapter());
    record->chapterProgress = static_cast<int16_t>(profile->GetChapterProgress());
    record->talents = TalentItem::Serialize(profile->GetTalents());
    record->scrolls = ScrollItem::Serialize(profile->GetScrolls());
    record->bonuses = BonusItem::Serialize(profile->GetBonuses());
    record->talentUpgradeCount = static_cast<int16_t>(profile->GetTalentUpgrade());
    // Heroes and backpack are cloned so that the record stays a snapshot while play goes on
    // changing the profile.
    record->heroes = HeroStructure::DeepClone(List<Shared<HeroStructure>>(profile->GetHeroes()));
    record->backpack = EquipmentItem::DeepClone(profile->GetBackpack());
    record->stageRewards = profile->GetStageRewardTaken();
    const auto adsAndOffers = makeShared<AdsAndOffersStructure>();
    adsAndOffers->advertisingPurchases = profile->GetAdvertisingPurchases();
    adsAndOffers->advertisingCountPurchases = profile->GetAdvertisingCountPurchases();
    adsAndOffers->offerPayments = profile->GetOfferPayments();
    record->adsAndOffersStructure = adsAndOffers;
    record->subscriptions = profile->subscriptions;
    record->abGroup = ABTestGroup::SerializeToString(profile->abGroup);
    record->inventoryBeenUnlocked = profile->InventoryHasBeenUnlocked();
    record->merchants = profile->GetMerchants();
    record->guaranteedEpicAwardStatus = profile->GetGuaranteedEpicAwardStatus();
    record->lastPaymentTime = profile->GetLastPaymentTime();
    return record;
}

}  // namespace Korvath::Dao
