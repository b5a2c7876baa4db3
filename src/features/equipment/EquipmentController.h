#pragma once

#include "features/controllers/AbstractController.h"
#include "protocol/EquipmentNames.h"
#include "protocol/ItemsNames.h"

namespace Korvath::Network::Controllers {

// Rolls one property of an item anew, for runes.
class EquipmentController : public AbstractController {
public:
    using EquipmentItem = Generated::Korvath::Model::EquipmentItem;
    using EquipmentRef = Generated::Korvath::Model::EquipmentRef;
    using ItemCallback = Runtime::Action<const Shared<EquipmentItem>&>;

    // The callback gets the changed item, or none.
    void RerollItemProperty(const EquipmentRef& item, int32_t propertyId, ItemCallback callback);

    // While one item is upgraded or rerolled, the item card begins nothing else.
    bool IsItemChanging() const { return itemChanging; }
    void SetIsItemChanging(bool value) { itemChanging = value; }

    Runtime::Signal<> OnItemRerolled;

private:
    using Response = Generated::Korvath::Messages::Server::RerollItemPropertiesResponse;

    void OnRerollResponse(const Response& response, const EquipmentRef& itemRef, const ItemCallback& callback);
    void End(const Shared<EquipmentItem>& item, const ItemCallback& callback);

    bool itemChanging = false;
};

}  // namespace Korvath::Network::Controllers
