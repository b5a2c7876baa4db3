#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <set>
#include <typeindex>
#include <unordered_map>

#include "common/ConsoleLogger.h"
#include "gameserver/HttpServer.h"
#include "gameserver/Players.h"
#include "network/KorvCommandTransformer.h"
#include "protocol/BinarySerializer.h"
#include "protocol/CommandHttpMessageConverter.h"
#include "protocol/Handshake.h"
#include "protocol/Session.h"
#include "protocol/Shop.h"

namespace GameServer {

using Generated::Korvath::Tulvar::Messages::Commands::AbstractRequest;
using Generated::Korvath::Tulvar::Messages::Commands::AbstractResponse;
using Quorvane::Serialization::BasicCommand;

// Answers commands as the game's server does: one small handler for each, see Game.cpp.
class Game {
public:
    explicit Game(const std::filesystem::path& folder);

    HttpAnswer Answer(const HttpRequest& request);
    // A line for trials; docs/server.md lists them. Gives what it answers.
    std::string Perform(const std::string& line);

private:
    using Commands = std::vector<Shared<BasicCommand>>;
    using Handler = std::function<void(Game&, Player&, const BasicCommand&, AbstractResponse&)>;
    // Spoils one answer.
    struct Trick {
        std::string name;
        std::string value;
        bool is(std::string_view other) const { return name == other; }
    };

    // The newest lines, a few megabytes of them.
    class Lines {
    public:
        void Add(std::string line);
        std::vector<std::string> Take();

    private:
        std::deque<std::string> lines;
        size_t size = 0;
    };

    // A handler is a member of this class or, where it needs the player alone, a function of its own.
    template <class Request, class Response>
    void On(void (Game::*handle)(Player&, const Request&, Response&));
    template <class Request, class Response>
    void On(void (*handle)(Player&, const Request&, Response&));
    void CheckIn(Player& player, const Generated::Korvath::Messages::Client::CheckInRequest& request,
                 Generated::Korvath::Messages::Server::CheckInResponse& response);
    void GetProfile(Player& player, const Generated::Korvath::Messages::Client::GetProfileRequest& request,
                    Generated::Korvath::Messages::Server::GetProfileResponse& response);
    void LinkProfile(Player& player, const Generated::Korvath::Messages::Client::LinkProfileRequest& request,
                     Generated::Korvath::Messages::Server::LinkProfileResponse& response);
    void Buy(Player& player, const Generated::Korvath::Messages::Client::PurchaseRequest& request,
             Generated::Korvath::Messages::Server::PurchaseResponse& response);
    void SetPrefs(Player& player, const Generated::Korvath::Messages::Client::PlayerPrefsRequest& request,
                  Generated::Korvath::Messages::Server::PlayerPrefsResponse& response);
    Shared<Generated::Korvath::Messages::Server::HandshakeNotification> Handshake(const Player& player) const;
    void TellNews(Player& player, const Generated::Korvath::Messages::Client::CheckInRequest& request);
    void GreetReturned(Player& player);

    HttpAnswer Record(const HttpRequest& event);  // of the statistics
    HttpAnswer Play(const HttpRequest& request, const Trick& trick);
    Commands Read(const Runtime::Bytes& body);
    Runtime::Bytes Write(const Commands& answers, bool wrapped);
    // Who asks. Nobody when the credentials aren't right; an unknown account gets a new player.
    std::optional<Player> Recognise(const HttpRequest& request, HttpAnswer& answer);
    // Who logs in with an account that nobody has. Nobody, when too many have come.
    std::optional<Player> Welcome();
    void Handle(const Shared<BasicCommand>& command, Player* player, const Trick& trick, Commands& answers);
    // The kind of answer that the request wants, or none for those that get none.
    Shared<AbstractResponse> ResponseTo(const AbstractRequest& request) const;
    Trick NextTrick();
    void Deliver(const std::string& letter);    // to every player
    void Announce(const std::string& command);  // its name and JSON; goes out with the next answer

    std::mutex lock;
    Players players;
    Quorvane::Logging::ConsoleLogger log;
    Quorvane::Serialization::ApplicationContext context{log};
    Quorvane::Serialization::CommandHttpMessageConverter converter{log, context.serializer};
    Korvath::Network::KorvCommandTransformer transformer{context.serializer};
    std::unordered_map<std::type_index, Handler> handlers;
    std::deque<Trick> tricks;
    std::condition_variable released;
    int releases = 0;  // of answers that are held
    std::string handshakeChanges;
    Lines received;
    Lines events;
    int eventStatus = 200;
    std::deque<int32_t> arrivals;     // of new players, in the last hour
    std::set<int32_t> expectLetters;  // players whose next answer brings the inbox
    Commands announced;
    Commands notifications;  // go out ahead of this answer's end
};

}  // namespace GameServer
