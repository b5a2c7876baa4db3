#pragma once

#include <string>

#include "runtime/base/Signal.h"

// What the connection tells the player.
namespace Korvath::Network::Notices {

void ShowLoading();
void HideLoading();
void NetworkError(bool unlessTold = false);  // for who asks behind a request that has failed, too
void ConnectionRestored();
// A notice that only its button closes.
void ShowMessage(const std::string& title, const std::string& message, const std::string& okBtnText,
                 Runtime::Action<> action);

}  // namespace Korvath::Network::Notices
