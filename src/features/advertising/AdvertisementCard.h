#pragma once

#include <functional>

#include "runtime/base/Names.h"
#include "runtime/scene/Component.h"

namespace Korvath::Advertising {

// What covers the screen where a phone would play an advertisement. Its cross ends it early, the back key doesn't.
class AdvertisementCard : public Runtime::Component {
public:
    static constexpr float SECONDS = 3;  // of real time

    void Play(std::function<void(bool watched)> closed);
    void Skip() { Close(false); }

    void describe(Runtime::Fields& fields) override;
    void onFrame() override;

private:
    void Close(bool watched);
    void IgnoreBack() {}

    Runtime::Ref<Runtime::Bar> progress;
    std::function<void(bool)> onClosed;
    float began = 0;
};

}  // namespace Korvath::Advertising
