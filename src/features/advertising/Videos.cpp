#include "features/advertising/Videos.h"

#include "features/run/Boosters.h"
#include "runtime/system/App.h"
#include "services/GameRegister.h"

namespace Korvath::Advertising {

bool AreVideosOffered() {
    using Services::Boosters::BoosterService, Services::Boosters::DisableAdsBooster;
    return Runtime::Application::setting("KORVATH_ADS") != "none" ||
           GameRegister::Get<BoosterService>()->HasBooster<DisableAdsBooster>();
}

}  // namespace Korvath::Advertising
