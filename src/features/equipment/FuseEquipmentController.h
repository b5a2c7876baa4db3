#pragma once

#include <functional>
#include <optional>
#include <unordered_map>
#include <vector>

#include "features/controllers/AbstractController.h"
#include "protocol/Awards.h"
#include "protocol/EnumsNames.h"
#include "protocol/EquipmentNames.h"
#include "protocol/ItemsNames.h"

namespace Korvath::Resources {
class ResourceManager;
}

namespace Korvath::Network::Controllers {

// Makes one better item of three equal ones, and takes items apart. A reference can't tell equal items from each other,
// so a second fuse or disassembly isn't begun while one is under way.
class FuseEquipmentController : public AbstractController {
public:
    using EquipmentItem = Generated::Korvath::Model::EquipmentItem;
    using EquipmentRef = Generated::Korvath::Model::EquipmentRef;
    using GenericAwardStructure = Generated::Korvath::Messages::Structures::GenericAwardStructure;
    using DisassembleEquipResponse = Generated::Korvath::Messages::Server::DisassembleEquipResponse;
    using DisassembleCallback = Runtime::Action<const Shared<DisassembleEquipResponse>&>;

    static constexpr int32_t ITEMS_TO_FUSE = 3;

    struct FusingResult {
        ErrorEnum result = ErrorEnum::OK;
        Shared<EquipmentItem> prevItem;  // the main item before and after; none when it failed
        Shared<EquipmentItem> nextItem;
        int16_t resultLevel = 0;
        List<Shared<GenericAwardStructure>> refund = Empty{};

        bool IsOk() const { return result == ErrorEnum::OK; }
    };

    FuseEquipmentController();

    // The first item becomes the better one, and lies where the player looks for it; the others are consumed. False
    // when it isn't even begun.
    bool FuseItems(const std::vector<EquipmentRef>& items, Runtime::Action<const FusingResult&> onResultCallback);
    // A failure on the way is shown to the player, and nobody is called back.
    void DisassembleEquip(const EquipmentRef& item, DisassembleCallback onResultCallback);

    bool IsFusible(const EquipmentItem& item) const;
    bool CanFuse(const EquipmentItem& item) const;  // and there are enough of its kind
    bool HasItemsToFuse() const;
    // For whoever asks about many items.
    using Kinds = std::unordered_map<::Korvath::Common::CurrencyType, int32_t>;
    Kinds CountKinds() const;
    bool CanFuse(const EquipmentItem& item, const Kinds& owned) const;

private:
    using FuseEquipResponse = Generated::Korvath::Messages::Server::FuseEquipResponse;
    struct Unsettled {
        Shared<EquipmentRef> item;
        int32_t owned;  // of such items, before
    };

    FusingResult HandleFuseItemsResult(const FuseEquipResponse& response, const std::vector<EquipmentRef>& items);
    const EquipmentRef& ToKeep(const std::vector<EquipmentRef>& items) const;  // its place is the result's
    void SendDisassembly(const Shared<EquipmentRef>& item, const DisassembleCallback& onEnd);
    void EndIfDone(const DisassembleCallback& onEnd, const std::function<void(bool)>& otherwise);
    bool IsUnsettledDone() const;  // by the server's profile
    void FailToDisassemble(ErrorEnum error);
    int32_t CountOf(const EquipmentRef& kind) const;
    void HandleDisassembleEquipResult(const FuseEquipResponse& response, const EquipmentRef& item);
    void ReplaceItem(const EquipmentRef& itemRef, const EquipmentItem& newItem);
    void RemoveFromProfile(const EquipmentRef& itemRef);
    void Receive(const List<Shared<GenericAwardStructure>>& refund);
    void TakeRefusal(const FuseEquipResponse& response);

    Resources::ResourceManager* resourceManager;
    bool changing = false;
    std::optional<Unsettled> unsettled;  // the disassembly of which nobody knows yet whether it is done
};

}  // namespace Korvath::Network::Controllers
