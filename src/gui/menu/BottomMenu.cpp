/*
 * Keeps the row of tab buttons in step with the menu's snapping view. Each tab has a small and a
 * big button, one of which is active, so a change of tab swaps them, refreshes the badges and lays
 * the row out again. Taps arrive through OnBtnClick and swipes through OnSelectionChange; both go
 * through ToTab, while FollowFinger moves the mark during scrolling. Init must run first, since it
 * sets the pair of buttons that ToTab swaps back.
 */
#include "gui/menu/BottomMenu.h"

#include <algorithm>
#include <cmath>

#include "data/UserProfile.h"
#include "features/economy/AdvertisingLimits.h"
#include "features/run/UserProgressController.h"
#include "gui/Shortcuts.h"
#include "gui/equipment/EquipmentMenu.h"
#include "gui/equipment/HeroSlotsPanel.h"
#include "gui/menu/MainMenu.h"
#include "gui/talents/TalentsMenu.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Time.h"
#include "runtime/motion/Tween.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/sound/Audio.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Localisation.h"
#include "runtime/widgets/Rectangle.h"
#include "runtime/widgets/SnappingView.h"
#include "services/GameRegister.h"
#include "windows/NotificationLabel.h"
#include "windows/PopupMessage.h"

namespace Korvath::GUI::Main {

using Common::NotificationLabel;

namespace {

constexpr int X = 0;
constexpr float SLIDE = 0.1f;
constexpr float LOCKED_NOTICE = 3;  // seconds for which one is enough, however often he clicks

// The object's name alone tells a big button from a small one, so renaming one in the scene
// changes its width.
bool IsBig(const Runtime::Rectangle& button) { return button.object().name().find("Big") != std::string::npos; }

}  // namespace

void BottomMenu::describe(Runtime::Fields& fields) {
    fields.ref("indicator", indicator);
    fields.ref("btnsContainer", btnsContainer);
    fields.ref("btnsRects", btnsRects);
    fields.ref("tabBtns", tabBtns);
    fields.call("TellLocked", &BottomMenu::TellLocked);
}

void BottomMenu::Init() {
    for (const auto& button : tabBtns) {
        button->Init({this, &BottomMenu::OnBtnClick});
        button->btnNotificationLabel->SetActive(false);
        button->bigBtnNotificationLabel->SetActive(false);
        button->bigBtn->object().setActive(button->type == MainMenuScreenIndex::MAP);
        button->btn->object().setActive(button->type != MainMenuScreenIndex::MAP);
    }
    UpdateNotificationCounters();
    const MainMenuTabBtn& map = GetButton(MainMenuScreenIndex::MAP);
    // Both belong to the open tab: lastActiveBtn is its own small button, hidden for now, and not
    // that of the tab before.
    lastActiveBtn = map.btn;
    activeBtn = map.bigBtn;
    // The order matters: ReorderBtns adds up the widths set here, and the mark then takes the
    // place that the big map button was given.
    SetWidths();
    ReorderBtns();
    indicator->object().setLocalPosition(map.bigBtnRect->object().localPosition());
    auto& tabs = *menu().screenMenuScrollView;
    tabs.setFitsElements(true);
    tabs.onSelected.add({this, &BottomMenu::OnSelectionChange});
    tabs.onScrolling.add({this, &BottomMenu::FollowFinger});
}

void BottomMenu::SetWidths() {
    // The rectangles come in pairs, and the open tab takes two shares. Ten of them are five tabs
    // and so six shares: in a container of 1080 a small button gets 180 and the big one 360, and 4
    // × 180 + 360 fills it.
    const float width = btnsContainer->width() / static_cast<float>(btnsRects.size() / 2 + 1);
    const auto set = [](Runtime::Rectangle& rectangle, float value) { rectangle.setSize({value, rectangle.height()}); };
    set(*indicator, 2 * width);
    for (const auto& button : btnsRects) set(*button, IsBig(*button) ? 2 * width : width);
}

MainMenuTabBtn& BottomMenu::GetButton(MainMenuScreenIndex type) const {
    const auto found = std::ranges::find_if(tabBtns, [&](const auto& button) { return button->type == type; });
    if (found == tabBtns.end()) throw Runtime::KeyNotFoundError("There is no button for this tab.");
    return **found;
}

void BottomMenu::OnBtnClick(MainMenuTabBtn& btn) {
    ToTab(btn.type);
    menu().GoToScreen(btn.type, false);
    ReorderBtns();
    Runtime::Audio::play("Click");
}

void BottomMenu::ToTab(MainMenuScreenIndex type) {
    // The old pair is put back before the new one is looked up. If the open tab is chosen again,
    // both pairs are the same, and the last two calls leave it open as before.
    lastActiveBtn->object().setActive(true);
    activeBtn->object().setActive(false);
    const MainMenuTabBtn& button = GetButton(type);
    lastActiveBtn = button.btn;
    activeBtn = button.bigBtn;
    lastActiveBtn->object().setActive(false);
    activeBtn->object().setActive(true);
    menu().OnScreenChanged.raise(type);
    UpdateNotificationCounters();
}

void BottomMenu::OnSelectionChange(Runtime::SceneObject*) {
    ToTab(menu().GetSelectedIndex());
    // The row must be laid out before the target is read, because the big button just shown has no
    // valid place until then.
    ReorderBtns();
    // A slide that is still under way would go on pulling the mark towards the tab before.
    Runtime::killTweens(indicator->object());
    const float target = activeBtn->object().localPosition().x;
    auto place = indicator->object().localPosition();
    if (instantIndicatorMove)
        indicator->object().setLocalPosition({target, place.y, place.z});
    else
        Runtime::moveLocalAxis(indicator->object(), X, target, SLIDE).play();
}

void BottomMenu::OnTabEnabled(MainMenuScreenIndex type, bool enable) { GetButton(type).SetEnable(enable); }

void BottomMenu::TellLocked() {
    const float now = Runtime::Time::realTime();
    // A notice at 10 s silences the taps until 13 s. Those taps don't move the end, so steady
    // tapping still brings it up again.
    if (now < lockedNoticeEnd) return;
    lockedNoticeEnd = now + LOCKED_NOTICE;
    GameRegister::Get<Popup::PopupMessage>()->Show(Runtime::Localisation::translate("TabLocked"));
}

void BottomMenu::ShowBadges(MainMenuScreenIndex type, const std::function<void(NotificationLabel&)>& show) const {
    const MainMenuTabBtn& button = GetButton(type);
    // Both buttons of the tab get the same badge, so it stays the same when ToTab swaps them.
    show(*button.btnNotificationLabel);
    show(*button.bigBtnNotificationLabel);
}

void BottomMenu::UpdateNotificationCounters() {
    UpdateBankBtnNotificationCounter();
    UpdateEquipmentCellNotificationCounter();
    UpdateTalentCellNotificationCounter();
}

// What waits there for nothing: chests and coins.
void BottomMenu::UpdateBankBtnNotificationCounter() {
    const auto& profile = player();
    const bool hasChests = GameRegister::Get<Network::Controllers::UserProgressController>()->HasEquipmentUnlocked();
    // Chests count only once equipment is unlocked; coin packs for videos count regardless.
    const int32_t waiting =
        (hasChests ? Bank::GetChestsFreeAttemptsSum(profile) : 0) + Bank::GetCoinPacksForVideos(profile);
    ShowBadges(MainMenuScreenIndex::BANK, [waiting](NotificationLabel& badge) { badge.SetCountOnRedBubble(waiting); });
}

// The first that holds: something to put on, to upgrade, to fuse.
void BottomMenu::UpdateEquipmentCellNotificationCounter() {
    const auto& equipment = *menu().equipmentMenu;
    const bool dress = equipment.CanDressSomething();
    // Each later check is made only if the earlier ones found nothing. With none of the three, the
    // last branch below sets a count of 0.
    const int32_t upgrades = dress ? 0 : equipment.heroSlotsPanel->GetItemsReadyForUpgrade();
    const bool fuse = !dress && upgrades == 0 && equipment.HasItemsToFuse();
    ShowBadges(MainMenuScreenIndex::EQUIPMENTS, [=](NotificationLabel& badge) {
        if (dress)
            badge.ShowShirtOnRedBubble(true);
        else if (fuse)
            badge.SetMessageOnRedBubble("!");
        else
            badge.SetCountOnGreenBubble(upgrades);
    });
}

void BottomMenu::UpdateTalentCellNotificationCounter() {
    const bool ready = menu().talentsMenu->IsTalentsReadyForUpgrade();
    ShowBadges(MainMenuScreenIndex::TALENTS,
               [ready](NotificationLabel& badge) { badge.ShowUpArrowOnGreenBubble(ready); });
}

void BottomMenu::ReorderBtns() {
    // Places are measured from the container's middle, and hidden buttons take no room. With a
    // width of 1080, five tabs and the third one open, the centres are −450, −270, 0, 270 and 450.
    float x = -btnsContainer->width() / 2;
    for (const auto& button : btnsRects) {
        if (!button->object().active()) continue;
        x += button->width();
        button->object().setLocalPosition({x - button->width() / 2, 0, 0});
    }
}

const Runtime::Rectangle& BottomMenu::Shown(const MainMenuTabBtn& btn) const {
    return btn.btn->object().active() ? *btn.btnRect : *btn.bigBtnRect;
}

void BottomMenu::FollowFinger() {
    const auto& tabs = *menu().screenMenuScrollView;
    const auto elements = tabs.elements();
    // The distance between tabs is worked out from the last one, which with a single element would
    // divide by zero.
    if (elements.size() < 2) return;
    const int last = static_cast<int>(elements.size()) - 1;
    // Half the distance between two tabs, taking them as evenly spaced from 0. With five tabs and
    // the last target at −4320 it is 540.
    const float half = std::abs(tabs.target(last) / static_cast<float>(last)) / 2;
    const float place = tabs.position();
    auto at = indicator->object().localPosition();
    for (int i = 0; i <= last; ++i) {
        const float low = tabs.target(i) - half;
        // A place on the border of two tabs fits both, and the break below gives it to the earlier
        // one. Beyond the outer tabs none fits, and the mark keeps its x.
        if (place < low || place > low + 2 * half) continue;
        const auto& button = Shown(GetButton(menu().GetTabIndex(elements[static_cast<size_t>(i)]->object())));
        // The mark crosses a button's width while the view crosses its tab, in the opposite
        // direction. With half at 540, position −270 in the first tab gives a low of −540 and 0.5
        // − 270 / 1080 = 0.25, a quarter of the button's width to the right of its centre.
        at.x = button.object().localPosition().x + (0.5f - (place - low) / (2 * half)) * button.width();
        break;
    }
    // Keeps the whole mark inside the bar: 360 wide in 1080, its centre stays between −360 and
    // 360, though the centre of a small button at the end lies at −450.
    const float end = (btnsContainer->width() - indicator->width()) / 2;
    at.x = std::clamp(at.x, -end, end);
    indicator->object().setLocalPosition(at);
}

}  // namespace Korvath::GUI::Main

template struct Runtime::Registered<Korvath::GUI::Main::BottomMenu>;
