#pragma once

// The start-up's steps around the player's stored state and the game server.
namespace Korvath::SessionStart {

// What the server set in an earlier session holds again, the design data's overrides included.
void RestoreGameSettings();
void LoadTables();

}  // namespace Korvath::SessionStart
