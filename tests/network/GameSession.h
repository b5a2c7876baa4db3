#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <string>

#include "../common/Consent.h"
#include "LocalServer.h"
#include "data/UserProfile.h"
#include "features/controllers/Ask.h"
#include "features/controllers/CheckInController.h"
#include "features/rewards/InboxController.h"
#include "platform/PostInitializeService.h"
#include "protocol/Items.h"
#include "protocol/Profile.h"
#include "runtime/system/Probe.h"
#include "services/GameRegister.h"

// The whole program with a game server of its own.
class GameSession : public testing::Test {
protected:
    using GameRegister = Korvath::GameRegister;

    GameSession() {
        setenv("KORVATH_SERVER", server.address().c_str(), 1);
        start();
    }
    ~GameSession() override {
        probe.reset();
        unsetenv("KORVATH_SERVER");
        std::filesystem::remove_all(data);
    }

    void start(const std::string& scene = "boot") {
        probe.reset();
        Runtime::Options options;
        options.scene = scene;
        options.data = data;
        options.assets = KORVATH_ASSETS;
        probe = std::make_unique<Runtime::Probe>(options);
        answerConsent();
    }
    // As long as the busiest machine may need: it ends when the condition holds.
    bool until(const std::function<bool()>& condition, float frame = Runtime::Probe::FRAME) {
        return probe->runUntil(condition, 600, frame);
    }
    bool checkedIn() {
        return until([] {
            const auto* service = GameRegister::Find<Korvath::Services::PostInitializeService>();
            return service && service->InitialSyncSucceeded;
        });
    }
    // But for what the first run says when it begins before the server has answered.
    std::vector<std::string> errors() const {
        std::vector<std::string> messages;
        for (const auto& entry : probe->console())
            if (entry.kind >= Runtime::Console::Kind::Error) messages.push_back(entry.message);
        return messages;
    }

    static Korvath::Model::UserProfile& profile() { return *GameRegister::Get<Korvath::Model::UserProfile>(); }

    // What the player sees of his profile, by name.
    static std::map<std::string, std::string> shown() {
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

    // Until everything that was sent so far has its answer.
    void settle() {
        using namespace Generated::Korvath::Testcase;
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

    // No number jumps when the server's profile comes.
    void expectSameAsServer(const std::string& after) {
        const auto before = shown();
        bool synced = false;
        GameRegister::Get<Korvath::Network::Controllers::CheckInController>()->BackgroundSyncProgress(
            [&](const auto&) { synced = true; });
        ASSERT_TRUE(until([&] { return synced; }));
        EXPECT_EQ(before, shown()) << "after " << after;
    }

    const std::filesystem::path data =
        std::filesystem::temp_directory_path() / ("korvath-session-" + std::to_string(getpid()));
    LocalServer server{data};
    std::unique_ptr<Runtime::Probe> probe;
};
