#pragma once

#include <cstdint>
#include <vector>

#include "data/Price.h"
#include "gui/battle/MerchantItemCell.h"
#include "protocol/AwardsNames.h"
#include "protocol/EnumsNames.h"
#include "protocol/ProfileNames.h"
#include "protocol/ShopNames.h"
#include "runtime/base/Names.h"
#include "windows/GamePausingUIWindow.h"
#include "windows/TweenableWindow.h"

namespace Korvath::GUI::Event {

// A merchant with his goods. He is met once in a run, whether anything is bought or not.
class MerchantEventPopup : public Common::SuddenWindow<Common::GamePausingUIWindow> {
public:
    using Slot = FortuneWheel::MerchantItemCell::Slot;
    using GamePausingUIWindow::Init;
    // Stays closed when the run has no such merchant, or he has nothing for it.
    void Show(int32_t merchantIx, Runtime::Action<> onHide);
    void Hide() override;
    // Lays out his goods; false when there are none. From then on he counts as met.
    bool Init(int32_t merchantIx);
    int32_t getCellsSpacing(size_t cellsCount) const;
    void OnItemClick(const Slot& merchantSlot, int32_t slotNum);
    void SetSlotConsumed(int32_t slotNum);
    static void onMerchantPurchaseFail(Generated::Korvath::Messages::ErrorEnum error);

    void describe(Runtime::Fields& fields) override;

private:
    using GamePausingUIWindow::Show;
    using Response = Generated::Korvath::Messages::Server::MerchantPurchaseResponse;
    // What the player wants to buy. Each purchase has its own until its answer.
    struct Purchase {
        Model::Price::Price price;
        int32_t slotNum;
        Shared<Generated::Korvath::Messages::Structures::GenericAwardStructure> award;
    };

    void ShowGoods();
    bool ShowGood(FortuneWheel::MerchantItemCell& cell, const Slot& slot, int32_t slotNum);
    void onBuyButtonClick(const Purchase& purchase);
    void sendMerchantPurchaseRequest(const Purchase& purchase);
    void ShowWhatIsSold();
    void onMerchantPurchaseResponse(const Shared<Response>& response, const Purchase& purchase);

    int32_t TWO_ITEM_SPACING = 190, THREE_ITEM_SPACING = 125, FOUR_ITEM_SPACING = 75;
    std::vector<Runtime::Ref<FortuneWheel::MerchantItemCell>> itemCells;  // by slot
    Runtime::Ref<Runtime::Row> cellsLayoutGroup;
    Runtime::Action<> onHide;
    Shared<Generated::Korvath::Messages::Structures::MerchantStructure> merchant;
    Shared<Generated::Korvath::Messages::Structures::MerchantChapterStructure> merchantChapterStructure;
};

}  // namespace Korvath::GUI::Event
