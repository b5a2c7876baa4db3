#include "../network/GameSession.h"
#include "app/UsageStatistics.h"
#include "game/config/IChapterDef.h"
#include "game/run/ChapterPassManager.h"
#include "platform/ProfileEventService.h"
#include "runtime/base/Json.h"
#include "runtime/system/Device.h"

using Korvath::Services::ProfileEventService;

namespace {

struct StatisticsServer : GameSession {
    // Waits for the first event of this type. Several may come together.
    Runtime::Value::Map event(const std::string& type) {
        EXPECT_TRUE(until([&] {
            const auto events = Runtime::parseJson(server.tell("events"));
            for (const auto& event : events.toList()) heard.emplace(event.get("eventType")->toText(), event.toMap());
            return heard.contains(type);
        })) << type;
        return heard[type];
    }
    static void fire(const std::string& type, const ProfileEventService::Parameters& parameters) {
        Korvath::GameRegister::Get<ProfileEventService>()->FireProfileEventAsync(type, parameters);
    }

private:
    std::map<std::string, Runtime::Value::Map> heard;
};

TEST_F(StatisticsServer, HearsOfTheLaunchAndOfTheChapter) {
    event("appLaunch");
    const auto battle = event("enterBattle");
    EXPECT_EQ(battle.get("chapter")->toText(), "1");
}

TEST_F(StatisticsServer, PlayersWhoComeBackAreCounted) {
    awaitCheckIn();
    server.tell("ahead 172900");
    start();
    awaitCheckIn();
    const auto& days = *GameRegister::Get<Korvath::Network::Controllers::ReturnDayStatisticController>();
    EXPECT_TRUE(until([&] { return days.GetDayFromReg() == 2; }));
}

TEST_F(StatisticsServer, GetsTextsInTheirOrder) {
    awaitCheckIn();
    fire("Trial", {{"Flag", true}, {"Missing", nullptr}, {"Count", 7}, {"profileId", "other"}});
    const std::string id = Runtime::Device::uniqueId();
    EXPECT_EQ(Runtime::toJson(event("Trial")),
              R"({"deviceId":")" + id + R"(","profileId":"other","eventType":"Trial","Flag":"True","Count":"7"})");
}

TEST_F(StatisticsServer, DelaysNoRequestAndSpoilsNoTrial) {
    awaitCheckIn();
    settle();
    server.tell("events 422");
    server.tell("hold");
    for (int i = 0; i < 20; ++i) fire("Many", {{"number", i}});
    event("Many");
    server.tell("release");
    settle();
    for (const auto& entry : probe->console()) {
        const bool tellsId = entry.message.find(Runtime::Device::uniqueId()) != entry.message.npos;
        EXPECT_FALSE(tellsId) << entry.message;
    }
}

}  // namespace
