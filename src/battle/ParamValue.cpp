/*
 * Keeps a value between two bounds and raises ChangedEvent with the difference when asked to.
 * ChangeTo holds the value to the bounds, while Reset and SetMaxValue store theirs without
 * clamping.
 */
#include "battle/ParamValue.h"

#include <cmath>

#include "runtime/base/Numbers.h"
#include "runtime/base/Text.h"

namespace Korvath::Model::Common {

int32_t ParamValue::clamped(int32_t wanted) const {
    // The lower bound is tested first, so it wins should the bounds ever cross.
    if (wanted <= minValue) return minValue;
    return wanted > maxValue ? maxValue : wanted;
}

void ParamValue::Reset(int32_t newMaxValue, int32_t newMinValue, std::optional<int32_t> newValue) {
    maxValue = newMaxValue;
    minValue = newMinValue;
    value = newValue.value_or(newMaxValue);
}

void ParamValue::ChangeTo(int32_t newValue, bool notify) {
    const int32_t old = value;
    value = clamped(newValue);
    // Compares what was asked, but tells what really changed: at 95 of 100, asking for 120 raises
    // 5; at 100 of 100, asking for 120 raises 0.
    if (notify && newValue != old) ChangedEvent.raise(value - old);
}

void ParamValue::SetMaxValue(int32_t newMaxValue, bool keepPercent, bool notify) {
    const int32_t old = value;
    const int32_t oldMaxValue = maxValue;
    maxValue = newMaxValue;
    // An old maximum of 0 or less gives no share to keep, so the value stays and no event is
    // raised.
    if (!keepPercent || oldMaxValue <= 0) return;
    const float share = static_cast<float>(old) / static_cast<float>(oldMaxValue);
    // 50 of 80 becomes 63 of 100, from 62.5. Rounding up also keeps a small positive value from
    // dropping to 0: 1 of 100 becomes 1 of 10.
    value = Runtime::toInt(std::ceil(share * static_cast<float>(newMaxValue)));
    if (notify && value != old) ChangedEvent.raise(value - old);
}

std::string ParamValue::ToString() const { return Runtime::format("{0}/{1}", value, maxValue); }

}  // namespace Korvath::Model::Common
