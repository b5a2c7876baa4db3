#pragma once

#include <memory>
#include <vector>

#include "runtime/base/Names.h"
#include "runtime/base/Ref.h"

namespace Korvath::GUI::Common {

// Buttons that ask the server are off from the tap to the settled answer, so that nobody pays twice. Let each callback
// of the request hold what this returns: with the last of them the buttons come on again.
//   const auto asking = SwitchOff({takeBtn, takeAllBtn});
//   service->Take([this, asking](const auto& response) { asking->Settle(); Refresh(); }, [asking](auto) {});
class Asking {
public:
    explicit Asking(std::vector<Runtime::Ref<Runtime::Control>> buttons);
    ~Asking() { Settle(); }
    Asking(const Asking&) = delete;
    Asking& operator=(const Asking&) = delete;

    void Settle();  // before the last callback is gone

private:
    std::vector<Runtime::Ref<Runtime::Control>> buttons;  // that were on before
};

std::shared_ptr<Asking> SwitchOff(std::vector<Runtime::Ref<Runtime::Control>> buttons);

}  // namespace Korvath::GUI::Common
