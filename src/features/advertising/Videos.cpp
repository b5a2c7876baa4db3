/*
 * Answers from the KORVATH_ADS setting and the player's boosters whether videos are shown, spared
 * or offered.
 */
#include "features/advertising/Videos.h"

#include "features/run/Boosters.h"
#include "runtime/system/App.h"
#include "services/GameRegister.h"

namespace Korvath::Advertising {

// The comparison is exact: any value but none leaves videos on.
bool AreVideosShown() { return Runtime::Application::setting("KORVATH_ADS") != "none"; }

bool AreVideosSpared() {
    using Services::Boosters::BoosterService, Services::Boosters::DisableAdsBooster;
    return GameRegister::Get<BoosterService>()->HasBooster<DisableAdsBooster>();
}

bool AreVideosOffered() { return AreVideosShown() || AreVideosSpared(); }

}  // namespace Korvath::Advertising
