/*
 * Fills shop cells from a product and turns a tap into a callback. The base keeps the product and
 * wires the button; the derived cells check the product first, then call the base, then write
 * their texts. The crystal cell reports the product and its position, while the coin cell adds a
 * price kind that depends on whether a video attempt is left.
 */
#include "gui/bank/BankCells.h"

#include "data/Products.h"
#include "data/ResourceManager.h"
#include "data/UserProfile.h"
#include "features/economy/AdvertisingLimits.h"
#include "features/economy/PaymentKeys.h"
#include "gui/Shortcuts.h"
#include "gui/bank/CrystalPurchaseBox.h"
#include "gui/menu/MainMenu.h"
#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/Localisation.h"
#include "windows/CashPrice.h"
#include "windows/NotificationLabel.h"
#include "windows/PaymentHelper.h"

namespace Korvath::GUI::Bank {

using Resources::Payments::PaymentResource;
using Runtime::Vector2;

void BaseCellBehaviour::describe(Runtime::Fields& fields) {
    fields.optional("Icon", Icon);
    fields.optional("button", button);
}

void BaseCellBehaviour::Init(const Product& product, const CellCallback& callback) {
    resource = product;
    buyCallback = callback;
    // The button field is optional, but one must exist, either there or on the cell's own object,
    // since the next line uses it.
    if (!button) button = object().get<Runtime::Button>();
    button->setHandler({this, &BaseCellBehaviour::OnButtonClick});
    // A tap on the base cell turns the button off, and filling the cell again is what turns it
    // back on.
    button->setInteractable(true);
    if (!Icon) return;
    Icon->setPictureAndSize(resources().GetSprite(product->iconName));
}

void BaseCellBehaviour::OnButtonClick() {
    // Turned off before the callback runs, so that a callback that fills the cell anew leaves the
    // button on.
    button->setInteractable(false);
    buyCallback(resource, Vector2());
}

Vector2 BaseCellBehaviour::Position() const {
    const auto place = object().position();
    return {place.x, place.y};
}

void CrystalCellBehaviour::describe(Runtime::Fields& fields) {
    BaseCellBehaviour::describe(fields);
    fields.ref("CrystalsText", CrystalsText);
    fields.ref("PriceText", PriceText);
}

void CrystalCellBehaviour::Init(const Product& product, const CellCallback& callback) {
    // Checked before the base stores anything, so a refused product leaves the cell as it was.
    if (!product->IsPayment()) throw Runtime::ArgumentError("it has no price in money");
    BaseCellBehaviour::Init(product, callback);
    CrystalsText->setText(std::to_string(PaymentResource::ExtractIntValue(product->paymentParams)));
    PriceText->setText(Utils::CashPrice(product->cashPrice));
}

// Unlike the base, this leaves the button on and passes the real position instead of zero.
void CrystalCellBehaviour::OnButtonClick() { buyCallback(resource, Position()); }

void CoinCellBehaviour::describe(Runtime::Fields& fields) {
    BaseCellBehaviour::describe(fields);
    fields.ref("coinsText", coinsText);
    fields.ref("crystalsText", crystalsText);
    fields.ref("titleText", titleText);
    fields.ref("crystalsPrice", crystalsPrice);
    fields.ref("adsPrice", adsPrice);
    fields.ref("adsNotificationLabel", adsNotificationLabel);
}

void CoinCellBehaviour::Init(const Product& product, const KindCallback& callback) {
    const auto& profile = player();
    // Price and count are both settled before the cell changes, so either error leaves it
    // untouched.
    const auto price = GetPriceByPriorityAvoidAds(profile, product);
    if (price == nullptr) throw Runtime::ArgumentError("it has no price in crystals");
    const auto rewards =
        Utils::PaymentHelper::ExtractPaymentParams(product->paymentParams, profile.GetCurrentChapter());
    // Only the first reward is counted. An empty list and a value that isn't a whole number both
    // end in the error below.
    const auto count = rewards.empty() ? std::nullopt : Runtime::parseWhole<int32_t>(rewards.front().Value);
    if (!count) throw Runtime::ArgumentError("it gives nothing that can be counted");

    // The base callback stays empty, because the tap handler here uses buyByKindCallback instead.
    BaseCellBehaviour::Init(product, nullptr);
    buyByKindCallback = callback;
    priceInCrystals = price->Value;
    coinsCount = *count;
    coinsText->setText(std::to_string(coinsCount));
    crystalsText->setText(std::to_string(priceInCrystals));
    // Only the product with this key can be had for a video; the others get 0 attempts and show
    // their crystal price.
    ShowAdsAttempts(product->paymentKey == COINS_GROWING_1 ? GetCoinPacksForVideos(profile) : 0);
    titleText->object().parent()->setActive(false);
    titleText->setText(Runtime::format(Runtime::Localisation::translate("CoinsDescription"), HOURS));
}

// Exactly one of the two prices is active: with 2 attempts the video price shows, with 0 the
// crystal price.
void CoinCellBehaviour::ShowAdsAttempts(int32_t attempts) {
    isAdsAttemptAvailable = attempts > 0;
    adsNotificationLabel->SetCountOnRedBubble(attempts);
    crystalsPrice->setActive(!isAdsAttemptAvailable);
    adsPrice->setActive(isAdsAttemptAvailable);
}

// While the box is open the cell may come to stand for something else.
void CoinCellBehaviour::OnButtonClick() {
    // Callback, product and position are copied now, so a later confirmation buys what was tapped
    // even if the cell has been filled anew.
    const auto buy = [callback = buyByKindCallback, product = resource, position = Position()](WithdrawKindEnum kind) {
        callback(product, position, kind);
    };
    if (isAdsAttemptAvailable) return buy(WithdrawKindEnum::ADS_PER_DAY);
    menu().crystalPurchaseBox->Show(resource->iconName, priceInCrystals, coinsCount, HOURS,
                                    [buy] { buy(WithdrawKindEnum::CREDITS); });
}

}  // namespace Korvath::GUI::Bank

template struct Runtime::Registered<Korvath::GUI::Bank::CrystalCellBehaviour>;
template struct Runtime::Registered<Korvath::GUI::Bank::CoinCellBehaviour>;
