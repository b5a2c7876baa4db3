/*
 * Lets a player act at random for some stretches, then checks that he can return to the map, that
 * no exception was logged and that game and server agree on what he owns. Each RestlessSession is
 * one player; fidget plays one stretch with it and returns what went wrong as text. Now and then
 * the server is told to spoil an answer, which compare allows for with an extra sync. The
 * session's choices come from a seeded generator, and a failure names the seed so that the player
 * can be tried again.
 */
#include "../common/RestlessPlayer.h"

#include <iostream>
#include <thread>

#include "../gui/HomeSession.h"
#include "features/rewards/BattlePassController.h"
#include "runtime/system/Http.h"

using namespace std::chrono_literals;

namespace {

// A player with something to spend, who never sits still. Now and then he doesn't get what the server answered.
class RestlessSession : public HomeSession {
public:
    explicit RestlessSession(uint32_t seed) : chance(seed) {
        play(1, 20, 3000);
        receive(
            "COINS:30000; CREDITS:3000; ENERGY:30; GOLD_CHEST_KEY:3; EPIC_CHEST_KEY:3; KNIFE:1; KNIFE:1; KNIFE:1; "
            "AXE_RARE:3; BULL_RING:1; WEAPON_SCROLL:20; ARMOR_SCROLL:20; EQUIP_REROLL_RUNE:9");
    }
    // gtest's Test demands it; the session is built by hand below and not run as a test of its
    // own.
    void TestBody() override {}

    // What isn't as it should be afterwards, and how it came to that. Empty when all is well.
    std::string fidget(int deeds) {
        RestlessPlayer player(*probe, chance);
        const auto before = possessions();
        bool lost = false;
        // Stops as soon as the player quits or something is wrong, so the diary ends close to the
        // cause.
        for (int i = 0; i < deeds && !player.hasQuit() && player.wrong().empty(); ++i) {
            // Both ends count, so this happens before one deed in 21 on average.
            if (upTo(20) == 0) {
                lost = true;
                player.note("lose an answer: " + spoil());
            }
            player.fidget();
        }
        server.tell("forget");
        if (player.hasQuit()) {
            while (Runtime::Http::busy()) std::this_thread::sleep_for(1ms);  // the server still does what it was asked for
            // Quitting leaves nothing to compare: the comma first starts the game anew, then the
            // stretch passes as good.
            return start(), "";
        }
        std::string wrong = player.comeHome() ? player.wrong() : "Nothing leads back to the map";
        runs += player.hasPlayed();
        // Each check runs only if those before it found nothing, so the text names the first
        // trouble.
        if (wrong.empty()) wrong = exceptions();
        if (wrong.empty()) wrong = compare(before, lost, player.hasPlayed());
        if (wrong.empty()) return "";
        picture("restless");
        return wrong + "\n" + player.diary();
    }

    int runs = 0;  // stretches with one

private:
    int upTo(int most) { return std::uniform_int_distribution(0, most)(chance); }

    std::string spoil() {
        constexpr std::array WAYS{"half", "drop", "silent", "status 500", "delay 300"};
        // Minus one because upTo includes its upper end: five ways give 0 to 4.
        const std::string way = WAYS[static_cast<size_t>(upTo(WAYS.size() - 1))];
        server.tell(way);
        return way;
    }

    // After a lost answer the first check-in sets things right.
    std::string compare(const std::map<std::string, std::string>& before, bool lost, bool played) {
        probe->run(8);  // the loot of fast battles is counted one by one
        settle();
        if (lost) sync();
        // The game's own count, taken before the sync that brings in the server's, so a mistake of
        // the game can still be seen.
        const auto mine = possessions();
        sync();
        const auto servers = possessions();
        if (mine != servers) return "Game and server differ: " + difference(mine, servers);
        return played || !paidForNothing(before, mine) ? "" : "Paid for nothing: " + difference(before, mine);
    }

    static std::map<std::string, std::string> possessions() {
        auto values = belongings();
        // Counted along, so that money spent on tiers has something to show for it in
        // paidForNothing.
        values["season"] =
            std::to_string(the<Korvath::Network::Controllers::BattlePassController>().GetUnlockedTiersCount());
        return values;
    }

    static std::string exceptions() {
        std::string text;
        // Relies on the order of Kind: exceptions and whatever ranks above them count, lower kinds
        // don't.
        for (const auto& entry : Runtime::Console::entries())
            if (entry.kind >= Runtime::Console::Kind::Exception) text += entry.message + "\n";
        return text;
    }

    static std::string difference(const std::map<std::string, std::string>& one,
                                  const std::map<std::string, std::string>& other) {
        std::string text;
        for (const auto& [name, value] : one)
            if (!other.contains(name) || other.at(name) != value)
                text += name + " " + value + " - " + (other.contains(name) ? other.at(name) : "none") + "; ";
        // Names that both sides have were dealt with above, so none comes up twice. Coins of 5
        // against 7 read "coins 5 - 7; ".
        for (const auto& [name, value] : other)
            if (!one.contains(name)) text += name + " none - " + value + "; ";
        return text;
    }

    // Whoever pays has more of something else.
    static bool paidForNothing(const std::map<std::string, std::string>& before,
                               const std::map<std::string, std::string>& after) {
        bool paid = false;
        for (const auto& [name, value] : after) {
            const auto old = before.find(name);
            if (old != before.end() && old->second == value) continue;
            const bool money = name == "coins" || name == "credits" || name == "energy";
            // A change outside the three currencies, or more of one of them, counts as something
            // in return. Coins from 500 to 400 alone give true; with credits up from 5 to 6 as
            // well, it is false.
            if (!money || std::stoi(value) > std::stoi(old->second)) return false;
            paid = true;
        }
        return paid;
    }

    std::mt19937 chance;
};

// KORVATH_RESTLESS=200 makes a long trial of it, with as many players; KORVATH_SEED names the first.
TEST(RestlessPlayers, CanAlwaysGoHomeAndHaveWhatTheServerHas) {
    const char* wish = std::getenv("KORVATH_RESTLESS");
    const char* first = std::getenv("KORVATH_SEED");
    // Without the variable it is a short trial: one player and 5 stretches instead of 20.
    const int players = wish ? std::atoi(wish) : 1;
    const int stretches = wish ? 20 : 5;
    for (int i = 0; i < players; ++i) {
        // Seeds run on from the first: KORVATH_SEED=7 with three players gives 7, 8 and 9. One
        // that failed can be repeated alone by its number and KORVATH_RESTLESS=1.
        const int seed = (first ? std::atoi(first) : 1) + i;
        RestlessSession session(static_cast<uint32_t>(seed));
        // The stretches share one session, so what the player owns carries over from one to the
        // next.
        for (int stretch = 0; stretch < stretches; ++stretch) {
            const std::string wrong = session.fidget(30);
            if (wrong.empty()) continue;
            ADD_FAILURE() << "Player " << seed << ", stretch " << stretch << ": " << wrong;
            // The trouble would weigh on his later stretches; the next player begins with a
            // session of his own.
            break;
        }
        if (wish) std::cout << "player " << seed << ": " << session.runs << " runs" << std::endl;
    }
}

}  // namespace
