/*
 * Turns gift texts such as "COINS:100; RANDOM_RING:2" into awards, and awards back into such
 * texts. Draw splits a text into gifts, each with its key, count and own words, and picks by the
 * key how to draw it: scrolls from one shared table, equipment by rarity, category and hero, all
 * else as it is named. Suiting and NewItem also serve other loot, so that chances by hero and
 * rolled properties follow the same rules there.
 */
#include "gameserver/Gifts.h"

#include <algorithm>
#include <cctype>

#include "data/DropSlotParams.h"
#include "data/Items.h"
#include "data/Loot.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "features/equipment/Finds.h"
#include "runtime/base/Console.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"
#include "windows/PaymentHelper.h"

namespace GameServer {

using Generated::Korvath::Common::AwardKindEnum;
using Korvath::Common::CurrencyCategory;
using Korvath::Common::CurrencyType;
using Korvath::GUI::Utils::PaymentHelper;
using Korvath::Resources::ResourceManager;
using Korvath::Resources::Loot::DropSlotParams;
using Korvath::Settings::GameSettings;

ResourceManager& resources() { return *Korvath::GameRegister::Get<ResourceManager>(); }

namespace {

// What a text gives, one thing after the other, each with its own words: those tell the chances, which no screen shows.
struct Gift {
    // If one piece of text gives several of these, each gets the same words.
    Korvath::Resources::Payments::PaymentResource::RewardParam what;
    std::string words;

