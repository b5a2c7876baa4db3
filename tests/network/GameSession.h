#pragma once

#include <algorithm>
#include <chrono>
#include <map>
#include <string>
#include <thread>

#include "../common/GameTest.h"
#include "LocalServer.h"
#include "app/PostInitializeService.h"
#include "data/UserProfile.h"
#include "features/controllers/Ask.h"
#include "features/controllers/CheckInController.h"
#include "features/dao/ChapterRunDao.h"
#include "features/rewards/InboxController.h"
#include "protocol/ChapterRuns.h"
#include "protocol/Items.h"
#include "protocol/Profile.h"
#include "runtime/base/Files.h"
#include "runtime/base/Json.h"
#include "runtime/system/Http.h"

// The program with a game server of its own.
class GameSession : public GameTest {
protected:
    GameSession() {
        setenv("KORVATH_SERVER", server.address().c_str(), 1);
        start();
    }
    ~GameSession() override {
        probe.reset();
        unsetenv("KORVATH_SERVER");
    }

    void awaitCheckIn() {
        ASSERT_TRUE(until([] {
            const auto* service = GameRegister::Find<Korvath::Services::PostInitializeService>();
            return service && service->InitialSyncSucceeded;
        }));
    }

    // What the publisher's service heard since the start: "user 1, login, ".
    std::string publisherCalls() {
        const Runtime::Value noted = probe->record("sdk");
        std::string calls;
        for (const auto& call : noted.toList()) {
            const std::string& name = call.toMap().at("call").toText();
            if (!name.starts_with("publisher.") || name == "publisher.start") continue;
            const Runtime::Value* with = call.toMap().get("with");
            calls += name.substr(10) + (with ? " " + with->toText() : "") + ", ";
        }
        return calls;
    }

    // What the player sees of his profile, by name.
    static std::map<std::string, std::string> belongings() {
        const auto& player = profile();
        std::map<std::string, std::string> values;
        const auto set = [&](const std::string& name, auto value) { values[name] = std::to_string(value); };
        set("coins", player.GetCoins());
        set("credits", player.GetCredits());
        set("energy", player.GetEnergy());
        set("level", player.GetLevel());
        set("experience", player.GetExperience());
        set("chapter", player.GetCurrentChapter());
        set("chapter progress", player.GetChapterProgress());
        set("talent upgrades", player.GetTalentUpgrade());
        for (const auto& [talent, level] : player.GetTalents()) set("talent " + std::to_string(int(talent)), level);
        for (const auto& [scroll, count] : player.GetScrolls())
            if (count != 0) set("scroll " + std::string(Runtime::nameOf(scroll)), count);
        for (const auto& [bonus, count] : player.GetBonuses())
            if (count != 0) set("bonus " + std::string(Runtime::nameOf(bonus)), count);
        for (const int32_t id : player.GetStageRewardTaken()) values["milestone " + std::to_string(id)] = "taken";
        for (const auto& [product, time] : player.GetAdvertisingPurchases()) set("video " + product, time);
        for (const auto& [product, used] : player.GetAdvertisingCountPurchases()) values["tries " + product] = used;
        for (const auto& [product, count] : player.GetOfferPayments()) set("offer " + product, count);

        std::vector<std::string> backpack;
        for (const auto& item : player.GetBackpack()) backpack.push_back(textOf(item));
        std::ranges::sort(backpack);
        values["backpack"] = Runtime::join(" ", backpack);
        for (const auto& hero : player.GetHeroes())
            for (size_t slot = 0; slot < hero->equipment.size(); ++slot)
                if (hero->equipment[slot])
                    values["hero " + std::to_string(hero->id) + " slot " + std::to_string(slot)] =
                        textOf(hero->equipment[slot]);
        return values;
    }
    static std::string textOf(const Quorvane::Shared<Generated::Korvath::Model::EquipmentItem>& item) {
        std::string text = Runtime::format("{0}:{1}", Runtime::nameOf(item->currency), item->level);
        for (const auto& property : item->props) text += Runtime::format("/{0}={1}", property->id, property->value);
        return item->rollCount > 0 ? text + "*" + std::to_string(item->rollCount) : text;
    }

