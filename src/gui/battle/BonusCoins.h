#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>

#include "protocol/EnumsNames.h"
#include "runtime/base/Names.h"
#include "runtime/base/Signal.h"
#include "runtime/scene/Component.h"

namespace Korvath::GUI::Common {
class Asking;
}

namespace Korvath::GUI::Scene {

// Offers a run's coins once more below its results: all of them for credits, some for a video.
class BonusCoins : public Runtime::Component {
public:
    // Whether there is an offer.
    bool Show(int32_t coins, int32_t playedChapter, Runtime::Action<int32_t> onReceived);
    void Hide();

    void OnBuyBtnClick();
    void OnWatchAdsClick();

    void describe(Runtime::Fields& fields) override;

private:
    using Asking = std::shared_ptr<Common::Asking>;

    void PayAfterSync(std::function<void()> pay);
    void Receive(int32_t coins);
    void OnFail(Generated::Korvath::Messages::ErrorEnum error, const Asking& asking);
    bool HaveCome();

    Runtime::Ref<Runtime::Text> price, creditsButtonDescription, adsButtonDescription;
    Runtime::Ref<Runtime::Button> buyBtn, watchAdsBtn;
    Runtime::Ref<Runtime::Image> adsIconImage;

    int32_t bonusCreditsPrice = 0;
    std::optional<int32_t> coinsBefore;  // the player's, since an answer got lost
    Runtime::Action<int32_t> onReceived;
};

}  // namespace Korvath::GUI::Scene
