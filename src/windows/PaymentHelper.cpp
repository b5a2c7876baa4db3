/*
 * Parses payment texts, entries of a type, a colon and parameters with semicolons between them,
 * into rewards and coin rates, and answers questions about payment types. Entries cuts the text,
 * Params finds keys within one entry, and Read treats it by the Reading that KNOWN has for its
 * type; Refine narrows random items by their chances. Entries without a colon and numbers that are
 * too large throw. Prices stand apart from this: InitCurrentCulture picks a culture that
 * GetPriceFormattedByCurrentCulture then uses.
 */
#include "windows/PaymentHelper.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <optional>

#include "common/MobileLogger.h"
#include "data/Items.h"
#include "data/ResourceManager.h"
#include "runtime/base/Enum.h"
#include "runtime/base/Text.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"
#include "windows/CoinsByChapterRate.h"
#include "windows/PriceCulture.h"

namespace Korvath::GUI::Utils {

using ::Korvath::Common::CurrencyCategory;
using ::Korvath::Common::CurrencyType;
using ::Korvath::Common::ResourceRarity;
using Resources::Payments::PaymentType;
using Runtime::parseEnum;
using RewardParam = PaymentHelper::PaymentResource::RewardParam;

namespace {

// What Read does with an entry: Raw leaves the parameters as text, CoinRate works out the coins
// for a chapter, RandomItem takes a count and the chances, Count a count alone.
enum class Reading { Raw, CoinRate, RandomItem, Count };

struct Known {
    PaymentType type;
    Reading reading;
    std::string_view icon;
};
constexpr std::string_view ANY_ICON = "randomScroll";
// All others are raw and have that icon.
constexpr std::array KNOWN{
    Known{PaymentType::UNDEFINED, Reading::Raw, "unknownScroll"},
    Known{PaymentType::CREDITS, Reading::Raw, "crystalIcon"},
    Known{PaymentType::COINS, Reading::Raw, "bigCoin"},
    Known{PaymentType::ENERGY, Reading::Raw, "energyIcon"},
    Known{PaymentType::LIFE, Reading::Raw, "resurrection"},
    Known{PaymentType::COINS_BY_CHAPTER, Reading::CoinRate, ANY_ICON},
    Known{PaymentType::RANDOM_EQUIP, Reading::RandomItem, "randomEquipment"},
    Known{PaymentType::RANDOM_SCROLL, Reading::Count, ANY_ICON},
    Known{PaymentType::EPIC_CHEST_KEY, Reading::Raw, "epic_chest_key"},
    Known{PaymentType::GOLD_CHEST_KEY, Reading::Raw, "gold_chest_key"},
    Known{PaymentType::RANDOM_WEAPON, Reading::RandomItem, "randomWeapon"},
    Known{PaymentType::RANDOM_ARMOR, Reading::RandomItem, "randomArmor"},
    Known{PaymentType::RANDOM_RING, Reading::RandomItem, "randomRing"},
    Known{PaymentType::RANDOM_PET, Reading::RandomItem, "randomPet"},
    Known{PaymentType::RANDOM_AMULET, Reading::RandomItem, "randomAmulet"},
    Known{PaymentType::ABILITY_TOKEN, Reading::Raw, "abilityToken"},
    Known{PaymentType::FAST_BATTLE_TOKEN, Reading::Raw, "fastBattleToken"},
    Known{PaymentType::EQUIP_REROLL_RUNE, Reading::Raw, "MysticRune"},
};

const Known& Of(PaymentType type) {
    // Static, because a reference to it is returned. Its type is UNDEFINED whatever was asked for,
    // so callers use only the reading and the icon.
    static constexpr Known OTHER{PaymentType::UNDEFINED, Reading::Raw, ANY_ICON};
    const auto found = std::ranges::find(KNOWN, type, &Known::type);
    return found == KNOWN.end() ? OTHER : *found;
}

template <class T>
void AddOnce(std::vector<T>& values, T value) {
    if (std::ranges::find(values, value) == values.end()) values.push_back(value);
}

// Both views point into the packed text, so callers keep that string in a local for as long as
// they use the entries.
struct Entry {
    std::string_view type;
    std::string_view params;
};

std::string WithoutBlanks(std::string_view text) {
    std::string packed(text);
    // Other white space is left to trim and to Params.
    std::erase_if(packed, [](char c) { return c == ' ' || c == '\n'; });
    return packed;
}

std::vector<Entry> Entries(std::string_view packed) {
    std::vector<Entry> entries;
    for (const std::string_view piece : Runtime::split(packed, ';')) {
        // A semicolon at the end leaves an empty piece, which is no error.
        if (piece.empty()) continue;
        // Only the first colon divides, as the parameters have colons of their own:
        // "ENERGY:count:5" gives "ENERGY" and "count:5".
        const size_t colon = piece.find(':');
        if (colon == std::string_view::npos)
            throw Runtime::ArgumentError("The payment entry \"" + std::string(piece) + "\" has no parameters.");
        entries.push_back({Runtime::trim(piece.substr(0, colon)), Runtime::trim(piece.substr(colon + 1))});
    }
    return entries;
}

// An entry's parameters, looked up by key. When a key stands there twice its last place counts, and one that ends
// another key is found there, too.
class Params {
public:
    enum class Unnamed { No, Allowed };  // whether the value may stand there without its key

