#include "windows/CardBrowser.h"

#include <cmath>

#include "runtime/base/Factory.h"
#include "runtime/base/Time.h"
#include "runtime/drawing/FlatPlace.h"
#include "runtime/scene/Fields.h"
#include "runtime/widgets/Canvas.h"
#include "runtime/widgets/SnappingView.h"

namespace Korvath::GUI::Common {

namespace {

constexpr float MIDDLE = 0.6f;  // of the way to the next card; the one in the middle is larger than the others
constexpr float NOTCH = 0.99f;  // the parts of one don't add up exactly
// Seconds for which one move is enough: many click twice, and a swipe on a touchpad is a dozen notches.
constexpr float REST = 0.4f;

}  // namespace

void CardBrowser::describe(Runtime::Fields& fields) { fields.ref("cards", cards); }

// Counted from the middle, however far the cards have come meanwhile.
void CardBrowser::onPointerClick(Runtime::Pointer& pointer) {
    const Runtime::Rectangle& view = cards->viewport();
    const auto at = Runtime::placeOnScreen(view.object()).local(pointer.position);
    if (!at || !view.box().contains(*at)) return;
    const float away = at->x / cards->spacing();
    if (std::abs(away) > MIDDLE) Move(static_cast<int>(std::lround(away)));
}

void CardBrowser::onWheel(Runtime::Pointer&, Runtime::Vector2 turn) {
    const float way = std::abs(turn.x) > std::abs(turn.y) ? turn.x : -turn.y;
    if (way * turned < 0) turned = 0;
    turned += way;
    if (std::abs(turned) < NOTCH) return;
    Move(turned > 0 ? 1 : -1);
    turned = 0;
}

void CardBrowser::Move(int by) {
    const float now = Runtime::Time::realTime();
    if (now - movedAt < REST) return;
    movedAt = now;
    cards->turn(by);
}

}  // namespace Korvath::GUI::Common

template struct Runtime::Registered<Korvath::GUI::Common::CardBrowser>;
