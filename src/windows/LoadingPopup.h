#pragma once

#include "runtime/base/Names.h"
#include "runtime/base/Ref.h"

namespace Korvath::GUI::Popup {

// The wheel that turns, and keeps all touches, while the server is awaited. One Hide ends any number of Shows.
class LoadingPopup {
public:
    void Init(Runtime::SceneObject* popup);
    void Show(float unseen = 0.2f);  // for so many seconds: most answers come sooner, and it would only flash
    void Hide();
    bool Visible() const;
    void CloseWithin(float time);  // trembles first

private:
    Runtime::Ref<Runtime::SceneObject> popup;
};

}  // namespace Korvath::GUI::Popup
