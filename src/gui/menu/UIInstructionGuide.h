#pragma once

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

    Runtime::Ref<MainMenu> menu;

private:
    std::function<void()> onFinish;
    Runtime::Ref<Common::ArrowPointer> pointer;
};

// To the tab, to an item there, to the button that puts it on.
class EquipmentInstructionGuide : public UIInstructionGuide {
public:
    using UIInstructionGuide::UIInstructionGuide;

    void OnWindowToggle(Common::BaseUIWindow& window, bool shown) override;
    void OnScreenChanged(MainMenuScreenIndex screen) override;
    void Finish() override;

private:
    enum class Stage { None, ClickOnTab, ClickOnItem, ClickOnEquip, Finish };

    void PointAtItem();

    Stage stage = Stage::None;
};

// To the tab, and to the button there.
class TalentsInstructionGuide : public UIInstructionGuide {
public:
    TalentsInstructionGuide(MainMenu& menu, std::function<void()> onFinish);

    void OnWindowToggle(Common::BaseUIWindow& window, bool shown) override;
    void OnScreenChanged(MainMenuScreenIndex screen) override;
    void Finish() override;

private:
    enum class Stage { None, ClickOnTab, UpgradeClick, Finish };

    bool CheckIsFinished();

    Stage stage = Stage::None;
    Runtime::Subscription upgrade;
};

}  // namespace Korvath::GUI::Helpers
