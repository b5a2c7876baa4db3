/*
 * Turns error codes and lacking resources into text for the player and picks how to show it.
 * ShowError asks GetErrorMessage for the text and stops if there is none; otherwise it fills in
 * the details, hands the text to the caller's log and lets IsPopup choose between a red toast and
 * a message box. Every toast here goes through ShowToast and differs only in its text and in when
 * it ends. Nothing is remembered between calls: the tables are constant and the windows are
 * fetched from GameRegister each time.
 */
#include "features/economy/BankMessage.h"

#include <utility>

#include "common/Compatibility.h"
#include "common/MobileLogger.h"
#include "network/DiskNotice.h"
#include "network/NetworkMonitor.h"
#include "protocol/ErrorEnumX.h"
#include "runtime/widgets/Localisation.h"
#include "services/GameRegister.h"
#include "windows/MessageBox.h"
#include "windows/PopupMessage.h"

namespace Korvath::GUI::BankMessage {

using Network::Transport::Generated::ErrorEnumX::IsNetworkError;
using Network::Transport::Generated::ErrorEnumX::IsNotEnoughError;
using Runtime::Localisation::translate;

namespace {

// These are terms to translate, not finished text: GetNotEnoughText puts the translation into one
// common sentence.
constexpr std::pair<WithdrawKindEnum, const char*> NOT_ENOUGH[] = {
    {WithdrawKindEnum::CREDITS, "NotEnoughCrystalls"},
    {WithdrawKindEnum::COINS, "NotEnoughCoins"},
    {WithdrawKindEnum::ENERGY, "NotEnoughEnergy"},
    {WithdrawKindEnum::LIFE, "NotEnoughLives"},
    {WithdrawKindEnum::GOLD_CHEST_KEY, "NotEnoughGoldChest"},
    {WithdrawKindEnum::EPIC_CHEST_KEY, "NotEnoughEpicChest"},
    {WithdrawKindEnum::SCROLL, "NotEnoughScrolls"},
};

// Errors that name the one thing that is lacking. NOT_ENOUGH_COINS gives COINS here and then the
// term NotEnoughCoins above, so a kind added to this table needs a row in NOT_ENOUGH as well.
constexpr std::pair<ErrorEnum, WithdrawKindEnum> LACKS[] = {
    {ErrorEnum::NOT_ENOUGH_COINS, WithdrawKindEnum::COINS},
    {ErrorEnum::NOT_ENOUGH_CREDITS, WithdrawKindEnum::CREDITS},
    {ErrorEnum::NOT_ENOUGH_SCROLLS, WithdrawKindEnum::SCROLL},
    {ErrorEnum::NOT_ENOUGH_LIVES, WithdrawKindEnum::LIFE},
    {ErrorEnum::NOT_ENOUGH_ENERGY, WithdrawKindEnum::ENERGY},
    {ErrorEnum::NOT_ENOUGH_GOLD_CHEST_KEYS, WithdrawKindEnum::GOLD_CHEST_KEY},
    {ErrorEnum::NOT_ENOUGH_EPIC_CHEST_KEY, WithdrawKindEnum::EPIC_CHEST_KEY},
};

void ShowToast(std::string text, Popup::Ends ends) {
    GameRegister::Get<Popup::PopupMessage>()->Show(std::move(text), Popup::MessageColor::Red, Popup::PopupPriority::Low,
                                                   ends);
}

}  // namespace

// With `isTerm` the message is a key and gets translated; without it the text is shown as it
// stands, which suits callers whose text is translated already.
void ShowErrorPopup(std::string_view message, bool isTerm) {
    ShowToast(isTerm ? translate(message) : std::string(message), Popup::Ends::WithMenu);
}

void ShowNetworkNotReachablePopup() {
    // A full disk takes precedence: when its notice answers true, the toast about the connection
    // is left out.
    if (!GameRegister::Get<Network::DiskNotice>()->ShowIfFull())
        ShowToast(translate("InternetConnectionRequired"), Popup::Ends::ByItself);
}

bool CheckServerReachable() {
    const bool reachable = GameRegister::Get<Network::NetworkMonitor>()->IsServerReachable();
    if (!reachable) ShowNetworkNotReachablePopup();
    return reachable;
}

void ShowNotEnoughPopup(WithdrawKindEnum priceKind) { ShowErrorPopup(GetNotEnoughText(priceKind), false); }

void ShowMessageBox(std::string title, std::string message) {
    GameRegister::Get<Popup::MessageBox>()->Show(std::move(title), std::move(message));
}

// The toast carries the error as a number. `ignoreNetwork` silences errors of the connection only.
void ShowRetryLaterPopup(ErrorEnum error, bool ignoreNetwork) {
    if (ignoreNetwork && IsNetworkError(error)) return;
    ShowToast(Runtime::format(translate("ErrorRetryLater"), static_cast<int>(error)), Popup::Ends::ByItself);
}

void ShowError(ErrorEnum error, const std::optional<std::string>& details,
               const std::function<void(const std::string&)>& logging) {
    auto message = GetErrorMessage(error);
    if (!message) return;
    // Filled in before the logging, so that the log and the player get the same text.
    if (details) message = Runtime::format(*message, *details);
    if (logging) logging(*message);
    Quorvane::Logging::MobileLogger::logWarning("BankMessage.ShowError($" +
                                                Quorvane::Common::Compatibility::name(error));
    if (IsPopup(error))
        ShowErrorPopup(*message, false);
    else
        ShowMessageBox(errorTitle(), *message);
}

std::string errorTitle() { return translate(errorTitleKey); }

std::optional<std::string> GetErrorMessage(ErrorEnum error) {
    // While ignoreNetworkErrors is true, an error of the connection has no text, and ShowError
    // returns before it logs or shows anything.
    if (IsNetworkError(error)) return ignoreNetworkErrors ? std::nullopt : std::optional(translate("NetworkError"));
    for (const auto& [code, kind] : LACKS)
        if (code == error) return GetNotEnoughText(kind);
    // For errors without a row in LACKS. It stays behind the loop so that the listed ones keep the
    // sentence that names their resource.
    if (IsNotEnoughError(error)) return GetNotEnoughText(WithdrawKindEnum::NONE);
    if (error == ErrorEnum::ALREADY_PURCHASED) return translate("AlredyPurchasedError");
    if (error == ErrorEnum::PURCHASE_CANCELED) return translate("PurchaseCancel");
    return translate("PurchaseError");
}

bool IsPopup(ErrorEnum error) { return IsNetworkError(error) || IsNotEnoughError(error); }

std::string GetNotEnoughText(WithdrawKindEnum priceKind) {
    std::string_view term;
    for (const auto& [kind, text] : NOT_ENOUGH)
        if (kind == priceKind) term = text;
    return Runtime::format(translate("BankNotEnoughResources"), translate(term));
}

}  // namespace Korvath::GUI::BankMessage
