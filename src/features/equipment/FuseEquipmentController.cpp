/*
 * Fusing and disassembly are asked of the server and then repeated on the local profile, both
 * behind one `changing` flag that is set before the first request and cleared before the caller
 * hears the end. Each syncs first, sends its request and, on success, edits the items,
 * recalculates and grants the refund; a refusal may bring the server's items instead. When an
 * answer is lost the profile is renewed, and a disassembly is then judged by comparing the number
 * of such items with the one kept in `unsettled`.
 */
#include "features/equipment/FuseEquipmentController.h"

#include <algorithm>

#include "data/Items.h"
#include "data/ResourceManager.h"
#include "data/UserProfile.h"
#include "features/controllers/Ask.h"
#include "features/controllers/CheckInController.h"
#include "features/controllers/ProfileRenewal.h"
#include "features/controllers/Refusals.h"
#include "features/economy/BankMessage.h"
#include "features/rewards/ReceiveAwards.h"
#include "protocol/Equipment.h"
#include "runtime/base/Console.h"

namespace Korvath::Network::Controllers {

using Generated::Korvath::Messages::Client::DisassembleEquipRequest;
using Generated::Korvath::Messages::Client::FuseEquipRequest;
using Generated::Korvath::Model::ItemProperty;
using ::Korvath::Common::CurrencyType;
using ::Korvath::Common::EquipmentType;
using ::Korvath::Common::ResourceRarity;

FuseEquipmentController::FuseEquipmentController() : resourceManager(Get<Resources::ResourceManager>()) {
    // A whole profile with no fewer of the items means that the disassembly wasn't done, so the
    // doubt is dropped. With fewer, `unsettled` stays and the next tap on such an item settles it.
    // While `changing` is set nothing is dropped, since EndIfDone may be waiting to read
    // `unsettled`.
    Get<CheckInController>()->OnProfileSynced.add([this](bool coins, bool credits) {
        const bool isWholeProfile = coins && credits;
        if (isWholeProfile && !changing && unsettled && !IsUnsettledDone()) unsettled.reset();
    });
}

bool FuseEquipmentController::FuseItems(const std::vector<EquipmentRef>& items,
                                        Runtime::Action<const FusingResult&> onResultCallback) {
    if (changing || items.empty()) return false;
    changing = true;
    // The flag is cleared before the callback, so that the callback may begin the next fuse.
    const auto end = [this, onResultCallback](const FusingResult& result) {
        changing = false;
        onResultCallback(result);
    };
    // Only the answer may be lost: the items are shown as the server has them.
    const auto fail = [end](ErrorEnum error) { Get<ProfileRenewal>()->Start([=](bool) { end({.result = error}); }); };
    const auto request = makeShared<FuseEquipRequest>();
    request->mainItem = items.front().Clone();
    for (size_t i = 1; i < items.size(); ++i) request->extraItems.push_back(items[i].Clone());
    // The lambdas hold copies of `items`, because the sync and the answer may come when the
    // caller's vector is gone.
    Get<CheckInController>()->SyncIfNeedAndThen(
        [=, this] {
            Ask<FuseEquipResponse>(
                request,
                [=, this](const auto& response) {
                    changing = false;
                    end(HandleFuseItemsResult(*response, items));
                },
                fail, Pairing::ById);
        },
        fail, true, false);
    return true;
}

// Needs the profile as it was when the request went out: the references are looked up in it. A
// refusal gives a result with the error alone, without items or refund.
FuseEquipmentController::FusingResult FuseEquipmentController::HandleFuseItemsResult(
    const FuseEquipResponse& response, const std::vector<EquipmentRef>& items) {
    if (!response.IsOk()) {
        TakeRefusal(response);
        return {.result = response.ErrEnum()};
    }
    const EquipmentRef& main = items.front();
    // Cloned before the loop below, because ReplaceItem overwrites the very object that `prevItem`
    // shows.
    const FusingResult result{.prevItem = EquipmentItem::Clone(profile->GetItemByRef(main).item),
                              .nextItem = EquipmentItem::Clone(response.resultItem),
                              .resultLevel = static_cast<int16_t>(main.level),
                              .refund = response.refund};
    // A reference into `items`, so the loop can tell the kept one by its address. Comparing values
    // wouldn't do, as equal items may have equal references.
    const EquipmentRef& kept = ToKeep(items);
    for (const EquipmentRef& item : items)
        if (&item == &kept)
            ReplaceItem(item, *response.resultItem);
        else
            RemoveFromProfile(item);
    Receive(response.refund);
    return result;
}

// Whoever wore one of them wears what they have become. But the player doesn't look for it at a hero whom he doesn't
// play, unless nobody else can wear it.
const FuseEquipmentController::EquipmentRef& FuseEquipmentController::ToKeep(
    const std::vector<EquipmentRef>& items) const {
    const bool fitsBoth = resourceManager->GetCurrencyResource(items.front().currency).heroId == 0;
    // The lowest rank wins: 0 is worn by a fitting hero, 1 lies in the backpack, 2 is worn by a
    // hero who isn't played though others could wear it. With one in the backpack and one on such
    // a hero, the backpack keeps the result; if the item belongs to one hero, his slot does.
    const auto rank = [fitsBoth, hero = profile->GetCurrentHeroId()](const EquipmentRef& item) {
        if (!item.IsEquipped()) return 1;
        return fitsBoth && item.equippedByHeroId != hero ? 2 : 0;
    };
    // Among equal ranks the first in `items` is taken, so three from the backpack leave the result
    // in the main item's place.
    return *std::ranges::min_element(items, {}, rank);
}

void FuseEquipmentController::DisassembleEquip(const EquipmentRef& item, DisassembleCallback onResultCallback) {
    if (changing) return;
    changing = true;
    // `ref` is a clone, since the caller's reference needn't last until the sync has ended.
    const auto ask = [=, this, ref = item.Clone()] {
        Get<CheckInController>()->SyncIfNeedAndThen([=, this] { SendDisassembly(ref, onResultCallback); },
                                                    [this](ErrorEnum error) { FailToDisassemble(error); }, true, false);
    };
    // A tap on the same kind of item as the doubtful one may be a repeat of it. So the profile is
    // renewed first, and a new request goes out only if the earlier one wasn't done.
    if (!unsettled || !unsettled->item->Matches(profile->GetItemByRef(item).item)) return ask();
    EndIfDone(onResultCallback,
              [=, this](bool renewed) { renewed ? ask() : FailToDisassemble(ErrorEnum::NET_CONNECT_ERROR); });
}

void FuseEquipmentController::SendDisassembly(const Shared<EquipmentRef>& item, const DisassembleCallback& onEnd) {
    // Counted after the sync and before the request, so that a later count can be held against it:
    // 3 before and 2 in the renewed profile means done, 3 and 3 means not done.
    unsettled = {item, CountOf(*item)};
    const auto request = makeShared<DisassembleEquipRequest>();
    request->item = item;
    // Any answer settles the doubt, and `onEnd` hears refusals too. Only when no answer came does
    // EndIfDone have to find out.
    Ask<DisassembleEquipResponse>(
        request,
        [=, this](const auto& response) {
            changing = false;
            unsettled.reset();
            HandleDisassembleEquipResult(*response, *item);
            onEnd(response);
        },
        [=, this](ErrorEnum error) { EndIfDone(onEnd, [=, this](bool) { FailToDisassemble(error); }); }, Pairing::ById);
}

// Only the answer may be lost. Then the server's profile has fewer of such items, and a second tap would cost the next.
void FuseEquipmentController::EndIfDone(const DisassembleCallback& onEnd, const std::function<void(bool)>& otherwise) {
    // Without a renewed profile the local count proves nothing, so `unsettled` is kept for the
    // next attempt.
    const auto look = [=, this](bool renewed) {
        if (!renewed) return otherwise(false);
        // Read before the reset, as IsUnsettledDone needs `unsettled` to hold a value.
        const bool isDone = IsUnsettledDone();
        unsettled.reset();
        if (!isDone) return otherwise(true);
        changing = false;
        // The renewed profile already lacks the item, so nothing is removed or granted here and
        // the caller gets an empty response.
        onEnd(makeShared<DisassembleEquipResponse>());
    };
    Get<ProfileRenewal>()->Start(look, false);
}

bool FuseEquipmentController::IsUnsettledDone() const { return CountOf(*unsettled->item) < unsettled->owned; }

// Leaves `unsettled` as it is: if the outcome is still unknown, the next tap has to look before it
// asks.
void FuseEquipmentController::FailToDisassemble(ErrorEnum error) {
    changing = false;
    GUI::BankMessage::ShowError(error);
}

int32_t FuseEquipmentController::CountOf(const EquipmentRef& kind) const {
    const auto items = profile->AllObtainedItems();
    return static_cast<int32_t>(std::ranges::count_if(items, [&](const auto& item) { return kind.Matches(item); }));
}

// Whoever takes his first find apart keeps the way to his gear.
void FuseEquipmentController::HandleDisassembleEquipResult(const FuseEquipResponse& response,
                                                           const EquipmentRef& item) {
    if (!response.IsOk()) return TakeRefusal(response);
    profile->SetInventoryHasBeenUnlocked(true);
    RemoveFromProfile(item);
    Receive(response.refund);
}

// Called after the items have changed, so that the parameters are worked out from the new gear.
void FuseEquipmentController::Receive(const List<Shared<GenericAwardStructure>>& refund) {
    profile->RecalculateParameters();
    Rewards::GrantAwards(refund);
}

// The next write stores it.
void FuseEquipmentController::TakeRefusal(const FuseEquipResponse& response) {
    // A refusal without heroes and backpack leaves the local items untouched.
    if (!SaysNothing(response.heroes, response.backpack)) TakeItems(*profile, response.heroes, response.backpack);
}

// Changes the object in place, so it keeps its slot or its position in the backpack. The
// properties are cloned deeply so that the profile shares none with the response.
void FuseEquipmentController::ReplaceItem(const EquipmentRef& itemRef, const EquipmentItem& newItem) {
    const auto item = profile->GetItemByRef(itemRef).item;
    if (!item)
        return Runtime::Console::error("Replace currence after fuse falied: not found item {0}", itemRef.ToString());
    item->currency = newItem.currency;
    item->level = newItem.level;
    item->props = ItemProperty::DeepClone(newItem.props);
    item->rollCount = newItem.rollCount;
}

void FuseEquipmentController::RemoveFromProfile(const EquipmentRef& itemRef) {
    // Looked up anew for each reference, because erasing from the backpack shifts the indices
    // behind it.
    const auto [item, index] = profile->GetItemByRef(itemRef);
    if (!item)
        return Runtime::Console::error("Removing item after fuse falied: not found item {0}", itemRef.ToString());
    // The index means a slot for a worn item and a backpack position for any other. A slot is
    // emptied, not erased, so the other slots keep their numbers.
    if (itemRef.IsEquipped())
        return profile->SetEquipment(itemRef.equippedByHeroId, static_cast<EquipmentType>(index), nullptr);
    profile->GetBackpack().erase(profile->GetBackpack().begin() + index);
}

// A legendary item has nothing above it to become, so the range ends just below. A kind without a
// family can't be fused either.
bool FuseEquipmentController::IsFusible(const EquipmentItem& item) const {
    const auto& kind = resourceManager->GetCurrencyResource(item.currency);
    return kind.IsKnown() && !kind.family.empty() && kind.rarity >= ResourceRarity::COMMON &&
           kind.rarity < ResourceRarity::LEGENDARY;
}

bool FuseEquipmentController::CanFuse(const EquipmentItem& item) const { return CanFuse(item, CountKinds()); }

// The cheap count comes first. With 2 of a kind the answer is false before the resource is looked
// up.
bool FuseEquipmentController::CanFuse(const EquipmentItem& item, const Kinds& owned) const {
    const auto same = owned.find(item.currency);
    return same != owned.end() && same->second >= ITEMS_TO_FUSE && IsFusible(item);
}

FuseEquipmentController::Kinds FuseEquipmentController::CountKinds() const {
    Kinds counts;
    for (const auto& item : profile->AllObtainedItems()) ++counts[EquipmentItem::GetId(item)];
    return counts;
}

// The kinds are counted once for the whole loop. One item of the three must lie in the backpack,
// while the count takes in all obtained items.
bool FuseEquipmentController::HasItemsToFuse() const {
    const Kinds owned = CountKinds();
    return std::ranges::any_of(profile->GetBackpack(), [&](const auto& item) { return item && CanFuse(*item, owned); });
}

}  // namespace Korvath::Network::Controllers
