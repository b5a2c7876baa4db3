/*
 * Sets the stage's pause anew from the manager's answer whenever such a window is shown, hidden or
 * disabled, and keeps no count here.
 */
#include "gui/framework/GamePausingUIWindow.h"

#include "game/run/GameContext.h"
#include "game/run/LocalLevelRunner.h"
#include "gui/framework/UIManager.h"
#include "services/GameRegister.h"

namespace Korvath::GUI::Common {

namespace {

void PauseWhileAnyIsOpen() {
    const auto* manager = GameRegister::Find<UIManager>();
    const auto* context = GameRegister::Find<Game::GameContext>();
    if (manager && context && context->levelRunner) context->levelRunner->SetPaused(manager->IsGamePausingMenuActive());
}

}  // namespace

void GamePausingUIWindow::Show() {
    // The base goes first, so that the manager is asked after the window's own change.
    BaseUIWindow::Show();
    PauseWhileAnyIsOpen();
}

void GamePausingUIWindow::Hide() {
    BaseUIWindow::Hide();
    PauseWhileAnyIsOpen();
}

void GamePausingUIWindow::onDisabled() {
    BaseUIWindow::onDisabled();
    PauseWhileAnyIsOpen();
}

}  // namespace Korvath::GUI::Common
