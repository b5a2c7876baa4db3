#pragma once

#include <cstdint>
#include <functional>

#include "gui/menu/MainMenuTab.h"

namespace Korvath::GUI {
class MainMenu;
}
namespace Korvath::GUI::Common {
class ArrowPointer;
class BaseUIWindow;
}  // namespace Korvath::GUI::Common

namespace Korvath::GUI::Helpers {

// Points at what to tap next, until the player has done it once.
class UIInstructionGuide {
public:
    using MainMenuScreenIndex = Common::MainMenuScreenIndex;

    UIInstructionGuide(MainMenu& menu, std::function<void()> onFinish);
    virtual ~UIInstructionGuide() = default;

    virtual void OnWindowToggle(Common::BaseUIWindow& window, bool shown) = 0;
    virtual void OnScreenChanged(MainMenuScreenIndex screen) = 0;
    virtual void Finish();

protected:
    void ShowPointer(Runtime::SceneObject& target, Runtime::SceneObject& parent);
    void PointAtTab(MainMenuScreenIndex tab);
    void StopPointing();

    Runtime::Ref<MainMenu> menu;

private:
    std::function<void()> onFinish;
    Runtime::Ref<Common::ArrowPointer> pointer;
};

enum class EquipmentInstructionStages : int32_t {
    None = 0,
    ClickOnTab = 1,
    ClickOnItem = 2,
    ClickOnEquip = 3,
    Finish = 4
};
enum class TalentsInstructionStages : int32_t { None = 0, ClickOnTab = 1, UpgradeClick = 2, Finish = 3 };

// To the tab, to an item there, to the button that puts it on.
class EquipmentInstructionGuide : public UIInstructionGuide {
public:
    EquipmentInstructionGuide(MainMenu& menu, std::function<void()> onFinish);

    void OnWindowToggle(Common::BaseUIWindow& window, bool shown) override;
    void OnScreenChanged(MainMenuScreenIndex screen) override;
    void Finish() override;

private:
    using Stage = EquipmentInstructionStages;

    void PointAtItem();
    void PointAtItemToWear();

    Stage stage = Stage::None;
    bool leadsOn = false;  // whether the card that has opened does
    Runtime::Subscription filled;
};

// To the tab, and to the button there.
class TalentsInstructionGuide : public UIInstructionGuide {
public:
    TalentsInstructionGuide(MainMenu& menu, std::function<void()> onFinish);

    void OnWindowToggle(Common::BaseUIWindow& window, bool shown) override;
    void OnScreenChanged(MainMenuScreenIndex screen) override;
    void Finish() override;

private:
    using Stage = TalentsInstructionStages;

    bool CheckIsFinished();

    Stage stage = Stage::None;
    Runtime::Subscription upgrade;
};

}  // namespace Korvath::GUI::Helpers
