#include "../HomeSession.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "gui/talents/TalentCell.h"
#include "gui/talents/TalentUpgradeWindow.h"
#include "gui/talents/TalentsMenu.h"
#include "runtime/drawing/Font.h"
#include "runtime/widgets/Canvas.h"
#include "runtime/widgets/Localisation.h"

namespace {

constexpr const char *BUY = "Menu/Tabs/Talents/Content/Buy/Upgrade", *RESULT = "Menu/TalentUpgrade";

struct TalentsTab : HomeSession {
    TalentsTab() {
        tap("Menu/Bottom/Buttons/TalentsSmall");
        probe->run(1);
    }
    static const Korvath::Resources::TalentLevelResource& upgrade(int32_t number) {
        return *GameRegister::Get<Korvath::Resources::ResourceManager>()->GetTalentLevelResource(number);
    }
    static bool touchable() { return menu().graphicRaycaster->touchable(); }
};

TEST_F(TalentsTab, TheLightStopsAtTheServersTalent) {
    receive("COINS:500");
    ASSERT_TRUE(probe->tap(BUY));
    ASSERT_TRUE(until([] { return !profile().GetTalents().empty(); }));
    const auto [talent, level] = *profile().GetTalents().begin();
    EXPECT_EQ(level, 1);

    int lit = 0;
    const auto lights = [&] {
        int count = 0;
        for (const auto* stone : probe->object("Menu/Tabs/Talents/Content/Slab")->children())
            if (const auto* light = stone->child("Light")) count += light->active();
        return count;
    };
    menu().UpdateAllParameters(true, true);  // what comes meanwhile doesn't tell
    for (float passed = 0; passed < 2.7f; passed += 0.05f) {
        lit = std::max(lit, lights());
        EXPECT_FALSE(touchable());
        EXPECT_FALSE(probe->object(BUY)->active());
        EXPECT_EQ(text("Menu/Tabs/Talents/Content/Upgraded/Text"), say("{Upgraded|0}"));
        probe->run(0.05f);
    }
    EXPECT_EQ(lit, 1);
    EXPECT_FALSE(shown(RESULT));
    ASSERT_TRUE(until([&] { return shown(RESULT); }));
    EXPECT_TRUE(menu().talentsMenu->object().active());
    EXPECT_EQ(text("Menu/TalentUpgrade/Panel/Feature/Name"),
              Runtime::Localisation::translate(
                  GameRegister::Get<Korvath::Resources::ResourceManager>()->GetTalentResource(talent)->nameKey));
    EXPECT_TRUE(shown("Menu/TalentUpgrade/Panel/Feature/New"));
    tap("Menu/TalentUpgrade/Everywhere");
    probe->run(1);
    EXPECT_FALSE(shown(RESULT));
    EXPECT_TRUE(touchable());
    EXPECT_EQ(text("Menu/Tabs/Talents/Content/Upgraded/Text"), say("{Upgraded|1}"));
    expectSameAsServer("the upgrade");
}

TEST_F(TalentsTab, MissingCoinsAreBoughtFirst) {
    ASSERT_LT(profile().GetCoins(), upgrade(1).price);
    ASSERT_TRUE(probe->tap(BUY));
    EXPECT_TRUE(touchable());
    tap("Dialogs/CoinsBox/Panel/Close");
    probe->run(1);
    EXPECT_EQ(profile().GetTalentUpgrade(), 0);
    tap(BUY);
    tap("Dialogs/CoinsBox/Panel/Buttons/Buy");
    ASSERT_TRUE(until([&] { return shown(RESULT); }));
    EXPECT_EQ(profile().GetTalentUpgrade(), 1);
    expectSameAsServer("the coins and the upgrade");
}

TEST_F(TalentsTab, AFailedUpgradeLeavesTheMenuAlive) {
    receive("COINS:500");
    for (const char* spoilt : {"refuse 16", "drop"}) {
        SCOPED_TRACE(spoilt);
        server.tell(spoilt);
        tap(BUY, 0);
        EXPECT_FALSE(touchable());
        EXPECT_TRUE(until([&] { return touchable() && probe->visible(BUY); }));
    }
    EXPECT_EQ(profile().GetTalentUpgrade(), 0);
}

TEST_F(TalentsTab, TellsWhatTheNextUpgradeNeeds) {
    auto& tab = *menu().talentsMenu;
    const int32_t price = upgrade(1).price;
    int32_t capped = 1, last = 1;
    const auto* resources = GameRegister::Get<Korvath::Resources::ResourceManager>();
    while (resources->GetTalentLevelResource(last + 1)) ++last;
    while (upgrade(capped).levelCap < 2) ++capped;
    const struct {
        const char* name;
        int32_t upgrades, level, coins;
        bool badge, button;
        std::string text;
    } CASES[] = {
        {"the exact price", 0, 1, price, false, true, ""},
        {"a coin more", 0, 1, price + 1, true, true, ""},
        {"a level too low", capped - 1, upgrade(capped).levelCap - 1, 9'999'999, false, false,
         say("{ReachLevel|" + std::to_string(upgrade(capped).levelCap) + "}")},
        {"all bought", last, 60, 9'999'999, false, false, say("{MaximumUpgradeReached}")},
    };
    for (const auto& wanted : CASES) {
        SCOPED_TRACE(wanted.name);
        profile().SetTalentUpgrade(wanted.upgrades);
        profile().SetLevel(wanted.level);
        profile().SetCoins(wanted.coins);
        tab.ReInit();
        EXPECT_EQ(tab.IsTalentsReadyForUpgrade(), wanted.badge);
        EXPECT_EQ(probe->object(BUY)->active(), wanted.button);
        EXPECT_EQ(shown("Menu/Tabs/Talents/Content/ReachLevel"), !wanted.button);
        EXPECT_TRUE(wanted.button || text("Menu/Tabs/Talents/Content/ReachLevel") == wanted.text);
    }
}

TEST_F(TalentsTab, EachStoneTellsWhatItGives) {
    using Korvath::Common::TalentType;
    const int32_t highest = GameRegister::Get<Korvath::Resources::ResourceManager>()
                                ->GetTalentResource(TalentType::HEALTH)
                                ->levelUpgrades.size() -
                            1;
    profile().SetTalent(TalentType::HEALTH, highest);
    profile().SetTalent(TalentType::ATTACK, 1);
    menu().talentsMenu->ReInit();
    const std::string slab = "Menu/Tabs/Talents/Content/Slab/";
    EXPECT_EQ(text(slab + "Health/Level"), "Max");
    EXPECT_EQ(text(slab + "Attack/Level"), "1");
    EXPECT_FALSE(shown(slab + "Block/Level"));
    EXPECT_TRUE(shown(slab + "Block/Question"));

    ASSERT_TRUE(probe->tap(slab + "Attack"));
    EXPECT_EQ(text(slab + "Hints/Attack/Text"), say("{TalentAttackDesc| |8}"));
    ASSERT_TRUE(probe->tap(slab + "Block"));
    EXPECT_FALSE(shown(slab + "Hints/Attack"));
    EXPECT_EQ(text(slab + "Hints/Block/Title"), "?");
    ASSERT_TRUE(probe->tap("Menu/Tabs/Talents/Content/Upgraded/Text") || probe->tap("Menu/Tabs/Talents/Content/Night"));
    EXPECT_FALSE(shown(slab + "Hints/Block"));
}

TEST_F(TalentsTab, WhatATalentGainsIsToldInFullAndLargeEnoughToRead) {
    const auto& resources = *GameRegister::Get<Korvath::Resources::ResourceManager>();
    const auto& name = *probe->object(std::string(RESULT) + "/Panel/Feature/Grown/Name")->get<Runtime::Text>();
    for (const std::string& language : Runtime::Localisation::languages()) {
        Runtime::Localisation::setLanguage(language);
        for (const auto& [talent, unused] : Runtime::valuesOf<Korvath::Common::TalentType>()) {
            profile().SetTalent(talent, 2);
            menu().talentUpgradeWindow->Show(talent);
            const float line = name.textSize().y / static_cast<float>(name.lineCount());
            EXPECT_GT(line, 0.8f * name.fontSize() * Runtime::Font::LINE) << name.text();
            const std::string told =
                Runtime::Localisation::translate(resources.GetTalentResource(talent)->descriptionKey);
            EXPECT_TRUE(told.ends_with("{count}")) << "The value ends the row: " << told;
        }
    }
}

TEST_F(TalentsTab, EachTalentHasAHintAndAStoneInBothPlaces) {
    using Korvath::GUI::Talents::TalentCell;
    const auto stoneOf = [&](const std::string& place, auto talent) -> const Runtime::SceneObject* {
        for (const auto* stone : probe->object(place)->children())
            if (const auto* cell = stone->get<TalentCell>(); cell && cell->GetType() == talent) return stone;
        return nullptr;
    };
    const std::string slab = "Menu/Tabs/Talents/Content/Slab";
    for (const auto& [talent, name] : Runtime::valuesOf<Korvath::Common::TalentType>()) {
        SCOPED_TRACE(name);
        const auto* stone = stoneOf(slab, talent);
        ASSERT_TRUE(stone && probe->tap(slab + "/" + stone->name()));
        const auto* hint = probe->object(slab + "/Hints/" + stone->name());
        EXPECT_TRUE(hint && hint->active()) << "no hint in assets/Gui/Talents/Tab.json";
    }
    for (const auto& [talent, name] : Runtime::valuesOf<Korvath::Common::TalentType>()) {
        menu().talentUpgradeWindow->Show(talent);
        const auto* stone = stoneOf("Menu/TalentUpgrade/Panel/Stones", talent);
        EXPECT_TRUE(stone && stone->active()) << "no stone for " << name << " in assets/Gui/Talents/Upgrade.json";
    }
}

}  // namespace
