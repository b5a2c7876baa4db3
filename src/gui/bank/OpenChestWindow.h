#pragma once

#include <string>
#include <vector>

#include "data/ItemsNames.h"
#include "gui/bank/BankCells.h"
#include "protocol/Values.h"
#include "runtime/base/Names.h"

namespace Korvath::GUI {
class CommonRewardCell;
class OpenChestRewardCell;
}  // namespace Korvath::GUI

namespace Korvath::GUI::Bank {

class ChestStage;

// A chest that was just bought opens on its stage, what it held appears, and the next one is offered.
class OpenChestWindow : public Runtime::Component {
public:
    // What the stage plays for each family of chests.
    static constexpr const char *GOLD_CHEST_TRIGGER_NAME = "chest.gold", *EPIC_CHEST_TRIGGER_NAME = "chest.epic",
                                *FREE_CHEST_TRIGGER_NAME = "chest.free",
                                *EPIC_CHEST_BUNCH_TRIGGER_NAME = "chest.epic.bunch";
    static constexpr int32_t EPIC_AWARDS_COUNTS_LEFT_TEXT_SIZE = 50;
    static constexpr Runtime::Color EPIC_CHEST_GLOW_COLOR{1, 243 / 255.f, 128 / 255.f, 1},
        FREE_CHEST_GLOW_COLOR{117 / 255.f, 1, 252 / 255.f, 1}, DEFAULT_TEXT_COLOR{1, 1, 1, 1},
        DEFAULT_ICON_GLOW_COLOR{1, 1, 1, 1};

    // `previousPriceKind` is how it was paid; NONE for a video. `buyCallback` gets the next one.
    void InitChest(const Product& chest, WithdrawKindEnum previousPriceKind, const Award& award,
                   const KindCallback& buyCallback);
    void InitChestBunch(const Product& chest, WithdrawKindEnum previousPriceKind, const Awards& awards,
                        const KindCallback& buyCallback);
    // `onShowComplete` runs when another purchase is possible, maybe more than once.
    void Show(Runtime::Action<> closeCallback, Runtime::Action<> onShowComplete);
    void Close();
    void GiveWay();  // closes once the player has seen what the chest held
    void SetVisible(bool visible);

    // The chest's clip calls these on its way, in this order.
    void PlayChestAppear();
    void PlayChestOpen();
    void DropItem();
    void ShowTopMenu();
    void DisableAnimating();

    void describe(Runtime::Fields& fields) override;
    void onEnabled() override;

private:
    void Prepare(const Product& chest, WithdrawKindEnum previousPriceKind, const KindCallback& buyCallback);
    void OfferNext(const Product& chest, WithdrawKindEnum previousPriceKind);
    void ShowNextPrice(int32_t price);
    void ShowItem(const Award& award, const Resources::Items::Currency::CurrencyResource* item);
    void ShowEpicAwardCountsLeft(const Product& chest, const Resources::Items::Currency::CurrencyResource* item);
    void SetStage(const Product& chest, Runtime::Color glow);
    void HideAwards();
    void Open();
    void LetClose(float delay);
    void onGetButtonClick();

    Runtime::Ref<ChestStage> stage;
    Runtime::Ref<Runtime::SceneObject> single, bunch, texts, next;
    Runtime::Ref<Runtime::SceneObject> wayOut;  // everything around, to tap on
    Runtime::Ref<CommonRewardCell> productCell;
    std::vector<Runtime::Ref<Runtime::Graphic>> IconGlow;
    std::vector<Runtime::Ref<OpenChestRewardCell>> RewardCells;
    Runtime::Ref<Runtime::Text> Title, Rarity, Description, GuaranteedEpicAwardDescription;
    Runtime::Ref<Runtime::Button> GetButton;
    Runtime::Ref<Runtime::Image> PriceIcon;
    Runtime::Ref<Runtime::Text> PriceText, DefaultPriceText;
    Runtime::Ref<Runtime::SceneObject> DefaultPrice;

    Product resource;  // the next one
    WithdrawKindEnum priceKind{};
    KindCallback buyCallback;
    Runtime::Action<> closeCallBack, onShowCompleteCallback;
    std::string animationTriggerName;
    bool animating = false;
    bool usedLastKey = false;  // so that crystals are asked for where he has tapped on keys
};

}  // namespace Korvath::GUI::Bank
