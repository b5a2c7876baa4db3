#include "gui/battle/BonusCoins.h"

#include <algorithm>
#include <utility>

#include "common/Actions.h"
#include "common/LocalizationHelper.h"
#include "data/ResourceManager.h"
#include "data/UserProfile.h"
#include "features/economy/PaymentKeys.h"
#include "features/economy/ProductFamilies.h"
#include "features/economy/ProductReceivingService.h"
#include "gui/framework/PaymentHelper.h"
#include "gui/menu/GuiInstructorController.h"
#include "network/NetworkMonitor.h"
#include "protocol/Awards.h"
#include "protocol/Shop.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Guard.h"
#include "runtime/scene/Fields.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Graphic.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"

namespace Korvath::GUI::Scene {

using Generated::Korvath::Common::AwardKindEnum;
using Generated::Korvath::Common::WithdrawKindEnum;

static const Runtime::Registered<Runtime::Component(), BonusCoins> registered;

namespace {

bool IsOffered(int32_t coins) {
    return GameRegister::Get<Network::NetworkMonitor>()->IsServerReachable() && coins >= 1 &&
           coins <= Settings::GameSettings::BonusCoinsOfferLimit &&
           GameRegister::Get<Helpers::GuiInstructorController>()->IsTutorialPassed() &&
           GameRegister::Get<Model::UserProfile>()->GetRepeatChapterAwardAttempts() > 0;
}

// At the rate of the bank's largest pack, in the player's own chapter. 0 when the server has sent none that can be
// read.
int32_t WorkOutPrice(int32_t coins) {
    int32_t price = 0;
    Runtime::guarded([&] {
        const Bank::Product pack = Bank::FindProduct(Bank::COINS_GROWING_3);
        if (!pack) return;
        price = Utils::PaymentHelper::CoinsToCredits(pack->paymentParams,
                                                     GameRegister::Get<Model::UserProfile>()->GetCurrentChapter(),
                                                     coins, Bank::GetPriceByKind(pack, WithdrawKindEnum::CREDITS));
    });
    return price;
}

int32_t CoinsOf(const Generated::Korvath::Messages::Server::PurchaseResponse& response) {
    const auto coins =
        std::ranges::find(response.awards, AwardKindEnum::COINS, [](const auto& award) { return award->awardKind; });
    return coins == response.awards.end() ? 0 : (*coins)->count;
}

}  // namespace

void BonusCoins::describe(Runtime::Fields& fields) {
    fields.ref("price", price);
    fields.ref("creditsButtonDescription", creditsButtonDescription);
    fields.ref("buyBtn", buyBtn);
    fields.call("OnBuyBtnClick", &BonusCoins::OnBuyBtnClick);
}

bool BonusCoins::Show(int32_t coins, Runtime::Action<int32_t> received) {
    onReceived = std::move(received);
    bonusCreditsPrice = IsOffered(coins) ? WorkOutPrice(coins) : 0;
    price->setText(std::to_string(bonusCreditsPrice));
    creditsButtonDescription->setText(Korvath::Utils::LocalizationHelper::Localize("Coins") + " x2");
    object().setActive(bonusCreditsPrice > 0);
    return bonusCreditsPrice > 0;
}

void BonusCoins::Hide() { object().setActive(false); }

void BonusCoins::OnBuyBtnClick() {
    auto& service = *GameRegister::Get<Bank::ProductReceivingService>();
    service.RepeatLastChapterRunAwardByCreditsRequest(
        {this, [this, &service](const auto& response, const Bank::Product& product) {
             service.SubtractPrice(product, bonusCreditsPrice, WithdrawKindEnum::CREDITS);
             Quorvane::Common::Actions::DelayedCall(std::exchange(onReceived, {}), CoinsOf(*response));
         }});
}

}  // namespace Korvath::GUI::Scene
