#pragma once

#include "gui/battle/FortuneWheelBehaviour.h"
#include "protocol/Enums.h"
#include "protocol/ShopNames.h"
#include "windows/GamePausingUIWindow.h"
#include "windows/TweenableWindow.h"

namespace Korvath::GUI::Common {
class Asking;
}
namespace Korvath::GUI::Main {
class TopMenu;
}
namespace Korvath::GUI::Premium {
class PremiumSuggest;
}

namespace Korvath::GUI::Event::FortuneWheel {

// A free wheel for the run, then one for a video, for credits or with premium, whose reward the server draws.
class FortuneWheelEventPopup : public Common::SuddenWindow<Common::GamePausingUIWindow> {
public:
    void Init() override;
    void Show(Runtime::Action<> onHide);
    void Hide() override;
    void OnStartClick();  // of any of the wheels
    void OnRubyClick();
    void ReturnTopMenu();  // the menu's own bar, which is borrowed for the second wheel

    void describe(Runtime::Fields& fields) override;
    void onFrame() override;

private:
    using GamePausingUIWindow::Show;
    using Reward = FortuneWheelBehaviour::Reward;
    using WithdrawKindEnum = Generated::Korvath::Common::WithdrawKindEnum;
    using Asked = std::shared_ptr<Common::Asking>;
    struct Borrowed {
        Runtime::Ref<Main::TopMenu> topMenu;
        Runtime::Ref<Runtime::SceneObject> parent;
        int index = 0;
        Runtime::Vector2 position;
    };
    static constexpr float NEVER = -1;

    void SpinWheel(FortuneWheelBehaviour& wheel, WheelSectionItem* target);
    void OnRewardSelected(const Reward& reward);
    void SwitchToSpecialWheel();
    void OfferVideo();
    void RefreshButtons();
    void UpdateCreditsPrice();
    void onSuccesAdsWatch(const Asked& asked);
    void Buy(WithdrawKindEnum kind, const Asked& asked);
    void OnWheelRewardReceived(const Generated::Korvath::Messages::Server::PurchaseResponse& response);
    Asked StopTaps();
    void SlideInSecondWheel();
    void BorrowTopMenu();
    void ShowAdvertisingIcon();

    // Each stands on its own panel, which slides in and out.
    Runtime::Ref<FortuneWheelBehaviour> freeWheel, advertisingWheel, premiumWheel;
    Runtime::Ref<FortuneWheelBehaviour> secondaryWheel;  // one of the last two
    Runtime::Ref<Premium::PremiumSuggest> premiumSuggest;
    Runtime::Ref<Runtime::Image> advertisingIcon;
    Runtime::Ref<Runtime::Text> wheelsLeft, creditsCountButtonText;
    Runtime::Ref<Runtime::Button> backBtn;
    Runtime::Action<> onHide;
    float hideTime = NEVER;  // in real time
    bool premiumBoost = false;
    Borrowed borrowed;
};

}  // namespace Korvath::GUI::Event::FortuneWheel
