#pragma once

#include <functional>
#include <vector>

#include "gui/menu/MainMenuTab.h"

namespace Korvath::GUI::Main {

// The bar with a button for each tab. The open one is twice as wide, and a mark below it follows the finger.
class BottomMenu : public Runtime::Component {
public:
    void Init();
    MainMenuTabBtn& GetButton(MainMenuScreenIndex type) const;
    void OnBtnClick(MainMenuTabBtn& btn);
    void ToTab(MainMenuScreenIndex type);
    void OnSelectionChange(Runtime::SceneObject* selected);
    void OnTabEnabled(MainMenuScreenIndex type, bool enable);
    void TellLocked();  // why a tab doesn't open

    // The badges: what waits in the bank, what can be done with the equipment, and whether a talent can be learned.
    void UpdateNotificationCounters();
    void UpdateBankBtnNotificationCounter();
    void UpdateEquipmentCellNotificationCounter();
    void UpdateTalentCellNotificationCounter();

    void describe(Runtime::Fields& fields) override;

    bool instantIndicatorMove = false;

private:
    void ShowBadges(MainMenuScreenIndex type, const std::function<void(Common::NotificationLabel&)>& show) const;
    void SetWidths();
    void ReorderBtns();
    void FollowFinger();
    const Runtime::Rectangle& Shown(const MainMenuTabBtn& btn) const;

    Runtime::Ref<Runtime::Rectangle> indicator;
    Runtime::Ref<Runtime::Rectangle> btnsContainer;
    std::vector<Runtime::Ref<Runtime::Rectangle>> btnsRects;  // in the order of the tabs
    std::vector<Runtime::Ref<MainMenuTabBtn>> tabBtns;
    Runtime::Ref<Runtime::Button> lastActiveBtn;  // hidden while its big one stands for it
    Runtime::Ref<Runtime::Button> activeBtn;
    float lockedNoticeEnd = 0;  // real time
};

}  // namespace Korvath::GUI::Main
