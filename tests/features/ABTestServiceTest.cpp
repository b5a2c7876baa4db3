/*
 * Checks how a player gets into an A/B test and what the group then changes in GameSettings. Init
 * reads the test rows and draws for a profile without a group; OnSync takes over the group that
 * the profile holds by then. The tests edit the rows first and mostly call Init on a fresh service
 * afterwards. A null group means that nothing was drawn yet, while the idle group means that the
 * player was drawn into no test.
 */
#include "features/ab/ABTestService.h"

#include "../data/GameData.h"
#include "data/Progress.h"
#include "features/ab/SettingsTests.h"
#include "features/dao/UserProfileDao.h"
#include "platform/AndroidPlatform.h"
#include "runtime/scene/Scene.h"
#include "runtime/scene/SceneObject.h"
#include "services/GameSettings.h"

using namespace Korvath::Services::AB;
using Korvath::GameRegister;
using Korvath::Resources::ABTestGroup;
using Korvath::Resources::ABTestResource;
using Korvath::Settings::GameSettings;

namespace {

class Tests : public GameData {
protected:
    Tests() {
        initialize();
        GameSettings::reset();
        GameRegister::platformDependent = GameRegister::Get<Korvath::Depend::AndroidPlatform>();
        GameRegister::Get<Korvath::Dao::UserProfileDao>()->Wipe(true);
        profile().abGroup = nullptr;  // which a wiped profile keeps
        host.add<Modifiers::FirstLaunchPrivacyPremiumComponent>();
        host.add<Modifiers::InitialHeroSelectionComponent>();
    }
    ~Tests() override {
        host.destroy();
        GameSettings::reset();
    }

    ABTestResource& row(std::string_view name) {
        // The name has to be in the table, as the result of the search is dereferenced at once.
        return *std::ranges::find(data.ABTestResources, name, &ABTestResource::name);
    }
    ABTestResource& heroTest() { return row("initial_hero_select_2"); }
    static Korvath::Model::UserProfile& profile() { return *GameRegister::Get<Korvath::Model::UserProfile>(); }
    static auto group(const char* test, const char* name) { return std::make_shared<const ABTestGroup>(test, name); }

    // Both are initialised before the constructor's body runs, and in this order, because service
    // is made from host. Init is left to the tests, which need the tables and the wiped profile
    // first.
    Runtime::SceneObject& host = Runtime::Scene::create("tests");
    ABTestService& service = host.add<ABTestService>();
};

TEST_F(Tests, WhoIsInNoGroupIsDrawnOnce) {
    service.Init();
    ASSERT_TRUE(profile().abGroup);
    EXPECT_TRUE(profile().abGroup->IsIdle()) << "nobody joins a test with the ratio 0";

    profile().abGroup = nullptr;
    heroTest().enrollRatio = 1;
    heroTest().groupInfo = "HERO2";
    ABTestService& next = host.add<ABTestService>();
    next.Init();
    const std::string drawn = profile().abGroup->ToString();
    // Two tests take part here, so the draw may also end in the idle group, whose text is a single
    // dot. Whatever comes out, the saved profile and the hero have to agree with it.
    EXPECT_TRUE(drawn == "initial_hero_select_2.HERO2" || drawn == ".") << drawn;
    EXPECT_EQ(GameRegister::Get<Korvath::Dao::UserProfileDao>()->Body()[1]->abGroup, drawn);
    EXPECT_EQ(GameSettings::InitialHeroId, drawn == "." ? 1 : 2);
}

TEST_F(Tests, DrawOnlyWhomTheyAreFor) {
    // With the other test switched off, the ratio 1 makes the outcome certain.
    row("first_launch_privacy_premium").enabled = false;
    const std::pair<const char*, std::function<void(ABTestResource&)>> filters[] = {
        {"", [](auto&) {}},
        {"version", [](auto& test) { test.sinceVersion = "1.1.0.15"; }},
        {"platform", [](auto& test) { test.platformFilter = "14, 10"; }},
        {"language", [](auto& test) { test.langFilter = "de"; }},
        {"end", [](auto& test) { test.endDate = "2021-03-01 12:00"; }},
        {"server", [](auto& test) { test.launcher = Korvath::Resources::ABTestLauncher::Server; }},
    };
    for (const auto& [what, narrow] : filters) {
        // All cases share this row, so each one puts it back at its end. The first case narrows
        // nothing and must join; each of the others must leave the player idle.
        const ABTestResource before = heroTest();
        heroTest().enrollRatio = 1;
        narrow(heroTest());
        profile().abGroup = nullptr;
        host.add<ABTestService>().Init();
        EXPECT_EQ(profile().abGroup->IsIdle(), *what != '\0') << what;
        heroTest() = before;
    }
}

TEST_F(Tests, ChangeTheirSettingsWithTheServersGroup) {
    profile().abGroup = ABTestGroup::Idle;
    service.Init();
    EXPECT_EQ(GameSettings::InitialHeroId, 1);
    // Each group that leads to hero 1 follows one that set hero 2, so the earlier change must
    // really be undone. Upper and lower case make no difference.
    const std::pair<std::shared_ptr<const ABTestGroup>, int> groups[] = {
        {group("initial_hero_select_2", "hero2"), 2}, {group("initial_hero_select_2", "NONE"), 1},
        {group("initial_hero_select_2", "HERO2"), 2}, {group("initial_hero_select_2", "new"), 1},
        {group("initial_hero_select_2", "HERO2"), 2}, {group("another", "one"), 1},
    };
    for (const auto& [joined, hero] : groups) {
        profile().abGroup = joined;
        service.OnSync();
        EXPECT_EQ(GameSettings::InitialHeroId, hero) << joined->ToString();
    }
    EXPECT_TRUE(std::ranges::count(problems(), "ABTestService.OnSync: group 'another.one' is unknown to me"));
    profile().abGroup = nullptr;
    service.OnSync();
    EXPECT_TRUE(profile().abGroup->IsIdle());
}

TEST_F(Tests, ReadDatesInTheServersZone) {
    // A time without a zone is taken as three hours ahead of UTC, so 12:00 becomes 09:00Z, while
    // 12:00 +0100 is 11:00Z. A date alone means midnight.
    const std::pair<const char*, const char*> dates[] = {
        {"2021-03-01 12:00", "2021-03-01T09:00:00Z"},       {"2021-03-01T09:00:00Z", "2021-03-01T09:00:00Z"},
        {"2021-03-01 12:00 +0100", "2021-03-01T11:00:00Z"}, {"2021-03-01 12:00+02", "2021-03-01T10:00:00Z"},
        {"2021-03-01T09:00:00z", "2021-03-01T09:00:00Z"},   {"2021-03-01", "2021-03-01 00:00"},
    };
    for (const auto& [written, meant] : dates) {
        heroTest().startDate = written;
        host.add<ABTestService>().Init();
        EXPECT_EQ(heroTest().startDateTime.toUnixMillis(), Runtime::Date::parse(meant)->toUnixMillis()) << written;
    }
    // A date that can't be read costs only its own test; the other one stays available.
    heroTest().endDate = "next summer";
    ABTestService& next = host.add<ABTestService>();
    next.Init();
    EXPECT_EQ(problems().back(),
              "The test initial_hero_select_2 is left out: expected a date such as 2024-03-05 17:00.");
    EXPECT_FALSE(next.GetABTest("initial_hero_select_2"));
    EXPECT_TRUE(next.GetABTest("first_launch_privacy_premium"));
}

}  // namespace
