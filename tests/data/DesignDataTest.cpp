/*
 * Checks rules that tie the design sheets to each other, to the enums in the code and to the files
 * in the assets. The DesignData tests walk the sheets and gather problems row by row. The
 * DesignLoot tests first call initialize(), then ask the manager and the reward functions what the
 * game would make of the same rows. Where a test reads what a row's Init or PreInit prepares, that
 * call has to come first. Tests that roll dice create their Chance with a fixed number.
 */
#include <gtest/gtest.h>

#include <cctype>
#include <cmath>
#include <filesystem>
#include <set>

#include "../common/Say.h"
#include "DesignCheck.h"
#include "GameData.h"
#include "data/ChapterLootConfig.h"
#include "data/DesignText.h"
#include "data/DropSlotParams.h"
#include "data/Price.h"
#include "features/equipment/Finds.h"
#include "runtime/base/Json.h"
#include "services/DefaultPlayerSettings.h"

using namespace Korvath::Common;
using namespace Korvath::Resources;
using Korvath::Text;

TEST_F(DesignData, NamesTextsAndPicturesThatExist) {
    data->eachSheet([this]<class T>(std::string_view sheet, std::deque<T>& rows) {
        each(sheet, rows, [this](T& row, int) {
            row.eachField([this](std::string_view field, const std::string& value) {
                // An empty key is allowed and means that the row has none, so there is nothing to
                // look up.
                if (value.empty()) return;
                if (field == "iconKey" || field == "iconName") expectPicture(value);
                // The missing first letter is on purpose: the ending fits "descriptionKey" as well
                // as longer names that end in "DescriptionKey".
                if (field == "nameKey" || field.ends_with("escriptionKey")) expectTerm(value);
            });
        });
    });
}

TEST_F(DesignData, HasARowForEveryItem) {
    // One set serves all six sheets, so an item listed in two different sheets is found as well as
    // one listed twice in the same sheet.
    std::set<CurrencyType> known;
    const auto check = [&](Items::Currency::CurrencyResource& item, int) {
        item.PreInit();
        expect(item.id == static_cast<int16_t>(item.type), "id and currencyTypeKey don't belong together");
        expect(known.insert(item.type).second, "this item has a row already");
        // Scrolls are done here: the checks below, for an upgrade scroll, a family picture and a
        // rarity text, concern gear only.
        if (item.IsScroll()) return;
        expect(data->CurrenciesResources[0].IsScroll() && Runtime::nameOf(item.resourceToUpgrade).ends_with("_SCROLL"),
               "resourceToUpgradeKey is no scroll");
        expectPicture(item.family);
        expectTerm(item.RarityNameKey());
    };
    each("Currencies", data->CurrenciesResources, check);
    each("Armor", data->ArmorResources, check);
    each("Weapons", data->WeaponResources, check);
    each("Rings", data->RingResources, check);
    each("Amulets", data->AmuletResources, check);
    each("Pets", data->PetResources, check);
    // From here on no row is being visited, so the place is set by hand. The look for missing
    // items must wait until all six sheets have filled `known`.
    place = "Items";
    for (const auto& [type, name] : Runtime::valuesOf<CurrencyType>())
        expect(type == CurrencyType::INDEFINITE || known.contains(type),
               Runtime::format("there is no row for {0}", name));
    each("Amulets", data->AmuletResources, [this](auto& amulet, int) { expectPicture(amulet.family + "_CHARGED"); });
}

TEST_F(DesignData, GivesItemsNumbersThatReadWell) {
    const auto check = [this](Items::Currency::CurrencyResource& item, int) {
        auto lines = item.GetAttributesDescriptions(2, false);
        lines.push_back(item.GetAdditionToHint(2, false));
        // Complains about a point with two digits behind it: "1.5" passes, "1.25" doesn't. If the
        // first character behind the point is no digit, the second isn't read, so a point at the
        // very end reaches only the terminating zero that std::string guarantees.
        for (const std::string& line : lines)
            for (size_t point = 0; (point = line.find('.', point)) != line.npos; ++point)
                expect(!std::isdigit(line[point + 1]) || !std::isdigit(line[point + 2]), "too many digits in " + line);
    };
    each("Armor", data->ArmorResources, check);
    each("Weapons", data->WeaponResources, check);
    each("Rings", data->RingResources, check);
    each("Pets", data->PetResources, check);
}

