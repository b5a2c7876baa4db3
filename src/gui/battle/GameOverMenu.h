#pragma once

#include <cstdint>

#include "gui/framework/TweenableWindow.h"
#include "runtime/base/Signal.h"

namespace Korvath::GUI::Scene {

// Offers the fallen hero another life for six seconds.
class GameOverMenu : public Common::TweenableWindow<> {
public:
    void OnStartGame();  // a new run: offers are counted anew
    void Show(Runtime::Action<> closeCallback, Runtime::Action<> onRevivedByWastedLife,
              Runtime::Action<> onRevivedByPurchasedLife);
};

}  // namespace Korvath::GUI::Scene
