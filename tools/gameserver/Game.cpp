/*
 * Answers the game's HTTP requests. Answer takes the next trick, then Play reads the commands from
 * the body, finds the player, passes each command to Handle, saves the player and writes the
 * answers. Handle finds the handler by the request's type in the table that the constructor fills;
 * handlers fill in a response and may push notifications, which go out before it. Perform takes
 * trial lines, which queue tricks or change what later answers bring. One lock guards the shared
 * state: Answer holds it around Play, Perform takes it itself, and the functions that these two
 * call count on it.
 */
#include "gameserver/Game.h"

#include <algorithm>
#include <chrono>
#include <thread>

#include "common/ChannelBuffer.h"
#include "data/UserProfile.h"
#include "features/SettingsTable.h"
#include "features/equipment/Finds.h"
#include "features/equipment/Outfits.h"
#include "gameserver/BattlePass.h"
#include "gameserver/Clock.h"
#include "gameserver/Difficulty.h"
#include "gameserver/Energy.h"
#include "gameserver/FastBattle.h"
#include "gameserver/Items.h"
#include "gameserver/Letters.h"
#include "gameserver/Merchants.h"
#include "gameserver/Offers.h"
#include "gameserver/Purchases.h"
#include "gameserver/Repeats.h"
#include "gameserver/Rewards.h"
#include "gameserver/Runs.h"
#include "protocol/BinaryCommandHeaderUtils.h"
#include "protocol/BinarySerializeUtils.h"
#include "protocol/ByteStream.h"
#include "protocol/Json.h"
#include "protocol/KorvModuleContext.h"