    // As if the server were the fastest one: however long it takes, hardly any time passes in the game.
    bool atOnce(const std::function<bool()>& condition) {
        constexpr int PATIENCE = 600'000;
        for (int millis = 0; millis < PATIENCE; ++millis) {
            if (condition()) return true;
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            probe->step(1e-5f);
        }
        return false;
    }

    // Until everything that was sent so far has its answer, and what it led to, too.
    void settle() {
        using namespace Generated::Korvath::Testcase;
        int quietFrames = 0;
        ASSERT_TRUE(until([&] { return (quietFrames = Runtime::Http::busy() ? 0 : quietFrames + 1) > 2; }));
        bool ended = false;
        Korvath::Network::Controllers::Ask<TestResponse>(Quorvane::makeShared<TestRequest>(),
                                                         [&](const auto&) { ended = true; }, {});
        ASSERT_TRUE(until([&] { return ended; }));
    }
    // Anything that a letter can hold: "COINS:500; AXE:3".
    void give(const std::string& awards) {
        using Korvath::Network::Controllers::InboxController;
        server.tell(R"(letter {"awardsString":")" + awards + "\"}");
        GameRegister::Get<InboxController>()->CollectReward(InboxController::ALL_LETTERS);
        settle();
    }

    // What was received is looked at, and closed as soon as that can be done.
    void closeRewards() {
        ASSERT_TRUE(until([&] { return shown("Dialogs/Rewards"); }));
        ASSERT_TRUE(until([&] {
            probe->tap("Dialogs/Rewards/Panel/TapToClose");
            return !shown("Dialogs/Rewards");
        }));
    }
    void receive(const std::string& awards) {
        give(awards);
        closeRewards();
        probe->run(2);  // coins fly home
    }

    // A run that reached so many stages.
    void play(int16_t chapter, int32_t stages, int32_t experience = 0, int32_t kills = 0) {
        const auto run = Quorvane::makeShared<Generated::Korvath::Messages::Structures::ChapterRun>();
        run->chapter = chapter;
        run->heroId = 1;
        run->timepoint = ++played;
        run->expDelta = experience;
        run->enemiesKilled = kills;
        for (int32_t stage = 1; stage <= stages; ++stage) run->stages.push_back(static_cast<int16_t>(stage));
        GameRegister::Get<Korvath::Dao::ChapterRunDao>()->Append(run);
        sync();
    }
    void sync() {
        bool synced = false;
        GameRegister::Get<Korvath::Network::Controllers::CheckInController>()->BackgroundSyncProgress(
            [&](const auto&) { synced = true; });
        ASSERT_TRUE(until([&] { return synced; }));
    }
    // No number jumps when the server's profile comes.
    void expectSameAsServer(const std::string& after) {
        const auto before = belongings();
        sync();
        EXPECT_EQ(before, belongings()) << "after " << after;
    }

    // Its letter for everybody stays, whatever the game's own first letters bring, and foes count in each month.
    static constexpr const char* LETTERS = R"({"inbox":[
        {"title":"WelcomeLetter","awardsString":"COINS:200; GOLD_CHEST_KEY:1; BULL_RING:1"}]})";
    LocalServer server{data, layAssets(data / "assets", {{"Letters.json", LETTERS}, {"Season.json", huntingSeason()}})};

private:
    static std::string huntingSeason() {
        auto season = Runtime::parseJson(Runtime::Files::readText(KORVATH_ASSETS "/Server/Season.json"));
        season.toMap().at("tasks").toList().resize(1);
        return Runtime::toJson(season);
    }

    int32_t played = 0;
};
