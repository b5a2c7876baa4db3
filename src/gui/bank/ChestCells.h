#pragma once

#include "gui/bank/BankCells.h"

namespace Korvath::GUI::Bank {

// A new price is seen before it can be paid: it stands there in its colours, but a tap on it does nothing yet.
void HoldBack(const Runtime::Button& price, float seconds);

// A chest's button for a video, or the time until there is one.
class ChestVideo {
public:
    static constexpr double NO_WAIT = -1;

    // How many seconds the player has to wait; NO_WAIT when he can watch one now, or never.
    double Show(const Product& chest, const Runtime::Action<>& onClick) const;
    void CountDown(const Product& chest) const;  // each second
    void StopBreathing() const;

    void describe(Runtime::Fields& fields);

private:
    void ShowTime(double seconds) const;

    Runtime::Ref<Runtime::Button> button;
    Runtime::Ref<Runtime::Image> icon, timeIcon;
    Runtime::Ref<Runtime::Text> text, time;
    Runtime::Ref<Common::NotificationLabel> label;
    float secondsBelow = 60;  // the time shows them then …
    float hoursSoon = 24;     // … and its clock is green below that
};

// The gold and the epic chest: a key or crystals, beside a video now and then.
class ChestCellBehaviour : public Runtime::Component {
public:
    enum class ChestType : int32_t { Gold = 0, Epic = 1 };
    static constexpr int32_t EPIC_AWARDS_COUNTS_LEFT_TEXT_SIZE = 42;
    static constexpr Runtime::Color EPIC_AWARDS_COUNTS_LEFT_TEXT_COLOR{251 / 255.f, 212 / 255.f, 1 / 255.f, 1};

    void Init(const Product& chest, ChestType type, const KindCallback& buyCallback);
    void RefreshByAdsInfo();
    void UpdateEverySecond() { video.CountDown(resource); }
    void HoldPriceBack() const;  // behind the last key, for who opens and closes in a row
    // Without a tap: the way from keys that were just bought to the chest.
    void BuyByPriceKind(WithdrawKindEnum priceKind, const Runtime::Action<>& onFail);

    void describe(Runtime::Fields& fields) override;

private:
    void ShowContents();
    void ShowEpicAwardCountsLeft(ChestType type);
    void ShowPrice();
    Runtime::Action<> Buy(WithdrawKindEnum priceKind);

    Runtime::Ref<Runtime::SceneObject> GoldChest, EpicChest, WingsContainer;
    Runtime::Ref<Runtime::Button> GetByKeyButton, GetByCreditsButton;
    Runtime::Ref<Runtime::Image> GetByKeyIcon;
    Runtime::Ref<Runtime::Text> GetByKeyText, GetByCreditsText, Title, Description, GuaranteedEpicDescription;
    Runtime::Ref<Common::NotificationLabel> keysNotificationLabel;
    ChestVideo video;
    Product resource;
    KindCallback buyCallback;
};

class FreeChestCellBehaviour : public Runtime::Component {
public:
    void Init(const Product& chest, const KindCallback& buyCallback);
    void RefreshByAdsInfo();
    void UpdateEverySecond() { video.CountDown(resource); }

    void describe(Runtime::Fields& fields) override;

private:
    Runtime::Ref<Runtime::Text> title, buyButtonText;
    Runtime::Ref<Runtime::Button> buyButton;
    Runtime::Ref<Runtime::Image> buyButtonIcon;
    ChestVideo video;
    Product resource;
    KindCallback buyCallback;
};

// Ten epic chests at once.
class ChestsBunchCellBehaviour : public BaseCellBehaviour {
public:
    void Init(const Product& chest, const CellCallback& buyCallback) override;

    void describe(Runtime::Fields& fields) override;

private:
    Runtime::Ref<Runtime::Text> title, description, descriptionEpic, price, prevPrice;
};

}  // namespace Korvath::GUI::Bank
