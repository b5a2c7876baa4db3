#include "../common/PlayTest.h"
#include "app/UsageStatistics.h"
#include "data/Price.h"
#include "platform/AttributionBehaviour.h"
#include "platform/Placement.h"
#include "platform/StatisticEventsUtils.h"
#include "protocol/Awards.h"
#include "runtime/base/Error.h"
#include "runtime/base/Json.h"
#include "runtime/base/Text.h"
#include "runtime/system/Preferences.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"

using Generated::Korvath::Common::AwardKindEnum;
using Korvath::GameRegister;
using Korvath::Network::Controllers::IngameTimeStatisticController;
using Korvath::Network::Controllers::SessionStatisticController;
using Korvath::Settings::GameSettings;
namespace Events = Korvath::Utils::StatisticEventsUtils;

namespace {

struct MarketingEvents : PlayTest {
    MarketingEvents() : PlayTest("boot", KORVATH_ASSETS) {
        probe->run(0.2f);
        told();
    }
    // What the services heard since the last time: "social clear_stage {"stage":1}".
    std::vector<std::string> told() {
        probe->step();
        std::vector<std::string> events;
        const auto calls = probe->record("sdk");
        for (size_t i = heard; i < calls.toList().size(); ++i) {
            const auto& call = calls.toList()[i].toMap();
            const std::string& name = call.get("call")->toText();
            if (!name.ends_with(".event")) continue;
            const auto* values = call.get("values");
            events.push_back(name.substr(0, name.size() - 6) + " " + call.get("with")->toText() +
                             (values ? " " + Runtime::toJson(*values) : ""));
        }
        heard = calls.toList().size();
        return events;
    }
    std::string names() {
        std::vector<std::string> names;
        for (const auto& event : told())
            if (event.starts_with("analytics ")) names.push_back(event.substr(10));
        return Runtime::join(" ", names);
    }
    size_t heard = 0;
};

TEST_F(MarketingEvents, ALinkThatOpenedTheGameIsKept) {
    using Korvath::Services::AttributionBehaviour;
    const auto told = [&](const char* call, const char* data) {
        probe->setSdkAnswer(call, data);
        probe->step();
        return AttributionBehaviour::ReferenceLink;
    };
    EXPECT_EQ(told("attribution.conversion", R"({"source":"friend"})"), R"({"source":"friend"})");
    EXPECT_EQ(told("attribution.link", R"({"deep_link_value":"gift-7","other":1})"), "gift-7");
    EXPECT_EQ(told("attribution.link", R"({"other":1})"), "gift-7");
    EXPECT_EQ(told("attribution.link", "no data"), "gift-7");
}

TEST_F(MarketingEvents, EachServiceGetsItsForm) {
    Events::SendClearStageEvent(2, 3, 12.5f);
    EXPECT_EQ(told(), (std::vector<std::string>{
                          R"(social clear_stage {"chapter_number":2,"stage":3,"duration":12})",
                          R"(analytics clear_stage {"chapter_number":2,"stage":3,"duration":12.5})",
                          R"(attribution clear_stage {"chapter_number":"2","stage":"3","duration":"12"})"}));
    GameSettings::SocialTrackAllStatistic = GameSettings::AnalyticsTrackAllStatistic = false;
    Events::SendChapterCompleteEvent(4);
    EXPECT_EQ(told(), (std::vector<std::string>{R"(attribution chapter_completed {"chapter_number":"4"})",
                                                R"(makerAttribution chapter_completed {"chapter_number":"4"})"}));
    GameSettings::reset();
}

TEST_F(MarketingEvents, MilestonesAreToldWhenTheyAreReached) {
    const struct {
        std::function<void()> send;
        const char* told;
    } cases[] = {
        {[] { Events::SendAdWatchedTotalCountEvent(25); }, ""},
        {[] { Events::SendAdWatchedMultiplesOfTimeEvent(25); }, "ad_watched_every_5"},
        {[] { Events::SendAdWatchedTotalCountEvent(30); }, "ad_watched_30"},
        {[] { Events::SendAdWatchedMultiplesOfTimeEvent(30); }, "ad_watched_every_5 ad_watched_every_10"},
        {[] { Events::SendSessionCountMoreEvent(1); }, ""},
        {[] { Events::SendSessionCountMoreEvent(12); }, "session_2_more session_3_more session_5_more session_10_more"},
        {[] { Events::SendDayRetentionEvent(3); }, ""},
        {[] { Events::SendDayRetentionEvent(7); }, "d7_retention"},
        {[] { Events::SendLevelUpMultiplesOfFiveEvent(1, 12, 1); }, ""},
        {[] { Events::SendLevelUpMultiplesOfFiveEvent(1, 15, 2); }, R"(level_15 {"character":1,"level":15,"steps":2})"},
        {[] { Events::SendAdWatchedEvent("EnergyAds"); }, R"(ad_watched {"ad_type":"energy_ads"})"},
        {[] { Events::SendInterstitialEvent("Elsewhere"); }, R"(interstitial_watched {"ad_type":"unknown"})"},
    };
    for (const auto& [send, told] : cases) {
        send();
        EXPECT_EQ(names(), told);
    }
}

TEST_F(MarketingEvents, CurrenciesAreToldOnce) {
    using Generated::Korvath::Messages::Structures::GenericAwardStructure;
    Korvath::List<Korvath::Shared<GenericAwardStructure>> awards;
    for (const auto& [kind, count] : {std::pair{AwardKindEnum::CREDITS, 10}, {AwardKindEnum::CREDITS, 20}}) {
        auto award = Korvath::makeShared<GenericAwardStructure>();
        award->awardKind = kind;
        award->count = count;
        awards.push_back(award);
    }
    Events::TrySendEarnVirtualCurrencyEvent(awards);
    EXPECT_EQ(names(), R"(earn_virtual_currency {"virtual_currency_name":"CREDITS","value":10})");
    Korvath::Model::Price::Price price;
    Events::TrySendSpendVirtualCurrencyEvent("upgrade", price.ParseText("CREDITS:50&GOLD_CHEST_KEY:1"));
    EXPECT_EQ(names(),
              R"(spend_virtual_currency {"item_name":"upgrade","virtual_currency_name":"CREDITS","value":50})");
}

TEST_F(MarketingEvents, PlacementsHaveNamesOfTheirOwn) {
    using Korvath::Advertising::Placement;
    EXPECT_EQ(Placement::GetAdType("nowhere"), "unknown");
    const auto refusal = [](const char* name, const char* adType) -> std::string {
        try {
            return Placement::Create(name, adType).ToString();
        } catch (const Runtime::ArgumentError& error) {
            return error.message();
        }
    };
    EXPECT_EQ(refusal("New", "coins_ads"), "Placement with adType 'coins_ads' already exists");
    EXPECT_EQ(refusal("CoinsAds", "free_chest"), "Placement with name 'CoinsAds' already exists");
}

TEST_F(MarketingEvents, PlayingTimeIsCountedOnceHoweverOftenTheServerTells) {
    auto& time = *GameRegister::Get<IngameTimeStatisticController>();
    time.Init(1799);
    EXPECT_EQ(names(), "spent_time_30m");
    time.Init(3590);
    probe->run(8.5f);
    EXPECT_EQ(names(), "") << "one count alone runs";
    probe->run(3);
    EXPECT_EQ(names(), "spent_time_60m");
    time.Init(1999);
    time.Init(7501);
    probe->run(2);
    EXPECT_EQ(names(), "");
}

TEST_F(MarketingEvents, SessionsCountInTheFirstWeek) {
    auto& sessions = *GameRegister::Get<SessionStatisticController>();
    EXPECT_EQ(sessions.GetSessionCount(), 1);
    sessions.InitSessionCount();
    sessions.SendSessionStatistic();
    EXPECT_EQ(names(), "session_2_more");
    Runtime::Preferences::set("DayFromRegPrefs", 7);
    sessions.SendSessionStatistic();
    EXPECT_EQ(names(), "");
}

}  // namespace
