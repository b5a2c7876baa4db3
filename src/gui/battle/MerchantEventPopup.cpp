/*
 * Runs a merchant's shop: it marks him as met, fills one cell per slot and takes a purchase from
 * the click through confirmation, balance check and server request to the answer. Init has to
 * succeed before any of the later steps, since they read the merchant and the chapter structure
 * that it stores. What is being bought travels by value inside the callbacks, not in a field of
 * the window. A good answer changes the local profile at once, while a failed request renews the
 * profile and then marks the cells that turn out to be sold.
 */
#include "gui/battle/MerchantEventPopup.h"

#include <utility>

#include "common/MobileLogger.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "data/SceneData.h"
#include "data/UserProfile.h"
#include "features/controllers/Ask.h"
#include "features/controllers/ProfileRenewal.h"
#include "features/dao/UserProfileDao.h"
#include "features/economy/BankMessage.h"
#include "features/economy/ProductReceivingService.h"
#include "features/run/MerchantController.h"
#include "gui/Shortcuts.h"
#include "gui/bank/SimpleBankMenu.h"
#include "gui/menu/CoinsPurchaseBox.h"
#include "gui/offers/BuyItemPopup.h"
#include "platform/StatisticEventsUtils.h"
#include "protocol/Awards.h"
#include "protocol/Profile.h"
#include "protocol/Shop.h"
#include "runtime/base/Console.h"
#include "runtime/base/Factory.h"
#include "runtime/sound/Audio.h"
#include "runtime/widgets/Layout.h"
#include "services/GameRegister.h"
#include "windows/AppMenu.h"
#include "windows/Asking.h"
#include "windows/WindowTweenHelper.h"

