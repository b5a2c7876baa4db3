#pragma once

#include <array>
#include <cstdint>

#include "runtime/base/Enum.h"
#include "runtime/base/Names.h"
#include "runtime/base/Signal.h"
#include "runtime/scene/Component.h"

namespace Korvath::GUI::Common {

class NotificationLabel;
class OffBoundsObjectDisabler;

// The menu's tabs, from left to right.
enum class MainMenuScreenIndex : int32_t { BANK = 0, EQUIPMENTS = 1, MAP = 2, TALENTS = 3, SETTINGS = 4 };
constexpr auto enumRows(MainMenuScreenIndex) {
    return std::to_array<Runtime::EnumRow<MainMenuScreenIndex>>({{MainMenuScreenIndex::BANK, "BANK"},
                                                                 {MainMenuScreenIndex::EQUIPMENTS, "EQUIPMENTS"},
                                                                 {MainMenuScreenIndex::MAP, "MAP"},
                                                                 {MainMenuScreenIndex::TALENTS, "TALENTS"},
                                                                 {MainMenuScreenIndex::SETTINGS, "SETTINGS"}});
}

}  // namespace Korvath::GUI::Common

namespace Korvath::GUI::Main {

using Common::MainMenuScreenIndex;

// One of the screens that lie side by side in the menu.
class MainMenuTab : public Runtime::Component {
public:
    virtual void SetEnable(bool enable);
    virtual void OnNewTabSelected(Runtime::SceneObject*) {}

    void describe(Runtime::Fields& fields) override;

    MainMenuScreenIndex Type{};

private:
    Runtime::Ref<Common::OffBoundsObjectDisabler> disabler;
};

// Its button in the lower bar: a small one, and a big one while the tab is open.
class MainMenuTabBtn : public Runtime::Component {
public:
    void Init(Runtime::Action<MainMenuTabBtn&> onClick);
    void SetEnable(bool enable);  // a locked one shows its lock
    void OnClick();

    void describe(Runtime::Fields& fields) override;

    MainMenuScreenIndex type{};
    Runtime::Ref<Runtime::Button> btn, bigBtn;
    Runtime::Ref<Runtime::Rectangle> btnRect, bigBtnRect;
    Runtime::Ref<Common::NotificationLabel> btnNotificationLabel, bigBtnNotificationLabel;

private:
    Runtime::Ref<Runtime::SceneObject> lockIcon, tabIcon;
    Runtime::Action<MainMenuTabBtn&> onClick;
};

}  // namespace Korvath::GUI::Main
