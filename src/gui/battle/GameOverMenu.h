#pragma once

#include <cstdint>

#include "protocol/EnumsNames.h"
#include "runtime/base/Names.h"
#include "runtime/base/Signal.h"
#include "runtime/widgets/Pointer.h"
#include "windows/TweenableWindow.h"

namespace Korvath::GUI::Scene {

// Offers the fallen hero another life for some seconds. Each showing has one answer.
class GameOverMenu : public Common::SuddenWindow<>, public Runtime::ClickHandler, public Runtime::DownHandler {
public:
    static constexpr int32_t SECONDS = 6;

    // With the lives that a resumed run has used already, held or bought.
    void OnStartGame(int32_t purchasedLives = 0) { revivalAttemptNumber = purchasedLives + 1; }
    void Show(Runtime::Action<> closeCallback, Runtime::Action<> onRevivedByWastedLife,
              Runtime::Action<> onRevivedByPurchasedLife);
    void Drop();  // goes at once, without an answer

    void OnRevivalByLifeBtnClick();  // with a life that he holds
    void OnBuyBtnClick();
    void OnAdvertisingBtnClick();
    void Decline();

    void describe(Runtime::Fields& fields) override;
    void onFrame() override;
    void onAppPaused(bool paused) override;
    void onPointerDown(Runtime::Pointer&) override;
    void onPointerClick(Runtime::Pointer&) override;
    Runtime::Rest rest() const override { return Runtime::Rest::Long; }

private:
    using ErrorEnum = Generated::Korvath::Messages::ErrorEnum;
    enum class Offer { Closed, Open, Paying };

    void SeeAnew();
    void InitBuyBtn();
    void ShowCounter(int32_t seconds);
    void InitAdvertisingBtn();
    void SetButtonsInteractable(bool interactable);
    void PayForLife(void (GameOverMenu::*onFail)(ErrorEnum));
    void BuyOneLifeByAds(int32_t ofShowing);
    void OnFirstBuyFail(ErrorEnum error);
    void OnSecondBuyFail(ErrorEnum error);
    void Revive(Runtime::Action<> revive);
    void Close(Runtime::Action<> hidden = {});

    Runtime::Ref<Runtime::Image> buyIcon, adsIcon;
    Runtime::Ref<Runtime::Text> timerText, price, attempts;
    Runtime::Ref<Runtime::Button> buyBtn, advertisingBtn, closeBnt;

    Runtime::Action<> closeCallback, onRevivedByWastedLife, onRevivedByPurchasedLife;
    float oneSecInterval = 1;
    int32_t counter = 0;
    float seenFor = 0;  // in real time
    bool pressedUnseen = false;
    int32_t revivalAttemptNumber = 1;
    Offer offer = Offer::Closed;
    int32_t showing = 0;  // whose purchase an answer belongs to
};

}  // namespace Korvath::GUI::Scene
