/*
 * Maps award kinds, payment types, rarities and heroes to picture keys or pictures. Award kinds go
 * through one table that holds icon and back together, while payment types have a switch of their
 * own that yields backs only. The icons for advertisements depend on whether videos are spared at
 * the moment of the call, so they have to be fetched again when that changes.
 */
#include "gui/economy/IconsHelper.h"

#include <algorithm>
#include <array>

#include "data/Items.h"
#include "data/ResourceManager.h"
#include "features/advertising/Videos.h"
#include "features/economy/Prices.h"
#include "gui/Shortcuts.h"
#include "protocol/Awards.h"
#include "runtime/base/Enum.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Graphic.h"
#include "windows/PaymentHelper.h"

namespace Korvath::GUI::Utils {

using Resources::Payments::PaymentType;
using AwardKindEnum = AwardHelper::AwardKindEnum;

namespace {

// AdjustEquipmentBackByRarity builds its keys with the same "offer_item_" prefix, so a new prefix
// has to go into both places.
constexpr std::string_view PLAIN = "offer_item", GREEN = "offer_item_GREAT", BLUE = "offer_item_RARE",
                           VIOLET = "offer_item_EPIC", GOLD = "offer_item_LEGENDARY";

struct AwardLook {
    AwardKindEnum kind;
    std::string_view icon, back;
};
constexpr std::string_view UNKNOWN = "unknownCurrency";
// A kind without a row still compiles and shows the unknown icon on the plain back, so a new kind
// needs its row here. SCROLL has no icon of its own because the kind alone doesn't tell which
// scroll it is.
constexpr std::array AWARDS{
    AwardLook{AwardKindEnum::CREDITS, "crystalIcon", VIOLET},
    AwardLook{AwardKindEnum::COINS, "bigCoin", BLUE},
    AwardLook{AwardKindEnum::ENERGY, "energyIcon", GREEN},
    AwardLook{AwardKindEnum::LIFE, "resurrection", VIOLET},
    AwardLook{AwardKindEnum::GOLD_CHEST_KEY, "gold_chest_key", GREEN},
    AwardLook{AwardKindEnum::EPIC_CHEST_KEY, "epic_chest_key", GOLD},
    AwardLook{AwardKindEnum::SCROLL, UNKNOWN, BLUE},
    AwardLook{AwardKindEnum::EXPERIENCE, "xpIcon", PLAIN},
    AwardLook{AwardKindEnum::ABILITY_TOKEN, "abilityToken", GOLD},
    AwardLook{AwardKindEnum::FAST_BATTLE_TOKEN, "fastBattleToken", GOLD},
    AwardLook{AwardKindEnum::EQUIP_REROLL_RUNE, "MysticRune", VIOLET},
};
// Both the table and OTHER have static storage, so the reference and the views in it stay valid
// after the call.
const AwardLook& LookOf(AwardKindEnum kind) {
    static constexpr AwardLook OTHER{AwardKindEnum::NONE, UNKNOWN, PLAIN};
    const auto found = std::ranges::find(AWARDS, kind, &AwardLook::kind);
    return found == AWARDS.end() ? OTHER : *found;
}

}  // namespace

std::string AwardHelper::GetAwardIconKey(const Generated::Korvath::Messages::Structures::GenericAwardStructure& award) {
    // These two kinds stand for many different items, so itemId decides on the icon; for all
    // others itemId is ignored.
    if (award.awardKind != AwardKindEnum::SCROLL && award.awardKind != AwardKindEnum::EQUIPMENT)
        return std::string(GetAwardIconKey(award.awardKind));
    return resources().GetCurrencyResource(award.itemId).iconKey;
}

std::string_view AwardHelper::GetAwardIconKey(AwardKindEnum kind) { return LookOf(kind).icon; }

const Runtime::Picture* IconsHelper::GetAdsOrPremiumIcon() {
    using Generated::Korvath::Common::WithdrawKindEnum;
    return resources().GetSprite(Advertising::AreVideosSpared() ? "premiumIcon"
                                                                : Bank::GetPriceIcon(WithdrawKindEnum::ADS_PER_DAY));
}

const Runtime::Picture* IconsHelper::GetFreeCrystallsIcon() {
    return resources().GetSprite(Advertising::AreVideosSpared() ? "premiumFreeCrystalIcon" : "freeCrystalsIcon");
}

// Heroes other than 1 and 2 give null, which callers must be ready for.
const Runtime::Picture* IconsHelper::GetHeroIcon(int32_t heroId) {
    if (heroId == 1) return resources().GetSprite("firstHeroIcon");
    return heroId == 2 ? resources().GetSprite("secondHeroIcon") : nullptr;
}

void IconsHelper::SetPriceIcon(const Runtime::Button& button, Runtime::Image& icon, const Runtime::Picture* picture) {
    // The comparison has to come before setPicture, which replaces the old picture. A refresh with
    // the same picture doesn't renew the touch; a change from one price kind to another does.
    if (icon.picture() != picture) Runtime::Touch::renew(button.object());
    icon.setPicture(picture);
}

std::string IconsHelper::AdjustEquipmentBackByRarity(::Korvath::Common::ResourceRarity rarity) {
    return "offer_item_" + std::string(Runtime::nameOf(rarity));
}

std::string_view IconsHelper::AdjustBackByAwardKind(AwardKindEnum kind) { return LookOf(kind).back; }

std::string_view IconsHelper::AdjustBackByPaymentType(PaymentType type) {
    using enum PaymentType;
    // Scrolls are recognised by the helper, not by a case below. The colours match those of the
    // award kinds with the same names in AWARDS, so a change there belongs here too, or an offer
    // and its award would look different.
    if (PaymentHelper::IsScroll(type)) return BLUE;
    switch (type) {
        case CREDITS:
        case LIFE:
            return VIOLET;
        case COINS:
            return BLUE;
        case ENERGY:
        case GOLD_CHEST_KEY:
            return GREEN;
        case EPIC_CHEST_KEY:
        case ABILITY_TOKEN:
        case FAST_BATTLE_TOKEN:
            return GOLD;
        // UNDEFINED, which CommonRewardCell passes for a key it can't parse, has no case of its
        // own either.
        default:
            return PLAIN;
    }
}

}  // namespace Korvath::GUI::Utils
