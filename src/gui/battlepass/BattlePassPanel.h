#pragma once

#include "runtime/base/Names.h"
#include "runtime/scene/Component.h"

namespace Korvath::GUI::Common {
class NotificationLabel;
}

namespace Korvath::GUI::BattlePass {

// On the map: how far the season's task has come, and how much can be taken. A tap opens the window.
class BattlePassPanel : public Runtime::Component {
public:
    void Init();

    void describe(Runtime::Fields& fields) override;

private:
    void onClick();

    Runtime::Ref<Runtime::Rectangle> progressBar;
    Runtime::Ref<Runtime::Text> levelText;
    Runtime::Ref<Common::NotificationLabel> notificationLabel;
    Runtime::Ref<Runtime::Button> button;
};

}  // namespace Korvath::GUI::BattlePass