TEST_F(DesignData, CountsChaptersAndLevelsWithoutGaps) {
    const Runtime::Value playlists = Runtime::parseJson(Runtime::Files::readText(KORVATH_ASSETS "/playlists.json"));
    each("Scenes", data->SceneResources, [&](SceneResource& scene, int row) {
        expect(playlists.get(scene.ambientPlaylist), "there is no playlist " + scene.ambientPlaylist);
        expect(scene.id == row, "ids count from 1");
        // Row 1 is chapter 0, row 2 is chapter 1 and so on. A chapter's number is therefore also
        // its index in the deque, which the check of StageRewards below builds on.
        expect(scene.chapterNumber == row - 1, "chapters count from 1, behind the main menu");
        // The main menu has no picture, texts, level or curves to look for.
        if (scene.chapterNumber == 0) return;
        const std::string chapter = Runtime::toText(scene.chapterNumber);
        expectPicture("ZoneChapter" + chapter);
        expectTerm("ChapterName" + chapter);
        expectTerm("ChapterDescription" + chapter);
        // Takes the path to look for and the path to name in the message. They differ for levels,
        // where the built file is missing but the one to write is the text it is built from.
        const auto expectFile = [this](const std::string& built, const std::string& written) {
            expect(std::filesystem::exists(KORVATH_ASSETS "/" + built), "there is no assets/" + written);
        };
        expectFile("scenes/" + scene.sceneName + ".json", "scenes/" + scene.sceneName + ".json");
        expectFile("Configs/Chapters/" + scene.sceneName + ".json", "levels/" + scene.sceneName + ".txt");
        for (const Text* curve :
             {&scene.enemyHpSettings, &scene.enemyDamageSettings, &scene.enemyAttackSpeedSettings,
              &scene.enemyMissileSpeedSettings, &scene.coinDropSettings, &scene.coinDropSettingsBGroup}) {
            // The curves are JSON inside a cell, so a loaded sheet says nothing about whether they
            // can be read. Each must have all three members.
            const Runtime::Value read = Runtime::parseJson(*curve);
            expect(read.get("initial") && read.get("growth") && read.get("growthLevels"), "a curve lacks a member");
        }
    });
    // Generic, so that it serves four row types that share nothing here but a `level`. With every
    // level equal to its row number there can be neither gaps nor repeats.
    const auto counted = [this](auto& row, int number) { expect(row.level == number, "levels count from 1"); };
    each("LevelExp", data->LevelExpResources, counted);
    each("AdventureLevelExp", data->AdventureLevelExpResources, counted);
    each("TalentLevels", data->TalentLevelResources, counted);
    each("EquipmentLevels", data->EquipmentLevelResources, counted);
    EXPECT_EQ(data->LevelExpResources.back().experience, 0) << "the highest level leads nowhere";
    EXPECT_GE(data->EquipmentLevelResources.size(), 61u) << "the last row gets no totals, so one stands above the cap";
    // The main menu is a scene but no chapter, hence one less than there are rows.
    const auto chapters = static_cast<int>(data->SceneResources.size()) - 1;
    each("FastBattle", data->FastBattleResources,
         [this](auto& row, int number) { expect(row.chapter == number, "chapters count from 1"); });
    EXPECT_EQ(static_cast<int>(data->FastBattleResources.size()), chapters);
    each("StageRewards", data->StageRewardResources, [&](StageRewardResource& reward, int) {
        reward.Init();
        // Guards the index in the next statement. With 20 chapters the deque holds 21 scenes, so
        // 20 is still a valid index and 21 is not; a wrong chapter must be reported, not looked
        // up.
        const bool known = reward.chapter >= 1 && reward.chapter <= chapters;
        expect(known && reward.stage <= data->SceneResources[static_cast<size_t>(reward.chapter)].stages,
               "no such stage");
        // An entry may carry an amount behind a colon: "Coins:5" is cut to "Coins" and looked up
        // as "coins". Without a colon find() gives npos, and substr() then keeps the whole entry.
        for (const std::string_view bonus : splitList(reward.bonusesStr, ",;"))
            expectPicture(Runtime::toLower(bonus.substr(0, bonus.find(':'))));
    });
}

