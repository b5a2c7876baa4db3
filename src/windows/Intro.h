#pragma once

#include "runtime/base/Names.h"
#include "runtime/scene/Component.h"

namespace Korvath::GUI::Intro {

// The splash with its slow bar.
class IntroBehaviour : public Runtime::Component {
public:
    void Show();
    void Hide();  // for good: its picture leaves the memory

    void describe(Runtime::Fields& fields) override;

private:
    Runtime::Ref<Runtime::Image> introScreen;
    Runtime::Ref<Runtime::Image> progressbar;
};

// The splash as the rest of the game sees it.
class Intro {
public:
    void Init(IntroBehaviour& intro);
    void Show();
    void Hide();

private:
    Runtime::Ref<IntroBehaviour> intro;
};

}  // namespace Korvath::GUI::Intro
