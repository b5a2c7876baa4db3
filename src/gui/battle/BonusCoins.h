#pragma once

#include <cstdint>
#include <functional>

#include "runtime/base/Signal.h"
#include "runtime/scene/Component.h"

namespace Generated::Korvath::Messages::Server {
struct PurchaseResponse;
}
namespace Runtime {
class Button;
class Image;
class Text;
}  // namespace Runtime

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
    void PayAfterSync(std::function<void()> pay);
    void Receive(const Generated::Korvath::Messages::Server::PurchaseResponse& response);

    Runtime::Ref<Runtime::Text> price, creditsButtonDescription, adsButtonDescription;
    Runtime::Ref<Runtime::Button> buyBtn, watchAdsBtn;
    Runtime::Ref<Runtime::Image> adsIconImage;

    int32_t bonusCreditsPrice = 0;
    Runtime::Action<int32_t> onReceived;
};

}  // namespace Korvath::GUI::Scene
