/*
 * Fills a bar over SECONDS of real time and tells the caller whether it got to the end. Play
 * stores the callback and shows the card; time running out, Skip and a new Play all end it through
 * Close.
 */
#include "features/advertising/AdvertisementCard.h"

#include <utility>

#include "runtime/base/Factory.h"
#include "runtime/base/Time.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/widgets/Graphic.h"
#include "services/GameRegister.h"
#include "windows/DisplayWindowManager.h"

namespace Korvath::Advertising {

using GUI::Common::DisplayWindowManager;

void AdvertisementCard::describe(Runtime::Fields& fields) {
    fields.ref("progress", progress);
    fields.call("Skip", &AdvertisementCard::Skip);
}

void AdvertisementCard::Play(std::function<void(bool watched)> closed) {
    // Whoever waits for an earlier showing is told false before his callback is overwritten.
    if (onClosed) Close(false);
    onClosed = std::move(closed);
    began = Runtime::Time::realTime();
    progress->setValue(0);
    object().setActive(true);
    GameRegister::Get<DisplayWindowManager>()->AddExitCallback({this, &AdvertisementCard::IgnoreBack});
}

void AdvertisementCard::onFrame() {
    const float share = (Runtime::Time::realTime() - began) / SECONDS;
    // After 1.5 of 3 seconds the share is 0.5; a late frame can exceed 1, hence the cap.
    progress->setValue(std::min(share, 1.0f));
    if (share >= 1) Close(true);
}

void AdvertisementCard::Close(bool watched) {
    GameRegister::Get<DisplayWindowManager>()->RemoveExitCallback({this, &AdvertisementCard::IgnoreBack});
    object().setActive(false);
    // The callback is taken out before the call, so it may start Play again without being closed
    // itself.
    if (const auto closed = std::exchange(onClosed, {})) closed(watched);
}

}  // namespace Korvath::Advertising

template struct Runtime::Registered<Korvath::Advertising::AdvertisementCard>;
