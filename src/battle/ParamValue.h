#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "runtime/base/Signal.h"

namespace Korvath::Model::Common {

// A whole number between bounds that tells its changes: hit points, the charge of a skill.
class ParamValue {
public:
    explicit ParamValue(int32_t maxValue) { Reset(maxValue); }
    ParamValue(int32_t maxValue, int32_t minValue, std::optional<int32_t> value = {}) {
        Reset(maxValue, minValue, value);
    }
    // Without a value it is full. Nothing is held to the bounds, and nobody is told.
    void Reset(int32_t newMaxValue, int32_t newMinValue = 0, std::optional<int32_t> newValue = {});

    // Asking for another value raises the event even when the bounds leave it as it was.
    void ChangeTo(int32_t newValue, bool notify);
    void ChangeTo(const ParamValue& other, bool notify) { ChangeTo(other.value, notify); }
    void Change(int32_t delta) { ChangeTo(value + delta, true); }
    void Clamp() { value = clamped(value); }
    // With keepPercent the value moves along, rounded up.
    void SetMaxValue(int32_t newMaxValue, bool keepPercent, bool notify);

    int32_t GetValue() const { return value; }
    int32_t GetMaxValue() const { return maxValue; }
    float GetRate() const { return static_cast<float>(value) / static_cast<float>(maxValue); }
    float GetValuePercent() const { return GetRate() * 100; }
    bool IsFull() const { return value >= maxValue; }
    std::string ToString() const;

    friend int32_t operator+(const ParamValue& a, const ParamValue& b) { return a.value + b.value; }
    friend int32_t operator-(const ParamValue& a, const ParamValue& b) { return a.value - b.value; }

    int32_t value = 0;
    int32_t maxValue = 0;
    int32_t minValue = 0;
    Runtime::Signal<int32_t> ChangedEvent;  // new value minus old

private:
    int32_t clamped(int32_t wanted) const;
};

}  // namespace Korvath::Model::Common