    explicit Params(std::string_view text) : text(text) {
        // Without the braces, "{count:3,hero:2}" and "count:3,hero:2" read alike. The character is
        // taken as unsigned, because std::isspace is undefined for negative values.
        std::erase_if(this->text, [](unsigned char c) { return c == '{' || c == '}' || std::isspace(c); });
    }

    std::string_view Number(std::string_view key, std::string_view missing, Unnamed unnamed = Unnamed::No) const {
        // The result points into this object's text, or is the caller's own fallback, so it
        // mustn't outlive the Params.
        return Find(key, unnamed, [this](size_t at) { return Run(at, IsDigit); }).value_or(missing);
    }
    std::optional<std::vector<std::string_view>> Words(std::string_view key, Unnamed unnamed = Unnamed::No) const {
        // Colons may stand within a word, so a chance such as "COMMON:70" stays whole.
        return List(key, unnamed, [](char c) { return c != '[' && c != ']' && c != ','; });
    }
    std::vector<int32_t> Numbers(std::string_view key) const {
        std::vector<int32_t> numbers;
        // A missing or malformed list gives no numbers; one that is too large throws.
        for (const std::string_view number : List(key, Unnamed::No, IsDigit).value_or(std::vector<std::string_view>{}))
            numbers.push_back(ToInt(number));
        return numbers;
    }

    static int32_t ToInt(std::string_view number) {
        // Callers pass nothing but digits, so a failure means that the value doesn't fit, as with
        // 3000000000.
        if (const auto value = Runtime::parseWhole<int32_t>(number)) return *value;
        throw Runtime::ArgumentError("The number " + std::string(number) + " of a payment text is too large.");
    }

private:
    using Found = std::optional<std::string_view>;

    static bool IsDigit(char c) { return c >= '0' && c <= '9'; }

    // All characters of a kind from there on; nothing when the first is none.
    template <class Kind>
    Found Run(size_t at, Kind kind) const {
        size_t end = at;
        while (end < text.size() && kind(text[end])) ++end;
        return end > at ? Found(std::string_view(text).substr(at, end - at)) : std::nullopt;
    }

    template <class Read>
    Found Find(std::string_view key, Unnamed unnamed, Read read) const {
        // The colon is part of the search, so "count" isn't found in "counter:2".
        const std::string name = std::string(key) + ":";
        size_t at = text.rfind(name);
        // The value is looked for without its key only when the key stands nowhere, and the first
        // place that can be read wins. A key with an unreadable value doesn't lead here.
        if (at == std::string::npos && unnamed == Unnamed::Allowed) {
            for (size_t i = 0; i < text.size(); ++i)
                if (const Found found = read(i)) return found;
            return std::nullopt;
        }
        // A place whose value can't be read is passed over for the one before it: in
        // "count:5,count:x" the last has no digit, so 5 is found. At 0 the search has to stop,
        // since at - 1 would wrap round to the largest size_t and start again from the end.
        for (; at != std::string::npos; at = at == 0 ? std::string::npos : text.rfind(name, at - 1))
            if (const Found found = read(at + name.size())) return found;
        return std::nullopt;
    }

