#pragma once

#include "runtime/base/Names.h"
#include "runtime/scene/Component.h"

namespace Korvath::GUI {

// Covers the screen while a scene is loaded.
class LoadingScreen : public Runtime::Component {
public:
    void Show();
    void Hide();
    bool IsShowed() const;
    void Progress(float progress);  // 0 to 1

    void describe(Runtime::Fields& fields) override;

private:
    Runtime::Ref<Runtime::Image> progressbar;
    int defaultProgressWidth = 798;
};

}  // namespace Korvath::GUI