TEST_F(DesignData, DescribesEveryAbilityTalentAndProperty) {
    each("Abilities", data->AbilityResources, [this](AbilityResource& ability, int row) {
        ability.Init();
        // Together with the count after the walk this makes the sheet and the enum match one to
        // one, in the same order.
        expect(ability.id == row && ability.name == Runtime::nameOf(ability.abilityType), "abilities stand in order");
        expectPicture(ability.name);
        for (const auto* characters : {&ability.requiredNPCs, &ability.allowedForNPCs})
            for (const std::string& name : *characters)
                expect(name == "Angel" || name == "Trainer", "no character is called " + name);
        for (const int32_t hero : ability.heroIds)
            expect(hero >= 1 && hero <= static_cast<int>(data->Heroes.size()), "no such hero");
        // Values that are asked for by name. An ability that isn't listed here is not checked for
        // any.
        const std::map<std::string, std::vector<std::string>> named = {
            {"XpBonus", {"xpBonus", "maxLevelBonus"}},
            {"IncreasedReach", {"angle", "radius"}},
            {"PhantomWeapon", {"weaponsPerLevel", "passiveSkillId"}}};
        if (const auto wanted = named.find(ability.name); wanted != named.end())
            for (const std::string& value : wanted->second)
                expect(ability.values.contains(value), "valueStr lacks " + value);
    });
    EXPECT_EQ(data->AbilityResources.size(), Runtime::valuesOf<Korvath::Model::Abilities::AbilityType>().size());

    // Counts the upgrades of all talents together, since they share one list of prices. A talent
    // with 4 entries in levelUpgrades adds 3, because its first entry is the start and no upgrade.
    int upgrades = 0;
    each("Talents", data->TalentResources, [&](TalentResource& talent, int row) {
        talent.Init();
        expect(talent.id == row && talent.name == Runtime::nameOf(static_cast<TalentType>(row)),
               Runtime::format("{0} has another place in TalentType, or none", talent.name));
        // The picture's name is not in the sheet but made from the text key, with a small "t".
        expectPicture(Runtime::replaceAll(talent.nameKey, "Talent", "talent"));
        upgrades += static_cast<int>(talent.levelUpgrades.size()) - 1;
    });
    place = "Talents";
    // The walk above has tied each row number to the enum value of the same number, so a value
    // beyond the last row is one without a row.
    for (const auto& [talent, name] : Runtime::valuesOf<TalentType>())
        expect(static_cast<size_t>(talent) <= data->TalentResources.size(),
               Runtime::format("there is no row for {0}", name));
    EXPECT_EQ(static_cast<int>(data->TalentLevelResources.size()), upgrades) << "each talent level has its price";

    each("ItemProperties", data->ItemProperties, [this](Items::ItemPropertyResource& property, int row) {
        property.Init();
        expect(property.id == row && property.name == Runtime::nameOf(property.property), "properties stand in order");
    });
    EXPECT_EQ(data->ItemProperties.size(), Runtime::valuesOf<ItemProperty>().size());
    EXPECT_EQ(data->ItemPropertiesPrice.size(), Runtime::valuesOf<ResourceRarity>().size());
}

TEST_F(DesignData, LetsARunReachEachLevelThatItsAbilitiesOpen) {
    // Adds up the highest level a run could get to if it took every ability that raises the limit
    // as often as allowed. With a limit of 10 and one ability that gives 2 levels and can be taken
    // 3 times, the table needs 16 rows. It may be longer.
    int highest = Korvath::Settings::DefaultPlayerSettings::MaxLevel;
    for (AbilityResource& ability : data->AbilityResources) {
        ability.Init();
        // Most abilities may lack this value; the lookup then gives a null pointer and the ability
        // adds nothing.
        if (const float* levels = ability.values.get("maxLevelBonus"))
            highest += static_cast<int>(*levels) * ability.maxLevel;
    }
    EXPECT_GE(static_cast<int>(data->AdventureLevelExpResources.size()), highest) << "runExperience is too short";
}

