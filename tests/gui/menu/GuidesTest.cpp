#include "MenuTest.h"
#include "protocol/Items.h"
#include "runtime/widgets/Rectangle.h"
#include "runtime/widgets/SnappingView.h"

namespace {

struct GuidesTest : MenuTest {
    std::vector<std::string> tabs() const {
        std::vector<std::string> names;
        for (const auto* tab : menu().screenMenuScrollView->elements()) names.push_back(tab->object().name());
        return names;
    }
    // What the arrow that belongs to the object points at, as far as the eye can tell.
    bool pointsAt(const std::string& owner, const std::string& target) const {
        for (const auto* child : probe->object(owner)->children()) {
            if (child->name() != "ArrowPointer" || !child->active()) continue;
            const auto way = child->child("Container")->position() - probe->object(target)->position();
            if (std::abs(way.x) >= 1) continue;
            const auto ring = Runtime::rectangle(*child->child("Container")->child("Ring")).pixels();
            const auto shape = Runtime::rectangle(*probe->object(target)).pixels();
            EXPECT_TRUE(ring.width > shape.width && ring.height > shape.height) << "it crosses " << target;
            return true;
        }
        return false;
    }
};

TEST_F(GuidesTest, LeadOnceToTheFirstItemAndTheFirstTalent) {
    auto& guides = the<Guides>();
    int told = 0;
    guides.GuiTutorialComplete.add([&] { ++told; });
    EXPECT_EQ(tabs(), (std::vector<std::string>{"Bank", "Map", "Settings"}));
    EXPECT_TRUE(shown(BAR + "EquipmentSmall/Lock"));
    EXPECT_FALSE(guides.IsTutorialPassed());
    menu().GoToScreen(Screen::EQUIPMENTS, true);
    EXPECT_EQ(menu().GetSelectedIndex(), Screen::MAP);

    using Item = Generated::Korvath::Model::EquipmentItem;
    profile().AddBackpack(Korvath::makeShared<Item>(Korvath::Common::CurrencyType::BULL_RING, int16_t{1}));
    guides.OnProfileUpdated();
    probe->run(0.5f);
    EXPECT_EQ(tabs(), (std::vector<std::string>{"Bank", "Equipment", "Map", "Settings"}));
    EXPECT_EQ(menu().GetSelectedIndex(), Screen::MAP) << "the open tab stays in view";
    EXPECT_TRUE(pointsAt("Menu/Bottom", BAR + "EquipmentSmall"));

    const std::string item = "Menu/Tabs/Equipment/Content/List/All/Inventory/Frame/Items/Cells/Item";
    tap(BAR + "EquipmentSmall");
    probe->run(0.5f);
    EXPECT_TRUE(pointsAt("Menu/Tabs/Equipment", item));
    tap(item);
    EXPECT_TRUE(pointsAt("Menu", "Menu/ItemCard/Panel/Card/Buttons/Equip"));
    picture("guide-equip");
    tap("Menu/ItemCard/Panel/Card/Buttons/Equip");
    probe->run(1);
    EXPECT_EQ(Runtime::Preferences::whole(Guides::EQUIP_TUTORIAL_PASSED), 1);
    EXPECT_EQ(told, 0);

    profile().SetCoins(100'000);
    guides.OnProfileUpdated();
    probe->run(0.5f);
    EXPECT_EQ(tabs(), (std::vector<std::string>{"Bank", "Equipment", "Map", "Talents", "Settings"}));
    EXPECT_TRUE(pointsAt("Menu/Bottom", BAR + "TalentsSmall"));
    tap(BAR + "TalentsSmall");
    probe->run(0.5f);
    EXPECT_TRUE(pointsAt("Menu/Tabs/Talents", "Menu/Tabs/Talents/Content/Buy/Upgrade"));
    picture("guide-talent");
    profile().SetTalentUpgrade(1);
    guides.OnProfileUpdated();
    EXPECT_TRUE(guides.IsTutorialPassed());
    EXPECT_EQ(told, 1);
    EXPECT_FALSE(pointsAt("Menu/Bottom", BAR + "TalentsSmall"));

    guides.FinishTutorial();
    EXPECT_EQ(told, 2) << "another player's profile tells it anew";
}

}  // namespace
