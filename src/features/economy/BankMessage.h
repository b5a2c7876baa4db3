#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "protocol/Enums.h"

// How the player learns why something can't be had: a toast for what he lacks, a message box for all else. Failures of
// the connection show by themselves.
namespace Korvath::GUI::BankMessage {

using Generated::Korvath::Common::WithdrawKindEnum;
using Generated::Korvath::Messages::ErrorEnum;

inline constexpr const char* errorTitleKey = "error";
inline constexpr bool ignoreNetworkErrors = true;

// `details` fill the message's placeholder; `logging` gets the text as it is shown.
void ShowError(ErrorEnum error, const std::optional<std::string>& details = {},
               const std::function<void(const std::string&)>& logging = {});
inline constexpr auto onError = [](ErrorEnum error) { ShowError(error); };  // for requests that tell nobody else
void ShowNetworkNotReachablePopup();
bool CheckServerReachable();  // says so when it isn't
void ShowNotEnoughPopup(WithdrawKindEnum priceKind);
void ShowErrorPopup(std::string_view message, bool isTerm);
void ShowMessageBox(std::string title, std::string message);
void ShowRetryLaterPopup(ErrorEnum error, bool ignoreNetwork);

std::string errorTitle();
std::optional<std::string> GetErrorMessage(ErrorEnum error);  // none for an error that shows by itself
bool IsPopup(ErrorEnum error);
std::string GetNotEnoughText(WithdrawKindEnum priceKind);

}  // namespace Korvath::GUI::BankMessage