    template <class Kind>
    std::optional<std::vector<std::string_view>> List(std::string_view key, Unnamed unnamed, Kind kind) const {
        const auto readList = [&](size_t at) -> Found {
            if (at >= text.size() || text[at] != '[') return std::nullopt;
            // Takes one or more elements with single commas between them and returns what is
            // inside the brackets: "[a,b]" gives "a,b". An empty list, a comma before the closing
            // bracket or a missing bracket is refused, and Find goes on to its next place.
            for (size_t next = at + 1;;) {
                const Found element = Run(next, kind);
                if (!element) return std::nullopt;
                next += element->size();
                if (next >= text.size()) return std::nullopt;
                if (text[next] == ']') return std::string_view(text).substr(at + 1, next - at - 1);
                if (text[next++] != ',') return std::nullopt;
            }
        };
        const Found list = Find(key, unnamed, readList);
        if (!list) return std::nullopt;
        return Runtime::split(*list, ',');
    }

    std::string text;
};

// What a random item's chances and categories say about it.
struct RandomItem {
    std::string key;
    ResourceRarity rarity = ResourceRarity::COMMON;
};

std::vector<CurrencyCategory> CategoriesOf(const Params& params) {
    std::vector<CurrencyCategory> categories;
    // Words that name no category are skipped, and so is a missing list.
    for (const std::string_view word : params.Words("categories").value_or(std::vector<std::string_view>{}))
        if (const auto category = parseEnum<CurrencyCategory>(word)) AddOnce(categories, *category);
    return categories;
}

std::vector<ResourceRarity> RaritiesOf(const std::vector<std::string_view>& chances) {
    std::vector<ResourceRarity> rarities;
    for (const std::string_view chance : chances)
        if (const auto rarity = parseEnum<ResourceRarity>(chance.substr(0, chance.find(':'))))
            AddOnce(rarities, *rarity);
    return rarities;
}

std::vector<const Resources::Items::Currency::CurrencyResource*> ItemsOf(const std::vector<std::string_view>& chances) {
    std::vector<const Resources::Items::Currency::CurrencyResource*> items;
    auto& resources = *GameRegister::Get<Resources::ResourceManager>();
    for (const std::string_view chance : chances)
        if (const auto type = parseEnum<CurrencyType>(chance.substr(0, chance.find(':')))) {
            const auto& item = resources.GetCurrencyResource(*type);
            // An item the resources don't know is left out here, though Refine still sees that the
            // chances name one.
            if (item.IsKnown()) AddOnce(items, &item);
        }
    return items;
}

bool HasOwnRandomType(CurrencyCategory category) {
    // RANDOM_EQUIP is the answer for categories without a type of their own.
    return PaymentHelper::ToRandomPaymentType(category) != PaymentType::RANDOM_EQUIP;
}

RandomItem Refine(std::string_view key, const Params& params, const std::vector<std::string_view>& chances) {
    RandomItem refined{std::string(key)};
    auto categories = CategoriesOf(params);
    const auto rarities = RaritiesOf(chances);
    const auto items = ItemsOf(chances);
    // The lowest rarity in the enum's order counts, whatever number stands behind it.
    if (!rarities.empty()) refined.rarity = std::ranges::min(rarities);
    // Asked of the words and not of items, which lacks the unknown ones.
    const bool namesItems = std::ranges::any_of(chances, [](std::string_view chance) {
        return parseEnum<CurrencyType>(chance.substr(0, chance.find(':'))).has_value();
    });
    if (namesItems) {
        // The search for the lowest starts at LEGENDARY. With names but no known item nothing
        // would bring it down from there, so it starts at COMMON.
        auto lowest = items.empty() ? ResourceRarity::COMMON : ResourceRarity::LEGENDARY;
        for (const auto* item : items) lowest = std::min(lowest, item->rarity);
        refined.rarity = rarities.empty() ? lowest : std::min(refined.rarity, lowest);
        // When the chances name items and no rarity, the items alone decide the categories, and
        // those from the text are thrown away. When both are named, the text's categories stay.
        if (rarities.empty()) {
            categories.clear();
            for (const auto* item : items) AddOnce(categories, item->category);
        }
    }
    // A single category with its own type replaces the key: WEAPON alone turns RANDOM_EQUIP into
    // RANDOM_WEAPON. With none or several the key stays as it was.
    if (categories.size() == 1 && HasOwnRandomType(categories.front()))
        refined.key = Runtime::nameOf(PaymentHelper::ToRandomPaymentType(categories.front()));
    return refined;
}

CoinsByChapterRate RateOf(const Params& params) {
    // A text without "start" begins at 1, and one without "growPc" has an empty list of growth.
    return {Params::ToInt(params.Number("start", "1")), params.Numbers("growPc")};
}

// The first amount that grows; what stands behind an unknown word isn't read.
std::optional<CoinsByChapterRate> FirstRate(std::string_view paymentParams) {
    const std::string packed = WithoutBlanks(paymentParams);
    // The whole text is cut before the first entry is looked at, so an entry without a colon
    // throws even when it stands behind the rate.
    for (const Entry& entry : Entries(packed)) {
        const auto type = parseEnum<PaymentType>(entry.type);
        if (!type) return std::nullopt;
        if (*type == PaymentType::COINS_BY_CHAPTER) return RateOf(Params(entry.params));
    }
    return std::nullopt;
}

void Read(RewardParam& reward, PaymentType type, const Params& params, int32_t chapter) {
    switch (Of(type).reading) {
        case Reading::Raw:
            // Value keeps the text that ExtractPaymentParams put there; this goes for types
            // outside the table, too.
            return;
        case Reading::CoinRate:
            reward.Value = std::to_string(RateOf(params).ChapterToCoins(chapter));
            return;
        case Reading::Count:
            // "3", "{3}" and "count:3" all give 3, and parameters without a digit give 1.
            reward.Value = std::to_string(Params::ToInt(params.Number("count", "1", Params::Unnamed::Allowed)));
            return;
        case Reading::RandomItem:
            // Here the count needs its key: without that rule, "[COMMON:70]" would give 70 pieces.
            reward.Value = std::to_string(Params::ToInt(params.Number("count", "1")));
            // Without chances the key and the rarity aren't touched, even if categories are named.
            if (const auto chances = params.Words("chances", Params::Unnamed::Allowed)) {
                const RandomItem refined = Refine(reward.Key, params, *chances);
                reward.Key = refined.key;
                reward.MinRarityChance = refined.rarity;
            }
            return;
    }
}

}  // namespace

std::vector<RewardParam> PaymentHelper::ExtractPaymentParams(std::string_view paymentParams, int32_t chapter) {
    std::vector<RewardParam> rewards;
    const std::string packed = WithoutBlanks(paymentParams);
    for (const Entry& entry : Entries(packed)) {
        const Params params(entry.params);
        // The reward is added before its type is checked, so an unknown type still gives one, with
        // its raw text and a warning in the log. The reference holds only until the next
        // emplace_back, which is in the next round.
        auto& reward = rewards.emplace_back(RewardParam{std::string(entry.type), std::string(entry.params)});
        // Read for unknown types as well; 0 stands for an entry without a hero.
        reward.HeroId = Params::ToInt(params.Number("hero", "0"));
        if (const auto type = parseEnum<PaymentType>(entry.type))
            Read(reward, *type, params, chapter);
        else
            Quorvane::Logging::MobileLogger::logWarning("Unknown payment type " + std::string(entry.type) +
                                                        "! cannot extract payment params properly");
    }
    return rewards;
}

std::optional<std::vector<RewardParam>> PaymentHelper::TryExtractPaymentParams(std::string_view paymentParams,
                                                                               int32_t chapter) {
    // One exception costs the whole result, including the rewards read before it. An empty text is
    // no failure and gives an empty list.
    try {
        return ExtractPaymentParams(paymentParams, chapter);
    } catch (const std::exception&) {
        return std::nullopt;
    }
}

std::vector<ResourceRarity> PaymentHelper::ExtractChestRarities(std::string_view paymentParams) {
    const std::string packed = WithoutBlanks(paymentParams);
    for (const Entry& entry : Entries(packed)) {
        const auto type = parseEnum<PaymentType>(entry.type);
        // Unknown types are passed over here, while FirstRate stops at them.
        if (!type || !IsEquipment(*type)) continue;
        const Params params(entry.params);
        // The first equipment entry with chances decides, even if they name no rarity; later
        // entries aren't looked at.
        if (const auto chances = params.Words("chances", Params::Unnamed::Allowed)) return RaritiesOf(*chances);
    }
    return {};
}

float PaymentHelper::GetGrow(std::string_view paymentParams, int32_t chapter) {
    const auto rate = FirstRate(paymentParams);
    // A text without a rate gives 0, here and in both conversions below, but a malformed one
    // throws.
    return rate ? rate->GetGrow(chapter) : 0;
}

int32_t PaymentHelper::CreditsToCoins(std::string_view paymentParams, int32_t chapter, int32_t credits,
                                      int32_t creditsPrice) {
    auto rate = FirstRate(paymentParams);
    if (!rate) return 0;
    // The price is set on this call's own rate, before it converts, and isn't kept for the next
    // call.
    rate->SetCreditsPrice(creditsPrice);
    return rate->CreditsToCoins(chapter, credits);
}

int32_t PaymentHelper::CoinsToCredits(std::string_view paymentParams, int32_t chapter, int32_t coins,
                                      int32_t creditsPrice) {
    auto rate = FirstRate(paymentParams);
    if (!rate) return 0;
    rate->SetCreditsPrice(creditsPrice);
    return rate->CoinsToCredits(chapter, coins);
}

std::string_view PaymentHelper::GetPaymentIconKey(PaymentType type) { return Of(type).icon; }

// Goes by the reading, so a new row in KNOWN with RandomItem counts as equipment here and in
// ExtractChestRarities without further changes.
bool PaymentHelper::IsEquipment(PaymentType type) { return Of(type).reading == Reading::RandomItem; }

bool PaymentHelper::IsScroll(PaymentType type) {
    using enum PaymentType;
    return type == RANDOM_SCROLL || type == ARMOR_SCROLL || type == WEAPON_SCROLL || type == RING_SCROLL ||
           type == PET_SCROLL;
}

bool PaymentHelper::IsRewardDisplayed(PaymentType type) {
    using enum PaymentType;
    // A type that is added later counts as displayed unless it is named here.
    return type != COIN_EXCHANGE && type != FORTUNE_WHEEL && type != ABILITY_SPIN;
}

PaymentType PaymentHelper::ToRandomPaymentType(CurrencyCategory category) {
    switch (category) {
        case CurrencyCategory::WEAPON:
            return PaymentType::RANDOM_WEAPON;
        case CurrencyCategory::RING:
            return PaymentType::RANDOM_RING;
        case CurrencyCategory::PET:
            return PaymentType::RANDOM_PET;
        case CurrencyCategory::ARMOR:
            return PaymentType::RANDOM_ARMOR;
        case CurrencyCategory::AMULET:
            return PaymentType::RANDOM_AMULET;
        case CurrencyCategory::SCROLL:
            return PaymentType::RANDOM_SCROLL;
        default:
            return PaymentType::RANDOM_EQUIP;
    }
}

int32_t PaymentHelper::GetSaleMultiplier(const PaymentResource& product) {
    using Settings::GameSettings;
    // A price equal to the fixed one still gets the first multiplier.
    return product.defaultPrice <= Runtime::Decimal(GameSettings::FixedPriceForCalculateDiscount)
               ? GameSettings::DiscountMultiplierLessOrEqualFixedPrice
               : GameSettings::DiscountMultiplierMoreFixedPrice;
}

// Points to an element of PriceCulture::All(), which has to live as long as this is used. Null
// until InitCurrentCulture has found a match.
const PriceCulture* PaymentHelper::CurrentCulture = nullptr;

void PaymentHelper::InitCurrentCulture(const Runtime::Decimal& price, std::string_view localizedPrice) {
    // Only the given text has its no-break spaces replaced, so a culture matches if Format writes
    // plain ones.
    const std::string plain = Runtime::replaceAll(localizedPrice, "\u00A0", " ");
    for (const PriceCulture& culture : PriceCulture::All()) {
        // The culture is found by trial: each one formats the known price, and the first to give
        // the same text is taken. If none does, CurrentCulture keeps its former value.
        if (culture.Format(price) != plain) continue;
        CurrentCulture = &culture;
        return;
    }
}

std::string PaymentHelper::GetPriceFormattedByCurrentCulture(const Runtime::Decimal& price) {
    if (CurrentCulture) return CurrentCulture->Format(price);
    // Without a culture the price has two decimals, the device's decimal mark and no currency:
    // 4.99 becomes "4,99" where the mark is a comma.
    return Runtime::replaceAll(Runtime::format("{0:f2}", price.toDouble()), ".", Runtime::deviceDecimalMark());
}

}  // namespace Korvath::GUI::Utils
