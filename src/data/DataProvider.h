/*
 * Keeps one typed sheet of rows for each kind of design record and ties it to the name of its
 * worksheet. eachSheet is the one list of these pairs: the constructor fills DependenceDictionary
 * from it, and LoadXml walks it to find the sheet for a type. Loading therefore runs from the
 * dictionary's name to a file, and from the record type back to the sheet. Users reach the rows
 * through Instance(), and should take pointers to them only after loading, since loading a sheet
 * again replaces its rows.
 */
#pragma once

#include <deque>
#include <filesystem>
#include <string>
#include <string_view>
#include <typeinfo>

#include "data/Items.h"
#include "data/Loot.h"
#include "data/Products.h"
#include "data/Progress.h"
#include "runtime/scene/Component.h"

// Holds the worksheets with all design data, for the whole run. Rows keep their place in memory: whoever indexes them
// may keep plain pointers.
class DataProvider : public Runtime::Component {
public:
    // A deque leaves its rows where they are when it grows at the end, while a vector would move
    // them. Erasing rows or assigning a whole new sheet still invalidates pointers.
    template <class T>
    using Sheet = std::deque<T>;

    // The sheet of each record type, in the order in which they are loaded.
    Runtime::OrderedMap<const std::type_info*, std::string> DependenceDictionary;

    // A new sheet needs a field here and a line in eachSheet; without the latter it has no
    // worksheet name and is never filled. Its record type must differ from all the others, because
    // both the dictionary and LoadXml tell sheets apart by that type alone.
    Sheet<Korvath::Resources::AbilityResource> AbilityResources;
    // After loading, this holds the enabled tests only; LoadXml drops the others.
    Sheet<Korvath::Resources::ABTestResource> ABTestResources;
    Sheet<Korvath::Resources::AdventureLevelExpResource> AdventureLevelExpResources;
    Sheet<Korvath::Resources::Items::Currency::ArmorResource> ArmorResources;
    Sheet<Korvath::Resources::Loot::ChapterLootResource> ChapterLootResources;
    Sheet<Korvath::Resources::Loot::ChapterReplayLootResource> ChapterReplayLootResources;
    Sheet<Korvath::Resources::Loot::FastBattleResource> FastBattleResources;
    Sheet<Korvath::Resources::Items::Currency::CurrencyResource> CurrenciesResources;
    Sheet<Korvath::Resources::EquipmentLevelResource> EquipmentLevelResources;
    Sheet<Korvath::Resources::FortuneWheelResource> FortuneWheelResources;
    Sheet<Korvath::Resources::HeroResource> Heroes;
    Sheet<Korvath::Resources::LevelExpResource> LevelExpResources;
    Sheet<Korvath::Resources::Payments::PaymentResource> PaymentResources;
    Sheet<Korvath::Resources::Items::Currency::PetResource> PetResources;
    Sheet<Korvath::Resources::Loot::PossibleDropResource> PossibleDropResources;
    Sheet<Korvath::Resources::Items::Currency::RingResource> RingResources;
    Sheet<Korvath::Resources::Items::Currency::AmuletResource> AmuletResources;
    Sheet<Korvath::Resources::SceneResource> SceneResources;
    Sheet<Korvath::Resources::Payments::SpecialOfferResource> SpecialOfferResources;
    Sheet<Korvath::Resources::StageRewardResource> StageRewardResources;
    Sheet<Korvath::Resources::TalentLevelResource> TalentLevelResources;
    Sheet<Korvath::Resources::TalentResource> TalentResources;
    Sheet<Korvath::Resources::Items::Currency::WeaponResource> WeaponResources;
    Sheet<Korvath::Resources::DisassemblingResource> DisassemblingResources;
    Sheet<Korvath::Resources::Merchant::MerchantResource> MerchantResources;
    Sheet<Korvath::Resources::Merchant::MerchantSlotResource> MerchantSlotResources;
    Sheet<Korvath::Resources::SandboxSettingsResource> SandboxSettingsResources;
    Sheet<Korvath::Resources::Payments::AdjustableRewardResource> AdjustableRewardResources;
    Sheet<Korvath::Resources::Items::ItemPropertyResource> ItemProperties;
    Sheet<Korvath::Resources::ItemPropertiesPriceResource> ItemPropertiesPrice;

    // Fills DependenceDictionary, so the names are known before any file is read.
    DataProvider();

    // The first one created wins; it answers until it is destroyed.
    static Runtime::Ref<DataProvider> Instance();
    // Replaces the current instance without asking, and so does Init; only onCreated checks first
    // whether there is one.
    static void SetInstance(DataProvider* provider);
    void Init() { SetInstance(this); }
    void onCreated() override;

    // A file that can't be opened ends the loading with that error; a sheet that can't be read keeps its rows.
    void LoadDataFromFiles();
    // Fills the one sheet whose rows are of this type.
    void LoadXml(const std::type_info& record, std::string_view xml);
    // For callers that know the record type at compile time. A type without a sheet changes
    // nothing and raises no error, as no sheet matches it.
    template <class T>
    void LoadXml(std::string_view xml) {
        LoadXml(typeid(T), xml);
    }

    // Uses the folder of the game's resources; the overload below takes any other folder and
    // appends the same relative path.
    static std::filesystem::path GetConfigFilePath(std::string_view worksheet);
    static std::filesystem::path GetConfigFilePath(const std::filesystem::path& folder, std::string_view worksheet);

    // Calls visit(name, rows) for each worksheet, in the order in which they are loaded.
    template <class Visit>
    void eachSheet(Visit&& visit) {
        // The name is also the beginning of the file's name, so "Currencies" is read from
        // "CurrenciesConfig.xml", and renaming one means renaming the other. The order of these
        // lines, not that of the fields, decides the order of loading. As the rows differ in type
        // from call to call, visit has to be generic, such as a lambda with a template parameter.
        visit("Currencies", CurrenciesResources);
        visit("Scenes", SceneResources);
        visit("LevelExp", LevelExpResources);
        visit("AdventureLevelExp", AdventureLevelExpResources);
        visit("Armor", ArmorResources);
        visit("Weapons", WeaponResources);
        visit("Rings", RingResources);
        visit("Amulets", AmuletResources);
        visit("Pets", PetResources);
        visit("TalentLevels", TalentLevelResources);
        visit("Talents", TalentResources);
        visit("EquipmentLevels", EquipmentLevelResources);
        visit("Abilities", AbilityResources);
        visit("StageRewards", StageRewardResources);
        visit("Payments", PaymentResources);
        visit("SpecialOffers", SpecialOfferResources);
        visit("ChapterLoot", ChapterLootResources);
        visit("ChapterReplayLoot", ChapterReplayLootResources);
        visit("FastBattle", FastBattleResources);
        visit("PossibleDrop", PossibleDropResources);
        visit("FortuneWheels", FortuneWheelResources);
        // The one sheet that LoadXml filters after reading.
        visit("ABTests", ABTestResources);
        visit("Heroes", Heroes);
        visit("Disassembling", DisassemblingResources);
        visit("Merchants", MerchantResources);
        visit("MerchantSlots", MerchantSlotResources);
        visit("SandboxSettings", SandboxSettingsResources);
        visit("AdjustableRewards", AdjustableRewardResources);
        visit("ItemProperties", ItemProperties);
        // The names must be distinct as well: two sheets with the same name would read the same
        // file.
        visit("ItemPropertiesPrice", ItemPropertiesPrice);
    }
};