namespace Korvath::GUI::Event {

using FortuneWheel::MerchantItemCell;
using Generated::Korvath::Common::WithdrawKindEnum;
using Generated::Korvath::Messages::ErrorEnum;
using Network::Controllers::MerchantController;
using Network::Controllers::ProfileRenewal;

namespace {

// The result is dereferenced unchecked, so the service must be in the register before the window
// asks for it.
template <class Service>
Service& the() {
    return *GameRegister::Get<Service>();
}

}  // namespace

void MerchantEventPopup::describe(Runtime::Fields& fields) {
    TweenableWindow::describe(fields);
    fields.value("TWO_ITEM_SPACING", TWO_ITEM_SPACING);
    fields.value("THREE_ITEM_SPACING", THREE_ITEM_SPACING);
    fields.value("FOUR_ITEM_SPACING", FOUR_ITEM_SPACING);
    fields.ref("itemCells", itemCells);
    fields.ref("cellsLayoutGroup", cellsLayoutGroup);
    fields.call("Hide", &MerchantEventPopup::Hide);
}

// The callback is kept only once Init has succeeded. When Init returns false it is neither stored
// nor called, so a caller can't count on it to go on.
void MerchantEventPopup::Show(int32_t merchantIx, Runtime::Action<> hidden) {
    if (!Init(merchantIx)) return;
    onHide = std::move(hidden);
    Utils::WindowTweenHelper::ReOpen(*this, {}, "NpcWindow");
    GamePausingUIWindow::Show();
}

bool MerchantEventPopup::Init(int32_t merchantIx) {
    auto& run = *player().GetSceneData();
    // A negative number becomes a huge one in this cast, so the single comparison with the size
    // below turns it away too.
    const auto index = static_cast<size_t>(merchantIx);
    if (index >= run.availableMerchants.size() || !run.availableMerchants[index]) return false;
    merchant = run.availableMerchants[index];
    // Recorded and persisted before his goods are looked up, so a merchant who has nothing for
    // this run is still met.
    run.metMerchants.insert(merchant->type);
    the<Dao::UserProfileDao>().Persist();
    auto& merchants = the<MerchantController>();
    merchantChapterStructure = merchants.GetSlotByChapterAndHero(*merchant, run);
    merchants.RemoveSlotAndValidateMerchants(merchantChapterStructure, *merchant, run);
    if (!merchantChapterStructure) return false;
    ShowGoods();
    return true;
}

void MerchantEventPopup::ShowGoods() {
    const auto& slots = merchantChapterStructure->slots;
    // The loop goes over the cells, not the slots, so cells left over from a longer stock are
    // hidden. With four cells and two slots, the first two cells get the numbers 1 and 2, and the
    // size test keeps the other two from reading past the end.
    for (size_t i = 0; i < itemCells.size(); ++i)
        itemCells[i]->SetVisible(i < slots.size() && ShowGood(*itemCells[i], slots[i], static_cast<int32_t>(i) + 1));
    // Goes by the number of slots, so a good that couldn't be shown still counts here.
    cellsLayoutGroup->setSpacing(static_cast<float>(getCellsSpacing(slots.size())));
}

// A good that can't be read is missing; the others are for sale.
bool MerchantEventPopup::ShowGood(MerchantItemCell& cell, const Slot& slot, int32_t slotNum) {
    // A cell throws when the resources don't know its item. Catching it for each cell hides that
    // one alone and lets the loop in ShowGoods go on.
    try {
        cell.Init(slot, {this, &MerchantEventPopup::OnItemClick}, slotNum);
        return true;
    } catch (const std::exception& problem) {
        Runtime::Console::error("Good {0} of the merchant can't be shown: {1}", slotNum, problem.what());
        return false;
    }
}

// With the defaults from the header, 2 gives 190 and 3 gives 125. Any other count, 1 included,
// falls through to the 75 meant for four.
int32_t MerchantEventPopup::getCellsSpacing(size_t cellsCount) const {
    return cellsCount == 2 ? TWO_ITEM_SPACING : cellsCount == 3 ? THREE_ITEM_SPACING : FOUR_ITEM_SPACING;
}

void MerchantEventPopup::OnItemClick(const Slot& merchantSlot, int32_t slotNum) {
    // Reading the first award with at(0) matches the cell, which shows that same award, so the
    // player confirms what he saw.
    Purchase purchase{{}, slotNum, merchantSlot->awards.at(0)};
    purchase.price.ParseText(Runtime::format("{0}:{1}", Runtime::nameOf(merchantSlot->withdraw->withdrawKind),
                                             merchantSlot->withdraw->count));
    // The callback holds its own copy of the purchase, so a later click on another good can't
    // change what this confirmation buys.
    the<AppMenu>().buyItemPopup->Show(*purchase.award, purchase.price.Item(0),
                                      {this, [this, purchase] { onBuyButtonClick(purchase); }});
}

// Runs on confirmation and again after coins were bought, so the server and the balance are both
// checked anew each time.
void MerchantEventPopup::onBuyButtonClick(const Purchase& purchase) {
    if (!BankMessage::CheckServerReachable()) return;
    const auto& profile = player();
    const auto& price = purchase.price.Item(0);
    if (price.priceKind == WithdrawKindEnum::COINS && profile.GetCoins() < price.amount) {
        const auto goOn = [this, purchase](bool bought) {
            if (bought) onBuyButtonClick(purchase);
        };
        // Only the shortage is asked for: a price of 120 with 100 coins in hand asks for 20.
        return the<AppMenu>().coinsPurchaseBox->Show(price.amount - profile.GetCoins(), {this, goOn});
    }
    if (price.priceKind == WithdrawKindEnum::CREDITS && profile.GetCredits() < price.amount) {
        BankMessage::ShowNotEnoughPopup(WithdrawKindEnum::CREDITS);
        // Unlike the coins box, this gets the whole price, and its callback sends the request
        // directly without passing the checks above again.
        return Bank::HelpToPay(price.amount, {this, [this, purchase] { sendMerchantPurchaseRequest(purchase); }});
    }
    // A price of any other kind ends here, and nothing is sent.
    if (price.priceKind == WithdrawKindEnum::COINS || price.priceKind == WithdrawKindEnum::CREDITS)
        sendMerchantPurchaseRequest(purchase);
}

void MerchantEventPopup::sendMerchantPurchaseRequest(const Purchase& purchase) {
    const auto& profile = player();
    const auto request = makeShared<Generated::Korvath::Messages::Client::MerchantPurchaseRequest>();
    request->merchantType = merchant->type;
    request->chapter = static_cast<int16_t>(resources().GetSceneById(profile.GetSceneData()->sceneId).chapterNumber);
    request->heroId = static_cast<int16_t>(profile.GetCurrentHeroId());
    request->slotNum = purchase.slotNum;
    // Slot numbers start at 1 and cells at 0, so slot 3 is itemCells[2]. Both callbacks share this
    // handle, and each of them has to settle it.
    const auto asked = Common::SwitchOff({itemCells[static_cast<size_t>(purchase.slotNum) - 1]->Button});
    Network::Controllers::Ask<Response>(
        request,
        [this, purchase, asked](const auto& response) {
            // Settled before the answer is handled, so that SetConsumed has the last word on the
            // button of a sold slot.
            asked->Settle();
            onMerchantPurchaseResponse(response, purchase);
        },
        [this, asked](ErrorEnum error) {
            onMerchantPurchaseFail(error);
            // The cell is settled only when the renewal ends, whether or not it succeeded. By then
            // the player may have closed the window, hence the test for an active object.
            the<ProfileRenewal>().Start({this, [this, asked](bool) {
                                             asked->Settle();
                                             if (object().active()) ShowWhatIsSold();
                                         }});
        });
}

void MerchantEventPopup::onMerchantPurchaseFail(ErrorEnum error) { BankMessage::ShowError(error); }

void MerchantEventPopup::onMerchantPurchaseResponse(const Shared<Response>& response, const Purchase& purchase) {
    namespace Events = Korvath::Utils::StatisticEventsUtils;
    // The slot was sold earlier, so the cell is marked and the profile renewed, but no price is
    // taken and no award given.
    if (response->ErrEnum() == ErrorEnum::MERCHANTS_SLOT_ALREADY_CONSUMED) {
        SetSlotConsumed(purchase.slotNum);
        the<ProfileRenewal>().Start();
        return BankMessage::ShowError(ErrorEnum::ALREADY_PURCHASED);
    }
    if (!response->IsOk())
        return BankMessage::ShowError(response->ErrEnum(), {}, [&](const std::string& description) {
            Quorvane::Logging::MobileLogger::logError(
                Runtime::format("=0= onMerchantPurchaseResponse error: {0}, {1}", description, response->errMessage),
                true);
        });
    Runtime::Console::info("=0= onMerchantPurchaseResponse, SUCCESS, MerchantPurchaseResponse: {0}",
                           response->ToString());
    Runtime::Audio::play("Purchase");
    auto& economy = the<Bank::ProductReceivingService>();
    // The price leaves the local profile before the awards enter it. Both happen only after the
    // two error branches above have been passed.
    economy.SubtractPrice(purchase.price);
    Events::TrySendSpendVirtualCurrencyEvent(
        Runtime::format("merchant.{0}.{1}", Runtime::nameOf(purchase.award->awardKind), purchase.award->count),
        purchase.price);
    economy.InitProfile(response->awards, nullptr, nullptr, true, false);
    SetSlotConsumed(response->slotNum);
    Events::TrySendEarnVirtualCurrencyEvent(response->awards);
}

// As the server has it: only the answer may have been lost.
void MerchantEventPopup::ShowWhatIsSold() {
    // Finds the merchant again by type, because the stored structures were taken before the
    // renewal. Sold slots are marked, but a cell is never put back on sale here.
    const auto& profile = player();
    for (const auto& known : profile.GetMerchants()) {
        if (!known || known->type != merchant->type) continue;
        // There may be no shelf for this chapter and hero, which the loop condition covers by
        // testing it before each step.
        const auto shelf = the<MerchantController>().GetSlotByChapterAndHero(*known, *profile.GetSceneData());
        for (size_t i = 0; shelf && i < shelf->slots.size(); ++i)
            if (const auto& slot = shelf->slots[i]; slot && slot->consumed)
                SetSlotConsumed(static_cast<int32_t>(i) + 1);
    }
}

void MerchantEventPopup::SetSlotConsumed(int32_t slotNum) {
    // Slot 0 wraps round to the largest index and fails the test below, as does a number beyond
    // the last cell. This matters because the number can come from the server's answer.
    const auto index = static_cast<size_t>(slotNum) - 1;
    if (index < itemCells.size()) itemCells[index]->SetConsumed(true);
}

void MerchantEventPopup::Hide() {
    Utils::WindowTweenHelper::Hide(*this);
    // Emptied before it is called, so one Show leads to one call at most. It runs before the base
    // class hides.
    std::exchange(onHide, {})();
    GamePausingUIWindow::Hide();
}

}  // namespace Korvath::GUI::Event

template struct Runtime::Registered<Korvath::GUI::Event::MerchantEventPopup>;
