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
constexpr float CLICK = 0.15f;   // that one takes at most
constexpr float USUAL_FRAME = 0.02f;

}  // namespace

void ClickSeries::press(Vector2 pixel, SceneObject* taker, bool shielded) {
    // Presses wait while a frame takes long: this one may have come that much earlier.
    const float now = Time::realTime(), earliest = now - std::max(Time::unscaledDelta() - USUAL_FRAME, 0.0f);
    if (presses.empty() || earliest - presses.back().last > LONG_REST ||
        (pixel - place).length() > SAME_PLACE * static_cast<float>(Screen::height()))
        presses.clear();
    if (presses.empty() || target.get() != taker) targetSince = now;
    place = pixel;
    target = taker;
    if (!presses.empty() && (shielded || presses.back().outdated))
        presses.back().last = now;
    else
        presses.push_back({taker, earliest, now, shielded});
}

void ClickSeries::release(Vector2 pixel) {
    place = pixel;
    if (!presses.empty()) presses.back().last = std::max(presses.back().last, Time::realTime() - CLICK);
}

bool ClickSeries::means(const SceneObject& taker, Rest rest) const {
    if (Time::realTime() - targetSince > INSISTENCE) return true;
    const float pause = rest == Rest::Long ? LONG_REST : SHORT_REST;
    size_t first = presses.size() - 1;
    while (first > 0 && presses[first].since - presses[first - 1].last < pause) --first;
    // Who began on a shield saw what came behind it. What asks for a long rest wants more than that.
    if (presses[first].onShield && rest != Rest::Long) first = std::min(first + 1, presses.size() - 1);
    return presses[first].taker == &taker;
}

void ClickSeries::renew(const SceneObject& taker) {
    if (std::ranges::none_of(presses, [&](const Press& press) { return press.taker == &taker; })) return;
    presses = {{nullptr, presses.front().since, presses.back().last, false, true}};
    targetSince = Time::realTime();
}

}  // namespace Runtime