// It adds to the weapon's own modifier, so it is more for a weak one.
TEST_F(DesignData, TellsHowMuchDamageAnAbilityAddsToEachWeapon) {
    for (AbilityResource& ability : data->AbilityResources) {
        ability.Init();
        if (!ability.name.starts_with("DamageBoost")) continue;
        // The set is sorted, so its first and last entries are the smallest and the largest
        // percentage. A value of 300 gives 300 / 10 / 2 = 15 for a weapon with the modifier 2 and
        // 20 for one with 1.5, and the text must then say " 15 to 20%".
        std::set<long> percents;
        for (const auto& weapon : data->WeaponResources)
            percents.insert(std::lround(ability.value / 10 / weapon.damageModifier));
        // The blank in front keeps " 15 to" from being found inside "115 to".
        const std::string range = Runtime::format(" {0} to {1}%", *percents.begin(), *percents.rbegin());
        EXPECT_NE(say("{Ability" + ability.name + "Desc}").find(range), std::string::npos) << range;
    }
}

TEST_F(DesignData, GivesHeroesVoicesAndWeaponsThatTheyCanHold) {
    EXPECT_EQ(data->Heroes.size(), 2u);
    each("Heroes", data->Heroes, [this](HeroResource& hero, int row) {
        expect(hero.id == row, "ids count from 1");
        const auto weapon =
            std::ranges::find(data->WeaponResources, hero.startWeaponId, &Items::Currency::WeaponResource::id);
        // The comparison with end() has to come first, since a weapon that wasn't found can't be
        // asked whether it fits.
        expect(weapon != data->WeaponResources.end() && weapon->CanEquip(hero.id),
               "startWeaponId is no weapon of this hero");
        const Runtime::Value voice = Runtime::parseJson(hero.soundsJson);
        // Only the names of the sounds are compared with the list; the keys they are stored under
        // are not checked.
        for (const auto& [key, sound] : voice.toMap())
            expect(sounds.contains(sound.toText()), "there is no sound " + sound.toText());
        for (const std::string size : {"", "Big"}) expectPicture(hero.name + "Portrait" + size);
    });
}

TEST_F(DesignData, SellsEverythingThatTheGameAsksFor) {
    std::set<std::string> keys;
    each("Payments", data->PaymentResources, [&](Payments::PaymentResource& row, int) {
        const auto product = Payments::PaymentResource::Create(row);
        expect(product->paymentType != Payments::PaymentType::UNDEFINED, "unknown paymentTypeKey");
        // The key joins name and code with a point, in the form in which the list below asks for
        // products.
        expect(keys.insert(product->namePayment + "." + product->codePayment).second, "this product has a row already");
        // The prices themselves aren't looked at. The call is made so that an exception from it
        // fails the test.
        if (!product->IsPayment()) product->GetSortedPricesByPriority();
    });
    place = "Payments";
    // Works one way only: each of these keys needs a row, while a row that isn't listed here is no
    // problem.
    for (const char* key : {"chest.gold.1",
                            "chest.epic.1",
                            "chest.free.1",
                            "chest.key.epic.10",
                            "chest.epic.10",
                            "chest.gold.discount.1",
                            "chest.epic.discount.1",
                            "chest.epic.10.discount.1",
                            "chest.free.discount.1",
                            "coin_exchange.1",
                            "life.1",
                            "life.2",
                            "life.3",
                            "battle.pass.tier.1",
                            "credits.advertising.10",
                            "life.advertising.1",
                            "energy.20",
                            "energy.5",
                            "wheel.advertising.1",
                            "first.payment.reward.1",
                            "ability.spin.1",
                            "npc.ability.1",
                            "repeat.chapter.award.1",
                            "repeat.chapter.award.ads.1",
                            "repeat.chapter.award.credits.1",
                            "rate.app.reward.1",
                            "qel.battle.pass.1",
                            "qel.battle.pass.2",
                            "qel.battle.pass.3",
                            "coins.growing.1",
                            "coins.growing.3"})
        expect(keys.contains(key), std::string("there is no ") + key);
    each("SpecialOffers", data->SpecialOfferResources, [](Payments::SpecialOfferResource& offer, int) {
        offer.InitDefaultParams();
        offer.InitProductsByParams();
    });
}

