#include "runtime/widgets/ClickSeries.h"

#include <algorithm>

#include "runtime/base/Time.h"
#include "runtime/drawing/Screen.h"
#include "runtime/scene/SceneObject.h"

namespace Runtime {
namespace {

constexpr float SAME_PLACE = 0.03f;  // of the window's height
constexpr float SHORT_REST = 0.52f, LONG_REST = 1;
constexpr float INSISTENCE = 5;  // nobody clicks on one thing for so long by habit
constexpr float GLANCE = 1;      // that is enough to see what a click does there
constexpr float CLICK = 0.15f;   // that one takes at most
constexpr float USUAL_FRAME = 0.02f;

}  // namespace

void ClickSeries::press(Vector2 pixel, SceneObject* taker, bool shielded) {
    // Presses wait while a frame takes long: this one may have come that much earlier.
    const float now = Time::realTime(), earliest = now - std::max(Time::unscaledDelta() - USUAL_FRAME, 0.0f);
    const bool elsewhere = (pixel - place).length() > SAME_PLACE * static_cast<float>(Screen::height());
    const float rested = std::max(earliest - last, 0.0f);
    const bool begins = elsewhere || rested >= longRest;
    if (begins) {
        afterLongRest = taker;
        longRest = LONG_REST;
    }
    if (begins || (!shielded && rested >= rest)) {
        afterRest = taker;
        rest = shielded ? 0 : SHORT_REST;  // whoever began on a shield saw what came behind it
    }
    if (begins || target.get() != taker) targetSince = now;
    place = pixel;
    last = now;
    target = taker;
}

void ClickSeries::release(Vector2 pixel) {
    place = pixel;
    last = std::max(last, Time::realTime() - CLICK);
}

bool ClickSeries::means(Rest wanted) const {
    if (Time::realTime() - targetSince > (wanted == Rest::Glance ? GLANCE : INSISTENCE)) return true;
    return target == (wanted == Rest::Long ? afterLongRest : afterRest);
}

void ClickSeries::renew(const SceneObject& taker, float seconds) {
    if (afterLongRest != &taker && afterRest != &taker && target != &taker) return;
    afterLongRest = afterRest = nullptr;
    rest = longRest = seconds;
    targetSince = Time::realTime();
}

}  // namespace Runtime
