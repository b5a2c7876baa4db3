#pragma once

#include "runtime/base/Names.h"

namespace Korvath::Common {
class TickEngine;
}

// The start-up's steps around the player's stored state and the game server.
namespace Korvath::SessionStart {

// What the server set in an earlier session holds again, the design data's overrides included.
void RestoreGameSettings();
// The player's tables.
void InitDao();
// A user token of another server is forgotten.
void InitPlatform();
// Players join test groups.
void InitAB();
// Requests leave from here on, bug reports among them. The component hosts the routines.
void Connect(Runtime::Component& host, Common::TickEngine& ticks);
void StartControllers();

// The first check-in; everything that waits for the server follows its answer.
void InitialCheckin();

}  // namespace Korvath::SessionStart