TEST_F(DesignData, TurnsWheelsWhoseAnswersAreClear) {
    std::map<Korvath::Services::FortuneWheelType, int> sectors;
    std::set<std::pair<Korvath::Services::FortuneWheelReward, int>> rewards;
    each("FortuneWheels", data->FortuneWheelResources, [&](FortuneWheelResource& sector, int) {
        ++sectors[sector.type];
        // Only this wheel needs sectors that differ in reward or value; the other may repeat one.
        if (sector.type == Korvath::Services::FortuneWheelType::ADVERTISING)
            expect(rewards.emplace(sector.rewardType, sector.value).second,
                   "two sectors of the second wheel are the same");
    });
    // A type without any sector is created here with a count of 0, so a missing wheel fails too.
    EXPECT_EQ(sectors[Korvath::Services::FortuneWheelType::BOSS], 6);
    EXPECT_EQ(sectors[Korvath::Services::FortuneWheelType::ADVERTISING], 6);
}

// Brings together the data and the manager of GameData and what the console has to say about them.
class DesignLoot : public GameData {
protected:
    // What reading has complained about since the last call.
    static std::string complaints() {
        std::string lines;
        // Other kinds of entries are left out but still cleared below. An empty result thus means
        // that no error was logged.
        for (const auto& entry : Runtime::Console::entries())
            if (entry.kind == Runtime::Console::Kind::Error) lines += entry.message + "\n";
        Runtime::Console::clearEntries();
        return lines;
    }
};

TEST_F(DesignLoot, DropsOnlyWhatThereIs) {
    try {
        initialize();
    } catch (const std::exception& error) {
        ADD_FAILURE() << error.what();  // the rows below tell where
    }
    const auto check = [this](std::string_view sheet, auto& rows) {
        for (size_t i = 0; i < rows.size(); ++i)
            rows[i].eachField([&](std::string_view field, const std::string& text) {
                const std::string place = Runtime::format("{0}, row {1}, {2}: ", sheet, i + 1, field);
                // Caught inside the loop, so that one unreadable field doesn't hide the problems
                // of the fields and rows after it.
                try {
                    // The parsed price is thrown away; what counts is whether reading it throws.
                    if (field == "price") Korvath::Model::Price::PriceSet().ParseText(text);
                    if (!field.ends_with("SlotParams")) return;
                    const auto slot = Loot::LootConfigParser::ParseDropSlot(text, manager);
                    const bool runes = field == "rerollRuneSlotParams";
                    EXPECT_EQ(complaints(), "") << place;
                    // A slot that can yield something needs items to choose from. One whose
                    // highest amount is 0 may do without, and so may the rune slot of a reroll.
                    EXPECT_TRUE(runes || slot->GetMaxPossibleAmount() == 0 || slot->dropChances)
                        << place << "an amount, but no items";
                } catch (const std::exception& error) {
                    ADD_FAILURE() << place << Runtime::errorText(error);
                }
            });
    };
    check("ChapterLoot", data.ChapterLootResources);
    check("ChapterReplayLoot", data.ChapterReplayLootResources);
    check("FastBattle", data.FastBattleResources);

    for (const auto* chapter : manager.GetScenes())
        for (const int replays : {0, 1, 5})
            EXPECT_TRUE(chapter->chapterNumber == 0 || manager.GetLootConfig(chapter->chapterNumber, 1, replays))
                << "chapter " << chapter->chapterNumber;
}

// A hero who wears one weapon and nothing else surely finds three alike.
TEST_F(DesignLoot, GivesEnoughForAFuseAtAChaptersFirstRepeat) {
    initialize();
    for (const auto* chapter : manager.GetScenes()) {
        if (chapter->chapterNumber == 0) continue;
        const auto& boss = *manager.GetLootConfig(chapter->chapterNumber, 1, 1)->finalBossDropSlot;
        // One entry in this set means that whatever the boss drops has the same rarity. The lowest
        // amount, not an average, must reach 3, so that even the worst roll is enough.
        std::set<ResourceRarity> rarities;
        for (const auto& drop : boss.dropChances->Values())
            rarities.insert(manager.GetCurrencyResource(drop.first).rarity);
        EXPECT_GE(boss.GetMinPossibleAmount(), 3) << "chapter " << chapter->chapterNumber;
        EXPECT_EQ(rarities.size(), 1u) << "chapter " << chapter->chapterNumber;
    }
}

