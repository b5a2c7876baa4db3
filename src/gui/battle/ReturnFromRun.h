#pragma once

#include "gui/battle/VictoryMenu.h"

// The ways from a run to the menu.
namespace Korvath::GUI::Scene::ReturnFromRun {

// A player who is stuck in a new chapter is better off in the one before.
bool SuggestPrevChapter();
// Asks him, where that is so, and loads the menu.
void FromResults(const Resources::SceneResource* unlocked, const VictoryMenu::EarnedThings& earned);

void Quit(Runtime::Action<> beforeMainMenu);

void LoadInterstitial();  // which may stand on either way; while the run is played

}  // namespace Korvath::GUI::Scene::ReturnFromRun
