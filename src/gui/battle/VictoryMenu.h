#pragma once

#include <cstdint>
#include <vector>

#include "gui/framework/TweenableWindow.h"
#include "protocol/Values.h"
#include "runtime/base/Ordered.h"
#include "runtime/base/Signal.h"

namespace Generated::Korvath::Model {
struct EquipmentItem;
}
namespace Korvath::Common {
enum class CurrencyType : int32_t;
}
namespace Korvath::Resources {
struct SceneResource;
}

namespace Korvath::GUI::Scene {

// The results of a run, won or lost. Showing them completes it.
class VictoryMenu : public Common::TweenableWindow<> {
public:
    struct EarnedThings {
        int32_t coins = 0;
        int32_t credits = 0;
        std::vector<Shared<Generated::Korvath::Model::EquipmentItem>> drop;
        Runtime::OrderedMap<::Korvath::Common::CurrencyType, int32_t> scrolls;
        int32_t exp = 0;
        bool wasTutorial = false;
        int32_t stageProgress = 0;
        int32_t stages = 0;
    };
    // With the chapter that the run unlocked, or none.
    using CloseCallback = Runtime::Action<const Resources::SceneResource*, const EarnedThings&>;

    void Init();
    void Show(CloseCallback closeCallback);
    void Close();
};

}  // namespace Korvath::GUI::Scene
