/*
 * Plays whole sessions of the game against a local server process and checks what both sides keep,
 * send and log. A test usually tells the server a trick first, then lets the game check in or send
 * a request, and polls until the outcome shows. The game is reached through GameRegister, whose
 * objects belong to the current start, so they are fetched again after another one. Files,
 * preferences and the server's data outlast a start, which is what the tests of restarts and
 * damaged files build on.
 */
#include "../common/PlayTest.h"
#include "GameSession.h"
#include "app/PostInitializeService.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "data/UserProfile.h"
#include "features/controllers/CheckInController.h"
#include "features/dao/ChapterRunDao.h"
#include "features/dao/UserProfileDao.h"
#include "network/KorvCommandTransformer.h"
#include "network/MainConnection.h"
#include "network/NetworkMonitor.h"
#include "protocol/Awards.h"
#include "protocol/Session.h"
#include "runtime/base/Files.h"
#include "runtime/system/Device.h"
#include "runtime/system/Preferences.h"
#include "runtime/system/Sdk.h"
#include "runtime/widgets/Dropdown.h"
#include "services/DebugUtils.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"
#include "services/MainServer.h"
#include "windows/LoadingPopup.h"
#include "windows/MessageBox.h"

using Generated::Korvath::Messages::ErrorEnum;
using Generated::Korvath::Messages::Structures::ChapterRun;
using Generated::Korvath::Testcase::TestRequest;
using Generated::Korvath::Testcase::TestResponse;
using Generated::Korvath::Tulvar::Messages::Commands::AbstractRequest;
using Korvath::GameRegister;
using Korvath::makeShared;
using Korvath::Network::MainConnection;
using Korvath::Network::Common::HttpErrorEnum;
using Korvath::Network::Controllers::CheckInController;
using Korvath::Settings::GameSettings;

