#pragma once

#include <cstdint>

#include "runtime/base/Signal.h"

namespace Korvath::Model {
class UserProfile;
}

namespace Korvath::Services {

// Asks the player at chosen levels to rate the game in the store, and gives him something for it once.
class RateApplicationService {
public:
    static constexpr const char* RATE_APP_SHOWED_PREFS = "RateAppShowedPrefs3";  // the level at which to ask next
    static constexpr int32_t NOT_SHOW_AGAIN_KEY = -1;
    static constexpr int32_t SHOW_ON_LVLS[] = {5, 20, 45};

    RateApplicationService();

    // After a run. True when the prompt comes, which then calls the action as it closes.
    bool RateIfNeed(Runtime::Action<> onCloseAction);
    void RateApplication();  // the prompt's buttons
    void DisableShowing();
    void SetShowLvl(int32_t level);
    void ReceiveRateAppReward();
    void ShowRateAppRewardPopup();
    // Nobody is asked to rate, or paid for it, where no page would open.
    static bool HasStorePage();

private:
    Model::UserProfile* profile;
};

}  // namespace Korvath::Services