TEST_F(DesignLoot, RollsPropertiesInAllTheirSlots) {
    initialize();
    for (const auto& property : data.ItemProperties)
        for (const EquipmentType slot : property.slotCategories) {
            // A property without a range has no values to roll, so it needs no item to sit on.
            if (property.rareRange.empty()) continue;
            const auto fitting = manager.FindCurrencies(
                [&](const auto& item) { return item.inventoryType == slot && property.IsMatchHero(item.heroId); });
            EXPECT_FALSE(fitting.empty()) << property.name << " fits nothing in the slot " << Runtime::nameOf(slot);
        }
}

TEST_F(DesignLoot, RollsNothingThatDoesNothing) {
    initialize();
    // Joins the names without anything between them, so a second element on an amulet would make
    // the text differ from the single name expected below.
    const auto elements = [](CurrencyType kind) {
        std::string names;
        for (const auto* property : Korvath::Rewards::PossibleProperties(kind))
            if (property->group == "element") names += property->name;
        return names;
    };
    EXPECT_EQ(elements(CurrencyType::FROZEN_AMULET_LEGENDARY), "FrostDamage");
    EXPECT_EQ(elements(CurrencyType::FIRE_AMULET_LEGENDARY), "FireDamage");
    EXPECT_EQ(elements(CurrencyType::ENERGY_AMULET_LEGENDARY), "EnergyDamage");
    EXPECT_EQ(elements(CurrencyType::POISON_AMULET_LEGENDARY), "PoisonDamage");
    EXPECT_EQ(elements(CurrencyType::DRAGON_LEGENDARY), "");

    for (const auto& [kind, name] : Runtime::valuesOf<CurrencyType>()) {
        const auto& item = manager.GetCurrencyResource(kind);
        const auto* rarity = manager.GetItemPropertyPriceResource(item.rarity);
        // Skips what can't be worn and rarities without a price row, for which there is no number
        // of properties to compare with.
        if (item.inventoryType == EquipmentType::NONE || !rarity) continue;
        const auto possible = Korvath::Rewards::PossibleProperties(kind);
        // With fewer candidates than properties, an item couldn't be filled with different ones.
        EXPECT_GE(possible.size(), rarity->propertiesCount) << name;
        if (item.heroId > 0) continue;  // one strikes, the other one throws
        for (const auto* property : possible)
            EXPECT_TRUE(property->name != "MeleeDamage" && property->name != "RangedDamage") << name;
    }

    Korvath::Rewards::Chance chance(1);
    // An empty result becomes 0, so 0 stands for "nothing rolled". The property is named directly
    // here: a fire amulet must still reroll frost damage, although the list above no longer offers
    // it.
    const auto reroll = [&](CurrencyType kind, ItemProperty property) {
        return Korvath::Rewards::RollProperty(kind, static_cast<int16_t>(property), chance).value_or(0);
    };
    EXPECT_GT(reroll(CurrencyType::BULL_RING_LEGENDARY, ItemProperty::MeleeDamage), 0) << "older rings have it";
    EXPECT_GT(reroll(CurrencyType::FIRE_AMULET_LEGENDARY, ItemProperty::FrostDamage), 0);
    EXPECT_GT(reroll(CurrencyType::DRAGON_LEGENDARY, ItemProperty::FrostDamage), 0);
    EXPECT_EQ(reroll(CurrencyType::AXE_LEGENDARY, ItemProperty::AxeDamage), 0) << "it has no values";
}

