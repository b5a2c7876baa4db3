#pragma once

#include "runtime/scene/Component.h"

namespace Korvath::GUI::Common {

class UIManager;

// A window that the game keeps track of. Whoever owns it calls Init once before the first Show.
class BaseUIWindow : public Runtime::Component {
public:
    virtual void Init();
    virtual void Show();
    virtual void Hide();

    void onDisabled() override;

protected:
    UIManager& Manager() const;  // raises before Init

private:
    UIManager* uiManager = nullptr;
};

}  // namespace Korvath::GUI::Common
