#include "gui/framework/GamePausingUIWindow.h"

#include "game/run/GameContext.h"
#include "game/run/LocalLevelRunner.h"
#include "services/GameRegister.h"

namespace Korvath::GUI::Common {

static void SetPaused(bool paused) {
    if (auto* stage = GameRegister::Get<Game::GameContext>()->levelRunner) stage->SetPaused(paused);
}

void GamePausingUIWindow::Show() {
    BaseUIWindow::Show();
    SetPaused(true);
}

void GamePausingUIWindow::Hide() {
    BaseUIWindow::Hide();
    SetPaused(false);
}

}  // namespace Korvath::GUI::Common