namespace GameServer {

using namespace Generated::Korvath::Messages::Client;
using namespace Generated::Korvath::Messages::Server;
using Generated::Korvath::Messages::ErrorEnum;
using Generated::Korvath::Model::EquipmentItem;
using Korvath::Settings::GameSettings;
using Quorvane::makeShared;

namespace {

constexpr size_t MOST_ARRIVALS = 100;  // of new players in an hour
// In bytes, 4,194,304 of them, for each Lines object by itself.
constexpr size_t MOST_REMEMBERED = 4u << 20;
constexpr int32_t MOST_COINS_TO_DOUBLE = 10'000;  // more than any run brings
constexpr int16_t ANSWER_IDS = 1000;              // a request's answer has its id and this

std::string header(const HttpRequest& request, const std::string& name) {
    return request.headers.valueOr("x-krv-" + name, {});
}

// A question mark anywhere rules a path out, so "/a/ping/" is a ping and "/a?b=/ping/" isn't.
bool isPing(std::string_view path) { return path.ends_with("/ping/") && path.find('?') == path.npos; }

// A whole frame that is too short for what it should hold.
Runtime::Bytes tornFrame() {
    Quorvane::Ported::Buffers::DynamicChannelBufferBE buffer(16);
    Quorvane::Serialization::BinaryCommandHeaderUtils::writeHeader(buffer, ErrorResponse::COMMAND_ID, 2);
    buffer.writeShort(0);
    return Quorvane::Serialization::BinarySerializeUtils::getBytes(buffer);
}

// Puts the finds of all runs into one list, as Dress wants them. A run may be null and is then
// passed over.
std::vector<Shared<EquipmentItem>> findsOf(const CheckInRequest& request) {
    std::vector<Shared<EquipmentItem>> finds;
    for (const auto& run : request.runs)
        if (run) std::ranges::copy(Korvath::Rewards::FindsOf(*run), std::back_inserter(finds));
    return finds;
}

}  // namespace

Game::Game(const std::filesystem::path& folder) : players(folder) {
    log.infoEnabled = false;
    // ResponseTo, Announce and the converter look commands up through this context, so it gets its
    // module before the first request can come.
    generated::KorvModuleContext::INSTANCE.init(context);
    // The request type in each handler's signature becomes its key. A request whose handler isn't
    // listed here is answered with NOT_IMPLEMENTED.
    On(&Game::CheckIn);
    On(&Game::GetProfile);
    On(&Game::LinkProfile);
    On(&Game::SetPrefs);
    On(UpgradeTalent);
    On(UpgradeItem);
    On(FuseItems);
    On(DisassembleItem);
    On(RerollProperty);
    On(TakeMilestone);
    On(TellIdleReward);
    On(TakeIdleReward);
    On(TellPass);
    On(TakePassAwards);
    On(ChangeInbox);
    On(BuyFromMerchant);
    On(FightFast);
    On(&Game::Buy);
    On(RepeatLevelAwards);
}

template <class Request, class Response>
void Game::On(void (Game::*handle)(Player&, const Request&, Response&)) {
    // The casts go by reference and throw if the object is of another type. So the response type
    // in a handler's signature must be the one that ResponseTo makes for that request.
    handlers[typeid(Request)] = [handle](Game& game, Player& player, const BasicCommand& request,
                                         AbstractResponse& response) {
        (game.*handle)(player, dynamic_cast<const Request&>(request), dynamic_cast<Response&>(response));
    };
}

template <class Request, class Response>
void Game::On(void (*handle)(Player&, const Request&, Response&)) {
    handlers[typeid(Request)] = [handle](Game&, Player& player, const BasicCommand& request,
                                         AbstractResponse& response) {
        handle(player, dynamic_cast<const Request&>(request), dynamic_cast<Response&>(response));
    };
}

void Game::CheckIn(Player& player, const CheckInRequest& request, CheckInResponse& response) {
    UserProfileStructure& profile = *player.profile;
    EnterNextChapter(profile);
    // Runs are counted before the steps below, so the news and the statistics in the answer
    // already take them in.
    for (const auto& run : request.runs)
        if (run) Count(player, *run);
    SendMerchants(player);
    MendWaits(player);
    // The device tells what its heroes wear, and that may include things found in the very runs of
    // this check-in, so the finds go along.
    Korvath::Rewards::Dress(profile.heroes, profile.backpack, request.equipmentByHeroes, findsOf(request));
    CountEnergy(player, request);
    ChooseHero(profile, request.currentHeroId);
    if (!request.abGroup.empty()) profile.abGroup = request.abGroup;
    if (request.prefs) player.notes.set("lang", std::string(request.prefs->lang));
    // Only the start of a session moves the login time. TellNews measures the idle time from it,
    // so it has to be set by then.
    if (request.handshake) profile.loginTime = Now();
    TellNews(player, request);
    GreetReturned(player);
    SendSeasonLetter(player);
    notifications.push_back(InboxOf(player));  // each time, as an answer that brought a letter may have got lost
    response.userProfile = player.profile;
    response.serverTime = Now();
    response.battlePass = PassOf(player);
    response.currentChapterStagesHistory = StagesHistory(player);
    response.chaptersRepeatStat = Repeats(player);
}

// What the game doesn't ask for. If the answer after a run gets lost, the run comes again.
void Game::TellNews(Player& player, const CheckInRequest& request) {
    // What a crystal buys goes by the chapter, and who fell again meets weaker creatures in his next run.
    const bool won = std::ranges::any_of(request.runs, [](const auto& run) { return run && HasWon(*run); });
    // Without runs there is nothing new to tell, even if the player is still eased from earlier
    // ones.
    const bool fell = !request.runs.empty() && IsEased(player);
    if (request.handshake || won || fell) notifications.push_back(Handshake(player));
    if (request.handshake) notifications.push_back(OffersOf(player));
    // The map shows how its treasure grows. If half has gathered by the start, that says so with a badge, and later
    // news would take it away.
    const bool hasBadge = IdleTime(player, player.profile->loginTime) >= LONGEST_IDLE_TIME / 2;
    // A handshake always brings the treasure's state. Other check-ins bring it only after runs,
    // and only if less than half had gathered by the login.
    if (!request.handshake && (request.runs.empty() || hasBadge)) return;
    const auto treasure = makeShared<TimeRewardStateResponse>();
    // Called as if the client had asked, with an empty request, so that the news and the answer to
    // a real request can't differ in how they are made.
    TellIdleReward(player, {}, *treasure);
    notifications.push_back(treasure);
}

// Once on each day after the first.
void Game::GreetReturned(Player& player) {
    // Whole days: 2 days and 5 hours after registration give 2. The note holds the last day that
    // was greeted, so a second check-in on day 2 ends here, and who stays away until day 5 is
    // greeted for 5 alone.
    const int32_t day = (Now() - player.profile->regDate) / DAY;
    if (day <= NotedNumber(player, "day")) return;
    player.notes.set("day", day);
    const auto returned = makeShared<ReturnDayNotification>();
    returned->dayFromReg = day;
    notifications.push_back(returned);
}

// The client copies every value: what isn't meant to change is what it begins with.
Shared<HandshakeNotification> Game::Handshake(const Player& player) const {
    const auto handshake = makeShared<HandshakeNotification>();
    // Goes through the server settings one by one: unit.sent turns a setting into the form that is
    // sent, and the cast fits it to the type of the handshake's field.
    Korvath::eachServerSetting([&](const auto& setting, auto, auto member, auto unit) {
        auto& value = (*handshake).*member;
        value = static_cast<std::remove_reference_t<decltype(value)>>(unit.sent(setting));
    });
    handshake->oneGameExp = GameSettings::OneGameExp;
    handshake->netIncomeCoeff = GameSettings::NetIncomeCoeffAsString();
    handshake->serverTime = Now();
    handshake->registrationDate = player.profile->regDate;
    handshake->initialProfile = player.isNew;
    handshake->ingameTime = PlayedTime(player);
    handshake->maxRewardedTime = LONGEST_IDLE_TIME;
    handshake->disassembleConfig = DisassembleConfig();
    handshake->maxVictoryCoinsAllowingBonus = MOST_COINS_TO_DOUBLE;
    handshake->paymentsDiff = std::vector{CoinExchange(player)};
    handshake->chaptersConfig = ChaptersFor(player);
    handshake->offerButtonInMapMenu = true;
    handshake->battleSeason = CurrentSeason(player);
    // Comes last, so that the JSON from a "handshake" trial line wins over the values above. It
    // stays in force for every later handshake until another such line replaces it; one without a
    // value ends it.
    if (!handshakeChanges.empty()) {
        Quorvane::Serialization::JsonReader reader(handshakeChanges);
        handshake->readJson(reader);
    }
    return handshake;
}

void Game::GetProfile(Player&, const GetProfileRequest& request, GetProfileResponse& response) {
    const int32_t id =
        players.ByAccount(std::to_string(request.platformId), request.platformUserId, request.platformToken);
    // The asking player doesn't matter here, the account in the request does. If its credentials
    // fit nobody, the response goes out without a profile.
    if (id != 0) response.profileStructure = players.Load(id).profile;
}

void Game::LinkProfile(Player& player, const LinkProfileRequest& request, LinkProfileResponse& response) {
    const std::string platform = std::to_string(request.platformId);
    const int32_t owner = players.ByAccount(platform, request.platformUserId, request.platformToken);
    // Nobody takes over a profile that isn't his own or his account's.
    const bool allowed = request.linkProfileId == player.profile->id || request.linkProfileId == owner;
    // ByAccount gives 0 both for an account that nobody has and for one whose token doesn't fit.
    // IsTaken tells them apart: the first may be linked, the second is refused.
    if (!allowed || (owner == 0 && players.IsTaken(platform, request.platformUserId))) {
        response.errCode = static_cast<int32_t>(ErrorEnum::LINK_EXISTS);
        return;
    }
    players.Link(request.linkProfileId, platform, request.platformUserId, request.platformToken);
    // The token belongs to the linked profile, which may be another than that of the player who
    // asks.
    response.token = players.NewToken(request.linkProfileId);
    response.profileStructure = players.Load(request.linkProfileId).profile;
}

// Who has paid sees other offers, and his pass at once.
void Game::Buy(Player& player, const PurchaseRequest& request, PurchaseResponse& response) {
    BuyProduct(player, request, response);
    // A purchase that failed or cost no money changes neither offers nor pass, so it brings no
    // news.
    if (!response.IsOk() || !CostsMoney(request.purchaseKey)) return;
    notifications.push_back(OffersOf(player));
    const auto pass = makeShared<BattlePassRewardNotification>();
    pass->pass = PassOf(player);
    notifications.push_back(pass);
}

void Game::SetPrefs(Player& player, const PlayerPrefsRequest& request, PlayerPrefsResponse& response) {
    if (request.prefs) player.notes.set("lang", std::string(request.prefs->lang));
    response.prefs = request.prefs;
    notifications.push_back(InboxOf(player));  // in the new language
}

HttpAnswer Game::Answer(const HttpRequest& request) {
    if (request.method != "PUT") return {.status = isPing(request.path) ? 200 : 404};
    // Statistics use up no trick, so a queued one waits for the next real request.
    if (request.path.ends_with("/record-event/")) return Record(request);
    Trick trick;
    {
        // Held just long enough to take the trick. If it lasted through the sleep or the wait
        // below, one slow answer would stop all others.
        const std::scoped_lock hold(lock);
        trick = NextTrick();
    }
    if (trick.is("delay"))
        std::this_thread::sleep_for(std::chrono::milliseconds(Runtime::parseWhole<int>(trick.value).value_or(0)));
    if (trick.is("hold")) {
        std::unique_lock waiting(lock);
        // Each "release" line lets one held answer go. Releases are counted, so one that comes
        // early isn't lost: the next hold passes at once. The wait gives up the lock until then.
        released.wait(waiting, [this] { return releases > 0; });
        --releases;
    }
    // These three answers come before Play, so the request has no effect on the player. The tricks
    // after Play spoil only the answer: the player has been saved by then, as when a reply gets
    // lost on its way.
    if (trick.is("drop")) return {.cutAfter = 0};
    if (trick.is("status")) return {.status = Runtime::parseWhole<int>(trick.value).value_or(500)};
    if (trick.is("page")) {
        const auto page = Runtime::asBytes(trick.value);
        return {.headers = {{"Content-Type", "text/html"}}, .body = {page.begin(), page.end()}};
    }
    // One request at a time from here on: notifications, transformer and the players' files are
    // shared, and a player loaded twice at once would lose the changes of whoever saves first.
    const std::scoped_lock hold(lock);
    HttpAnswer answer = Play(request, trick);
    if (trick.is("garble"))
        for (size_t i = 0; i < answer.body.size(); i += 3) answer.body[i] ^= 0x5A;
    if (trick.is("torn")) answer.body = tornFrame();
    if (trick.is("half")) answer.cutAfter = static_cast<int>(answer.body.size() / 2);
    // Makes the body 68,157,440 bytes long, whatever it held.
    if (trick.is("huge")) answer.body.resize(65u << 20);
    return answer;
}

HttpAnswer Game::Record(const HttpRequest& event) {
    const std::scoped_lock hold(lock);
    // The event is kept whatever status is answered, so trials can see what a client sends again
    // after a failure.
    events.Add({event.body.begin(), event.body.end()});
    return {.status = eventStatus};
}

HttpAnswer Game::Play(const HttpRequest& request, const Trick& trick) {
    HttpAnswer answer;
    answer.headers.set("Content-Type", "application/octet-stream");
    notifications.clear();  // of a request that failed half-way
    const Commands commands = Read(request.body);
    // The first command decides for the whole request, and the answers go out in the same form as
    // the commands came.
    const bool wrapped =
        !commands.empty() && commands.front().as<Korvath::Network::KorvCommandTransformer::HttpProtoCommand>();
    // A login puts its new token into the answer's headers, so the answer has to exist already.
    auto player = Recognise(request, answer);
    Commands answers;
    // The transformer's names take the client's side: here TransformResponse unwraps what came in,
    // and in Write TransformRequest wraps what goes out.
    for (const auto& command : commands)
        Handle(wrapped ? transformer.TransformResponse(command) : command, player ? &*player : nullptr, trick, answers);
    // Saved once, after the last command. If a handler throws, this line isn't reached and the
    // player's changes from the whole request are dropped.
    if (player) players.Save(*player);
    answer.body = Write(answers, wrapped);
    return answer;
}

Game::Commands Game::Read(const Runtime::Bytes& body) {
    Quorvane::Serialization::ByteStream stream(body);
    int64_t at = 0;
    Commands commands;
    converter.readFromStream(stream, at, commands);
    return commands;
}

Runtime::Bytes Game::Write(const Commands& answers, bool wrapped) {
    Quorvane::Ported::Buffers::DynamicChannelBufferBE buffer(4096);
    // A copy, as wrapping replaces the elements.
    Commands sent = answers;
    if (wrapped)
        for (auto& command : sent) command = transformer.TransformRequest(command);
    return converter.serializeToBytes(sent, buffer);
}

std::optional<Player> Game::Recognise(const HttpRequest& request, HttpAnswer& answer) {
    // A token settles it: if it is unknown, the account headers aren't tried, and the request is
    // nobody's.
    if (const std::string token = header(request, "user-token"); !token.empty()) {
        const int32_t id = players.ByToken(token);
        return id == 0 ? std::nullopt : std::optional(players.Load(id));
    }
    const std::string platform = header(request, "platform");
    const std::string login = header(request, "platform-user");
    const std::string key = header(request, "platform-token");
    if (login.empty() || key.empty()) return std::nullopt;
    // An account that nobody has gets a player, and is linked before the token goes out, so the
    // next login finds the same player by ByAccount.
    if (!players.IsTaken(platform, login)) {
        const auto player = Welcome();
        if (!player) return std::nullopt;
        players.Link(player->profile->id, platform, login, key);
        answer.headers.set("x-krv-user-token", players.NewToken(player->profile->id));
        return player;
    }
    const int32_t id = players.ByAccount(platform, login, key);
    // The account is taken but the key doesn't fit. No new player here, or a wrong key would lead
    // to an empty profile.
    if (id == 0) return std::nullopt;
    answer.headers.set("x-krv-user-token", players.NewToken(id));
    return players.Load(id);
}

std::optional<Player> Game::Welcome() {
    // A player that has no account yet is given out first and doesn't count as an arrival.
    if (const int32_t id = players.WithoutAccount(); id != 0) return players.Load(id);
    while (!arrivals.empty() && arrivals.front() <= Now() - HOUR) arrivals.pop_front();
    // The times are in order, so dropping from the front leaves those of the last hour. After 100
    // of them the next newcomer is refused until the oldest is an hour old.
    if (arrivals.size() >= MOST_ARRIVALS) return std::nullopt;
    arrivals.push_back(Now());
    return players.Create();
}

void Game::Handle(const Shared<BasicCommand>& command, Player* player, const Trick& trick, Commands& answers) {
    received.Add(Runtime::simpleTypeName(typeid(*command)));
    if (player && command.as<GetInboxRequest>()) answers.push_back(InboxOf(*player));
    const auto request = command.as<AbstractRequest>();
    const auto response = request ? ResponseTo(*request) : nullptr;
    if (!response) return;  // reports and identifiers are taken in silence

    response->requestId = trick.is("other") ? request->id + 1000 : request->id;
    // Looked up by the command's exact type. A "refuse" trick goes first and keeps the handler
    // from running; then a player is needed, even for requests that have no handler.
    const auto handler = handlers.find(typeid(*command));
    if (trick.is("refuse"))
        response->errCode = Runtime::parseWhole<int32_t>(trick.value).value_or(1);
    else if (!player)
        response->errCode = static_cast<int32_t>(ErrorEnum::UNAUTHORIZED);
    else if (handler == handlers.end())
        response->errCode = static_cast<int32_t>(ErrorEnum::NOT_IMPLEMENTED);
    else
        handler->second(*this, *player, *command, *response);
    if (trick.is("outdated")) {
        const auto notice = makeShared<OutdatedVersionNotification>();
        notice->version = Runtime::parseWhole<int32_t>(trick.value).value_or(0);
        notifications.push_back(notice);
    }
    // Erasing tells whether the player was expected, so a delivered letter brings the inbox once
    // and not with each answer.
    if (player && expectLetters.erase(player->profile->id) > 0) notifications.push_back(InboxOf(*player));
    // Both lists are left empty, so a second command in the same request doesn't send the same
    // news again.
    for (auto* news : {&notifications, &announced})
        for (auto& notification : std::exchange(*news, {})) answers.push_back(std::move(notification));
    // The handler has run and its news is on the way in any case. "error" puts an ErrorResponse in
    // the place of the response, "silent" sends neither.
    if (trick.is("error")) {
        const auto error = makeShared<ErrorResponse>();
        error->requestId = request->id;
        error->errCode = Runtime::parseWhole<int32_t>(trick.value).value_or(1);
        answers.push_back(error);
    } else if (!trick.is("silent")) {
        answers.push_back(response);
    }
}

Shared<AbstractResponse> Game::ResponseTo(const AbstractRequest& request) const {
    if (typeid(request) == typeid(AdvertisingIdSetRequest)) return nullptr;
    // A request with id 12 is answered by the command with id 1012. If no command has that id, the
    // lookup throws and the request gets no answer.
    const auto id = static_cast<int16_t>(context.serializer.GetCommandId(typeid(request)) + ANSWER_IDS);
    try {
        return context.serializer.GetCommandType(id).make().as<AbstractResponse>();
    } catch (const Runtime::ArgumentError&) {
        return nullptr;
    }
}

void Game::Lines::Add(std::string line) {
    const auto weight = [](const std::string& kept) { return kept.size() + sizeof kept; };
    size += weight(line);
    lines.push_back(std::move(line));
    // Drops the oldest lines until the rest fits. The front is weighed before it is popped, and by
    // the same measure as when it was added, so size stays exact. A line that is too heavy by
    // itself goes as well.
    for (; size > MOST_REMEMBERED; lines.pop_front()) size -= weight(lines.front());
}

std::vector<std::string> Game::Lines::Take() {
    size = 0;
    const auto taken = std::exchange(lines, {});
    return {taken.begin(), taken.end()};
}

Game::Trick Game::NextTrick() {
    // The empty trick has no name, so none of the checks match and the answer stays as it is.
    if (tricks.empty()) return {};
    Trick next = std::move(tricks.front());
    tricks.pop_front();
    return next;
}

std::string Game::Perform(const std::string& line) {
    // "delay 500" gives the name "delay" and the value "500". Without a blank, find gives npos and
    // min brings it down to the line's length, which leaves the value empty.
    const size_t blank = std::min(line.find(' '), line.size());
    Trick trick{line.substr(0, blank), std::string(Runtime::trim(line.substr(blank)))};
    const std::scoped_lock hold(lock);
    // Reading empties the list, so each call tells what came since the last one.
    if (trick.is("received")) return Runtime::join(" ", received.Take());
    if (trick.is("events") && trick.value.empty()) return "[" + Runtime::join(",", events.Take()) + "]";
    // A name that isn't known here is queued as a trick and also answered with "ok". Bad JSON in
    // "letter" or "send" throws, and the caller gets the error's text.
    try {
        if (trick.is("events"))
            eventStatus = Runtime::parseWhole<int>(trick.value).value_or(200);
        else if (trick.is("handshake"))
            handshakeChanges = trick.value;
        else if (trick.is("forget"))
            tricks.clear();
        else if (trick.is("release"))
            ++releases;
        else if (trick.is("ahead"))
            aheadOfTime += Runtime::parseWhole<int32_t>(trick.value).value_or(0);
        else if (trick.is("letter"))
            Deliver(trick.value);
        else if (trick.is("send"))
            Announce(trick.value);
        else
            tricks.push_back(std::move(trick));
    } catch (const std::exception& error) {
        return error.what();
    }
    released.notify_all();
    return "ok";
}

void Game::Deliver(const std::string& letter) {
    // Parsed before the loop, so a letter that can't be read changes no player.
    const auto written = Quorvane::Serialization::fromJson<InboxMessageStructure>(letter);
    for (const int32_t id : players.Ids()) {
        Player player = players.Load(id);
        // The member of the same name hides the free function, hence the namespace. Load and Save
        // are sound because Perform holds the lock, so no request has a copy of the player in
        // hand.
        GameServer::Deliver(player, *written);
        players.Save(player);
        expectLetters.insert(id);
    }
}

void Game::Announce(const std::string& line) {
    const size_t blank = std::min(line.find(' '), line.size());
    const auto command = context.serializer.FindCommandType(line.substr(0, blank)).make();
    Quorvane::Serialization::JsonReader reader(std::string_view(line).substr(blank));
    command->readJson(reader);
    // Goes out with the next request that gets a response, whoever sends it. Play clears only
    // notifications, so this outlasts a request that fails before then.
    announced.push_back(command);
}

}  // namespace GameServer