    // A value that is missing or no whole number counts as one.
    int32_t Count() const { return Runtime::parseWhole<int32_t>(what.Value).value_or(1); }
    // What stands in the brackets: "chances:[RARE:70,EPIC:30]".
    std::string_view List(std::string_view key) const {
        // For "chances" the example above gives "RARE:70,EPIC:30"; a key that isn't there gives an
        // empty view. The view points into words, so it is good only as long as the gift lives.
        const std::string_view text = words;
        const size_t named = text.find(std::string(key) + ":[");
        const size_t open = named == text.npos ? named : text.find('[', named);
        return open == text.npos ? std::string_view() : text.substr(open + 1, text.find(']', open) - open - 1);
    }
};

std::vector<Gift> giftsOf(std::string_view text, int32_t chapter) {
    std::vector<Gift> gifts;
    for (const std::string_view piece : Runtime::split(text, ';')) {
        std::string words(piece);
        // Blanks have to go, since List looks for the key and its bracket without any between
        // them. The unsigned char keeps isspace within the values that it allows.
        std::erase_if(words, [](unsigned char c) { return std::isspace(c); });
        for (auto& what : PaymentHelper::ExtractPaymentParams(words, chapter)) gifts.push_back({what, words});
    }
    return gifts;
}

// RANDOM_RING gives rings alone, RANDOM_EQUIP whatever its categories name.
bool isOfCategory(const Gift& gift, CurrencyCategory category) {
    const std::string name(Runtime::nameOf(category));
    if (gift.what.Key != "RANDOM_EQUIP") return gift.what.Key == "RANDOM_" + name;
    const auto named = Runtime::split(gift.List("categories"), ',');
    // Without a list of categories the first name is empty, and every category will do.
    return named.front().empty() || std::ranges::find(named, name) != named.end();
}

// A rarity without a weight counts once.
std::string withWeights(std::string_view rarities) {
    // "RARE,EPIC:3" becomes "RARE:1,EPIC:3", so EPIC weighs three times as much.
    std::vector<std::string> weighted;
    for (const std::string_view rarity : Runtime::split(rarities, ','))
        weighted.push_back(std::string(rarity) + (rarity.find(':') == rarity.npos ? ":1" : ""));
    return Runtime::join(",", weighted);
}

// What another hero alone can wear has its own share.
DropSlotParams::Pointer weighted(const DropSlotParams& slot, int32_t heroId, int32_t foreignPercent) {
    // With a foreignPercent of 20, what the hero can wear shares 80 and the rest 20; with 0 the
    // rest gets no share.
    const auto foreign = static_cast<float>(foreignPercent);
    return slot.AdjustChancesByPartition([&](CurrencyType kind) { return resources().CanEquip(kind, heroId); },
                                         100 - foreign, foreign);
}

void drawItems(Awards& awards, const Gift& gift, int32_t currentHeroId) {
    using Chances = DropSlotParams::Chances;
    const std::string_view rarities = gift.List("chances");
    auto chances =
        DropSlotParams::ParseDropChances(withWeights(rarities.empty() ? "COMMON" : rarities), {}, resources());
    // The rarities bring in items of every category, so those that the gift doesn't mean are taken
    // out before the dice fall.
    chances = Chances::Filter(
        chances, [&](CurrencyType kind) { return isOfCategory(gift, resources().GetCurrencyResource(kind).category); },
        true);
    const auto all = std::make_shared<const DropSlotParams>(nullptr, chances);
    // A gift that names a hero gives only what he can wear. Otherwise the current hero's usual
    // shares hold, foreign pieces included.
    const auto slot = gift.what.HeroId > 0 ? weighted(*all, gift.what.HeroId, 0) : Suiting(*all, currentHeroId);
    for (int32_t left = gift.Count(); left > 0; --left) awards.push_back(NewItem(slot->dropChances->Dice(), 1));
}

void drawScrolls(Awards& awards, int32_t count) {
    static const auto chances =
        DropSlotParams::ParseDropChances(resources().GetPossibleDrop("scrolls").dropString, {}, resources());
    // Only scrolls of this gift are put together; awards from earlier gifts keep their counts.
    // Draws of A, B and A add A with 2 and B with 1.
    const size_t first = awards.size();
    for (int32_t i = 0; i < count; ++i) {
        const auto kind = static_cast<int16_t>(chances->Dice());
        const auto same = std::find_if(awards.begin() + static_cast<ptrdiff_t>(first), awards.end(),
                                       [kind](const auto& award) { return award->itemId == kind; });
        if (same != awards.end())
            ++(*same)->count;
        else
            awards.push_back(ItemAward(static_cast<CurrencyType>(kind), 1));
    }
}

}  // namespace

Awards Draw(std::string_view gifts, const UserProfileStructure& profile) {
    return Draw(gifts, profile.currentChapter, profile.currentHeroId);
}

Awards Draw(std::string_view gifts, int32_t chapter, int32_t heroId) {
    Awards awards = Quorvane::Empty{};
    // The chapter matters only while the text is read; from there on each gift has its final
    // count.
    for (const Gift& gift : giftsOf(gifts, chapter)) {
        const std::string& name = gift.what.Key;
        // Has to come before the check for "RANDOM_", which fits this name too and would draw
        // scrolls as items. A name that nothing below knows is reported and skipped, and the other
        // gifts are still drawn.
        if (name == "RANDOM_SCROLL")
            drawScrolls(awards, gift.Count());
        else if (name.starts_with("RANDOM_"))
            drawItems(awards, gift, heroId);
        else if (name == "COINS_BY_CHAPTER")
            awards.push_back(Award(AwardKindEnum::COINS, gift.Count()));
        else if (const auto kind = Runtime::parseEnum<AwardKindEnum>(name))
            awards.push_back(Award(*kind, gift.Count()));
        else if (const auto item = Runtime::parseEnum<CurrencyType>(name))
            awards.push_back(NewItem(*item, gift.Count()));
        else
            Runtime::Console::error("Nobody knows what this gift is: " + name);
    }
    return awards;
}

DropSlotParams::Pointer Suiting(const DropSlotParams& slot, int32_t heroId) {
    return weighted(slot, heroId, GameSettings::ForeignHeroEquipDropChancePercent);
}

// Draw can read the result again, but only names and counts are written: equipment drawn from it
// gets newly rolled properties.
std::string GiftsOf(const Awards& awards) {
    std::vector<std::string> gifts;
    for (const auto& award : awards) {
        const auto item = static_cast<CurrencyType>(award->itemId);
        // For these two the kind alone doesn't tell which one it is, so the item's name is written
        // instead.
        const bool isItem = award->awardKind == AwardKindEnum::SCROLL || award->awardKind == AwardKindEnum::EQUIPMENT;
        const auto name = isItem ? Runtime::nameOf(item) : Runtime::nameOf(award->awardKind);
        gifts.push_back(Runtime::format("{0}:{1}", name, award->count));
    }
    return Runtime::join("; ", gifts);
}

Shared<GenericAwardStructure> NewItem(CurrencyType kind, int32_t count) {
    const auto award = ItemAward(kind, count);
    Korvath::Rewards::Chance chance;
    // Rolled anew at each call, so two pieces of the same kind can differ. Other awards have no
    // properties to roll.
    if (award->awardKind == AwardKindEnum::EQUIPMENT)
        award->props = Korvath::Rewards::WithRolledProperties(kind, {}, chance);
    return award;
}

}  // namespace GameServer
