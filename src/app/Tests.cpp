/*
 * Runs small diagnostic routines inside the living game and prints what they find, without judging
 * most of it. They try date parsing, the test host over HTTP and over a plain socket, equality of
 * callbacks, the check-in request and the stored profile. HttpPingMainAsync is the worker of
 * HttpPingMain; the other routines begin with a wait of one to six seconds. The check-in, header
 * and profile checks work on the live services in the register, so they change the state of the
 * running game.
 */
#include "app/Tests.h"

#include <netdb.h>
#include <unistd.h>

#include <cctype>
#include <memory>

#include "common/DateTimeUtils.h"
#include "data/UserProfile.h"
#include "features/controllers/CheckInController.h"
#include "features/dao/UserProfileDao.h"
#include "network/HeaderAuthenticator.h"
#include "network/MainConnection.h"
#include "protocol/Session.h"
#include "runtime/base/Console.h"
#include "runtime/base/Date.h"
#include "runtime/base/Text.h"
#include "runtime/base/Threads.h"
#include "runtime/system/App.h"
#include "runtime/system/Http.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"

namespace Korvath {

using Quorvane::Common::DateTimeUtils::now;
using Runtime::format;
using Runtime::Routine;
namespace Console = Runtime::Console;

namespace {

std::string testHost() { return Runtime::Application::setting("KORVATH_TEST_HOST"); }

// "…+0300", but also "2020-02-14", whose day looks like one.
bool endsInOffset(std::string_view text) {
    // Finds the last character that is no digit. In "2020-02-14+0000" that is the plus at index 10
    // with digits behind it, so the answer is true. In "2020-02-14z" it is the final z with
    // nothing behind it, and in "2020-02-14 14:42" it is the colon, so both give false. A sign at
    // index 0 belongs to a number and doesn't count.
    const size_t sign = text.find_last_not_of("0123456789");
    return sign != 0 && sign + 1 < text.size() && (text[sign] == '+' || text[sign] == '-');
}

// Tries the first address that the lookup returns and counts a completed connection as success; no
// data is sent. On failure problem holds the reason, from the resolver or from the system, and on
// success it is left untouched.
bool connects(const std::string& host, const char* port, std::string& problem) {
    addrinfo wanted{};
    wanted.ai_socktype = SOCK_STREAM;
    addrinfo* found = nullptr;
    if (const int failure = getaddrinfo(host.c_str(), port, &wanted, &found)) {
        problem = gai_strerror(failure);
        return false;
    }
    // Takes ownership only after the lookup has succeeded, since there is no list to free before
    // that. The list is then released on return, after connect has used its address.
    const std::unique_ptr<addrinfo, decltype(&freeaddrinfo)> owned(found, freeaddrinfo);
    const int line = socket(found->ai_family, found->ai_socktype, 0);
    const bool open = line >= 0 && connect(line, found->ai_addr, found->ai_addrlen) == 0;
    // Has to come before close, which may overwrite errno.
    if (!open) problem = std::generic_category().message(errno);
    if (line >= 0) close(line);
    return open;
}

// Sends one check-in with two callbacks that differ only in the word they print. The word is a
// string literal, so the captured pointer still holds when the answer arrives later; an empty
// response prints as an empty text.
void checkIn() {
    const auto tell = [](const char* outcome) {
        return [outcome](const auto& response) {
            Console::info("CheckIn {0}: {1}", outcome, response ? response->ToString() : "");
        };
    };
    GameRegister::Get<Network::Controllers::CheckInController>()->SendRequest(false, tell("SUCCESS"), tell("FAILED"),
                                                                              {}, false);
}

}  // namespace

Routine Tests::ParseDates() {
    co_await Runtime::seconds(5);
    for (const char* written : {"2020-02-14z", "2020-02-14+0000", "2020-02-14", "2020-02-14 14:42"}) {
        std::string text = written;
        // Text without a zone gets the default offset: "2020-02-14 14:42" is extended, while a
        // closing z of either case or a numeric offset leaves the text as written.
        if (!endsInOffset(text) && std::toupper(text.back()) != 'Z') text += Settings::GameSettings::AB_UTC_OFFSET;
        const auto date = Runtime::Date::parse(text);
        Console::info("ParseDate {0} => {1}", text, date ? date->iso() : "FormatError");
    }
}

Routine Tests::HttpPingMain() {
    co_await Runtime::seconds(3);
    // The request runs as a routine of its own on the register's component, and this one waits
    // until it has ended.
    const auto ping =
        Runtime::start(*GameRegister::Self(), HttpPingMainAsync("https://" + testHost() + "/korv/test/stats/ping/"));
    co_await Runtime::ended(ping);
}

Routine Tests::HttpPingMainAsync(std::string url) {
    const int64_t begin = now();
    Runtime::Http::Request ping;
    ping.address = url;
    ping.totalMillis = 10'000;
    const auto exchange = Runtime::Http::send(ping);
    co_await Runtime::stepped(exchange);
    const auto* response = exchange->response();
    const int64_t elapsed = now() - begin;
    if (response && response->success()) {
        Console::info("HttpPingMain {0} OK in {1} ms", url, elapsed);
    } else {
        // A response with a bad status and no response at all are told apart: the first prints the
        // status, the second the exchange's error text.
        const std::string problem =
            response ? format("Invalid Status Code '{0}'", response->status) : "Exception " + exchange->error();
        Console::error("HttpPingMain {0} error in {1} ms: {2}", url, elapsed, problem);
    }
}

Routine Tests::PingMain() {
    co_await Runtime::seconds(5);
    // The lookup and the connect both block, so they run in the background to keep frames going.
    // The host is captured by value because this routine may end before the work does.
    Runtime::background([host = testHost()] {
        constexpr const char* PORT = "7113";
        const int64_t begin = now();
        std::string problem;
        const bool open = connects(host, PORT, problem);
        const int64_t elapsed = now() - begin;
        if (open)
            Console::info("PingMain {0}:{1} OK in {2} ms", host, PORT, elapsed);
        else
            Console::error("PingMain {0}:{1} error in {2} ms: {3}", host, PORT, elapsed, problem);
    });
}

Routine Tests::DelegateEqualityTest() {
    co_await Runtime::seconds(1);
    // The first two come from separate calls with the same multiplier, the third has another one.
    // Comparing them shows whether equality of actions looks at identity or at content; the
    // answers are only printed.
    const auto action1 = GetDelegate(1), action2 = GetDelegate(1), action3 = GetDelegate(2);
    const std::pair<std::string, bool> answers[] = {
        {"action1.Equals(action1): ", action1 == action1}, {"action1.Equals(action2): ", action1 == action2},
        {"action1.Equals(action3): ", action1 == action3}, {"(action1==action1): ", action1 == action1},
        {"(action1==action2): ", action1 == action2},      {"(action1==action3):", action1 == action3}};
    for (const auto& [question, answer] : answers) Console::info(question + Runtime::toText(answer));
}

// The multiplier is captured by value, so every action keeps its own: one made with 2 and called
// with 3 prints "abc#6".
Runtime::Action<int> Tests::GetDelegate(int multiplier) {
    return [multiplier](int number) { Console::info("abc#{0}", number * multiplier); };
}

Routine Tests::CheckInTest() {
    co_await Runtime::seconds(6);
    checkIn();
}

Routine Tests::DevAuthKeyTest() {
    co_await Runtime::seconds(6);
    using Network::AuthHeader;
    auto& headers = *GameRegister::Get<Network::MainConnection>()->Authenticator;
    // The headers change on the connection's own authenticator and are not put back here. The user
    // token is cleared so that the check-in goes out with the platform's id and key instead.
    headers.Set(AuthHeader::USER_AUTH_TOKEN, std::nullopt);
    headers.Set(AuthHeader::PLATFORM_ID, "14");
    headers.Set(AuthHeader::PLATFORM_AUTH_TOKEN, Settings::GameSettings::KorvDevAuthKey());
    checkIn();
}

// Prints the profile around Wipe and Load to show whether these calls on the table reach the
// object in memory.
Routine Tests::WipeProfileTest() {
    co_await Runtime::seconds(6);
    auto& profile = *GameRegister::Get<Model::UserProfile>();
    auto& table = *GameRegister::Get<Dao::UserProfileDao>();
    const auto tell = [&](const char* when) {
        Console::info("Profile {0}: id={1}, coins={2}", when, profile.GetId(), profile.GetCoins());
    };
    profile.SetCoins(123679);
    tell("before wipe");
    table.Wipe(true);
    tell("after wipe");
    // Sets known values again, so that the last print tells whether Load replaced them.
    profile.SetId(987356);
    profile.SetCoins(123679);
    tell("before load");
    table.Load();
    tell("after load");
}

}  // namespace Korvath