namespace {

class Session : public GameSession {
protected:
    // Sends a request and gives how it ended: OK for an answer of the right kind, whatever it says.
    ErrorEnum ask() {
        // Both callbacks write to this local, so the method mustn't return before one of them has
        // run. The wait below sees to that as long as it doesn't give up.
        std::optional<ErrorEnum> ended;
        const auto request = makeShared<TestRequest>();
        GameRegister::Get<MainConnection>()->SendMessage(
            request, [&](const auto&) { ended = ErrorEnum::OK; },
            [request](const auto& command) {
                // An answer belongs to the request only when both its type and its id fit. The
                // predicate holds the request by value and so keeps it alive as long as the
                // connection keeps the predicate.
                const auto* response = dynamic_cast<const TestResponse*>(&command);
                return response && response->requestId == request->id;
            },
            [&](ErrorEnum error) { ended = error; });
        EXPECT_TRUE(until([&] { return ended.has_value(); }));
        // When nothing came in time, the expectation above has failed already; ERROR merely lets
        // the caller go on.
        return ended.value_or(ErrorEnum::ERROR);
    }
    static void expectNoSecrets() {
        const std::string login = Runtime::Device::uniqueId();
        // The length is checked first because a missing or very short secret would make the search
        // of the log meaningless. The ASSERT leaves this method alone, not the test that called
        // it.
        for (const std::string& secret : {login, Runtime::Preferences::text("auth.user.token"),
                                          Runtime::Preferences::text("auth.platform.token")}) {
            ASSERT_GE(secret.size(), 16u);
            EXPECT_EQ(lines(secret), 0);
        }
        // The shortened id must be there, which shows that the headers are logged at all;
        // otherwise the absence of the secrets would prove nothing.
        EXPECT_GT(lines("x-krv-device : " + login.substr(0, 4) + "..."), 0);
    }
};

TEST_F(Session, SignsInAndKeepsWhatTheServerSays) {
    // Told before the check-in, so that the handshake already carries the value that is expected
    // below.
    server.tell("handshake {\"oneGameExp\":321,\"uncompressedThresholdInBytes\":64}");
    awaitCheckIn();
    EXPECT_EQ(errors(), std::vector<std::string>());
    const auto& profile = *GameRegister::Get<Korvath::Model::UserProfile>();
    EXPECT_EQ(profile.GetId(), 1);
    EXPECT_EQ(GameSettings::OneGameExp, 321);
    EXPECT_EQ(GameSettings::BonusCoinsOfferLimit, 10'000) << "the last chapters' coins can be doubled, too";
    const std::string token = Runtime::Preferences::text("auth.user.token");
    EXPECT_FALSE(token.empty());

    // After a second start, one step isn't enough for an answer. What the profile, the settings
    // and the token show now can come only from what the first session stored, and the check-in
    // afterwards must not change the player.
    start();
    probe->step();
    EXPECT_EQ(GameRegister::Get<Korvath::Model::UserProfile>()->GetId(), 1) << "before the server has answered";
    EXPECT_EQ(GameSettings::OneGameExp, 321);
    EXPECT_EQ(Runtime::Preferences::text("auth.user.token"), token);
    awaitCheckIn();
    EXPECT_EQ(errors(), std::vector<std::string>());
    EXPECT_EQ(GameRegister::Get<Korvath::Model::UserProfile>()->GetId(), 1);
}

// Under his own id, which comes behind the handshake.
TEST_F(Session, ThePublisherHearsOfANewcomerOnce) {
    // The list of calls grows within one start: another sync adds nothing to it, and after a new
    // start it begins afresh, this time without the registration.
    awaitCheckIn();
    EXPECT_EQ(publisherCalls(), "user 1, registration, login, ");
    sync();
    EXPECT_EQ(publisherCalls(), "user 1, registration, login, ");
    start();
    awaitCheckIn();
    EXPECT_EQ(publisherCalls(), "user 1, login, ");
}

TEST_F(Session, DamagedFilesCostNoProfile) {
    awaitCheckIn();
    // The game has to be gone before its files are overwritten, or it could still write its own
    // state over them.
    probe.reset();
    for (const char* file : {"preferences.json", "preferences.json.before", "device-id", "server/1.json"})
        Runtime::Files::replace(data / file, "");
    start();
    awaitCheckIn();  // the server knows the device by its id and key
    EXPECT_EQ(GameRegister::Get<Korvath::Model::UserProfile>()->GetId(), 1);
}

// With a single player file the server can give the device its profile back even if the accounts
// are lost, cut off in the middle, or readable but naming somebody else with id 7. In each case
// the player must be number 1 again with the coins he had.
TEST_F(Session, TheOnlyPlayerNeedsNoAccount) {
    awaitCheckIn();
    give("COINS:500");
    const int32_t coins = profile().GetCoins();
    const std::string lost, broken = R"({"accounts":{"1 somebody":{"id":7,"key":"k"}},"tok)",
                            partial = R"({"accounts":{"1 somebody":{"id":7,"key":"k"}}})";
    for (const std::string& accounts : {lost, broken, partial}) {
        SCOPED_TRACE(accounts);
        probe.reset();
        const auto rest = data / "rest";
        // Each round begins with a folder that holds nothing but the player file, so no accounts
        // written in the round before can help.
        std::filesystem::remove_all(rest);
        std::filesystem::create_directories(rest / "server");
        std::filesystem::copy(data / "server" / "1.json", rest / "server" / "1.json");
        // Both the file and its copy get the same text, so the server finds no better one to fall
        // back on. For the lost accounts neither file is made.
        if (!accounts.empty())
            for (const char* copy : {"accounts.json", "accounts.json.before"})
                Runtime::Files::replace(rest / "server" / copy, accounts);
        // It lives until the end of the round. The variable must name it before the game starts,
        // as the game is to check in there and not at the fixture's server.
        const LocalServer withoutAccounts(rest);
        setenv("KORVATH_SERVER", withoutAccounts.address().c_str(), 1);
        start();
        awaitCheckIn();
        EXPECT_EQ(profile().GetId(), 1);
        EXPECT_EQ(profile().GetCoins(), coins);
    }
}

// With two player files and unreadable accounts the server can't tell whose the device is. It has
// to end with code 1 and name the file rather than pick one of them.
TEST_F(Session, OfSeveralPlayersNobodyIsTakenForAnother) {
    awaitCheckIn();
    const auto rest = data / "rest";
    std::filesystem::create_directories(rest / "server");
    for (const char* player : {"1.json", "2.json"})
        std::filesystem::copy(data / "server" / "1.json", rest / "server" / player);
    Runtime::Files::replace(rest / "server" / "accounts.json", "{");
    std::string told;
    try {
        // The constructor throws when the program ends instead of giving an address. If it started
        // after all, the text would stay empty and the checks below would fail.
        LocalServer{rest};
    } catch (const Runtime::InvalidOperationError& error) {
        told = error.message();
    }
    EXPECT_TRUE(told.starts_with("The game server ended with code 1.")) << told;
    EXPECT_NE(told.find("accounts.json"), told.npos) << told;
}

// Every write to /dev/full fails for want of space, so the server can't hand over its address on
// the standard output. It must notice and end with 1; if it went on running, timeout would stop it
// and give 124 instead.
TEST(GameServerProgram, EndsWhenNobodyTakesItsAddress) {
    // The server's program is looked for beside the test's own, wherever the test is started from.
    const std::string server = std::filesystem::canonical("/proc/self/exe").parent_path() / "korvath-server";
    const std::string data = testing::TempDir() + "korvath-server-" + std::to_string(getpid());
    const std::string command = Runtime::format("timeout 300 \"{0}\" --data \"{1}\" >/dev/full", server, data);
    EXPECT_EQ(WEXITSTATUS(system(command.c_str())), 1);
    std::filesystem::remove_all(data);
}

TEST_F(Session, TheServerWritesIntoItsOwnFolderAlone) {
    awaitCheckIn();
    give("AXE_RARE:1");  // a line for the log
    EXPECT_TRUE(until([&] { return Runtime::Files::exists(data / "server" / "logs" / "Korvath.log"); }));
}

TEST_F(Session, ThePushTokenReachesTheServerAndNoLog) {
    awaitCheckIn();
    probe->run(0.2f);
    // Asking for what was received also empties the list, so this call throws away the commands of
    // the check-in. The comparison below is with the whole text, and any other command in between
    // would make it fail.
    server.tell("received");
    Runtime::AnalyticsSdk::current().pushToken.raise("token-of-the-phone");
    std::string received;
    EXPECT_TRUE(until([&] {
        received += server.tell("received");
        return received == "RegisterForNotifyRequest";
    }));
    EXPECT_EQ(lines("token-of-the-phone"), 0);
}

TEST_F(Session, TheServerLearnsOfAnotherLanguage) {
    awaitCheckIn();
    probe->run(0.2f);
    server.tell("received");
    // Works the real control of the settings page, so the way from the widget to the request is
    // tested as well. The earlier commands have been taken off the list just before.
    probe->object("Menu/Tabs/Settings/Content/Panel/Language/Choice")->get<Runtime::Dropdown>()->setValue(1);
    std::string received;
    EXPECT_TRUE(until([&] { return (received += server.tell("received")) == "PlayerPrefsRequest"; })) << received;
}

TEST_F(Session, SendsBugReportsWithTheirFacts) {
    if (!Runtime::Application::developmentBuild()) GTEST_SKIP() << "Only development builds log what they send.";
    awaitCheckIn();
    Korvath::Utils::DebugUtils::reportBug("LoadSceneFailure", "Failed to enter scene Chapter1", true);
    // One single entry has to hold the command, the user, the scene and the message; parts spread
    // over several lines don't count. The console is read anew at each poll.
    const auto sent = [this] {
        const auto entries = probe->console();
        return std::ranges::any_of(entries, [](const auto& entry) {
            const std::string& line = entry.message;
            return line.find("SENT {\"COMMAND\": \"BugReport\"") != line.npos && line.find("UserId: 1") != line.npos &&
                   line.find("Scene: ") != line.npos && line.find("Failed to enter scene Chapter1") != line.npos;
        });
    };
    EXPECT_TRUE(until(sent));
    probe->run(1);
    EXPECT_EQ(errors(), std::vector<std::string>());
}

TEST_F(Session, EveryFailureHasItsCodeAndTheNextRequestGoesOn) {
    awaitCheckIn();
    auto& connection = *GameRegister::Get<MainConnection>();
    // Each row gives a trick of the server, the error the sender gets and the code that OnResult
    // reports. Pages that name 502 or 401 give the matching code, any other page RECONNECT_ACTION.
    // In the last three rows the transfer itself succeeds, hence OK, but no answer fits the
    // request.
    const struct {
        const char* trick;
        ErrorEnum error;
        HttpErrorEnum http;
    } cases[] = {
        {"drop", ErrorEnum::NET_CONNECT_ERROR, HttpErrorEnum::REQUEST_ERROR},
        {"half", ErrorEnum::NET_CONNECT_ERROR, HttpErrorEnum::REQUEST_ERROR},
        {"huge", ErrorEnum::NET_CONNECT_ERROR, HttpErrorEnum::REQUEST_ERROR},
        {"delay 60000", ErrorEnum::NET_CONNECT_ERROR, HttpErrorEnum::REQUEST_TIMEOUT},
        {"status 400", ErrorEnum::NET_CONNECT_ERROR, HttpErrorEnum::BAD_REQUEST_400},
        {"status 500", ErrorEnum::NET_CONNECT_ERROR, HttpErrorEnum::HTTP_STATUS_CODE},
        {"page <html>502 Bad Gateway</html>", ErrorEnum::NET_CONNECT_ERROR, HttpErrorEnum::BAD_GATEWAY_502},
        {"page 401 unauthorized", ErrorEnum::NET_CONNECT_ERROR, HttpErrorEnum::UNAUTHORIZED_401},
        {"page Welcome to the hotel", ErrorEnum::NET_CONNECT_ERROR, HttpErrorEnum::RECONNECT_ACTION},
        {"garble", ErrorEnum::NET_RUNTIME_ERROR, HttpErrorEnum::RUNTIME_ERROR},
        {"torn", ErrorEnum::NET_RUNTIME_ERROR, HttpErrorEnum::DESERIALIZATION_EXCEPTION},
        {"other", ErrorEnum::NET_NO_RESPONSE, HttpErrorEnum::OK},
        {"silent", ErrorEnum::NET_NO_RESPONSE, HttpErrorEnum::OK},
        {"error 4", ErrorEnum::NET_NO_RESPONSE, HttpErrorEnum::OK},
    };
    HttpErrorEnum http{};
    // The listener keeps the latest code, so it has to be compared before the second request of a
    // round overwrites it.
    connection.OnResult().add([&](const auto&, HttpErrorEnum code, int, int) { http = code; });
    for (const auto& [trick, error, code] : cases) {
        // The server delays by 60000, and a limit of 300 makes the connection give up long before.
        // The other tricks get 600,000, so a slow machine can't turn their failure into a timeout.
        connection.Timeout = std::string_view(trick).starts_with("delay") ? 300 : 600'000;
        server.tell(trick);
        EXPECT_EQ(ask(), error) << trick;
        EXPECT_EQ(http, code) << trick;
        probe->step();           // a bug report may have to go first
        connection.Timeout = 0;  // as a handshake without the value leaves it: the usual one
        // A trick spoils one request alone. That this one succeeds shows that the failure left
        // nothing behind in the queue.
        EXPECT_EQ(ask(), ErrorEnum::OK) << "after " << trick;
    }
    expectNoSecrets();
}

TEST_F(Session, ACommandThatCantBeWrittenEndsAloneAndLater) {
    awaitCheckIn();
    auto& connection = *GameRegister::Get<MainConnection>();
    int tries = 0;
    // The error callback sends the next command itself, which tests sending from within a
    // callback. It calls this variable by reference, so the variable must live until the third
    // error; the wait at the end takes care of it.
    const std::function<void()> send = [&] {
        // No command of its own is registered for the base class.
        connection.SendMessage(makeShared<AbstractRequest>(), {}, {}, [&](ErrorEnum error) {
            EXPECT_EQ(error, ErrorEnum::NET_RUNTIME_ERROR);
            if (++tries < 3) send();
        });
    };
    send();
    // The error mustn't come from within SendMessage, or the counter would have moved by now. An
    // ordinary request sent in between still gets its answer, so the unwritable ones don't block
    // the queue.
    EXPECT_EQ(tries, 0);
    EXPECT_EQ(ask(), ErrorEnum::OK);
    EXPECT_TRUE(until([&] { return tries == 3; }));
}

TEST_F(Session, ARefusedTokenEmptiesTheQueueAndIsRenewed) {
    awaitCheckIn();
    auto& connection = *GameRegister::Get<MainConnection>();
    std::string order;
    // Notes the name and the number of the error, in the order in which the requests end.
    const auto send = [&](const char* name) {
        connection.SendMessage(
            makeShared<TestRequest>(), [](const auto&) {}, {},
            [&order, name](ErrorEnum error) { order += Runtime::format("{0}{1} ", name, static_cast<int>(error)); });
    };
    server.tell("status 401");
    for (const char* name : {"a", "b", "c"}) send(name);
    // Three entries of five characters, such as "a101 ", make 15. The request that was refused
    // gets 101, and the two waiting behind it end with 104 without being tried.
    ASSERT_TRUE(until([&] { return order.size() >= 15; }));
    EXPECT_EQ(order, "a101 b104 c104 ");

    // This refusal comes as an answer of the right kind, so ask() gives OK although the token is
    // lost. The request after it signs in again on its way, and the player stays the same.
    server.tell("refuse 2");
    EXPECT_EQ(ask(), ErrorEnum::OK);
    EXPECT_FALSE(connection.IsAuthorized());
    EXPECT_EQ(ask(), ErrorEnum::OK);
    EXPECT_TRUE(connection.IsAuthorized()) << "the device's own credentials bring a new token";
    EXPECT_EQ(GameRegister::Get<Korvath::Model::UserProfile>()->GetId(), 1);
    expectNoSecrets();
}

TEST_F(Session, PlayersAreToldWhatTheyWaitFor) {
    awaitCheckIn();
    auto& popup = *GameRegister::Get<Korvath::GUI::Popup::LoadingPopup>();
    auto& connection = *GameRegister::Get<MainConnection>();
    // A request held by the server for 1.5 seconds brings up the loading popup, unless it was sent
    // from the background. Either way the popup must be gone once the answer is there.
    for (const bool background : {true, false}) {
        server.tell("hold");
        const auto request = makeShared<TestRequest>();
        request->sentFromBackground = background;
        bool answered = false;
        connection.SendMessage(request, [&](const auto&) { answered = true; }, {});
        probe->run(1.5f);
        EXPECT_EQ(popup.Visible(), !background);
        server.tell("release");
        ASSERT_TRUE(until([&] { return answered; }));
        probe->step();
        EXPECT_FALSE(popup.Visible());
    }
    server.tell("outdated 16842767");
    EXPECT_EQ(ask(), ErrorEnum::OK);
    probe->run(1);
    EXPECT_TRUE(GameRegister::Get<Korvath::GUI::Popup::MessageBox>()->IsShowed());
    EXPECT_GE(lines("APP VERSION '1.1.0.14' IS OUTDATED, required '1.1.0.15' or higher"), 1);
}

TEST_F(Session, BugReportsReachTheServer) {
    awaitCheckIn();
    server.tell("received");
    // A text of 70,000 characters has to arrive as exactly one command, and the connection must be
    // usable afterwards.
    Korvath::Utils::DebugUtils::reportBug("Subject", std::string(70'000, 'x'), false);
    std::string received;
    EXPECT_TRUE(until([&] {
        received += server.tell("received");
        return received == "BugReport";
    }));
    EXPECT_EQ(ask(), ErrorEnum::OK);
}

TEST_F(Session, ARunCountsOnceHoweverOftenItComes) {
    awaitCheckIn();
    auto& runs = *GameRegister::Get<Korvath::Dao::ChapterRunDao>();
    const auto run = makeShared<ChapterRun>();
    run->chapter = run->heroId = 1;
    run->stages = {1, 2, 3};
    run->coins = {50};
    // Five points more than the first level takes: counted once, the run gives level 2 with 5
    // points left. Counted twice, it would leave more points or a higher level.
    run->expDelta = GameRegister::Get<Korvath::Resources::ResourceManager>()->GetExpResource(1)->experience + 5;
    runs.Append(run);
    runs.Persist();
    auto& controller = *GameRegister::Get<CheckInController>();
    int answers = 0;
    // The second sync is built before the first is answered, so both carry the same run. The
    // server has to count it once although it gets it twice.
    for (int i = 0; i < 2; ++i) controller.BackgroundSyncProgress([&](const auto&) { ++answers; });
    // Appended after both syncs were built, so no answer may remove it. An answer clears the runs
    // that its own request carried, not the whole table.
    runs.Append(makeShared<ChapterRun>());
    ASSERT_TRUE(until([&] { return answers == 2; }));
    const auto& profile = *GameRegister::Get<Korvath::Model::UserProfile>();
    EXPECT_EQ(profile.GetChapterProgress(), 3);
    EXPECT_EQ(profile.GetLevel(), 2);
    EXPECT_EQ(profile.GetExperience(), 5);
    int32_t coins = 150;
    // Reaching level 2 brings awards of its own. Their coins are read from the resources, so the
    // sum follows the table.
    for (const auto& award : GameRegister::Get<Korvath::Resources::ResourceManager>()->GetExpResource(1)->awards)
        if (award->awardKind == Generated::Korvath::Common::AwardKindEnum::COINS) coins += award->count;
    EXPECT_EQ(profile.GetCoins(), coins);
    EXPECT_EQ(runs.RowCount(), 1) << "the one that ended after both were built";
}

TEST_F(Session, OnlyWhatIsNewIsSyncedBeforeAnAction) {
    awaitCheckIn();
    probe->run(0.2f);  // a newcomer gets his first hero
    auto& controller = *GameRegister::Get<CheckInController>();
    auto& profile = *GameRegister::Get<Korvath::Model::UserProfile>();
    EXPECT_FALSE(controller.ShouldSync(true, true));
    // Shortens the equipment of the last synced state, as if the server had left out the empty
    // slots at its end. This mustn't look like a change of the player's.
    GameRegister::Get<Korvath::Dao::UserProfileDao>()->LastSyncStruct()->heroes[0]->equipment.resize(1);
    EXPECT_FALSE(controller.ShouldSync(true, true)) << "slots that the server leaves out are empty ones";
    profile.SetCurrentHero(2);
    // The checks around here show what the flags cover: the second one the chosen hero, the first
    // one the equipment. A change of one kind doesn't call for a sync when only the other is asked
    // for.
    EXPECT_TRUE(controller.ShouldSync(false, true));
    EXPECT_FALSE(controller.ShouldSync(true, false));
    profile.SetEquipment(1, Korvath::Common::EquipmentType::WEAPON, nullptr);
    EXPECT_TRUE(controller.ShouldSync(true, false));

    std::string said;
    // With both flags off there is nothing to sync, so the action runs within the call, before
    // anything is sent.
    controller.SyncIfNeedAndThen([&] { said += "done "; }, {}, false, false);
    EXPECT_EQ(said, "done ") << "at once";
    // The refusal must reach the failure callback with its number and keep the action from
    // running. The changes stay unsynced, so the same call further down sends them again and
    // succeeds.
    server.tell("refuse 16");
    controller.SyncIfNeedAndThen([&] { said += "wrong"; },
                                 [&](ErrorEnum error) { said += std::to_string(static_cast<int>(error)); }, true, true);
    ASSERT_TRUE(until([&] { return said != "done "; }));
    EXPECT_EQ(said, "done 16");
    controller.SyncIfNeedAndThen([&] { said = "synced"; }, {}, true, true);
    ASSERT_TRUE(until([&] { return said == "synced"; }));
    EXPECT_FALSE(controller.ShouldSync(true, true));
    EXPECT_EQ(profile.GetCurrentHeroId(), 2);
    EXPECT_FALSE(profile.GetEquipmentItem(1, Korvath::Common::EquipmentType::WEAPON));
    EXPECT_EQ(profile.GetBackpack().size(), 1u) << "what the hero put down";
}

TEST_F(Session, WhatThePlayerDoesWhileItIsOnItsWayOutlastsAnAnswer) {
    using Korvath::Common::EquipmentType;
    awaitCheckIn();
    probe->run(0.2f);  // a newcomer gets his first hero
    auto& controller = *GameRegister::Get<CheckInController>();
    bool answered = false;
    // The answer is held back so that the changes below fall between the sending of the request
    // and its answer, which then describes an older state than the player's.
    server.tell("hold");
    controller.BackgroundSyncProgress([&](const auto&) { answered = true; });
    profile().AddBackpack(profile().GetEquipmentItem(1, EquipmentType::WEAPON));
    profile().SetEquipment(1, EquipmentType::WEAPON, nullptr);
    profile().SetCurrentHero(2);
    const auto chosen = belongings();
    probe->run(0.2f);
    server.tell("release");
    ASSERT_TRUE(until([&] { return answered; }));
    // The late answer mustn't undo the weapon taken off or the hero chosen meanwhile. Both must
    // still count as unsynced, so that the next sync brings them to the server.
    EXPECT_EQ(belongings(), chosen);
    EXPECT_EQ(profile().GetCurrentHeroId(), 2);
    EXPECT_TRUE(controller.ShouldSync(true, false)) << "the server hasn't heard of it";
    EXPECT_TRUE(controller.ShouldSync(false, true));
    expectSameAsServer("the next one");
}

TEST_F(Session, SpeaksBinaryFromTheNextStartOnWhenTheServerWantsIt) {
    // The connection chooses its form when the game starts. The wish for binary is therefore
    // stored and takes effect with the next start, where there is no Transformer any more.
    server.tell("handshake {\"enableBinary\":true,\"httpTimeout\":0}");
    awaitCheckIn();
    EXPECT_TRUE(GameRegister::Get<MainConnection>()->Transformer) << "this session goes on as it began";
    start();
    awaitCheckIn();
    EXPECT_FALSE(GameRegister::Get<MainConnection>()->Transformer);
    EXPECT_EQ(GameRegister::Get<MainConnection>()->Timeout, 0);
    EXPECT_EQ(ask(), ErrorEnum::OK);
    EXPECT_EQ(errors(), std::vector<std::string>());
}

TEST_F(Session, PingsTheServerWhenItAsksForThat) {
    server.tell("handshake {\"serverPingEnabled\":true,\"networkMonitorInterval\":1}");
    awaitCheckIn();
    probe->run(3, 0.1f);
    const auto& monitor = *GameRegister::Get<Korvath::Network::NetworkMonitor>();
    EXPECT_TRUE(monitor.IsServerReachable());
    Korvath::Settings::MainServerData::reset();
    // The question mark turns whatever the game appends to the address into a query, so each ping
    // asks for /nowhere and gets 404. The address kept in MainServerData is reset first, so that
    // the new one is taken up.
    setenv("KORVATH_SERVER", (server.address() + "/nowhere?").c_str(), 1);
    EXPECT_TRUE(until([&] { return lines("errorMessage=Invalid Status Code '404'") > 0; }, 0.1f));
    EXPECT_FALSE(monitor.IsServerReachable());
}

// Begins where the first check-in of a start has just failed: the game of the base fixture is
// ended, the server drops the next request, and a new game runs until it logs the error.
class SlowStart : public Session {
protected:
    SlowStart() {
        probe.reset();
        server.tell("drop");
        start();
        until([&] { return lines("Initial check-in network error") > 0; });
    }
    static bool synced() { return GameRegister::Get<Korvath::Services::PostInitializeService>()->InitialSyncSucceeded; }
};

// For nine seconds nothing is repeated; the repetition falls into the next two and is refused by
// the server's error, so a further one is needed. Until a check-in succeeds, the popup for errors
// stays off.
TEST_F(SlowStart, TheFirstCheckInIsRepeatedUntilItSucceeds) {
    probe->run(9, 0.1f);
    EXPECT_FALSE(synced());
    server.tell("error 1");
    probe->run(2, 0.1f);
    EXPECT_EQ(lines("Repeating initial check-in"), 1);
    EXPECT_FALSE(synced());
    EXPECT_FALSE(GameRegister::Get<MainConnection>()->ErrorPopupEnabled);
    EXPECT_TRUE(until(synced, 0.1f));
    EXPECT_TRUE(GameRegister::Get<MainConnection>()->ErrorPopupEnabled);
}

TEST_F(SlowStart, AnotherCheckInTakesItsPlace) {
    auto& controller = *GameRegister::Get<CheckInController>();
    std::string order;
    server.tell("received");
    server.tell("drop");
    // This check-in is dropped, so its callback must not run; the text would show it if it did.
    // The next one succeeds, and by the time its callback runs the start has to count as synced.
    controller.BackgroundSyncProgress([&](const auto&) { order += "failed"; });
    probe->run(1, 0.05f);
    EXPECT_EQ(order, "");
    controller.BackgroundSyncProgress([&](const auto&) { order += synced() ? "after the start" : "too early"; });
    ASSERT_TRUE(until([&] { return !order.empty(); }));
    EXPECT_EQ(order, "after the start");
    // 25 seconds give a repetition left over from the start ample time to show itself as a second
    // CheckInRequest.
    probe->run(25, 0.1f);
    EXPECT_EQ(server.tell("received"), "CheckInRequest") << "the waiting ones are over; the dropped one wasn't read";
}

}  // namespace
