#pragma once

#include <array>
#include <memory>

#include "gui/menu/MainMenuTab.h"
#include "protocol/AwardsNames.h"
#include "protocol/Enums.h"
#include "protocol/ShopNames.h"
#include "protocol/Values.h"
#include "runtime/base/Names.h"
#include "runtime/scene/Routine.h"

namespace Korvath::Advertising {
class AdvertisingBehaviour;
}
namespace Korvath::GUI::Bank {
class BankMenu;
class CrystalPurchaseBox;
class OpenChestWindow;
class SimpleBankMenu;
}  // namespace Korvath::GUI::Bank
namespace Korvath::GUI::BattlePass {
class BattlePassWindow;
}
namespace Korvath::GUI::ChapterReward {
class ChapterRewardWindow;
}
namespace Korvath::GUI::ChapterSelection {
class ChapterSelectionWindow;
class NewChapterUnblockedWindow;
}  // namespace Korvath::GUI::ChapterSelection
namespace Korvath::GUI::Common {
class ArrowPointer;
class BuyBattlePassPopup;
class FirstPaymentOfferPopup;
class GdprPopup;
class PremiumSubscriptionsPopup;
class RewardingPopup;
class WelcomePopup;
}  // namespace Korvath::GUI::Common
namespace Korvath::GUI::Equipment {
class DisassemblePopup;
class EquipmentMenu;
class FuseEquipmentMenu;
class FuseResultWindow;
class HeroSelectionMenu;
class ItemInfoPopup;
class ItemPropertiesPopup;
class ItemSpecificationMenu;
class TimeRewardPopup;
}  // namespace Korvath::GUI::Equipment
namespace Korvath::GUI::FastBattle {
class FastBattlePopup;
}
namespace Korvath::GUI::Inbox {
class InboxLetterPopup;
class InboxPopup;
}  // namespace Korvath::GUI::Inbox
namespace Korvath::GUI::Inventory {
class CurrencyItemInfoPopup;
}
namespace Korvath::GUI::Main {
class BottomMenu;
class EnergyPurchaseBox;
class MapMenu;
class RateApplicationPopup;
class SettingsMenu;
class TopMenu;
}  // namespace Korvath::GUI::Main
namespace Korvath::GUI::Offers {
class OffersPopup;
}
namespace Korvath::GUI::Popup {
class MessageBoxBehaviour;
}
namespace Korvath::GUI::Scene {
class SceneMenu;
}
namespace Korvath::GUI::Talents {
class TalentUpgradeWindow;
class TalentsMenu;
}  // namespace Korvath::GUI::Talents
namespace Korvath::Utils {
class ObjectPool;
}

namespace Korvath::GUI {

class LoadingScreen;

// Home between two runs: holds the menu's screens and leads from one to the other.
class MainMenu : public Runtime::Component {
public:
    using MainMenuScreenIndex = Common::MainMenuScreenIndex;

    void Init();  // once, when the profile is ready

    // Nothing happens for a tab that is locked or missing.
    void GoToScreen(MainMenuScreenIndex screen, bool instant);
    // For who lacks what a button costs that he has just pressed. He looks before he buys.
    void LeadToShop(const Runtime::SceneObject& pressed);
    // Says that the player lacks it, and leads to where it is sold.
    void OfferToBuy(Generated::Korvath::Common::WithdrawKindEnum priceKind);
    // A counter whose flag is false keeps its number, so that what was earned can fly in.
    void UpdateAllParameters(bool updateCoins, bool updateCredits);
    void Show(bool updateCoins, bool updateCredits);  // back from a run
    void Hide();                                      // into one
    bool IsShowed() const;
    void OnTabChanged(Runtime::SceneObject* selected);
    void OnExit();
    void SetEnableTabRender(bool enable, bool mindTopPanel);  // off behind a window that fills the screen
    void IgnoreTouches(float seconds = 0.4f);                 // while something opens or closes: many tap twice
    std::shared_ptr<void> HoldTouches();  // nobody reaches the menu until all have let go of what this returns

    Main::MainMenuTab& GetSelectedTab() const;
    MainMenuScreenIndex GetSelectedIndex() const { return GetSelectedTab().Type; }
    MainMenuScreenIndex GetTabIndex(const Runtime::SceneObject& tab) const;
    bool IsTabActive(MainMenuScreenIndex screen) const;  // whether it is unlocked
    void DisableTab(MainMenuScreenIndex screen);         // until the player has come far enough
    void EnableTab(MainMenuScreenIndex screen);

    Common::ArrowPointer& GetArrowPointer();  // from the pool, to which it returns by itself

    void describe(Runtime::Fields& fields) override;

    Runtime::Ref<Main::TopMenu> topMenu;
    Runtime::Ref<Main::BottomMenu> bottomMenu;

