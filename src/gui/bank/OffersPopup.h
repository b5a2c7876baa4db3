#pragma once

#include <cstdint>
#include <string_view>

#include "gui/bank/Offer.h"
#include "runtime/base/Names.h"
#include "windows/TweenableWindow.h"

namespace Korvath::Utils {
class ObjectPool;
}

namespace Korvath::GUI::Offers {

// The day's offers, behind a button of the map that counts down to their end.
class OffersPopup : public Common::TweenableWindow<> {
public:
    static constexpr const char* ADVERTISING = "ADVERTISING";

    void InitByNotify(const SpecialOffers& notification);
    void Show();
    void Hide();
    void RemoveOffer(std::string_view paymentKey);
    void UpdateTimers();

    void describe(Runtime::Fields& fields) override;

private:
    void Init();

    Runtime::Ref<Runtime::SceneObject> offersContainer;
    Runtime::Ref<::Korvath::Utils::ObjectPool> pool;
    Runtime::Ref<Runtime::Text> labelFirstText, labelSecondText;
    OfferResources offersResources;
    int32_t expireTime = 0;  // of the server's clock
    bool wasShown = false;
};

// Keeps the countdown going while the menu is shown.
class OfferPopupTimer : public Runtime::Component {
public:
    static constexpr float REFRESH_INTERVAL = 60;

    void onFrame() override;

private:
    float refreshIntervalCounter = REFRESH_INTERVAL;
};

}  // namespace Korvath::GUI::Offers
