/*
 * Popups are kept until a second one of the same group comes; then the pair is tried in order of
 * priority, and both are dropped once one has opened or the wait is over.
 */
#include "features/rewards/ConcurrentPopupCollisionController.h"

#include <algorithm>

#include "common/Wait.h"

namespace Korvath::Network::Controllers {

namespace {

bool showIfReady(const PopupData& popup) {
    if (!popup.checkMethod()) return false;
    popup.showMethod();
    return true;
}

}  // namespace

void ConcurrentPopupCollisionController::PutPopup(std::string group, int32_t priority, Runtime::Action<> showMethod,
                                                  std::function<bool()> checkMethod, int32_t delayCheck) {
    const Popup added = std::make_shared<const PopupData>(
        PopupData{std::move(group), priority, std::move(showMethod), std::move(checkMethod), delayCheck});
    // Looked for before the new popup is added, which would otherwise find itself.
    const auto found = std::ranges::find(popups, added->group, [](const Popup& popup) { return popup->group; });
    const Popup earlier = found == popups.end() ? nullptr : *found;
    popups.push_back(added);
    if (!earlier) return;
    // With equal priority the earlier one goes first.
    if (added->priority > earlier->priority)
        TryShow(added, earlier);
    else
        TryShow(earlier, added);
}

void ConcurrentPopupCollisionController::TryShow(const Popup& first, const Popup& second) {
    if (showIfReady(*first)) return Remove(first, second);
    // With a `delayCheck` of 2, the first is asked again after 2 seconds, and the second opens
    // only if the first still mayn't.
    if (first->delayCheck > 0)
        return Utils::Wait::ForSeconds(static_cast<float>(first->delayCheck), [=, this] {
            if (!showIfReady(*first)) showIfReady(*second);
            Remove(first, second);
        });
    // If neither is ready, both stay in the list.
    if (showIfReady(*second)) Remove(first, second);
}

void ConcurrentPopupCollisionController::Remove(const Popup& first, const Popup& second) {
    std::erase(popups, first);
    std::erase(popups, second);
}

}  // namespace Korvath::Network::Controllers
