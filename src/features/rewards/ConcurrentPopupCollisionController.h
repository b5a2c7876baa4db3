#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "runtime/base/Signal.h"

namespace Korvath::Network::Controllers {

// A popup that wants to open by itself.
struct PopupData {
    std::string group;
    int32_t priority = 0;  // higher goes first
    Runtime::Action<> showMethod;
    std::function<bool()> checkMethod;  // whether it may open now
    int32_t delayCheck = 0;             // how many seconds it is waited for when it mayn't
};

// Of two popups of a group at most one opens. One alone waits for a second.
class ConcurrentPopupCollisionController {
public:
    static constexpr const char* GROUP_STARTUP = "groupStartup";

    void Init() { popups.clear(); }
    void PutPopup(std::string group, int32_t priority, Runtime::Action<> showMethod, std::function<bool()> checkMethod,
                  int32_t delayCheck);

private:
    using Popup = std::shared_ptr<const PopupData>;

    void TryShow(const Popup& first, const Popup& second);
    void Remove(const Popup& first, const Popup& second);

    std::vector<Popup> popups;  // in the order in which they came
};

}  // namespace Korvath::Network::Controllers