// Else fused gear would be worse than what is found.
TEST_F(DesignLoot, GivesAFusedItemsPropertiesTheirPlaceInTheBetterRange) {
    initialize();
    Korvath::Rewards::Chance chance(1);
    // Counts on the dragon's kinds following each other in the enum by rarity: 1 gives DRAGON
    // itself, 3 gives the kind two places on.
    const auto kindOf = [](int rarity) {
        return static_cast<CurrencyType>(static_cast<int>(CurrencyType::DRAGON) + rarity - 1);
    };
    // Goes through the fuses from 3 to 4, from 4 to 5 and from 5 to 6.
    for (const auto& property : data.ItemProperties)
        for (int rarity = 3; rarity < 6; ++rarity) {
            const auto range = [&](int grade) {
                // "8-10" gives 8 and 10. A range without a dash has one part, which is then both
                // its front and its back.
                const auto ends = Runtime::split(property.GetRangeByRarity(static_cast<ResourceRarity>(grade)), '-');
                return std::pair(std::stoi(std::string(ends.front())), std::stoi(std::string(ends.back())));
            };
            // Fuses an item with this one property, so the front of the result is the value it has
            // become.
            const auto fused = [&](int value) {
                return Korvath::Rewards::FusedProperties(
                           kindOf(rarity), kindOf(rarity + 1),
                           {Generated::Korvath::Model::ItemProperty(static_cast<int16_t>(property.id),
                                                                    static_cast<int16_t>(value))},
                           chance)
                    .front()
                    ->value;
            };
            if (property.rareRange.empty()) {
                EXPECT_EQ(fused(50), 50) << property.name << " has no values";
                continue;
            }
            // The ends of the old range must land on the ends of the better one: if 8-10 becomes
            // 12-16, then 8 gives 12 and 10 gives 16. Values between them only have to grow. One
            // below the range, such as 6, counts as its low end, and one far above both ranges
            // stays as it is.
            const auto [low, high] = range(rarity);
            const auto [betterLow, betterHigh] = range(rarity + 1);
            EXPECT_EQ(fused(low), betterLow) << property.name;
            EXPECT_EQ(fused(high), betterHigh) << property.name;
            for (int value = low; value <= high; ++value) EXPECT_GT(fused(value), value) << property.name;
            EXPECT_EQ(fused(low - 2), betterLow) << "older fuses have left it too low";
            EXPECT_EQ(fused(1000), 1000) << "nothing gets worse";
        }
}

TEST_F(DesignLoot, RerollsAValueToAnotherOneIfThereIsOne) {
    initialize();
    // Properties stand in the order of their enum, counted from 1, hence the index one lower. It
    // has to be a reference, because the ranges written below must reach the rolls.
    auto& dodge = data.ItemProperties[static_cast<size_t>(ItemProperty::DodgeChance) - 1];
    Korvath::Rewards::Chance chance(1);
    const auto rolled = [&](int16_t last) {
        return *Korvath::Rewards::RollProperty(CurrencyType::BULL_RING_RARE, static_cast<int16_t>(dodge.id), chance,
                                               last);
    };
    dodge.rareRange = "8-10";
    // Gathers pairs of last and new value over 200 rounds, enough for each possible pair to turn
    // up. Comparing the whole set proves two things: 8, 9 and 10 never repeat themselves, and 11,
    // which lies outside the range, may be followed by all three.
    std::set<std::pair<int, int>> pairs;
    for (int i = 0; i < 200; ++i)
        for (const int16_t last : {8, 9, 10, 11}) pairs.emplace(last, rolled(last));
    EXPECT_EQ(pairs, (std::set<std::pair<int, int>>{
                         {8, 9}, {8, 10}, {9, 8}, {9, 10}, {10, 8}, {10, 9}, {11, 8}, {11, 9}, {11, 10}}));
    // With a single value there is no other to move to, so the old one must come back.
    dodge.rareRange = "8-8";
    EXPECT_EQ(rolled(8), 8);
}

// Else a card, and what a fuse has brought, would list it twice.
TEST_F(DesignLoot, NamesNoPropertyLikeAnItemsOwnFigures) {
    initialize();
    for (const auto& [kind, name] : Runtime::valuesOf<CurrencyType>()) {
        const auto& item = manager.GetCurrencyResource(kind);
        const std::string figures =
            Runtime::join("\n", item.GetAttributesDescriptions(1, false)) + item.GetAdditionToHint(1, false);
        // Compares the finished texts, not their keys, so two keys with the same wording are
        // caught as well.
        for (const auto* property : Korvath::Rewards::PossibleProperties(kind))
            EXPECT_EQ(figures.find(say("{" + property->descriptionKey + "}")), std::string::npos)
                << name << ": " << property->name;
    }
}

TEST_F(DesignLoot, AwardsOnlyWhatThereIs) {
    initialize();
    for (const auto& row : data.LevelExpResources) {
        // The awards are not looked at. Errors in reading them go to the console, from where
        // complaints() fetches them row by row.
        manager.ParseAwards(row.awardStr);
        EXPECT_EQ(complaints(), "") << "LevelExp, row " << row.level;
    }
}
