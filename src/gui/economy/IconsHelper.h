#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "data/Enums.h"
#include "protocol/AwardsNames.h"
#include "protocol/Enums.h"
#include "runtime/base/Names.h"

// Names of pictures: what an award looks like, and what lies behind it.
namespace Korvath::GUI::Utils {

class AwardHelper {
public:
    using AwardKindEnum = Generated::Korvath::Common::AwardKindEnum;

    static std::string GetAwardIconKey(const Generated::Korvath::Messages::Structures::GenericAwardStructure& award);
    static std::string_view GetAwardIconKey(AwardKindEnum kind);  // items have their own
};

class IconsHelper {
public:
    using AwardKindEnum = AwardHelper::AwardKindEnum;

    // With the ad-free booster the reward of an advertisement comes without one.
    static const Runtime::Picture* GetAdsOrPremiumIcon();
    static const Runtime::Picture* GetFreeCrystallsIcon();
    static const Runtime::Picture* GetHeroIcon(int32_t heroId);

    // Whoever clicks on without a pause doesn't mean a price of another kind.
    static void SetPriceIcon(const Runtime::Button& button, Runtime::Image& icon, const Runtime::Picture* picture);

    static std::string AdjustEquipmentBackByRarity(::Korvath::Common::ResourceRarity rarity);
    static std::string_view AdjustBackByAwardKind(AwardKindEnum kind);
    static std::string_view AdjustBackByPaymentType(Resources::Payments::PaymentType type);
};

}  // namespace Korvath::GUI::Utils
