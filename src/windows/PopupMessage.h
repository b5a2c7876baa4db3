#pragma once

#include <array>
#include <list>
#include <string>
#include <string_view>

#include "runtime/base/Enum.h"
#include "runtime/scene/Component.h"
#include "services/ITickable.h"
#include "windows/MessageColor.h"

namespace Korvath::Utils {
class ObjectPool;
}
namespace Korvath::GUI::Popup {

enum class PopupPriority : int {
    Low = 1,
    High = 2,
};
constexpr auto enumRows(PopupPriority) {
    return std::to_array<Runtime::EnumRow<PopupPriority>>({{PopupPriority::Low, "Low"}, {PopupPriority::High, "High"}});
}

// What tells of a window or tab has no more to tell when the player leaves that, and what tells of the menu when a run
// begins; a problem stays one.
enum class Ends { WithPlace, WithMenu, ByItself };

class Toast;

struct PopupMessageRecord {
    std::string msg;
    MessageColor color;
    PopupPriority priority;
    Ends ends;
};

// Where toasts come from and where they rise.
class PopupMessageBehaviour : public Runtime::Component {
public:
    Runtime::Ref<Korvath::Utils::ObjectPool> pool;
    Runtime::Ref<Runtime::SceneObject> parent;

    void describe(Runtime::Fields& fields) override;
};

// Short notices that rise and fade, one after another: the urgent first, then in the order of their coming.
class PopupMessage : public Korvath::Common::ITickable {
public:
    static constexpr float DEFAULT_MESSAGE_TIME = 0.75f;  // seconds for which each line holds back the next notice

    void Init(PopupMessageBehaviour* behaviour);

    void Show(std::string msg, const MessageColor& color = MessageColor::White,
              PopupPriority priority = PopupPriority::Low, Ends ends = Ends::WithMenu);
    void Dismiss();       // what rises now, when something else wants to be read
    void EndWithPlace();  // also what waits or stands still
    void EndWithMenu();
    void Tick(float delta) override;
    bool IsTelling(std::string_view msg) const;  // he still reads it, or is about to

    // Past the line: one that stands still for so many seconds of game time, and one that rises further up.
    void ShowStaticTextAtBottom(std::string_view msg, const MessageColor& color, float duration,
                                Ends ends = Ends::WithMenu);
    void ShowAtHeader(std::string_view msg, const MessageColor& color);

private:
    void end(Ends last);
    void showNow(const PopupMessageRecord& record);
    Toast* place(std::string_view msg, const MessageColor& color, float height, Ends ends);

    Runtime::Ref<Korvath::Utils::ObjectPool> pool;
    Runtime::Ref<Runtime::SceneObject> parent;
    Runtime::Ref<Toast> newest;
    float nextMsgTime = 0;  // real time
    std::list<PopupMessageRecord> msgQueue;
};

}  // namespace Korvath::GUI::Popup