    // The tabs.
    Runtime::Ref<Bank::BankMenu> bankMenu;
    Runtime::Ref<Equipment::EquipmentMenu> equipmentMenu;
    Runtime::Ref<Main::MapMenu> mapMenu;
    Runtime::Ref<Talents::TalentsMenu> talentsMenu;
    Runtime::Ref<Main::SettingsMenu> settingsMenu;

    // What opens from the map.
    Runtime::Ref<Main::EnergyPurchaseBox> energyPurchaseBox;
    Runtime::Ref<ChapterSelection::ChapterSelectionWindow> chapterSelectionWindow;
    Runtime::Ref<ChapterSelection::NewChapterUnblockedWindow> newChapterUnblockedWindow;
    Runtime::Ref<Main::RateApplicationPopup> rateApplicationPopup, rateAppByRewardPopup;
    Runtime::Ref<ChapterReward::ChapterRewardWindow> chapterRewardWindow;
    Runtime::Ref<Equipment::TimeRewardPopup> timeRewardPopup;
    Runtime::Ref<Inbox::InboxPopup> inboxPopup;
    Runtime::Ref<Inbox::InboxLetterPopup> inboxLetterPopup;
    Runtime::Ref<FastBattle::FastBattlePopup> fastBattlePopup;
    Runtime::Ref<BattlePass::BattlePassWindow> battlePassWindow;
    Runtime::Ref<Common::BuyBattlePassPopup> buyBattlePassPopup;
    Runtime::Ref<Common::FirstPaymentOfferPopup> firstPaymentOfferPopup;
    Runtime::Ref<Common::WelcomePopup> welcomePopup;
    Runtime::Ref<Common::PremiumSubscriptionsPopup> premiumSubscriptionsPopup;
    Runtime::Ref<Popup::MessageBoxBehaviour> subsInformer;

    // … from the talents,
    Runtime::Ref<Talents::TalentUpgradeWindow> talentUpgradeWindow;

    // … from the bank,
    Runtime::Ref<Bank::OpenChestWindow> openChestWindow;
    Runtime::Ref<Bank::SimpleBankMenu> simpleBankMenu;
    Runtime::Ref<Bank::CrystalPurchaseBox> crystalPurchaseBox;
    Runtime::Ref<Offers::OffersPopup> offersPopup;

    // … and from the equipment.
    Runtime::Ref<Equipment::ItemSpecificationMenu> itemSpecificationMenu;
    Runtime::Ref<Equipment::ItemInfoPopup> itemInfoPopup;
    Runtime::Ref<Equipment::ItemPropertiesPopup> itemPropertiesPopup;
    Runtime::Ref<Equipment::DisassemblePopup> disassemblePopup;
    Runtime::Ref<Equipment::FuseEquipmentMenu> fuseEquipmentMenu;
    Runtime::Ref<Equipment::FuseResultWindow> fuseResultWindow;
    Runtime::Ref<Equipment::HeroSelectionMenu> heroSelectionMenu;
    Runtime::Ref<Inventory::CurrencyItemInfoPopup> currencyItemInfoPopup;
    Runtime::Ref<::Korvath::Utils::ObjectPool> resourceCellsPool;  // of ResourceCell

    // Beside the menu, since runs use them, too.
    Runtime::Ref<Common::RewardingPopup> rewardingPopup;
    Runtime::Ref<Advertising::AdvertisingBehaviour> advertising;

    Runtime::Ref<Common::GdprPopup> gdprPopup;
    Runtime::Ref<::Korvath::Utils::ObjectPool> arrowPointersPool;
    Runtime::Ref<LoadingScreen> loadingScreen;
    Runtime::Ref<Scene::SceneMenu> sceneMenu;
    Runtime::Ref<Runtime::SnappingView> screenMenuScrollView;
    Runtime::Ref<Runtime::Canvas> graphicRaycaster;  // without touches while somebody holds them
    Runtime::Signal<MainMenuScreenIndex> OnScreenChanged;

private:
    using Awards = List<Shared<Generated::Korvath::Messages::Structures::GenericAwardStructure>>;

    void FindTabs();
    void ListenToServices();
    void ShowOffers(const Generated::Korvath::Messages::Server::OffersNotification& offers);
    void ShowAwards(const Awards& awards);
    Runtime::Routine PlayMainTheme();
    void CloseScreens();  // in front of the tabs
    Main::MainMenuTab* Find(MainMenuScreenIndex screen) const;
    Main::MainMenuTab& TabOf(MainMenuScreenIndex screen) const;
    void ScrollAfterTabToggle(const Runtime::SceneObject* toggled);

    Runtime::Ref<Runtime::SceneObject> background;  // the chapter's world
    Runtime::Ref<Runtime::SceneObject> fpsCounter;
    std::array<Runtime::Ref<Main::MainMenuTab>, 5> tabs;
    Runtime::Ref<Main::MainMenuTab> heading;  // to which the view glides
    std::weak_ptr<void> heldTouches;
};

}  // namespace Korvath::GUI
