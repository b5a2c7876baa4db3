/*
 * Fills a reward cell with a picture, an amount and a background, either from a received award or
 * from the key and value texts of a product. The backgrounds go through three virtual Adjust
 * methods, which a derived cell may replace, and end in SetBack, which does nothing in a cell
 * without Back. OpenChestRewardCell wraps such a cell and adds the item's name and the effect of
 * its rarity.
 */
#include "gui/economy/CommonRewardCell.h"

#include "common/MobileLogger.h"
#include "data/Items.h"
#include "data/ResourceManager.h"
#include "gui/Shortcuts.h"
#include "gui/economy/IconsHelper.h"
#include "protocol/Awards.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Text.h"
#include "runtime/scene/Fields.h"
#include "runtime/widgets/Localisation.h"
#include "windows/PaymentHelper.h"
#include "windows/RarityHelper.h"

namespace Korvath::GUI {

using ::Korvath::Common::CurrencyType;
using ::Korvath::Common::ResourceRarity;
using Resources::Items::Currency::CurrencyResource;
using Resources::Payments::PaymentType;
using Utils::IconsHelper;
using Utils::PaymentHelper;

void CommonRewardCell::describe(Runtime::Fields& fields) {
    CommonCell::describe(fields);
    fields.optional("Back", Back);
    fields.value("adjustBackByRarity", adjustBackByRarity);
}

void CommonRewardCell::Init(const Award& award) {
    const bool isItem = award.awardKind == AwardKindEnum::EQUIPMENT;
    Icon->setPicture(resources().GetSprite(Utils::AwardHelper::GetAwardIconKey(award)));
    Label->setText("x" + std::to_string(award.count));
    Label->setEnabled(!isItem);
    // Only equipment is looked up here. An item that isn't known takes the back of its award kind,
    // which is the plain one, since IconsHelper lists no look for EQUIPMENT.
    if (const CurrencyResource* item = isItem ? &resources().GetCurrencyResource(award.itemId) : nullptr;
        item && item->IsKnown())
        AdjustEquipmentBackByRarity(item->rarity);
    else
        AdjustBackByAwardKind(award.awardKind);
}

void CommonRewardCell::Init(std::string_view key, std::string_view value, ResourceRarity cellRarity) {
    // InitItem may have switched the cell off for an earlier reward.
    object().setActive(true);
    Label->setText("x" + std::string(value));
    Label->setEnabled(true);
    // The plain back comes first because equipment leaves the back alone when adjustBackByRarity
    // is off; a reused cell would keep that of its last reward.
    AdjustBackByAwardKind(AwardKindEnum::NONE);
    if (const auto item = Runtime::parseEnum<CurrencyType>(key)) return InitItem(*item);

    const PaymentType type = Runtime::parseEnum<PaymentType>(key).value_or(PaymentType::UNDEFINED);
    // A value that can't be parsed counts as 0 and so as single. Equipment with "1" shows no
    // amount and with "3" shows x3, while other payment types show even x1.
    const bool single = Runtime::parseWhole<int32_t>(value).value_or(0) <= 1;
    Label->setEnabled(!PaymentHelper::IsEquipment(type) || !single);
    Icon->setPicture(resources().GetSprite(PaymentHelper::GetPaymentIconKey(type)));
    if (PaymentHelper::IsEquipment(type))
        AdjustEquipmentBackByRarity(cellRarity);
    else
        AdjustBackByPaymentType(type);
}

void CommonRewardCell::InitItem(CurrencyType type) {
    const CurrencyResource& item = resources().GetCurrencyResource(type);
    if (!item.IsKnown()) {
        Quorvane::Logging::MobileLogger::logError(
            "Invalid currency " + std::string(Runtime::nameOf(type)) + " in offer", true);
        return object().setActive(false);
    }
    Icon->setPicture(item.icon);
    // A scroll keeps the amount that Init has set. Any other item hides it and is coloured by its
    // own rarity, not by the cellRarity given to Init.
    if (item.IsScroll()) return AdjustBackByAwardKind(AwardKindEnum::SCROLL);
    Label->setEnabled(false);
    AdjustEquipmentBackByRarity(item.rarity);
}

void CommonRewardCell::SetBack(std::string_view key) {
    if (Back) Back->setPicture(resources().GetSprite(key));
}

void CommonRewardCell::AdjustEquipmentBackByRarity(ResourceRarity rarity) {
    // The key is a temporary string that lives until SetBack returns, so SetBack must not keep the
    // view.
    if (adjustBackByRarity) SetBack(IconsHelper::AdjustEquipmentBackByRarity(rarity));
}

void CommonRewardCell::AdjustBackByAwardKind(AwardKindEnum kind) { SetBack(IconsHelper::AdjustBackByAwardKind(kind)); }

void CommonRewardCell::AdjustBackByPaymentType(PaymentType type) {
    SetBack(IconsHelper::AdjustBackByPaymentType(type));
}

void OpenChestRewardCell::describe(Runtime::Fields& fields) {
    fields.ref("descriptionLabel", descriptionLabel);
    fields.ref("commonRewardCell", commonRewardCell);
    fields.ref("rarityEffects", rarityEffects);
}

void OpenChestRewardCell::Init(const CommonRewardCell::Award& award) {
    commonRewardCell->Init(award);
    const CurrencyResource& item = resources().GetCurrencyResource(award.itemId);
    // Rarity 1 lights index 0 and rarity 3 index 2; rarity 0 lights none, as i + 1 starts at 1.
    for (size_t i = 0; i < rarityEffects.size(); ++i)
        rarityEffects[i]->setActive(i + 1 == static_cast<size_t>(item.rarity));
    descriptionLabel->setText(Runtime::Localisation::translate(item.nameKey));
    descriptionLabel->setColor(Utils::RarityHelper::GetTextColor(item.rarity));
}

void OpenChestRewardCell::Hide() {
    for (const auto& effect : rarityEffects) effect->setActive(false);
}

}  // namespace Korvath::GUI

template struct Runtime::Registered<Korvath::GUI::CommonRewardCell>;
template struct Runtime::Registered<Korvath::GUI::OpenChestRewardCell>;
