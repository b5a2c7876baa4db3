#pragma once

#include <string_view>
#include <vector>

#include "common/CommonCell.h"
#include "data/Enums.h"
#include "protocol/AwardsNames.h"
#include "protocol/Enums.h"

namespace Korvath::GUI {

// Something that was received, or that a product gives.
class CommonRewardCell : public ::Korvath::Common::CommonCell {
public:
    using Award = Generated::Korvath::Messages::Structures::GenericAwardStructure;
    using AwardKindEnum = Generated::Korvath::Common::AwardKindEnum;

    void Init(const Award& award);
    void Init(std::string_view currencyOrPaymentType, std::string_view value,
              ::Korvath::Common::ResourceRarity cellRarity);

    virtual void AdjustEquipmentBackByRarity(::Korvath::Common::ResourceRarity rarity);
    virtual void AdjustBackByAwardKind(AwardKindEnum kind);
    virtual void AdjustBackByPaymentType(Resources::Payments::PaymentType type);

    void describe(Runtime::Fields& fields) override;

private:
    void InitItem(::Korvath::Common::CurrencyType type);
    void SetBack(std::string_view key);

    Runtime::Ref<Runtime::Image> Back;
    bool adjustBackByRarity = false;
};

// An item out of a chest, with its name and the light of its rarity.
class OpenChestRewardCell : public Runtime::Component {
public:
    void Init(const CommonRewardCell::Award& award);
    void Hide();

    void describe(Runtime::Fields& fields) override;

private:
    Runtime::Ref<Runtime::Text> descriptionLabel;
    Runtime::Ref<CommonRewardCell> commonRewardCell;
    std::vector<Runtime::Ref<Runtime::SceneObject>> rarityEffects;  // the lowest rarity first
};

}  // namespace Korvath::GUI
