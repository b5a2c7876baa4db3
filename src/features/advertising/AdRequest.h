#pragma once

#include <utility>

#include "runtime/base/Signal.h"

namespace Korvath::Advertising {

// Who waits for the end of an advertisement. He is told once, of success or of failure.
class AdRequest {
public:
    AdRequest() = default;
    AdRequest(Runtime::Action<> onSucces, Runtime::Action<> onFail)
        : onSucces(std::move(onSucces)), onFail(std::move(onFail)) {}

    void Finish(bool success) {
        const auto succeeded = std::exchange(onSucces, {}), failed = std::exchange(onFail, {});
        (success ? succeeded : failed)();
    }

private:
    Runtime::Action<> onSucces, onFail;
};

}  // namespace Korvath::Advertising
