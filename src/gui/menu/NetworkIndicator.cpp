/*
 * Shows a red icon, a yellow one or none, by how well the server is reached. The state is read
 * from the monitor once on creation and from then on follows its event. Both ways pass through the
 * same classification, so the first display and the later ones agree.
 */
#include "gui/menu/NetworkIndicator.h"

#include "network/NetworkMonitor.h"
#include "runtime/base/Factory.h"
#include "runtime/motion/ClipAnimation.h"
#include "runtime/scene/Fields.h"
#include "runtime/widgets/Graphic.h"
#include "services/GameRegister.h"

using Korvath::Network::NetworkMonitor;

namespace {

void show(Runtime::Graphic& icon, Runtime::ClipAnimation& animation, bool on) {
    icon.setEnabled(on);
    on ? animation.play() : animation.pause();
}

}  // namespace

void NetworkIndicator::describe(Runtime::Fields& fields) {
    fields.optional("background", background);
    fields.ref("redIcon", redIcon);
    fields.ref("yellowIcon", yellowIcon);
    fields.ref("redIconAnim", redIconAnim);
    fields.ref("yellowIconAnim", yellowIconAnim);
}

void NetworkIndicator::onCreated() {
    auto* monitor = Korvath::GameRegister::Get<NetworkMonitor>();
    ShowStatus(StatusOf(monitor->IsServerReachable(), monitor->GetConnectQuality()));
    monitor->ServerReachableEvent.add({this, &NetworkIndicator::OnServerReachable});
}

void NetworkIndicator::OnServerReachable(NetworkMonitor&, const Korvath::Network::ServerMonitorEvent& event) {
    ShowStatus(StatusOf(event.connected, event.connectQuality));
}

NetworkIndicator::Status NetworkIndicator::StatusOf(bool connected, double connectQuality) {
    // A lost connection outranks the quality: 0.9 without a connection is still an error. While
    // connected, 0.49 gives the error, 0.5 the periodic problem, and 0.75 is already normal.
    if (!connected || connectQuality < 0.5) return Status::NETWORK_ERROR;
    return connectQuality < 0.75 ? Status::PERIODIC_PROBLEM : Status::NORMAL;
}

void NetworkIndicator::ShowStatus(Status status) {
    show(*redIcon, *redIconAnim, status == Status::NETWORK_ERROR);
    show(*yellowIcon, *yellowIconAnim, status == Status::PERIODIC_PROBLEM);
    // Unlike the icons, the background is an optional field, hence the check.
    if (background) background->setEnabled(status != Status::NORMAL);
}

template struct Runtime::Registered<NetworkIndicator>;
