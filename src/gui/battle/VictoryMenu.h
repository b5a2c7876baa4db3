#pragma once

#include <cstdint>
#include <vector>

#include "data/ProgressNames.h"
#include "protocol/EnumsNames.h"
#include "protocol/ItemsNames.h"
#include "protocol/Values.h"
#include "runtime/base/Names.h"
#include "runtime/base/Ordered.h"
#include "runtime/base/Signal.h"
#include "runtime/motion/Tween.h"
#include "runtime/widgets/Pointer.h"
#include "windows/TweenableWindow.h"

namespace Korvath::Model {
struct SceneData;
}

namespace Korvath::GUI::Inventory {
class CoinResource;
}

namespace Korvath::GUI::Scene {

class BonusCoins;
class Podium;

// The results of a run, won or lost. Showing them completes it.
class VictoryMenu : public Common::SuddenWindow<>, public Runtime::ClickHandler {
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

    void Show(CloseCallback closeCallback);
    void Close();
    void Drop();  // goes at once and calls nobody
    // Asked by the new level's own window, as long as it waits: until the bar has got there, or for the first tap.
    bool MustLevelWait() {
        levelWaits = levelGrows && object().active();
        return levelWaits;
    }

    void describe(Runtime::Fields& fields) override;
    void onPointerClick(Runtime::Pointer&) override;
    // He may still click on "Buy".
    Runtime::Rest rest() const override { return hasBonusCoins ? Runtime::Rest::Short : Runtime::Rest::None; }

private:
    void Leave();
    void ShowProgress(const Model::SceneData& run, const Resources::SceneResource& scene);
    void InitLootPanel(const Model::SceneData& run);
    void AddItem(Korvath::Common::CurrencyType type, int32_t itemLevel);
    void ShowBonusOffer(bool offered);
    void ReceiveBonusCoins(int32_t coins);
    EarnedThings Earned(const Model::SceneData& run, const Resources::SceneResource& scene) const;
    Runtime::Series GetExpBarsAnimation(int32_t level, int32_t experience, int32_t earned, int32_t fromRun);
    void SetExpBars(float share);

    Runtime::Ref<Runtime::Text> level, chapterText, YouBeatText, userLevel;
    Runtime::Ref<Runtime::Image> expProgress, expProgressBooster;
    Runtime::Ref<Runtime::SceneObject> lootPanel, newRecord;
    Runtime::Ref<Runtime::SceneObject> tapToClose;
    Runtime::Ref<Runtime::Button> closeBtn;  // in its place as long as more is offered
    Runtime::Ref<BonusCoins> bonusCoins;
    Runtime::Ref<Podium> podium;
    const Runtime::Template* coinCell = nullptr;
    const Runtime::Template* itemCell = nullptr;
    const Runtime::Template* scrollCell = nullptr;
    const Runtime::Template* supplyCell = nullptr;

    CloseCallback closeCallback;
    const Resources::SceneResource* newChapterUnlocked = nullptr;
    EarnedThings earnedThings;
    Runtime::Ref<Inventory::CoinResource> coinsCell;
    bool levelGrows = false, levelWaits = false;
    bool hasBonusCoinsOffer = false;
    bool hasBonusCoins = false;
};

}  // namespace Korvath::GUI::Scene
