/*
 * Tells the player about the connection through widgets that each function fetches from the game's
 * register when called. Nothing is kept here between calls: whether something is already on show
 * is asked of the widget itself.
 */
#include "network/Notices.h"

#include "network/DiskNotice.h"
#include "runtime/widgets/Localisation.h"
#include "services/GameRegister.h"
#include "windows/LoadingPopup.h"
#include "windows/MessageBox.h"
#include "windows/PopupMessage.h"

namespace Korvath::Network::Notices {

using GUI::Popup::Ends;
using GUI::Popup::LoadingPopup;
using GUI::Popup::MessageBox;
using GUI::Popup::MessageColor;
using GUI::Popup::PopupMessage;
using GUI::Popup::PopupPriority;

void ShowLoading() {
    auto* popup = GameRegister::Get<LoadingPopup>();
    if (!popup->Visible()) popup->Show(0);  // he has waited for long already
}

void HideLoading() {
    auto* popup = GameRegister::Get<LoadingPopup>();
    if (popup->Visible()) popup->Hide();
}

void NetworkError(bool unlessTold) {
    // The notice of a full disk takes the place of the network message, whatever unlessTold says.
    if (GameRegister::Get<DiskNotice>()->ShowIfFull()) return;  // a server on this machine can't answer then
    const std::string message = Runtime::Localisation::translate("NetworkError");
    auto& toasts = *GameRegister::Get<PopupMessage>();
    // Compared by the translated text, so the same string must go to both IsTelling and Show.
    if (unlessTold && toasts.IsTelling(message)) return;
    toasts.Show(message, MessageColor::Red, PopupPriority::Low, Ends::ByItself);
}

void ConnectionRestored() {
    GameRegister::Get<PopupMessage>()->Show(Runtime::Localisation::translate("ConnectionRestored"),
                                            MessageColor::Green);
}

void ShowMessage(const std::string& title, const std::string& message, const std::string& okBtnText,
                 Runtime::Action<> action) {
    auto* box = GameRegister::Get<MessageBox>();
    // Once shown, the box loses its two other ways to close, the background and the back key.
    box->Show(title, message, std::move(action), okBtnText);
    box->DisableCloseByBackground();
    box->DisableCloseByBackKey();
}

}  // namespace Korvath::Network::Notices
