/*
 * Rerolls an item property on the server and copies the result into the profile. A sync precedes
 * the request; answers and request errors meet in OnRerollResponse, while a failed sync ends at
 * once. The itemChanging flag is raised at the start and lowered on each of these ways out.
 */
#include "features/equipment/EquipmentController.h"

#include "data/Price.h"
#include "data/UserProfile.h"
#include "features/controllers/Ask.h"
#include "features/controllers/CheckInController.h"
#include "features/controllers/ProfileRenewal.h"
#include "features/economy/BankMessage.h"
#include "features/economy/ProductReceivingService.h"
#include "protocol/Equipment.h"

namespace Korvath::Network::Controllers {

using Generated::Korvath::Common::WithdrawKindEnum;
using Generated::Korvath::Messages::Client::RerollItemPropertiesRequest;
using Generated::Korvath::Model::ItemProperty;

void EquipmentController::RerollItemProperty(const EquipmentRef& item, int32_t propertyId, ItemCallback callback) {
    itemChanging = true;
    const auto request = makeShared<RerollItemPropertiesRequest>();
    request->item = item.Clone();
    request->propertyId = static_cast<int16_t>(propertyId);
    Get<CheckInController>()->SyncIfNeedAndThen(
        [=, this] {
            Ask<Response>(
                request, [=, this](const auto& answer) { OnRerollResponse(*answer, *request->item, callback); },
                [=, this](ErrorEnum) { OnRerollResponse({}, *request->item, callback); });
        },
        [=, this](ErrorEnum error) {
            GUI::BankMessage::ShowError(error);
            End(nullptr, callback);
        },
        true, false);
}

void EquipmentController::OnRerollResponse(const Response& response, const EquipmentRef& itemRef,
                                           const ItemCallback& callback) {
    // The server may have another item by now, or none.
    if (!response.item) return Get<ProfileRenewal>()->Start([=, this](bool) { End(nullptr, callback); });
    // Lowered before the signal, so that its listeners already find the item free for another
    // change.
    itemChanging = false;
    if (const auto item = profile->GetItemByRef(itemRef).item) {
        item->rollCount = response.item->rollCount;
        item->props = ItemProperty::DeepClone(response.item->props);
        profile->RecalculateParameters();
        // The server sends the runes that are left, not the price. With 10 in the profile and 7 in
        // the answer, 3 are subtracted.
        const int32_t spent =
            profile->GetBonusCount(::Korvath::Common::BonusType::EQUIP_REROLL_RUNE) - response.runeCount;
        Get<GUI::Bank::ProductReceivingService>()->SubtractPriceComponent({WithdrawKindEnum::EQUIP_REROLL_RUNE, spent});
        OnItemRerolled.raise();
    }
    End(response.item, callback);
}

void EquipmentController::End(const Shared<EquipmentItem>& item, const ItemCallback& callback) {
    itemChanging = false;
    callback(item);
}

}  // namespace Korvath::Network::Controllers
